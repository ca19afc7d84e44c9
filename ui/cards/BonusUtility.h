#pragma once

#include <map>
#include <span>
#include <vector>

#include "data/masterdata/Enchantments.h"
#include "data/masterdata/Weapons.h"

namespace Tovanel::UI {

struct BonusOrder;

// A passive that a weapon gains or loses with a level.
struct PassiveLevelUpInfo {
    // Change: gained in place of another.
    ENUM(LevelUpType, (Add, 0), (Remove, 1), (Change, 2), (Strengthen, 3));

    const Data::ExcelPassiveTable::Passive* Passive;
    LevelUpType Type;
};

// The passives of a weapon. It begins with its own; every later listing of one switches it on or off.
namespace BonusUtility {

using Weapon = Data::WeaponTable::Weapon;
using Passives = std::vector<const Data::ExcelPassiveTable::Passive*>;
inline constexpr int32_t EveryLevel = -1;

struct LevelPassives {
    int32_t Level;
    BonusUtility::Passives Passives;
};
struct LevelChanges {
    int32_t Level = 0;
    std::vector<PassiveLevelUpInfo> Infos;
};

// What is listed, up to a level.
std::vector<LevelPassives> FindLevelPassives(const Weapon& weaponMaster, int32_t level);
// By level. With `treatAsChange` a gain beside a loss is a Change.
std::map<int32_t, std::vector<PassiveLevelUpInfo>> GetPassiveLevelUpInfos(const Weapon& weaponMaster,
                                                                          bool treatAsChange);
// Those in force.
Passives FindCurrentLevelPassives(const Weapon& weaponMaster, int32_t level);
// Level 0 where nothing changes any more. With `treatAsChange` gains beside losses stand for both.
LevelChanges FindCurrentNextLevelPassives(const Weapon& weaponMaster, const Passives& currentPassives,
                                          int32_t level, bool treatAsChange);

}

namespace BonusOrderUtility {
inline constexpr int32_t OriginLevel = 1;
int32_t MaxLevel(const BonusOrder& order);
}

}
