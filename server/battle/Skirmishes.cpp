/*
 * Keeps account of who fights which creature. A hero's Foe and the creature's Members are two
 * sides of one bond and must change together, which joining, leaving and ending do here. Each
 * change is told to the area; the first to join gives the fight a new id and engages the creature,
 * and when the last one leaves it calms down.
 */
#include "server/battle/Skirmishes.h"

#include <utility>

#include "network/tcp/BattleFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Casts.h"
#include "server/battle/Creature.h"
#include "server/battle/Enchantments.h"
#include "server/field/Harvest.h"
#include "server/field/Realm.h"

namespace Server {

namespace {

GmclSkirmishInfo SkirmishOf(const Creature& creature) {
    GmclSkirmishInfo info{.SkirmishId = creature.SkirmishId,
                          .OwnerUnitId = creature.Id,
                          .Capacity = creature.Row.BattleCapacity,
                          .CurrentMemberCount = int32_t(creature.Members.size())};
    for (const Hero* member : creature.Members) info.CharacterIds.push_back(member->Id);
    return info;
}

// To be called after Members has changed: an empty list means that the fight is over, and it is
// then deleted under its last id.
void TellSkirmish(const Creature& creature) {
    auto& family = *creature.Game.BattleGroup;
    if (creature.Members.empty()) {
        creature.Area->Tell(family.OnDeleteNotification, Ids{creature.SkirmishId});
    } else {
        creature.Area->Tell(family.OnUpdateNotification, SkirmishOf(creature));
    }
}

// The caller has already turned the hero's Foe elsewhere. A blow that the creature is charging
// against the one who leaves is dropped, while one against another member goes on.
void Remove(Hero& hero, Creature& creature) {
    if (creature.Charge && creature.Charge->TargetId == hero.Id) CancelCharge(creature);
    std::erase(creature.Members, &hero);
    TellSkirmish(creature);
    if (creature.Members.empty()) creature.Calm();
}

}

BattleGroupJoinRequestResult JoinSkirmish(Hero& hero, int64_t creatureId) {
    using enum BattleGroupJoinRequestResult;
    Creature* creature = hero.Area ? hero.Area->FindCreature(creatureId) : nullptr;
    if (hero.IsInvincible) return SystemInvincible;
    // A hero without an area also ends here, as no creature was looked up for it; the next line
    // relies on that.
    if (!creature || !creature->IsAlive()) return NotFindTarget;
    if (!hero.IsAlive() || hero.Area->IsTown()) return CantStartBattle;
    if (hero.Foe == creature) {
        TellSkirmish(*creature);
        return AlreadyJoinBattleGroup;
    }
    // Asked after the present foe, so a member of a full fight isn't told that there is no room.
    if (std::ssize(creature->Members) >= creature->Row.BattleCapacity) return NotEnoughSpace;

    EndHarvest(hero);
    hero.EmotionId = 0;
    creature->Members.push_back(&hero);
    const bool isNew = creature->Members.size() == 1;
    if (isNew) creature->SkirmishId = hero.Servers.Realm.NewId();
    TellSkirmish(*creature);
    // Foe already names the new creature when the former is left. The passives of a battle's
    // beginning come only to one who had no foe, not on each change of target.
    if (Creature* former = std::exchange(hero.Foe, creature)) {
        Remove(hero, *former);
    } else {
        AfterAnswer([&hero] {
            if (hero.Foe) EnchantByPassives(hero, PassiveTiming::OnBattleStart, hero.Hand.Main.WeaponId);
        });
    }
    // Last, when the bond stands on both sides and any former foe has been left.
    if (isNew) creature->Engage();
    return Success;
}

void LeaveSkirmish(Hero& hero) {
    if (Creature* foe = std::exchange(hero.Foe, nullptr)) Remove(hero, *foe);
}

void EndSkirmish(Creature& creature) {
    // Without this, a creature that nobody fights would have its last fight deleted once more.
    if (creature.Members.empty()) return;
    // Members is empty before the telling, so the area hears of a deletion. Unlike Remove, this
    // doesn't calm the creature.
    for (Hero* member : std::exchange(creature.Members, {})) member->Foe = nullptr;
    TellSkirmish(creature);
}

void ShowSkirmishes(const Area& area, Hero& to) {
    std::vector<GmclSkirmishInfo> skirmishes;
    for (const auto& creature : area.Creatures) {
        if (!creature->Members.empty()) skirmishes.push_back(SkirmishOf(*creature));
    }
    // Sent even if there are no fights, as an empty list.
    to.Tell(to.Game.BattleGroup->OnSkirmishListNotification, skirmishes);
}

void AnswerSkirmishes(Servers& servers) {
    auto& family = *servers.Game.BattleGroup;
    family.SendJoinRequest.Serve([](Hero& hero, int64_t targetId, BattleGroupJoinRequestResult& result) {
        result = JoinSkirmish(hero, targetId);
    });
    family.SendLeaveRequest.Serve([](Hero& hero, BattleGroupLeaveRequestResult& result) {
        // Leaving without a foe changes nothing, and only the result tells of it.
        if (!hero.Foe) result = BattleGroupLeaveRequestResult::NotJoinBattleGroup;
        LeaveSkirmish(hero);
    });
}

}
