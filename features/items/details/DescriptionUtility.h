#pragma once

#include "ui/cards/BonusUtility.h"
#include "ui/cards/ItemOrders.h"

namespace Tovanel::UI {

// A passive of something worn, with all the jobs for which it stands alike.
struct BonusContentGroup {
    const Data::AvatarPassiveTable::AvatarPassiveDuplicateRecord* DuplicateRecord;
    int32_t DuplicateCount;
    // What becomes of it at NextLevel.
    std::optional<PassiveLevelUpInfo::LevelUpType> LevelUpType;
    int32_t NextLevel;
    bool Released;
    std::vector<int32_t> JobIds = {};

    bool operator==(const BonusContentGroup&) const = default;
};

// Which bonuses an item has.
namespace DescriptionUtility {

// Empty where the item has none.
std::string GetCollectionBonusType(const BonusOrder& order);
std::string GetCollectionBonusLimitType(const BonusOrder& order);
std::string GetPassiveEnchantType(const BonusOrder& order);

// Whether the window of bonuses, or that of a skill's enchantments, has anything to show.
bool ExistViewBonus(const BonusOrder& order);
bool ExistViewEnchant(const Data::SkillTable::Skill& masterSkill);

// The entries at which the limit rises.
using DuplicateLimits = std::vector<Data::WeaponTable::WeaponDuplicateLimit>;
DuplicateLimits DistinctWeaponDuplicateLimit(const DuplicateLimits& duplicates);

// Those that it has at this level, and those that its next step brings.
std::vector<BonusContentGroup> GroupAvatarPassives(const Data::AvatarPassiveTable& table,
                                                   const std::string& passiveEnchantType, int32_t level);

}

}
