/*
 * Pays prices and adds items to a character and its account, and notes what each reason brought
 * for the game to show. The constructor remembers balance, level, status and passives, so a Grants
 * has to be made before anything changes. Pay and Grant then work on the live records, within the
 * caller's change, and Tell compares the present state with the remembered one once that change is
 * saved. Items that find no place are counted as lost, and surplus weapons are replaced with
 * materials.
 */
#include "server/belongings/Grants.h"

#include <algorithm>
#include <iterator>

#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/EconomyFamilies.h"
#include "platform/system/Json.h"
#include "server/belongings/Decks.h"
#include "server/belongings/Growth.h"
#include "server/belongings/Status.h"
#include "server/content/Menus.h"
#include "server/field/Hero.h"

namespace Server {

using Platform::Need;

namespace {

// Paid and free points together; Pay decides which of them go first.
int64_t BalanceOf(const Account& account) { return account.Wallet.HardPoint + account.Wallet.SoftPoint; }

// Nothing at all for an amount of 0, so an outcome without loss has no lost part.
std::optional<DistributableObject> PartOf(Item item, int64_t amount) {
    item.Amount = amount;
    return amount > 0 ? std::optional(Distributable(item)) : std::nullopt;
}

// Changes the bag's record of that master id, which is made where there is none, and notes it in a list of
// the set: once, with the record as it was before all changes.
template <class Record, class Obtained>
Obtained& Change(std::vector<Record>& bag, int64_t Record::* masterId, int64_t id,
                 std::vector<Obtained>& noted, std::optional<Record> Obtained::* before,
                 Record Obtained::* after, auto change) {
    Record* record = FirstWith(bag, masterId, id);
    // Entries are found by the master id in their after record, which is filled in before this
    // function returns.
    auto entry = std::ranges::find(noted, id, [&](const Obtained& it) { return it.*after.*masterId; });
    if (entry == noted.end()) {
        entry = noted.emplace(entry);
        // Without a record the before part stays empty, which marks the item as new.
        if (record) (*entry).*before = *record;
    }
    if (!record) {
        record = &bag.emplace_back();
        record->*masterId = id;
        // Records with an Id of their own get the master id for it; the food slots are looked up
        // by that Id.
        if constexpr (requires { record->Id; }) record->Id = id;
        if constexpr (requires { record->ObtainedAt; }) record->ObtainedAt = Now();
    }
    if constexpr (requires { record->LastObtainedAt; }) record->LastObtainedAt = Now();
    // Runs on the record in the bag, so whatever it calls sees the change at once. It must not add
    // to the same bag, as that could move the record.
    change(*record);
    (*entry).*after = *record;
    // The reference is into the noted list and is good only until that list grows.
    return *entry;
}

// The first unit gives level 1, each further one is a step. Answers with those that came too late for that.
int64_t Grow(auto& record, const auto* row, int64_t units) {
    // From level 0, 3 units set level 1 and then make two steps, leaving 0. A record already at
    // the last level takes none, and all 3 come back.
    const int64_t last = LastLevel(Need(row).GrowthType);
    for (; units > 0 && record.Level < last; --units) {
        if (record.Level == 0) {
            record.Level = 1;
        } else {
            Step(record.Level, record.ExperiencePoint, row->ObtainedExperiencePoint, row->GrowthType);
        }
    }
    return units;
}

// Answers with what does not fit.
int64_t Stack(int64_t& amount, int64_t more, const char* limit) {
    // With a limit of 100, 95 held and 10 more, 5 are taken and 5 come back. If more than the
    // limit is held, the lower bound of 0 keeps the surplus from being taken away. The amount to
    // add must not be negative, or the bounds would be reversed.
    const int64_t taken = std::clamp<int64_t>(Parameters().GetInt(limit) - amount, 0, more);
    amount += taken;
    return more - taken;
}

// Both lists must be sorted in ascending order, as set_difference requires: {1, 3, 5} without {3}
// is {1, 5}.
Ids Without(const Ids& these, const Ids& those) {
    Ids left;
    std::ranges::set_difference(these, those, std::back_inserter(left));
    return left;
}

}

// The two parts add up to the amount granted: of 10 with 4 lost, 6 are obtained.
std::optional<DistributableObject> Outcome::ObtainedPart() const { return PartOf(Item, Item.Amount - Lost); }
std::optional<DistributableObject> Outcome::LostPart() const { return PartOf(Item, Lost); }
std::optional<DistributableObject> Outcome::Replacement() const {
    return Replaced ? PartOf(*Replaced, Replaced->Amount) : std::nullopt;
}

Grants::Grants(Hero& hero) : Grants(hero.Account, hero.Character, hero.Servers.Menus) {}

Grants::Grants(Account& account, Character& character, const Menus& menus)
    : _account(account),
      _character(character),
      _menus(menus),
      _balance(BalanceOf(account)),
      _level(character.CurrentJob().Level),
      _status(StatusOf(character)),
      _passives(AvatarPassivesOf(character, character.JobId)) {
    // Kept for each job, since one item may bring passives to several. A job added later has no
    // entry here, and PassiveChanges passes over it.
    for (const Job& job : character.Jobs)
        _duplicates[job.MasterJobId] = AvatarDuplicatesOf(character, job.MasterJobId);
}

// Points into the live bag, so that Pay can subtract through it. The pointer must not be kept
// while the bag may grow. Null means that there is no such stack or that the category is not
// counted in amounts; Held makes 0 of both.
int64_t* Grants::AmountOf(const Item& item) const {
    const auto in = [&](auto& bag, auto masterId) {
        auto* stack = FirstWith(bag, masterId, item.Id);
        return stack ? &stack->Amount : nullptr;
    };
    switch (item.Category) {
        case ItemCategory::GuildCoin:
            return &_character.GuildCoins;
        case ItemCategory::Ticket:
            return in(_character.Tickets, &Ticket::MasterTicketId);
        case ItemCategory::Food:
            return in(_character.Foods, &Food::MasterFoodId);
        case ItemCategory::FoodMaterial:
            return in(_character.FoodMaterials, &FoodMaterial::MasterFoodMaterialId);
        case ItemCategory::ExperienceMaterial:
            return in(_character.ExperienceMaterials, &ExperienceMaterial::MasterExperienceMaterialId);
        default:
            return nullptr;
    }
}

int64_t Grants::Held(const Item& item) const {
    // This one lies in the account's wallet and not in a bag of the character.
    if (item.Category == ItemCategory::RozizIvuvo) return BalanceOf(_account);
    const int64_t* amount = AmountOf(item);
    return amount ? *amount : 0;
}

void Grants::Pay(const Item& price) {
    // Callers ask CanPay first to refuse an order; getting here without the means is an error and
    // changes nothing.
    if (!CanPay(price)) throw Platform::InvalidOperation("This can't be paid: " + Platform::ToJson(price));
    if (price.Category == ItemCategory::RozizIvuvo) {
        // Free points go first: a price of 100 with 30 free takes those 30 and 70 of the others.
        const int64_t free = std::min(price.Amount, _account.Wallet.SoftPoint);
        _account.Wallet.SoftPoint -= free;
        _account.Wallet.HardPoint -= price.Amount - free;
    } else if (int64_t* amount = AmountOf(price)) {
        *amount -= price.Amount;
    }
}

// One set for each reason, made when it is first asked for. Asking is thus enough to make Tell
// send a result, even if the set stays empty.
ObtainedItemSet& Grants::SetOf(ObtainedReason reason) {
    ObtainedItemSet* set = FirstWith(_sets, &ObtainedItemSet::ObtainedReason, reason);
    return set ? *set : _sets.emplace_back(ObtainedItemSet{.ObtainedReason = reason});
}

// Answers with one outcome for each item, in the same order. Replacements and level rewards are
// granted as well, under reasons of their own, but their outcomes are not among those returned.
std::vector<Outcome> Grants::Grant(ObtainedReason reason, const std::vector<Item>& items) {
    // The level before this very call, not the one from the constructor: otherwise a second Grant
    // would give the same level rewards again.
    const int64_t level = _character.CurrentJob().Level;
    std::vector<Outcome> outcomes;
    ObtainedItemSet& set = SetOf(reason);
    for (const Item& item : items) outcomes.push_back(Add(set, item));
    for (const Outcome& outcome : outcomes) {
        // AddWeapon only names the replacement; here it enters the bag. The reference to the first
        // set is no longer used by now, so a further set may be added.
        if (outcome.Replaced) Add(SetOf(ObtainedReason::MaxLevelWeaponObtain), *outcome.Replaced);
    }
    if (_character.CurrentJob().Level > level) RewardLevels(level);
    return outcomes;
}

Outcome Grants::Add(ObtainedItemSet& set, const Item& item) {
    // An amount of 0 passes and still makes a record in most bags, so callers leave such items out
    // where that is unwanted.
    if (!Exists(item) || item.Amount < 0)
        throw Platform::ArgumentError("There is no " + Platform::ToJson(item));
    // The reason fits items that grow by levels; other cases overwrite it, and it is cleared at
    // the end where nothing was lost.
    Outcome outcome{.Item = item, .Reason = ItemLostReason::ReachCollectionBonusLevelMax};
    // Makes the change for items that only grow. The row is captured by value and the outcome by
    // reference, so it must be used within this call.
    const auto growBy = [&](const auto& table) {
        return
            [&, row = RowOf(table, item.Id)](auto& record) { outcome.Lost = Grow(record, row, item.Amount); };
    };
    switch (item.Category) {
        case ItemCategory::Weapon:
            AddWeapon(set, outcome);
            break;
        case ItemCategory::Armor:
            Change(_character.Armors, &Armor::MasterArmorId, item.Id, set.ObtainedArmors,
                   &ObtainedArmor::BeforeArmor, &ObtainedArmor::AfterArmor, growBy(Rows().ExcelArmorTable));
            break;
        case ItemCategory::Accessory:
        // Relics share the accessories' bag and table.
        case ItemCategory::Relic:
            Change(_character.Accessories, &Accessory::MasterAccessoryId, item.Id, set.ObtainedAccessories,
                   &ObtainedAccessory::BeforeAccessory, &ObtainedAccessory::AfterAccessory,
                   growBy(Rows().ExcelAccessoryTable));
            break;
        case ItemCategory::FoodRecipe:
            Change(_character.Recipes, &FoodRecipe::MasterFoodRecipeId, item.Id, set.ObtainedFoodRecipes,
                   &ObtainedFoodRecipe::BeforeFoodRecipe, &ObtainedFoodRecipe::AfterFoodRecipe,
                   growBy(Rows().ExcelFoodRecipeTable));
            break;
        case ItemCategory::Food: {
            auto& noted = Change(_character.Foods, &Food::MasterFoodId, item.Id, set.ObtainedFoods,
                                 &ObtainedFood::BeforeFood, &ObtainedFood::AfterFood, [&](Food& food) {
                                     outcome.Lost = Stack(food.Amount, item.Amount, "FOOD_AMOUNT_MAX");
                                 });
            // Added up, because several grants of one food share an entry: losing 2 and then 3
            // shows 5.
            noted.LostAmount += outcome.Lost;
            outcome.Reason = ItemLostReason::ReachPossessionLimit;
            break;
        }
        case ItemCategory::FoodMaterial: {
            auto& noted =
                Change(_character.FoodMaterials, &FoodMaterial::MasterFoodMaterialId, item.Id,
                       set.ObtainedFoodMaterials, &ObtainedFoodMaterial::BeforeFoodMaterial,
                       &ObtainedFoodMaterial::AfterFoodMaterial, [&](FoodMaterial& material) {
                           outcome.Lost = Stack(material.Amount, item.Amount, "FOOD_MATERIAL_AMOUNT_MAX");
                           // Growth counts all units, also those that the full stack turned away,
                           // so the lost amount comes from the stack alone.
                           Grow(material, RowOf(Rows().ExcelFoodMaterialTable, item.Id), item.Amount);
                       });
            noted.LostAmount += outcome.Lost;
            outcome.Reason = ItemLostReason::ReachPossessionLimit;
            break;
        }
        case ItemCategory::Ticket:
            Change(_character.Tickets, &Ticket::MasterTicketId, item.Id, set.ObtainedTickets,
                   &ObtainedTicket::BeforeTicket, &ObtainedTicket::AfterTicket, [&](Ticket& ticket) {
                       // Kinds are listed by ticket id from 1: ticket 3 has index 2. An id beyond
                       // the list throws.
                       ticket.Kind = _menus.TicketKinds.at(size_t(item.Id - 1));
                       ticket.Amount += item.Amount;
                   });
            break;
        case ItemCategory::ExperienceMaterial:
            Change(_character.ExperienceMaterials, &ExperienceMaterial::MasterExperienceMaterialId, item.Id,
                   set.ObtainedExperienceMaterials, &ObtainedExperienceMaterial::BeforeExperienceMaterial,
                   &ObtainedExperienceMaterial::AfterExperienceMaterial,
                   [&](ExperienceMaterial& material) { material.Amount += item.Amount; });
            break;
        case ItemCategory::GuildCoin:
            // Set by the first grant only, so the before value stays the one from the start while
            // the after value follows each grant.
            if (!set.ObtainedGuildCoin) set.ObtainedGuildCoin = {_character.GuildCoins};
            set.ObtainedGuildCoin->AfterGuildCoin = _character.GuildCoins += item.Amount;
            break;
        case ItemCategory::RozizIvuvo:
            // Noted in no set; Tell notices it by the changed balance.
            _account.Wallet.SoftPoint += item.Amount;
            break;
        case ItemCategory::Job:
            AddJob(set, outcome);
            break;
        case ItemCategory::Exp:
        case ItemCategory::LeadDeckSlot:
        case ItemCategory::SubDeckSlot:
            AddToJob(set, outcome);
            break;
        default:  // special items are kept in no bag
            break;
    }
    // Amounts that were taken in full carry no reason, whichever was set above.
    if (outcome.Lost == 0) outcome.Reason = ItemLostReason::None;
    return outcome;
}

void Grants::AddWeapon(ObtainedItemSet& set, Outcome& outcome) {
    const auto& row = Need(RowOf(Rows().WeaponTable, outcome.Item.Id));
    // The entry is needed again below, to note what replaces the surplus.
    ObtainedWeapon& noted =
        Change(_character.Weapons, &Weapon::MasterWeaponId, row.ID, set.ObtainedWeapons,
               &ObtainedWeapon::BeforeWeapon, &ObtainedWeapon::AfterWeapon, [&](Weapon& weapon) {
                   outcome.Lost = Grow(weapon, &row, outcome.Item.Amount);
                   Ripen(weapon);
               });
    // The first material in the table with the weapon's own rarity stands in for its surplus.
    const auto* material = FirstWith(Rows().ExperienceMaterialTable->items,
                                     &Data::ExperienceMaterialTable::ExperienceMaterial::Rarity, row.Rarity);
    if (outcome.Lost == 0 || !material) return;
    // One material for each unit that came too late: 3 more of a weapon at its last level give 3.
    outcome.Replaced = {ItemCategory::ExperienceMaterial, material->ID, outcome.Lost};
    noted.ReplacedItems.push_back(Distributable(*outcome.Replaced));
}

// Whoever has it already gains nothing.
void Grants::AddJob(ObtainedItemSet& set, Outcome& outcome) {
    const int64_t id = outcome.Item.Id;
    const bool isNew = !_character.FindJob(id);
    // Only the first unit of a new job counts: 2 of a new one lose 1, and 1 of a known one loses
    // 1.
    outcome.Lost = outcome.Item.Amount - isNew;
    outcome.Reason = ItemLostReason::ReachPossessionLimit;
    if (!isNew) return;
    // The qualifier picks the free function from Decks, which also makes the deck; the member of
    // the same name would hide it.
    Server::AddJob(_character, id);
    set.ObtainedNewJobs.push_back({{}, _character.JobOf(id)});
}

// Experience and slots go to the current job, whichever it is when the item comes.
void Grants::AddToJob(ObtainedItemSet& set, Outcome& outcome) {
    const Item& item = outcome.Item;
    Change(_character.Jobs, &Job::MasterJobId, _character.JobId, set.ObtainedJobs, &ObtainedJob::BeforeJob,
           &ObtainedJob::AfterJob, [&](Job& job) {
               if (item.Category == ItemCategory::Exp) {
                   // AddExperience answers with what the job could take; the rest is lost.
                   outcome.Lost = item.Amount - AddExperience(job, item.Amount);
                   return;
               }
               (item.Category == ItemCategory::LeadDeckSlot ? job.LeadDeckSlotCount : job.SubDeckSlotCount) +=
                   item.Amount;
               WeaponDeck& deck = _character.DeckOf(job.MasterJobId);
               // IsAllowed wants every slot filled, so a new slot gets a weapon at once. The
               // raised count is already in the job's record, where FillDeck reads it.
               FillDeck(_character, deck);
               set.DeckResult = DeckRecord(_character, deck);
           });
}

void Grants::RewardLevels(int64_t above) {
    std::vector<Item> rewards;
    for (const auto& entry : Rows().JobLevelUpRewardTable->FindOrDefault(int32_t(_character.JobId)).Levels) {
        // Above the old level, up to and including the new: going from 4 to 6 gives the rewards of
        // 5 and 6.
        if (entry.Level <= above || entry.Level > _character.CurrentJob().Level) continue;
        for (const auto& reward : entry.Rewards) rewards.push_back(ItemOfReward(reward));
    }
    // Rewards may bring experience and raise the level again. That inner Grant starts from level 6
    // in this case, so it rewards only what lies above.
    Grant(ObtainedReason::Levelup, rewards);
}

AvatarPassiveResult Grants::PassiveChanges() const {
    const Ids passives = AvatarPassivesOf(_character, _character.JobId);
    // First the passives that were there and are gone, then those that are new.
    AvatarPassiveResult result{Without(_passives, passives), Without(passives, _passives), {}};
    auto& shown = result.DisplayAvatarPassives;
    for (const auto& [jobId, before] : _duplicates) {
        // Only what a job gained is shown. Jobs that gained the same id are gathered under one
        // entry.
        for (const int64_t id : Without(AvatarDuplicatesOf(_character, jobId), before)) {
            DisplayAvatarPassive* known =
                FirstWith(shown, &DisplayAvatarPassive::AvatarPassiveDuplicateId, id);
            Ids& jobs = (known ? *known : shown.emplace_back(id)).MasterJobIds;
            if (!Contains(jobs, jobId)) jobs.push_back(jobId);
        }
    }
    return result;
}

// To be called after the change is saved, as it compares the live state with that from the
// constructor.
void Grants::Tell(Hero& hero) const {
    GameGate& game = hero.Game;
    // Compares the sums, so paying and gaining the same amount sends nothing. It stands before the
    // return below because a payment from the wallet alone makes no set.
    if (BalanceOf(_account) != _balance) hero.Servers.TellBalance(_account);
    if (_sets.empty()) return;
    const ObtainedResult result{StatusOf(_character), _sets, PassiveChanges()};
    hero.Tell(game.Item->OnObtainNotification, result);

    const int64_t level = _character.CurrentJob().Level;
    // Compared as JSON, which covers each field that is written there. An unchanged status needs
    // none of the messages below.
    if (Platform::ToJson(result.CharacterStatus) != Platform::ToJson(_status)) {
        // HP is fitted before either status is told; the flag says whether a level was gained
        // since the constructor.
        hero.FitHp(level > _level);
        hero.TellBattleStatus();
        if (level > _level)
            hero.TellAround(game.Character->OnJobLevelUpNotification, hero.Id, _character.JobId,
                            int32_t(level));
        hero.TellStatus();
    }
    // The costs of skills are told anew only where the current job's passives differ from before.
    if (AvatarPassivesOf(_character, _character.JobId) != _passives) TellCostCorrections(hero);
}

}
