#pragma once

#include <optional>
#include <span>

#include "data/masterdata/Shops.h"

// Draws by lot what is shown before a prize.
namespace Tovanel::UI::GachaEffectSequence {

struct Programme {
    std::vector<std::string> Movies;
    // The address of the timeline that follows them, or empty.
    std::string Rarity;
};

// An index by its weight; 0 where nothing has any.
size_t LotIndex(std::span<const int32_t> src);

// Reads an id that is written with underscores.
std::optional<int32_t> SpecialEffectStrToInt(std::string_view src);
// None where the table lacks that id or its movie.
std::optional<std::string> LotSpecialEffect(std::string_view src, const Data::GachaSpecialEffectTable& table);

// Without an index the sequence is drawn by lot too. What the tables lack is left out.
Programme Playlist(const Data::GachaEffectSequenceTable::Group& sequenceGroup, std::optional<size_t> index,
                   const Data::GachaSpecialEffectTable& table);
Programme BuildPlaylist(int32_t id, std::optional<size_t> index = {});

}
