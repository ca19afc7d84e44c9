/*
 * Picks the limits and icon paths that need a search through a row's lists, chosen by weapon level
 * or by race.
 */
#include "ui/cards/CardModels.h"

namespace Tovanel::UI {

// Searches from the back for the last entry already reached, so entries must stand in rising order
// of level. With limit 2 from level 1 and 3 from level 10, level 9 gives 2.
int32_t WeaponCardModel::GetDuplicateLimit(int32_t level) const {
    const auto& limits = WeaponStatus.WeaponDuplicateLimits;
    for (auto entry = limits.rbegin(); entry != limits.rend(); ++entry)
        if (entry->Level <= level) return entry->DuplicateLimit;
    return limits.empty() ? 1 : limits.front().DuplicateLimit;
}

// Entries that repeat the limit before them are passed over, since reaching them changes nothing.
std::optional<int32_t> WeaponCardModel::FindDuplicateLimitNextUpLevel(int32_t level) const {
    int32_t previous = 0;
    for (const auto& entry : WeaponStatus.WeaponDuplicateLimits) {
        if (entry.DuplicateLimit != previous && entry.Level > level) return entry.Level;
        previous = entry.DuplicateLimit;
    }
    return std::nullopt;
}

bool ArmorCardModel::IsSupport(Types::Race race) const {
    return std::ranges::any_of(ArmorDisplay.Items, [race](const Data::ItemModelData& item) {
        return item.Race == race && !item.IconPath.empty();
    });
}

std::string ArmorCardModel::GetIconPath(Types::Race race) const {
    const auto* const item = FirstWith(ArmorDisplay.Items, &Data::ItemModelData::Race, race);
    return item ? item->IconPath : "";
}

std::string AccessoryCardModel::GetIconPath(Types::Race race) const {
    // The first match wins, so a row for None hides those behind it.
    for (const auto& icon : AccessoryDisplay.Icons)
        if (icon.Race == race || icon.Race == Types::Race::None) return icon.IconPath;
    return {};
}

}
