/*
 * Takes the ways that games ask for and watches heroes as they go. Move checks a request and
 * answers it, and SetOff starts the walk behind the answer. Watch starts two rounds that renew
 * their own timers: Look deals with the leash of a fight, creatures that notice and places
 * reached, Rest with HP.
 */
#include "server/field/Movement.h"

#include <algorithm>
#include <cmath>

#include "network/tcp/FieldFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Creature.h"
#include "server/battle/Rules.h"
#include "server/battle/Skirmishes.h"
#include "server/quests/Deeds.h"

// The game finds its own ways, and is believed: the servers have no map of the ground.
namespace Server {

namespace {

constexpr double LookEvery = 0.2;  // seconds
constexpr float Haste = 1.3f;
constexpr float FarthestPoint = 10'000;
constexpr size_t MostCorners = 1000;

bool IsSane(const GmclPosition& point) {
    // A coordinate that is not a number fails too, as its comparison is false.
    return std::abs(point.X) < FarthestPoint && std::abs(point.Y) < FarthestPoint &&
           std::abs(point.Z) < FarthestPoint && Platform::IsKnown(point.Angle);
}

float SpeedOf(const Hero& hero) {
    return Parameters().DefaultCharacterMoveSpeed() * (hero.Has(EnchantEffect::MoveSpeed) ? Haste : 1);
}

void Look(Hero& hero, const GmclPosition& last) {
    const GmclPosition now = hero.Position();
    // Carries this position by value into the next look, as the start of the stretch walked by
    // then.
    hero.NextLook.Start(hero.Servers.Timers, LookEvery, [&hero, now] { Look(hero, now); });
    if (hero.Foe && Distance(now, hero.Foe->Home) > hero.Foe->Leash()) LeaveSkirmish(hero);
    // Who stands is left in peace: he may be reading, or away.
    if (hero.IsWalking()) {
        for (const auto& creature : hero.Area->Creatures) creature->Notice(hero);
    }
    if (Distance(last, now) > 0)
        Count(hero, {{.Kind = QuestEventTriggerKind::ReachPosition,
                      .Id = hero.Area->Plan.Id,
                      .From = VectorOf(last),
                      .To = VectorOf(now)}});
}

void Rest(Hero& hero) {
    // Renewed before the checks, so that a fight, death or full HP skips one rest and doesn't end
    // the round.
    hero.NextRest.Start(hero.Servers.Timers, RestEvery, [&hero] { Rest(hero); });
    if (hero.Foe || !hero.IsAlive() || hero.Hp == hero.MaxHp) return;
    hero.Hp = std::min(hero.MaxHp, hero.Hp + RestOf(hero.MaxHp));
    hero.TellBattleStatus();
}

void Move(Hero& hero, const GmclPosition& now, const std::vector<GmclPosition>& corners, MoveResult& result,
          float& speed, std::vector<GmclPosition>& way) {
    speed = SpeedOf(hero);
    // A refusal answers with where the servers have the hero; an accepted way starts from where
    // the game says it is.
    way = {hero.Position()};
    if (!hero.CanAct()) {
        result = MoveResult::NotMoveState;
    } else if (!IsSane(now) || corners.size() > MostCorners || !std::ranges::all_of(corners, IsSane)) {
        result = MoveResult::MovePathFailed;
    } else {
        way = {now};
        way.insert(way.end(), corners.begin(), corners.end());
        AfterAnswer([&hero, way] { SetOff(hero, way); });
    }
}

}

void SetOff(Hero& hero, const std::vector<GmclPosition>& way) {
    hero.Walk(way, SpeedOf(hero));
    // A way that sets nobody walking leaves a looping emotion on.
    if (hero.IsWalking()) hero.EmotionId = 0;
}

void Watch(Hero& hero) {
    // The first look starts and ends at the same position, so arriving counts as no movement.
    Look(hero, hero.Position());
    Rest(hero);
}

void AnswerMovement(Servers& servers) { servers.Game.Move->SendBeginMoveUnitRequest.Serve(Move); }

}
