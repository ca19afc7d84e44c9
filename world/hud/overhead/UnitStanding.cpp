/*
 * Turns a unit's standing into what is shown over it: the kind of health bar, whether the name,
 * job, element, skill balloon or gauge appears, and the canvas order. The functions keep no state,
 * so callers have to ask again after a change. In several of them the order of the checks decides,
 * with the player first, then visibility, then the target.
 */
#include "world/hud/overhead/UnitStanding.h"

#include "data/util/Globals.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"

namespace World {

// Without a maximum the ratio is 0, which avoids a division by zero. It is not capped: 120 of 100
// gives 1.2.
float CalculateHpRate(int64_t hp, int64_t maxHp) { return maxHp < 1 ? 0 : float(double(hp) / double(maxHp)); }

HealthBarKind HealthBarKindOf(const UnitStanding& unit) {
    // Has to come first, because IsCharacter is also true for the player.
    if (unit.IsPlayer()) return HealthBarKind::Player;
    if (!unit.IsCharacter()) return HealthBarKind::Creature;
    return unit.IsPartyMember ? HealthBarKind::PartyMember : HealthBarKind::Character;
}

bool CheckShowHealthBarCondition(const UnitStanding& unit, float hpRate) {
    if (unit.IsPlayer()) return true;
    if (!unit.IsVisible) return false;
    if (unit.IsTargeted) return true;
    if (!unit.IsInCombat) return false;
    // Past this line the player is fighting and the unit fights outside the player's skirmish.
    if (!unit.IsPlayerInCombat || unit.HasPlayerSkirmishId) return true;
    // Somebody in another fight who could do with help.
    return unit.IsCharacter() && unit.PlayerSkirmish == MemberLimit::Open &&
           hpRate <= Data::Globals::EmergencyHpRatio;
}

bool CheckShowUnitNameCondition(const UnitStanding& unit) {
    if (unit.IsPlayer()) return true;
    if (!unit.IsVisible) return false;
    if (unit.IsTargeted) return true;
    if (unit.IsCharacter()) return !(unit.IsPlayerFighting() && unit.IsShutOut());
    // An untargeted creature needs peace on both sides: it must not be in combat, nor the player
    // in a skirmish.
    return !unit.IsPlayerFighting() && !unit.IsInCombat;
}

bool CheckShowCharacterJobCondition(const UnitStanding& unit, bool isJobIconSealed) {
    if (unit.IsPlayer()) return !isJobIconSealed;
    return unit.IsVisible && !(unit.IsPlayerFighting() && unit.IsShutOut());
}

bool CheckShowCreatureElementCondition(const UnitStanding& unit) {
    // Stricter than the name: the player's combat alone hides the element, even without a
    // skirmish.
    return unit.IsVisible && (unit.IsTargeted || (!unit.IsPlayerInCombat && !unit.IsInCombat));
}

bool CheckShowSkillBalloonCondition(const UnitStanding& unit) {
    if (unit.IsPlayer()) return true;
    if (!unit.IsVisible) return false;
    if (!unit.IsPlayerFighting() || unit.FightsBesidePlayer()) return true;
    return unit.IsInCombat && unit.PlayerSkirmish == MemberLimit::Open && unit.Kind != UnitKind::Creature;
}

bool CheckShowAnimaGaugeCondition(const UnitStanding& unit) {
    return unit.IsVisible && (!unit.IsPlayerInCombat || unit.FightsBesidePlayer());
}

int32_t SortOrderOf(const UnitStanding& unit, bool fightsBesidePlayer) {
    using enum HeadUpDisplaySortOrder::Value;
    if (unit.IsPlayer()) return Player;
    // The caller's flag decides, not the standing's own combat fields, so false gives the order
    // outside a fight at once.
    if (!fightsBesidePlayer) return unit.IsPartyMember ? PartyMember : Default;
    if (!unit.IsCharacter()) return InCombatUnit;
    return unit.IsPartyMember ? InCombatPartyMember : InCombatCharacter;
}

}
