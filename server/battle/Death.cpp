#include "server/battle/Death.h"

#include <algorithm>
#include <utility>

#include "network/tcp/BattleFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "server/battle/Casts.h"
#include "server/battle/Creature.h"
#include "server/battle/Enchantments.h"
#include "server/battle/Rules.h"
#include "server/battle/Servants.h"
#include "server/battle/Skirmishes.h"
#include "server/belongings/Grants.h"
#include "server/field/Harvest.h"
#include "server/quests/Deeds.h"

namespace Server {

// What is left of a creature.
struct Prey {
    int64_t Id = 0, MasterId = 0;
    GmclPosition At;
    int64_t Exp = 0;
    std::vector<Item> Drops;
};

namespace {

// The row whose icon stands for what is not told yet.
constexpr int64_t QuestionIcon = 2;

// A weapon is a surprise until it has reached the bag.
GmclDropItem BoxOf(const Item& item) {
    const auto* box =
        FirstWith(Rows().TreasureBoxInfoTable->items, &Data::TreasureBoxInfoTable::TreasureBoxInfo::Rarity,
                  DropTreasureBoxRarity(RarityOf(item)));
    const auto icon =
        item.Category == ItemCategory::Weapon ? std::optional(QuestionIcon) : std::optional<int64_t>();
    return {box ? box->ID : 0, icon, item.Category, item.Id, item.Amount};
}

GmclDropExperience BallOf(int64_t experience) {
    using Ball = DropExperienceBallRarity;
    using Amount = DropExperienceAmountRarity;
    constexpr std::tuple<int64_t, Ball, Amount> kinds[] = {{600, Ball::Rainbow, Amount::Rainbow},
                                                           {400, Ball::Gold, Amount::Gold},
                                                           {150, Ball::Silver, Amount::Silver},
                                                           {80, Ball::Green, Amount::Common},
                                                           {0, Ball::Blue, Amount::Common}};
    for (const auto& [least, ball, amount] : kinds) {
        if (experience >= least) return {ball, experience, amount};
    }
    return {};
}

void Reward(Hero& hero, const Prey& prey) {
    std::vector<Item> items{{ItemCategory::Exp, 0, prey.Exp}};
    std::vector<GmclDropItem> boxes;
    std::vector<Deed> deeds{{QuestEventTriggerKind::KillCreature, prey.MasterId}};
    for (const Item& drop : prey.Drops) {
        if (!Roll(drop.Percent)) continue;
        // It was lost once, and is found once.
        if (drop.Category == ItemCategory::SpecialItem && !Progress(hero, {Obtaining(drop)}).IsAny())
            continue;
        items.push_back(drop);
        deeds.push_back(Obtaining(drop));
        // The game has no box for these.
        if (drop.Category != ItemCategory::ExperienceMaterial) boxes.push_back(BoxOf(drop));
    }
    Grants grants(hero);
    Progress progress(hero, deeds);
    int64_t experience = 0;
    if (!hero.Change([&] {
            experience = prey.Exp - grants.Grant(ObtainedReason::BattleDrop, items)[0].Lost;
            progress.Save();
        }))
        return;
    // The gauge adds the balls up by itself, so they hold just what the job has gained.
    const auto balls = experience > 0 ? std::vector{BallOf(experience)} : std::vector<GmclDropExperience>();
    hero.Tell(hero.Game.Creature->OnCreatureDropNotification, prey.Id, prey.MasterId, prey.At, boxes, balls,
              std::vector{grants.SetOf(ObtainedReason::BattleDrop)});
    grants.Tell(hero);
    progress.Tell();
}

void Fall(Hero& hero) {
    // With his last blow he may have won the quest, and stands again.
    Collect(hero);
    if (hero.IsAlive()) return;
    LeaveSkirmish(hero);
    EndHarvest(hero);
    DismissServants(hero);
    hero.EmotionId = 0;
    if (hero.Quest && hero.Quest->IsInPlay()) {
        // The game offers to continue, also after another start, where a lesson begins anew.
        if (!hero.Character.IsInTutorial()) (void)hero.Change([&] { hero.Character.HasFallen = true; });
    } else {
        hero.Revival.Start(hero.Servers.Timers, ReviveAfter, [&hero] { Revive(hero); });
    }
    Count(hero, {{QuestEventTriggerKind::Death}});
}

}

bool HoldsOut(Unit& unit, const Hero* by) {
    const Creature* const creature = unit.AsCreature();
    return creature && creature->Spawn.UntilDraw && by && by->Character.IsInTutorial() && by->Quest &&
           !by->Quest->HasDrawn;
}

void ChangeHp(Unit& unit, int64_t change, const Hero* by) {
    Creature* const creature = unit.AsCreature();
    if (creature && by && change < 0 && !Contains(creature->Strikers, by->Id))
        creature->Strikers.push_back(by->Id);
    const int64_t least = HoldsOut(unit, by) ? 1 : 0;
    unit.Hp = std::clamp(unit.Hp + change, least, unit.MaxHp);
}

void Die(Unit& unit, Hero* killer, double showTime) {
    unit.Stand();
    unit.Area->Tell(unit.Game.Battle->OnDyingNotification, unit.Id);
    CancelChargesAround(unit);
    EndEnchantments(unit);
    if (Hero* hero = unit.AsHero()) return Fall(*hero);

    Creature& creature = *unit.AsCreature();
    // Who has struck it has his share also if he lies on the ground by now, or has turned to another.
    std::vector<Hero*> winners = creature.Members;
    for (Hero* hero : creature.Area->Heroes) {
        if (Contains(creature.Strikers, hero->Id) && !Contains(winners, hero)) winners.push_back(hero);
    }
    if (killer && !Contains(winners, killer)) winners.push_back(killer);
    const Prey prey{creature.Id, creature.Row.ID, creature.Position(), creature.Kind.Exp,
                    creature.Spawn.Drops.value_or(creature.Kind.Drops)};
    for (Hero* winner : winners) {
        if (showTime <= 0) {
            Reward(*winner, prey);
            continue;
        }
        // Nobody is told of a victory before he has seen the blow.
        const auto& own = winner->Preys.emplace_back(std::make_shared<const Prey>(prey));
        creature.Servers.Timers.After(showTime, own, [winner, prey = own.get()] {
            std::erase_if(winner->Preys, [&](const auto& other) { return other.get() == prey; });
            Reward(*winner, *prey);
        });
    }
    creature.Vanish(showTime);
}

void Collect(Hero& hero) {
    for (const auto& prey : std::exchange(hero.Preys, {})) Reward(hero, *prey);
}

void LieDown(Hero& hero) {
    hero.Hp = 0;
    hero.TellBattleStatus();
    hero.Area->Tell(hero.Game.Battle->OnDyingNotification, hero.Id);
}

void Revive(Hero& hero) {
    hero.Revival.Stop();
    if (hero.Character.HasFallen) (void)hero.Change([&] { hero.Character.HasFallen = false; });
    hero.Hp = hero.MaxHp;
    hero.TellAround(hero.Game.Battle->OnReviveNotification, hero.Id, hero.Position(), hero.Status());
}

}
