/*
 * Picks the movies and the timeline that go before a prize. BuildPlaylist finds the group for an
 * effect id, and Playlist takes one of its sequences, by lot unless an index is given. Each file
 * of the sequence is either a movie itself or the id of a group from which LotSpecialEffect draws
 * one.
 */
#include "features/shop/gacha/GachaEffectSequence.h"

#include <numeric>

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Error.h"
#include "platform/core/ParseNumber.h"
#include "platform/frame/Random.h"

namespace Tovanel::UI::GachaEffectSequence {

size_t LotIndex(std::span<const int32_t> src) {
    const int64_t sum = std::accumulate(src.begin(), src.end(), int64_t(0));
    int64_t lot = sum > 0 ? Platform::Random::Range(int64_t(0), sum) : 0;
    // With weights 2, 3 and 5 a lot of 4 becomes 2 and then -1, which picks index 1.
    for (size_t i = 0; i < src.size(); ++i)
        if ((lot -= src[i]) < 0) return i;
    return 0;
}

std::optional<int32_t> SpecialEffectStrToInt(std::string_view src) {
    std::string digits(src);
    std::erase(digits, '_');
    return Platform::ParseNumber<int32_t>(digits);
}

std::optional<std::string> LotSpecialEffect(std::string_view src,
                                            const Data::GachaSpecialEffectTable& table) {
    const auto* const group = table.Find(SpecialEffectStrToInt(src).value_or(-1));
    if (!group) return std::nullopt;
    const size_t index = LotIndex(group->Weights);
    // The weights may outnumber the files, so the index is checked.
    return index < group->Files.size() ? std::optional(group->Files[index]) : std::nullopt;
}

Programme Playlist(const Data::GachaEffectSequenceTable::Group& sequenceGroup, std::optional<size_t> index,
                   const Data::GachaSpecialEffectTable& table) {
    if (!index) {
        std::vector<int32_t> weights;
        for (const auto& sequence : sequenceGroup.Sequences) weights.push_back(sequence.Weight);
        index = LotIndex(weights);
    }
    // Also catches a group without sequences, for which LotIndex returns 0.
    if (*index >= sequenceGroup.Sequences.size()) return {};
    const auto& sequence = sequenceGroup.Sequences[*index];
    Programme programme{{}, sequence.Rarity};
    for (size_t i = 0; i < sequence.Files.size(); ++i) {
        // Bit i marks file i: 5 is binary 101, so files 0 and 2 are drawn by lot.
        const bool isSpecial = (sequence.SpecialBits >> i % 32) & 1;
        if (const auto movie = isSpecial ? LotSpecialEffect(sequence.Files[i], table) : sequence.Files[i])
            programme.Movies.push_back(*movie);
    }
    return programme;
}

Programme BuildPlaylist(int32_t id, std::optional<size_t> index) {
    const Data::MasterDataTable& tables = Data::Master();
    const auto* const group = tables.GachaEffectSequenceTable->Find(id);
    return group ? Playlist(*group, index, *tables.GachaSpecialEffectTable) : Programme();
}

}
