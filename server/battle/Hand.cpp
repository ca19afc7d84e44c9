/*
 * Runs the cards and foods of a hero in battle as a cycle. Deal lays out the deck as filled slots
 * and a stock, Draw moves the front of the stock into an empty slot for MP, and UseSkill checks a
 * skill, takes its MP and lets it begin after the answer. Spend closes the round: the card goes to
 * the back of the stock, its cool-down starts and its anima is taken. The skill id given by Deal
 * stays with a card all the while and is how the other steps find it.
 */
#include "server/battle/Hand.h"

#include <algorithm>

#include "network/tcp/BattleFamilies.h"
#include "network/tcp/EconomyFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Casts.h"
#include "server/battle/Creature.h"
#include "server/battle/Enchantments.h"
#include "server/battle/Rules.h"
#include "server/battle/Skirmishes.h"
#include "server/belongings/Grants.h"
#include "server/belongings/Status.h"

namespace Server {

using Platform::Need;

namespace {

using Used = UseSkillRequestResult;

// A request that comes up to Grace too early still counts as in time, both for a skill's cool-down
// and for changing the hand.
constexpr int64_t Grace = 200, TrashEvery = 10'000;  // milliseconds

const Data::WeaponTable::Weapon& RowOfCard(const Hand::Card& card) {
    return Need(RowOf(Rows().WeaponTable, card.WeaponId));
}

// Finds only cards that lie in a slot, not those in the stock; null if there is none. The pointer
// goes into Slots and holds only until that is changed.
std::optional<Hand::Card>* SlotOf(Hand& hand, int64_t skillId) {
    const auto found =
        std::ranges::find_if(hand.Slots, [&](const auto& slot) { return slot && slot->SkillId == skillId; });
    return found == hand.Slots.end() ? nullptr : &*found;
}

// The slot itself remains, empty, and its card comes up again only after all that were in the
// stock before it. An empty slot is left as it is.
void PutBack(Hand& hand, std::optional<Hand::Card>& slot) {
    if (slot) hand.Stock.push_back(*slot);
    slot.reset();
}

// The index counts from 0, the slot's number from 1, and the skill's id from FirstFoodSkillId:
// index 2 is slot 3 with skill 103. FoodSkill stays unset where the character has no such food.
GmclFoodDeckSlot FoodSlot(const Hero& hero, size_t index) {
    GmclFoodDeckSlot slot{.SlotNumber = int32_t(index + 1)};
    if (const Food* food =
            FirstWith(hero.Character.Foods, &Food::MasterFoodId, hero.Character.FoodSlots[index])) {
        const int64_t left = Need(RowOf(Rows().ExcelFoodTable, food->MasterFoodId)).AvailableCount -
                             hero.Eaten.Of(food->MasterFoodId);
        slot.FoodSkill = {*food, FirstFoodSkillId + int64_t(index), int32_t(left)};
    }
    return slot;
}

// Without its skill where the id names nothing that is at hand.
Cast CastOf(Hero& hero, int64_t skillId) {
    const Character& character = hero.Character;
    Cast cast{.CasterId = hero.Id, .SkillId = skillId, .TargetId = hero.Id};
    // Food ids are told apart by range: with three slots, 101 to 103 are foods, and 104 falls
    // through to the cards, where it is found only if a card bears it.
    if (skillId >= FirstFoodSkillId && skillId - FirstFoodSkillId < std::ssize(character.FoodSlots)) {
        cast.Invoker = SkillInvoker::Food;
        cast.InvokerId = character.FoodSlots[size_t(skillId - FirstFoodSkillId)];
        if (const auto* food = RowOf(Rows().ExcelFoodTable, cast.InvokerId))
            cast.Skill = RowOf(Rows().SkillTable, food->SkillId);
        return cast;
    }
    const auto* slot = SlotOf(hero.Hand, skillId);
    // The plain blow and the main weapon's skill lie in no slot and so take the main weapon below.
    // Any other id without a slot is a card that isn't at hand.
    if (!slot && skillId != NormalSkillId && skillId != MainSkillId) return cast;
    const auto& weapon = RowOfCard(slot ? **slot : hero.Hand.Main);
    cast.Skill =
        RowOf(Rows().SkillTable, skillId == NormalSkillId ? weapon.NormalSkillId : weapon.FatalSkillId);
    cast.Invoker = SkillInvoker::Weapon;
    cast.InvokerId = weapon.ID;
    // Only a weapon's fatal skill grows with it; the plain blow keeps the level that a cast has
    // from the start.
    if (skillId != NormalSkillId) cast.Level = Need(character.FindWeapon(weapon.ID)).SkillLevel;
    // Reckoned with the weapon of the card, not with the main one.
    cast.Strength = StatusOf(character, character.JobId, weapon.ID).CappedUnitStatus;
    return cast;
}

// None where it can't be paid. A weapon of the job's speciality is free, as its card says.
std::optional<int32_t> MpFor(Hero& hero, const Cast& cast) {
    if (cast.Invoker != SkillInvoker::Weapon || cast.SkillId == NormalSkillId) return 0;
    const auto& weapon = Need(RowOf(Rows().WeaponTable, cast.InvokerId));
    if (Contains(hero.Character.CurrentJob().SpecialityWeapons, weapon.WeaponClass)) return 0;
    int32_t cost = cast.Skill->Cost;
    for (const auto& correction : CostCorrectionsOf(hero.Character)) {
        if (correction.WeaponClass == weapon.WeaponClass && correction.WeaponElement == weapon.Element)
            cost += correction.Amount;
    }
    if (cost > hero.Mp) return std::nullopt;
    // Corrections may bring the cost below 0, which must not give MP: 2 with -3 added is paid as
    // 0.
    return std::max(cost, 0);
}

// The food is paid for and counted at once, while its effect waits for the answer. If the payment
// fails, nothing is counted and nothing takes effect.
Used Eat(Hero& hero, const Cast& cast) {
    const Item food{ItemCategory::Food, cast.InvokerId};
    Grants grants(hero);
    // The order matters: FoodSkill is unset for a food that the character hasn't got, so it is
    // looked into only once CanPay has held.
    if (!grants.CanPay(food) ||
        FoodSlot(hero, size_t(cast.SkillId - FirstFoodSkillId)).FoodSkill->AvailableCount < 1)
        return Used::NotEnoughCost;
    if (!hero.Change([&] { grants.Pay(food); })) return Used::NotUsable;
    ++hero.Eaten[food.Id];
    AfterAnswer([&hero, cast] { Execute(hero, cast); });
    return Used::Success;
}

// All refusals come before the first change, so a refused draw costs nothing and leaves both ids
// as they were.
DrawWeaponSkillRequestResult Draw(Hero& hero, int64_t slotNumber, int64_t& weaponId, int64_t& skillId) {
    using enum DrawWeaponSkillRequestResult;
    Hand& hand = hero.Hand;
    if (slotNumber < 1 || slotNumber > std::ssize(hand.Slots)) return NotEnoughSlotCount;
    std::optional<Hand::Card>& slot = hand.Slots[size_t(slotNumber - 1)];
    if (slot) return NotEmptyDrawSlot;
    // The game tells whoever lacks MP, and the fallen may have enough.
    if (hand.Stock.empty() || !hero.Area || !hero.IsAlive()) return NotExistWeaponSkill;
    if (hero.Mp < Parameters().DrawCost()) return NotEnoughCost;

    hero.Mp -= Parameters().DrawCost();
    slot = hand.Stock.front();
    hand.Stock.pop_front();
    weaponId = slot->WeaponId;
    skillId = slot->SkillId;
    const auto& weapon = RowOfCard(*slot);
    int64_t& anima = hero.Animas[weapon.Element];
    // What goes beyond the most is lost: with a limit of 10, 9 and 2 more make 10.
    anima = std::min<int64_t>(anima + weapon.DrawAnimaCount, Parameters().MaxAnimaCount());
    if (hero.Quest) hero.Quest->HasDrawn = true;
    hero.TellBattleStatus();
    TellAnimas(hero);
    // Runs later than the draw, so the hero may have fallen in the meantime and is looked at
    // again.
    AfterAnswer([&hero, weaponId] {
        if (hero.IsAlive()) EnchantByPassives(hero, PassiveTiming::Draw, weaponId);
    });
    return Success;
}

// On success the result is left as it came in; readyAt is set in both cases, to the old time after
// a refusal and to the new one otherwise.
void Trash(Hero& hero, int64_t& readyAt, TrashWeaponSkillRequestResult& result) {
    Hand& hand = hero.Hand;
    if (Now() + Grace < hand.TrashReadyAt) {
        result = TrashWeaponSkillRequestResult::NotRecastEnd;
    } else {
        // Must come before the slots are emptied, for afterwards the charging card couldn't be
        // found among them. A charge of the main weapon goes on.
        if (hero.Charge && SlotOf(hand, hero.Charge->SkillId)) CancelCharge(hero);
        // The cards go to the stock in the order of their slots, and no new ones are dealt: each
        // slot has to be filled by a draw that costs MP.
        for (auto& slot : hand.Slots) PutBack(hand, slot);
        hand.TrashReadyAt = Now() + TrashEvery;
    }
    readyAt = hand.TrashReadyAt;
}

}

// Ids run on from the main weapon's: with three lead cards these get 3, 4 and 5, and the sub cards
// start at 6. The order of the deck is kept, so the first sub card is the first to be drawn.
GmclActiveDeck Deal(Hero& hero) {
    CancelCharge(hero);
    const Character& character = hero.Character;
    const WeaponDeck& deck = character.DeckOf(character.JobId);
    const auto weapon = [&](int64_t id) { return Need(character.FindWeapon(id)); };
    // Replaces the hand as a whole, and with it the cool-downs and the waiting time for a change
    // of cards that it held. That is why a running charge, which belongs to the old hand, is
    // cancelled above.
    Hand& hand = hero.Hand = {.Main = {deck.Main, MainSkillId}};
    GmclActiveDeck dealt{.DeckId = deck.Job,
                         .MainWeaponSlots = {{1, weapon(deck.Main), NormalSkillId, MainSkillId}},
                         .LeadDeckSlotCount = std::ssize(deck.Lead)};
    int64_t skillId = MainSkillId;
    for (const int64_t id : deck.Lead) {
        hand.Slots.push_back(Hand::Card{id, ++skillId});
        // Counted after the card has been added, so the slots are numbered from 1, as Draw expects
        // them.
        dealt.HandWeaponSlots.push_back({std::ssize(hand.Slots), weapon(id), skillId});
    }
    for (const int64_t id : deck.Sub) {
        hand.Stock.push_back({id, ++skillId});
        dealt.DeckStock.push_back({weapon(id), skillId});
    }
    return dealt;
}

// Nothing is taken until every check has passed. Foods turn off to Eat halfway, since they cost
// neither MP nor anima.
UseSkillRequestResult UseSkill(Hero& hero, int64_t skillId, int64_t targetId) {
    Cast cast = CastOf(hero, skillId);
    if (!cast.Skill) return Used::NotFindSkill;
    if (!hero.CanAct() || hero.IsInvincible || hero.Charge) return Used::NotUsable;
    const bool isAimed = cast.Skill->MainTarget == SkillMainTarget::Enemy;
    const Creature* target = hero.Area->FindCreature(targetId);
    if (isAimed && (!target || !target->IsAlive())) return Used::NotFindTarget;
    if (Now() + Grace < hero.Hand.ReadyAt[skillId]) return Used::NotRecastEnd;
    if (cast.Invoker == SkillInvoker::Food) return Eat(hero, cast);

    const std::optional<int32_t> mp = MpFor(hero, cast);
    const auto lacks = [&](const Data::Anima& anima) { return hero.Animas[anima.Element] < anima.Count; };
    // Anima is only looked at here; Spend takes it later, and by the skill's other list,
    // ConsumeAnimas.
    if (!mp || std::ranges::any_of(cast.Skill->RequireAnimas, lacks)) return Used::NotEnoughCost;
    if (isAimed) {
        // Nobody strikes from outside the fight.
        if (hero.Foe != target && JoinSkirmish(hero, targetId) != BattleGroupJoinRequestResult::Success)
            return Used::NotUsable;
        cast.TargetId = targetId;
    }
    cast.PaidMp = *mp;
    hero.Mp -= *mp;
    // The cast is copied, for the local one is gone when this runs. A plain blow strikes at once,
    // while a card or the main weapon's skill charges for ChargeTime first.
    AfterAnswer([&hero, cast] {
        if (cast.SkillId == NormalSkillId) {
            Execute(hero, cast);
        } else {
            BeginCharge(hero, cast, ChargeTime);
        }
    });
    return Used::Success;
}

// Finds no slot for the main weapon, a plain blow or a food, and then moves no card. The cool-down
// is kept by skill id, so a card that is soon drawn again may still have to wait.
void Spend(Hero& hero, const Cast& cast) {
    GameGate& game = hero.Game;
    if (auto* slot = SlotOf(hero.Hand, cast.SkillId)) PutBack(hero.Hand, *slot);
    if (cast.Invoker == SkillInvoker::Food)
        hero.Tell(game.Food->OnConsumeNotification, FoodSlot(hero, size_t(cast.SkillId - FirstFoodSkillId)));
    // The game has no cool-down of its own.
    const int64_t readyAt = hero.Hand.ReadyAt[cast.SkillId] = Now() + cast.Skill->DefaultCooldownMilliSeconds;
    hero.Tell(game.Skill->OnSkillRecastNotification, hero.Id, cast.SkillId, readyAt);
    for (const Data::Anima& anima : cast.Skill->ConsumeAnimas)
        hero.Animas[anima.Element] = std::max<int64_t>(0, hero.Animas[anima.Element] - anima.Count);
    if (!cast.Skill->ConsumeAnimas.empty()) TellAnimas(hero);
}

void TellAnimas(Hero& hero) {
    std::vector<GmclAnima> animas;
    for (const Element element : Platform::Values<Element>())
        animas.push_back({element, hero.Animas[element]});
    hero.Tell(hero.Game.Battle->OnAnimaStatusUpdateNotification, hero.Id, animas);
}

// Empty slots are sent as well, with their number but no skill.
void TellFoodDeck(Hero& hero) {
    GmclFoodDeck deck;
    for (size_t i = 0; i < hero.Character.FoodSlots.size(); ++i) deck.DeckSlots.push_back(FoodSlot(hero, i));
    hero.Tell(hero.Game.Food->OnDeckNotification, deck);
}

// The request for a skill has a plain number as its result, hence the cast; the other two take
// their enumerations as they are.
void AnswerHand(Servers& servers) {
    auto& skill = *servers.Game.Skill;
    skill.SendUseSkillRequest.Serve([](Hero& hero, int64_t skillId, int64_t targetId, int64_t& result) {
        result = int64_t(UseSkill(hero, skillId, targetId));
    });
    skill.SendDrawWeaponSkillRequest.Serve(
        [](Hero& hero, int64_t slotNumber, int64_t& weaponId, int64_t& skillId,
           DrawWeaponSkillRequestResult& result) { result = Draw(hero, slotNumber, weaponId, skillId); });
    skill.SendTrashWeaponSkillRequest.Serve(Trash);
}

}
