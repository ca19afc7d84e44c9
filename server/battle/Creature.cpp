#include "server/battle/Creature.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <limits>

#include "network/tcp/BattleFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "server/battle/Casts.h"
#include "server/battle/Enchantments.h"
#include "server/battle/Skirmishes.h"
#include "server/field/Realm.h"

namespace Server {

using Platform::Need;
using Platform::Clock::RealTime;
namespace Random = Platform::Random;

namespace {

constexpr int64_t CreaturesGroup = 2;
constexpr float Spacing = 2;  // between those of one spawn
// Sideways. Within half a target's width the game counts itself out of range.
constexpr float NearestApproach = 1.5f;
constexpr double ThinkEvery = 0.25, FirstBlowAfter = 1, WindUp = 0.5;  // seconds

}

Creature::Creature(Server::Area& area, const WorldPlan::Spawn& spawn, const GmclPosition& home)
    : Unit(area.Servers, area.Servers.Realm.NewId()),
      Spawn(spawn),
      Kind(Need(With(Plan().Creatures, &WorldPlan::Creature::Id, spawn.Id))),
      Row(Need(RowOf(Rows().CreatureTable, spawn.Id))),
      Home(home) {
    Area = &area;
    Hp = MaxHp = spawn.Hp.value_or(Kind.Hp);
    Place(home);
    Calm();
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
    if (!IsAlive()) return;
    if (CanAct() && Distance(Position(), Home) > float(Row.MovementGridMax))
        Walk({Position(), Home}, float(Row.MoveSpeed));
    const int32_t wait = Random::Range(Row.MovementWaitTimeMin, Row.MovementWaitTimeMax);
    _next.Start(Servers.Timers, std::max(wait / 1000.0, ThinkEvery), [this] { Stroll(); });
}

void Creature::Stroll() {
    if (CanAct() && !Spawn.Stays && !IsWalking() && !Area->Heroes.empty()) {
        const glm::vec3 away = Random::InUnitSphere() * glm::vec3(1, 0, 1) * float(Row.MovementGridMax);
        const glm::vec3 to = glm::clamp(VectorOf(Home) + away, Plan().Ground.Min(), Plan().Ground.Max());
        Walk({Position(), PositionAt(to)}, float(Row.MoveSpeed));
    }
    Calm();
}

void Creature::Engage() {
    _readyAt = RealTime() + FirstBlowAfter;
    Stand();
    _next.Start(Servers.Timers, ThinkEvery, [this] { Fight(); });
}

void Creature::Fight() {
    _next.Start(Servers.Timers, ThinkEvery, [this] { Fight(); });
    const Hero& target = *Members.at(0);
    if (!CanAct() || Charge || target.IsInvincible) return;

    const GmclPosition here = Position(), there = target.Position();
    const float range = Need(RowOf(Rows().SkillTable, Kind.Skill)).Range.x, halfWidth = float(Row.ScaleX) / 2;
    const float nearest = std::max(NearestApproach, halfWidth + 0.5f);
    const float aside = std::abs(here.X - there.X);
    if (aside > range + halfWidth || std::abs(here.Z - there.Z) > range) {
        GmclPosition beside = there;
        beside.X += std::copysign(std::clamp(aside, nearest, std::max(nearest, range)), here.X - there.X);
        return Walk({here, beside}, float(Row.CombatMoveSpeed));
    }
    Stand();
    if (RealTime() >= _readyAt) Strike(target);
}

void Creature::Strike(const Hero& target) {
    const auto& skill = Need(RowOf(Rows().SkillTable, Kind.Skill));
    const int64_t attack = Spawn.Attack.value_or(Kind.Attack);
    _readyAt = RealTime() + skill.DefaultCooldownMilliSeconds / 1000.0;
    BeginCharge(*this,
                {.CasterId = Id,
                 .SkillId = skill.ID,
                 .Skill = &skill,
                 .TargetId = target.Id,
                 .Invoker = SkillInvoker::Unit,
                 .InvokerId = Row.ID,
                 .Strength = {.Attack = attack,
                              .MagicAttack = attack,
                              .DamageLimit = std::numeric_limits<int64_t>::max()}},
                WindUp);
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
    });
}

Creature& Spawn(Area& area, const WorldPlan::Spawn& spawn, const GmclPosition& home) {
    Creature& creature = *area.Creatures.emplace_back(std::make_shared<Creature>(area, spawn, home));
    for (Hero* hero : area.Heroes) creature.Show(*hero);
    return creature;
}

void Populate(Area& area) {
    if (std::exchange(area.IsPopulated, true)) return;
    for (const WorldPlan::Spawn& spawn : *area.Spawns) {
        for (int32_t i = 0; i < spawn.Count; ++i) {
            const GmclPosition home = PositionAt(spawn.At + glm::vec3(Spacing * float(i), 0, 0), Angle::Left);
            const auto come = [&area, &spawn, home] { Spawn(area, spawn, home); };
            spawn.Delay > 0 ? area.Servers.Timers.After(spawn.Delay, area.Life, come) : come();
        }
    }
}

}
