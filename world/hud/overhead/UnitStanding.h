#pragma once

#include <cstdint>

#include "platform/core/Enum.h"
#include "world/ecs/components/UnitKind.h"

// What floats over a unit follows from how it stands to the player.
namespace World {

ENUM(HealthBarKind, (Character, 0), (Player, 1), (Creature, 2), (PartyMember, 3));

// How many the player's skirmish takes.
enum class MemberLimit { NoSkirmish, Open, Limited };

struct UnitStanding {
    UnitKind::Value Kind = UnitKind::Creature;
    bool IsVisible = true;
    bool IsTargeted = false;
    bool IsPartyMember = false;
    bool IsInCombat = false;
    bool IsPlayerInCombat = false;
    bool HasPlayerSkirmishId = false;
    MemberLimit PlayerSkirmish = MemberLimit::NoSkirmish;

    bool IsPlayer() const { return Kind == UnitKind::Player; }
    bool IsCharacter() const { return Kind == UnitKind::Character || IsPlayer(); }
    bool IsPlayerFighting() const { return IsPlayerInCombat && PlayerSkirmish != MemberLimit::NoSkirmish; }
    bool FightsBesidePlayer() const { return IsPlayerInCombat && IsInCombat && HasPlayerSkirmishId; }
    // It fights elsewhere, and the player's skirmish is not open to all.
    bool IsShutOut() const {
        return PlayerSkirmish == MemberLimit::Limited && IsInCombat && !HasPlayerSkirmishId;
    }
};

float CalculateHpRate(int64_t hp, int64_t maxHp);
HealthBarKind HealthBarKindOf(const UnitStanding& unit);

bool CheckShowHealthBarCondition(const UnitStanding& unit, float hpRate);
bool CheckShowUnitNameCondition(const UnitStanding& unit);
bool CheckShowCharacterJobCondition(const UnitStanding& unit, bool isJobIconSealed);
bool CheckShowCreatureElementCondition(const UnitStanding& unit);
bool CheckShowSkillBalloonCondition(const UnitStanding& unit);
// True for a creature that holds any.
bool CheckShowAnimaGaugeCondition(const UnitStanding& unit);

// The order of its docker's canvas, unless it is the target.
int32_t SortOrderOf(const UnitStanding& unit, bool fightsBesidePlayer);

}
