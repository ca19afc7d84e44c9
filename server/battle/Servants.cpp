/*
 * Calls up a hero's servant, lets it strike the hero's foe at intervals and sends it away when its
 * time is over or another is called. Servants are entries in the hero's own list, each with a
 * timer for its end and one for its next blow. Their blows go through Execute like a hero's own
 * casts.
 */
#include "server/battle/Servants.h"

#include <utility>

#include "network/tcp/BattleFamilies.h"
#include "server/battle/Casts.h"
#include "server/battle/Creature.h"
#include "server/battle/Rules.h"
#include "server/belongings/Status.h"
#include "server/field/Realm.h"

namespace Server {

namespace {

std::vector<ServantInformation> ServantsOf(const Hero& owner) {
    std::vector<ServantInformation> servants;
    for (const Servant& servant : owner.Servants) servants.push_back({servant.Id, servant.Row->ID});
    return servants;
}

// Waits anew before it looks for a foe, so a servant with nothing to strike stays ready for the
// next fight. The cool-down is in milliseconds and the timer takes seconds: 2500 becomes 2.5.
void AwaitBlow(Hero& owner, Servant& servant) {
    const auto& skill = Platform::Need(RowOf(Rows().SkillTable, servant.Row->SkillId));
    servant.NextBlow.Start(owner.Servers.Timers, skill.DefaultCooldownMilliSeconds / 1000.0, [&] {
        AwaitBlow(owner, servant);
        if (!owner.Foe || !owner.Foe->IsAlive() || owner.IsInvincible) return;
        // Reckoned at each blow, so it follows what the owner has become since the summoning. Only
        // the two attacks are halved, 300 to 150; the limits stay the owner's.
        UnitStatus strength = StatusOf(owner.Character).CappedUnitStatus;
        strength.Attack /= ServantsShare;
        strength.MagicAttack /= ServantsShare;
        Execute(owner, {.CasterId = servant.Id,
                        .SkillId = skill.ID,
                        .Skill = &skill,
                        .TargetId = owner.Foe->Id,
                        .Invoker = SkillInvoker::Servant,
                        .InvokerId = servant.Row->ID,
                        .Strength = strength});
    });
}

}

void Summon(Hero& hero, int64_t masterSkillId) {
    const WorldPlan::Summon* summon = FirstWith(Plan().Summons, &WorldPlan::Summon::Skill, masterSkillId);
    if (!summon) return;
    // Before the new one is added, so that the list told below holds it alone.
    DismissServants(hero);
    Servant& servant = hero.Servants.emplace_back(hero.Servers.Realm.NewId(),
                                                  RowOf(Rows().ExcelServantTable, summon->Servant));
    servant.End.Start(hero.Servers.Timers, double(servant.Row->AliveTime) / 1000,
                      [&hero] { DismissServants(hero); });
    AwaitBlow(hero, servant);
    hero.TellAround(hero.Game.Summon->OnSummonNotification, hero.Id, hero.Id, ServantsOf(hero));
}

// The list is emptied first, and the farewells go through what it held. A hero with servants must
// still be in its area here, since each farewell names it.
void DismissServants(Hero& hero) {
    for (const Servant& servant : std::exchange(hero.Servants, {}))
        hero.TellAround(hero.Game.Summon->OnDisappearSummonNotification, hero.Area->Id, hero.Id, servant.Id);
}

void ShowServants(const Hero& owner, Hero& to) {
    if (!owner.Servants.empty())
        to.Tell(to.Game.Summon->OnAppearSummonNotification, owner.Area->Id, owner.Id, ServantsOf(owner));
}

}
