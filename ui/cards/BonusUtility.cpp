/*
 * Works out which passives a weapon gains or loses by level, and the top level of a bonus order.
 * FindLevelPassives joins the weapon's own passives and its level-up rows into one list of steps.
 * GetPassiveLevelUpInfos and FindCurrentLevelPassives run through that list and treat a repeated
 * listing as a switch. FindCurrentNextLevelPassives reads the rows directly and compares one step
 * with the passives its caller hands in, which have to be those in force at the same level.
 */
#include "ui/cards/BonusUtility.h"

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Log.h"
#include "ui/cards/ItemOrders.h"

namespace Tovanel::UI {

namespace BonusUtility {

namespace {

using enum PassiveLevelUpInfo::LevelUpType;

const std::vector<Data::PassiveLevel>& LevelUps(const Weapon& weapon) {
    return Data::Master().PassiveLevelUpTable->Find(weapon.PassiveLevelUpType);
}

// An id without a row is logged and skipped, so the result can be shorter than the list of ids, or
// empty.
Passives PassivesOf(const Weapon& weapon, const Data::PassiveLevel& parameter) {
    Passives passives;
    for (const int32_t id : parameter.PassiveIds) {
        if (const auto* passive = Data::Master().ExcelPassiveTable->Find(id)) {
            passives.push_back(passive);
        } else {
            Log::Error(
                Format("ExcelPassiveLevelUpTable : {0} Lv{1} \nExcelPassiveTable        : {2}  "
                       "のデータがありません。",
                       weapon.PassiveLevelUpType, parameter.Level, id));
        }
    }
    return passives;
}

bool Has(const std::vector<PassiveLevelUpInfo>& infos, PassiveLevelUpInfo::LevelUpType type) {
    return std::ranges::find(infos, type, &PassiveLevelUpInfo::Type) != infos.end();
}

void TurnGainsIntoChanges(std::vector<PassiveLevelUpInfo>& infos) {
    for (PassiveLevelUpInfo& info : infos)
        if (info.Type == Add) info.Type = Change;
}

}

// The break relies on rows in rising order of level. With rows at 3, 5 and 8 and a level of 6, the
// weapon's own passives come first as level 1, then 3 and 5.
std::vector<LevelPassives> FindLevelPassives(const Weapon& weaponMaster, int32_t level) {
    std::vector<LevelPassives> listed;
    Passives own;
    for (const int32_t id : weaponMaster.PassiveEnchantIds)
        if (const auto* passive = Data::Master().ExcelPassiveTable->Find(id)) own.push_back(passive);
    if (!own.empty()) listed.push_back({1, std::move(own)});
    for (const Data::PassiveLevel& parameter : LevelUps(weaponMaster)) {
        if (level != EveryLevel && parameter.Level > level) break;
        listed.push_back({parameter.Level, PassivesOf(weaponMaster, parameter)});
    }
    return listed;
}

std::map<int32_t, std::vector<PassiveLevelUpInfo>> GetPassiveLevelUpInfos(const Weapon& weaponMaster,
                                                                          bool treatAsChange) {
    std::map<int32_t, std::vector<PassiveLevelUpInfo>> byLevel;
    std::map<int32_t, bool> isInForce;
    for (const auto& [level, passives] : FindLevelPassives(weaponMaster, EveryLevel)) {
        // A level that is listed twice gets the changes of both.
        std::vector<PassiveLevelUpInfo>& infos = byLevel[level];
        // Reads the state from before this step; the flips wait for the next loop. With A of its
        // own and A and B listed at level 5, A is a Remove and B an Add. With treatAsChange B
        // becomes a Change and A stays a Remove.
        for (const auto* passive : passives)
            infos.push_back({passive, isInForce[passive->ID] ? Remove : Add});
        for (const auto* passive : passives) isInForce[passive->ID] = !isInForce[passive->ID];
        if (treatAsChange && Has(infos, Remove)) TurnGainsIntoChanges(infos);
    }
    return byLevel;
}

Passives FindCurrentLevelPassives(const Weapon& weaponMaster, int32_t level) {
    // Also keeps EveryLevel, which is -1, from lifting the limit in the call below.
    if (level < 1) return {};
    Passives listed, inForce;
    for (const LevelPassives& step : FindLevelPassives(weaponMaster, level))
        listed.insert(listed.end(), step.Passives.begin(), step.Passives.end());
    // An odd number of listings means on: a passive listed at 1, 5 and 9 is off at level 5 and on
    // again at 9. The second count stops it from being entered twice.
    for (const auto* passive : listed)
        if (std::ranges::count(listed, passive) % 2 && !std::ranges::count(inForce, passive))
            inForce.push_back(passive);
    return inForce;
}

LevelChanges FindCurrentNextLevelPassives(const Weapon& weaponMaster, const Passives& currentPassives,
                                          int32_t level, bool treatAsChange) {
    for (const Data::PassiveLevel& parameter : LevelUps(weaponMaster)) {
        if (parameter.Level <= level || parameter.PassiveIds.empty()) continue;
        std::vector<PassiveLevelUpInfo> infos;
        for (const auto* passive : PassivesOf(weaponMaster, parameter))
            infos.push_back({passive, std::ranges::count(currentPassives, passive) ? Remove : Add});
        // Both kinds are needed, since a step with losses alone has to go on showing them. Here
        // the losses are dropped, while GetPassiveLevelUpInfos keeps them.
        if (treatAsChange && Has(infos, Add) && Has(infos, Remove)) {
            std::erase_if(infos, [](const PassiveLevelUpInfo& info) { return info.Type == Remove; });
            TurnGainsIntoChanges(infos);
        }
        return {parameter.Level, std::move(infos)};
    }
    return {};
}

}

// The first master that is set decides, in this order; with none set the answer is 1.
int32_t BonusOrderUtility::MaxLevel(const BonusOrder& order) {
    if (order.MasterRecipe) return order.MasterRecipe->MaxLevel;
    if (order.MasterMaterial) return order.MasterMaterial->MaxLevel;
    if (order.MasterWeapon) return order.MasterWeapon->MaxLevel;
    if (order.MasterAccessory) return order.MasterAccessory->MaxLevel;
    if (order.MasterArmor) return order.MasterArmor->MaxLevel;
    return order.MasterRelic ? order.MasterRelic->MaxLevel : OriginLevel;
}

}
