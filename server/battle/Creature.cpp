#include "server/battle/Creature.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <limits>
#include <utility>

#include "network/tcp/BattleFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "server/battle/Casts.h"
#include "server/battle/Enchantments.h"
#include "server/battle/Rules.h"
#include "server/battle/Skirmishes.h"
#include "server/content/Places.h"
#include "server/field/Realm.h"

namespace Server {

using Platform::Need;
using Platform::Clock::RealTime;
namespace Random = Platform::Random;

namespace {

constexpr int64_t CreaturesGroup = 2;
constexpr float Gap = 0.3f;  // that two keep between their bodies
// Sideways. Within half a target's width the game counts itself out of range.
constexpr float NearestApproach = 1.5f;
constexpr float FightWidth = 2.5f, BodyWidth = 1;        // to each side of a fight, and of a body
constexpr float FirstStep = 0.2f;                        // towards who begins a fight
constexpr int MostTries = 4;                             // for a free place to stroll to
constexpr double ThinkEvery = 0.25, FirstBlowAfter = 1;  // seconds

// Of one that acts by itself.
constexpr float Sight = 3, LongLeash = 12, ShortLeash = 6;  // metres
constexpr double ThreatTime = 1.5, PeaceTime = 20;          // seconds
constexpr int32_t Warnings = 3;
constexpr int64_t ThreatSkill = 20030;  // by its master id; it only shows

// Friends share a quest's creatures but not its progress: who still lacks some when the last has gone would
// have nothing left to win by.
void RenewForQuests(Area& area) {
    if (area.IsShared() || !area.Creatures.empty() ||
        std::ranges::any_of(*area.Spawns, [](const auto& spawn) { return spawn.Respawn.has_value(); }))
        return;
    area.IsPopulated = false;
    // Also for one who is still reading the story with which his quest begins.
    if (std::ranges::any_of(area.Heroes, [&area](const Hero* hero) {
            return hero->Quest && hero->Quest->Owns(area) && !hero->Quest->IsDecided;
        }))
        Populate(area);
}

}

Creature::Creature(Server::Area& area, const WorldPlan::Spawn& spawn, const GmclPosition& home)
    : Unit(area.Servers, area.Servers.Realm.NewId()),
      Spawn(spawn),
      Kind(Need(FirstWith(Plan().Creatures, &WorldPlan::Creature::Id, spawn.Id))),
      Row(Need(RowOf(Rows().CreatureTable, spawn.Id))),
      Home(home) {
    Area = &area;
    Hp = MaxHp = spawn.Hp.value_or(Kind.Hp);
    Place(home);
    Linger();
}

void Creature::Show(Hero& to) const {
    GmclAppearCreature shown{{Id, Row.Name, Row.Level, Position(), CreaturesGroup}, {}, Row.ID};
    for (const Data::Anima& anima : Kind.Animas) shown.Animas.push_back({anima.Element, anima.Count});
    const bool isBoss = Contains(Row.QuestTargetTags, "Boss");
    to.Tell(Game.Teleport->OnAppearCreatureNotification, Area->Id, shown,
            isBoss ? std::optional(Row.BattleCapacity) : std::nullopt);
    to.Tell(Game.Battle->OnStatusUpdateNotification, Id, Status());
    ShowEnchantments(*this, to);
    TellWalk(to);
}

void Creature::Calm() {
    _hpAtAttack.reset();
    if (!IsAlive()) return;
    if (CanAct()) Walk({Position(), Home}, float(Row.MoveSpeed));
    Linger();
    RestIn(PatienceTime);
}

float Creature::Leash() const { return IsUnanswered() ? ShortLeash : LongLeash; }

// Nobody who has something else to do.
bool Creature::Threatens(const Hero& hero) const {
    return CanAct() && Members.empty() && hero.IsAlive() && !hero.IsInvincible && !hero.Foe &&
           hero.HarvestPointId == 0 && Distance(Position(), hero.Position()) <= Sight;
}

void Creature::Notice(const Hero& hero) {
    if (Row.ActiveAiId == 0 || Spawn.Stays || RealTime() < _peacefulUntil || !Threatens(hero)) return;
    _peacefulUntil = RealTime() + PeaceTime;
    StepUp(hero);
    Execute(*this, CastOf(ThreatSkill, Id));
    _next.Start(Servers.Timers, ThreatTime, [this, id = hero.Id] { Attack(id); });
}

void Creature::Attack(int64_t heroId) {
    Linger();
    Hero* const hero = Area->FindHero(heroId);
    if (!hero || !Threatens(*hero)) return;
    if (JoinSkirmish(*hero, Id) != BattleGroupJoinRequestResult::Success) return;
    _hpAtAttack = Hp;
    _warnings = Warnings;
}

// As whoever has run from it does, but later: who has fallen may rise and go on.
void Creature::RestIn(double seconds) {
    _nextRest.Start(Servers.Timers, seconds, [this] {
        if (!IsAlive() || !Members.empty() || (_isFresh && Hp == MaxHp)) return;
        if (std::ranges::all_of(Area->Heroes, &Hero::IsAlive)) {
            _isFresh = true;
            Strikers.clear();
            Hp = std::min(MaxHp, Hp + RestOf(MaxHp));
            TellBattleStatus();
        }
        RestIn(RestEvery);
    });
}

void Creature::Linger() {
    const int32_t wait = Random::Range(Row.MovementWaitTimeMin, Row.MovementWaitTimeMax);
    _next.Start(Servers.Timers, std::max(wait / 1000.0, ThinkEvery), [this] { Stroll(); });
}

void Creature::Stroll() {
    const bool mayWalk = CanAct() && !Spawn.Stays && !IsWalking() && !Area->Heroes.empty();
    for (int tries = mayWalk ? MostTries : 0; tries > 0; --tries) {
        const glm::vec3 away = Random::InUnitSphere() * glm::vec3(1, 0, 1) * float(Row.MovementGridMax);
        const glm::vec3 to = glm::clamp(VectorOf(Home) + away, Plan().Ground.Min(), Plan().Ground.Max());
        if (OverlapAt(PositionAt(to)) > 0 || HidesSomebody(PositionAt(to), FightWidth)) continue;
        Walk({Position(), PositionAt(to)}, float(Row.MoveSpeed));
        break;
    }
    Linger();
}

void Creature::Engage() {
    _readyAt = std::max(_readyAt, RealTime() + FirstBlowAfter);
    StepUp(*Members.at(0));
    _next.Start(Servers.Timers, ThinkEvery, [this] { Fight(); });
}

// The games turn it only when it walks: without a step it would show its back to who has struck it.
void Creature::StepUp(const Hero& target) {
    const GmclPosition here = Position();
    const float aside = target.Position().X - here.X;
    if (!CanAct() || std::abs(aside) < FirstStep) return Stand();
    GmclPosition nearer = here;
    nearer.X += std::copysign(FirstStep, aside);
    Walk({here, nearer}, float(Row.CombatMoveSpeed));
}

void Creature::Fight() {
    _next.Start(Servers.Timers, ThinkEvery, [this] { Fight(); });
    Hero& target = *Members.at(0);
    if (!CanAct() || Charge || target.IsInvincible) return;

    const GmclPosition here = Position(), there = target.Position();
    const float range = Need(RowOf(Rows().SkillTable, Kind.Skill)).Range.x, halfWidth = float(Row.ScaleX) / 2;
    const bool reaches =
        std::abs(here.X - there.X) <= range + halfWidth && std::abs(here.Z - there.Z) <= range;
    const GmclPosition beside = PlaceBeside(there, range);
    // One that stopped as soon as it reaches would fight at the edge of the screen.
    const bool isOnItsWay = Distance(here, EndOfWay()) > Gap && Distance(here, beside) > Gap;
    // Nor does it flee before one that only runs past.
    const bool isTooNear = std::abs(here.X - target.EndOfWay().X) < NearestApproach - Gap;
    if (!reaches || isOnItsWay || isTooNear || CrowdingAt(here) > CrowdingAt(beside) + Gap / 2)
        return Walk({here, beside}, float(Row.CombatMoveSpeed));
    Stand();
    if (RealTime() < _readyAt) return;
    if (IsUnanswered() && _warnings-- == 0) return LeaveSkirmish(target);
    Strike(target);
}

// Whether it would stand between somebody, or so much to each side of his fight, and those who watch.
bool Creature::HidesSomebody(const GmclPosition& place, float fightWidth) const {
    return std::ranges::any_of(Area->Heroes, [&](const Hero* hero) {
        const GmclPosition there = hero->EndOfWay();
        return place.Z < there.Z + Gap && std::abs(place.X - there.X) < (hero->Foe ? fightWidth : BodyWidth);
    });
}

float Creature::CrowdingAt(const GmclPosition& place) const {
    return OverlapAt(place) + (HidesSomebody(place, BodyWidth) ? BodyWidth : 0);
}

float Creature::OverlapAt(const GmclPosition& place) const {
    float overlap = 0;
    for (const auto& other : Area->Creatures) {
        if (other.get() == this || !other->IsAlive()) continue;
        const float needed = float(Row.ScaleX + other->Row.ScaleX) / 2 + Gap;
        overlap = std::max(overlap, needed - Distance(place, other->EndOfWay()));
    }
    return overlap;
}

// On the side that it comes from: level with the target, or else behind whoever stands there, and only then
// before him, where it would hide him from his player.
GmclPosition Creature::PlaceBeside(const GmclPosition& target, float range) const {
    const float nearest = std::max(NearestApproach, float(Row.ScaleX) / 2 + 0.5f);
    const float aside = Position().X - target.X;
    GmclPosition level = target;
    level.X += std::copysign(std::clamp(std::abs(aside), nearest, std::max(nearest, range)), aside);

    const float lane = std::min(float(Row.ScaleX) + 2 * Gap, range - Gap);
    GmclPosition best = level;
    for (const float z : {level.Z + lane, level.Z - lane}) {
        const GmclPosition place{level.X, level.Y, z};
        if (z >= Plan().Ground.Min().z && z <= Plan().Ground.Max().z && CrowdingAt(place) < CrowdingAt(best))
            best = place;
    }
    return best;
}

Cast Creature::CastOf(int64_t skillId, int64_t targetId, int64_t attack) const {
    return {.CasterId = Id,
            .SkillId = skillId,
            .Skill = &Need(RowOf(Rows().SkillTable, skillId)),
            .TargetId = targetId,
            .Invoker = SkillInvoker::Unit,
            .InvokerId = Row.ID,
            .Strength = {
                .Attack = attack, .MagicAttack = attack, .DamageLimit = std::numeric_limits<int64_t>::max()}};
}

void Creature::Strike(const Hero& target) {
    const auto& heavy = Kind.Heavy;
    // The first heavy blow comes early: friends together may need no longer.
    const bool isFirst = std::exchange(_isFresh, false),
               isHeavy = heavy && (++_blows + heavy->Every / 2) % heavy->Every == 0;
    const double power = isHeavy ? heavy->Power : isFirst && !heavy ? FirstBlow : 1;
    const int64_t attack = std::llround(double(Spawn.Attack.value_or(Kind.Attack)) * power);
    const Cast blow = CastOf(isHeavy ? heavy->Skill : Kind.Skill, target.Id, attack);
    _readyAt = RealTime() + blow.Skill->DefaultCooldownMilliSeconds / 1000.0;
    if (isHeavy) Execute(*this, CastOf(heavy->Sign, Id));
    BeginCharge(*this, blow, isHeavy ? heavy->WindUp : Kind.WindUp);
}

void Creature::Vanish(double seconds) {
    _next.Start(Servers.Timers, seconds, [this] {
        Server::Area& area = *Area;
        EndSkirmish(*this);
        area.Tell(Game.Teleport->OnDisappearNotification, area.Id, Id);
        if (Spawn.Respawn)
            Servers.Timers.After(*Spawn.Respawn, area.Life,
                                 [&area, spawn = Spawn, home = Home] { Server::Spawn(area, spawn, home); });
        std::erase_if(area.Creatures, [this](const auto& creature) { return creature.get() == this; });
        RenewForQuests(area);
    });
}

Creature& Spawn(Area& area, const WorldPlan::Spawn& spawn, const GmclPosition& home) {
    Creature& creature = *area.Creatures.emplace_back(std::make_shared<Creature>(area, spawn, home));
    for (Hero* hero : area.Watchers()) creature.Show(*hero);
    return creature;
}

namespace {

// Nobody comes in the midst of the story with which a quest begins: the time counts from its end.
void SpawnLater(Area& area, const WorldPlan::Spawn& spawn, const GmclPosition& home, double seconds) {
    constexpr double Step = 0.5;
    area.Servers.Timers.After(Step, area.Life, [&area, &spawn, home, seconds] {
        const bool isTold = std::ranges::any_of(area.Heroes, [](const Hero* hero) {
            return hero->Quest && hero->Quest->Record.State == QuestState::FirstSkit;
        });
        const double left = isTold ? spawn.Delay : seconds - Step;
        if (left > 0) {
            SpawnLater(area, spawn, home, left);
        } else {
            Spawn(area, spawn, home);
        }
    });
}

}

void Populate(Area& area) {
    if (std::exchange(area.IsPopulated, true)) return;
    for (const WorldPlan::Spawn& spawn : *area.Spawns) {
        for (int32_t i = 0; i < spawn.Count; ++i) {
            const GmclPosition home = PositionAt(HomeOf(spawn, i), Angle::Left);
            if (spawn.Delay > 0) {
                SpawnLater(area, spawn, home, spawn.Delay);
            } else {
                Spawn(area, spawn, home);
            }
        }
    }
}

}
