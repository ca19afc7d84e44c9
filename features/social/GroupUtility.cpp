/*
 * Turns profiles into list entries, picks entries by character id, and finds group icons in the
 * master data. ListOf makes new entries, while Intersect hands on the ones it was given, so a tick
 * set in its result shows in the source list too.
 */
#include "features/social/GroupUtility.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "ui/cards/RecordExtensions.h"

namespace Tovanel::UI {

namespace {

auto* IconRow(int32_t id) { return Data::Master().GroupIconTable->Find(id); }

}

CharacterList ListOf(const std::vector<Types::SimpleProfile>& profiles) {
    CharacterList list;
    for (const auto& profile : profiles)
        list.push_back(std::make_shared<SimpleProfilePlus>(SimpleProfilePlus{profile}));
    return list;
}

int32_t GroupUtility::DefaultGroupIconId() { return PartyGroupExt::MasterPartyIconId(); }

int32_t GroupUtility::NormalizeGroupIconId(int32_t src) { return IconRow(src) ? src : DefaultGroupIconId(); }

std::string GroupUtility::IconAddress(int64_t iconId) {
    const auto* const row = IconRow(int32_t(iconId));
    return row ? row->Icon : "";
}

CharacterList GroupUtility::Intersect(const CharacterList& src, const std::vector<int64_t>& characterIds) {
    CharacterList found;
    for (const int64_t id : characterIds) {
        // An id that `src` lacks is skipped, and one asked for twice is found twice. With entries
        // 1, 2, 3 in `src`, the ids 3, 9, 1 give 3 and 1.
        if (auto* const it = FirstWith(src, [](const auto& one) { return one->Simple.CharacterId; }, id))
            found.push_back(*it);
    }
    return found;
}

std::vector<int64_t> GroupUtility::IdsOf(const CharacterList& characters) {
    std::vector<int64_t> ids;
    for (const auto& character : characters) ids.push_back(character->Simple.CharacterId);
    return ids;
}

}
