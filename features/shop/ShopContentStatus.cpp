/*
 * Works out, for each element of a ware, whether the player could still use it. The element's
 * category picks the rule: what grows is run through CalcExp against its growth table, what is
 * counted is set against the maximum amount, and other categories pass as available. Bags are
 * fetched on first need and kept in _bags for the calculator's life, so it goes on seeing each bag
 * as it was then. Currencies are asked for each time instead.
 */
#include "features/shop/ShopContentStatus.h"

#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "data/records/RecordConverters.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/cards/UiCommonText.h"
#include "ui/cards/UiItem.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/equipment/PlayerAccessoryBagMediator.h"
#include "world/mediators/equipment/PlayerArmorBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/food/FoodOperationMediator.h"

namespace Tovanel::UI {

using Types::ItemCategory;
using Status = SetElementStatus;
using Calculator = ShopContentStatusCalculator;

namespace {

constexpr int32_t BagIsFullText = 10030030, LastLevelText = 10030031;

Status GrowthStatus(const auto& table, const SetElement& src, const auto& held) {
    // No value means the bag could not be had. An item that the player lacks comes as a Held of
    // level 0 and is compared like the rest.
    if (!held) return Status::None;
    const auto& row = table->FindOrDefault(src.ItemId);
    const Calculator::Growth growth = Calculator::CalcExp(
        int32_t(held->Level), held->ExperiencePoint, Data::Master().ItemGrowthTypeTable->Find(row.GrowthType),
        int32_t(row.ObtainedExperiencePoint), src.Amount);
    return Calculator::CollectionBonusLevelStatus(growth.UsefulCount, src.Amount);
}

template <class M, class R, class... Args>
auto AskOf(R M::* request, Args... args) {
    World::Receiver<M> receiver;
    receiver.Register();
    // ->* does not chain through an overloaded ->, so the operator is called by name to get the
    // pointer that the member is read from.
    return Ask(receiver.operator->()->*request, args...);
}

}

std::vector<SetElement> Shop::ConvertToSetElements(const Types::ShopContent& src) {
    const auto& row = MasterShopContentTable::Find(int32_t(src.MasterShopContentId));
    if (row.ItemCategory == Types::ShopItemCategory::SetItem) return row.SetElemnts;
    return {{Data::ToItemCategory(row.ItemCategory), row.ItemId, 1}};
}

Shop::SetElementStatuesReport Shop::ReportSetElementStatues(std::span<const Status> statuses) {
    const auto count = [&](Status status) { return int32_t(std::ranges::count(statuses, status)); };
    const int32_t full = count(Status::ReachedPossessionItem),
                  grown = count(Status::ReachedCollectionBonusLevel);
    return {.CountAll = int32_t(statuses.size()),
            .CountSomeLostPossessionItem = count(Status::SomeLostPossessionItem),
            .CountSomeLostCollectionBonusLevel = count(Status::SomeLostCollectionBonusLevel),
            .CountReachedPossessionItem = full,
            .CountReachedCollectionBonusLevel = grown,
            .CountUnpurchasable = full + grown};
}

std::string Shop::SetElementStatusToString(Status status) {
    if (status == Status::ReachedPossessionItem) return UiShopText::Reference(BagIsFullText);
    return status == Status::ReachedCollectionBonusLevel ? UiShopText::Reference(LastLevelText) : "";
}

Routine<std::vector<Status>> Calculator::ShopContentStatuses(Types::ShopContent content) {
    std::vector<Status> statuses;
    // One element is awaited before the next is begun. FetchBag enters its kind in _bags before
    // the answer is there, so an overlapping look would take that bag for one that can't be had.
    for (const SetElement& element : Shop::ConvertToSetElements(content))
        statuses.push_back(co_await ShopContentStatus(element));
    co_return statuses;
}

Routine<std::vector<bool>> Calculator::HeldOf(Types::ShopContent content) {
    using enum ItemCategory;
    std::vector<bool> isHeld;
    for (const SetElement& element : Shop::ConvertToSetElements(content)) {
        const bool isAccessory = element.ItemCategory == Accessory || element.ItemCategory == Relic;
        // A relic may be listed as an accessory, so the id decides which bag to look in.
        const ItemCategory bag = isAccessory ? UiItem::KindOfAccessory(element.ItemId) : element.ItemCategory;
        const bool staysForGood = isAccessory || bag == Weapon || bag == Armor || bag == FoodRecipe;
        const auto held = staysForGood ? co_await FindHeld(bag, element.ItemId) : std::nullopt;
        // Level 0 is what FindHeld gives for an item missing from its bag. Without the bag the
        // item counts as not held too.
        isHeld.push_back(held && held->Level > 0);
    }
    co_return isHeld;
}

Routine<Status> Calculator::ShopContentStatus(SetElement src) {
    using enum ItemCategory;
    const ItemCategory category = src.ItemCategory;
    switch (category) {
        case Weapon:
            co_return GrowthStatus(Data::Master().WeaponTable, src, co_await FindHeld(Weapon, src.ItemId));
        case Armor:
            co_return GrowthStatus(Data::Master().ExcelArmorTable, src, co_await FindHeld(Armor, src.ItemId));
        case Accessory:
        case Relic:
            co_return GrowthStatus(Data::Master().ExcelAccessoryTable, src,
                                   co_await FindHeld(UiItem::KindOfAccessory(src.ItemId), src.ItemId));
        case FoodRecipe: {
            const Status status = GrowthStatus(Data::Master().ExcelFoodRecipeTable, src,
                                               co_await FindHeld(FoodRecipe, src.ItemId));
            // A recipe at its last level is reported as a full bag, so it is told and counted with
            // the items. A partial loss stays one of levels.
            co_return status == Status::ReachedCollectionBonusLevel ? Status::ReachedPossessionItem : status;
        }
        case Food:
        case FoodMaterial: {
            const std::optional<Held> held = co_await FindHeld(category, src.ItemId);
            if (!held) co_return Status::None;
            co_return ReachedPossessionItem(held->Amount, src.Amount, UiItem::MaxAmount(category));
        }
        case GuildCoin:
        case Ticket:
        case ExperienceMaterial:
        case RozizIvuvo: {
            auto held = co_await AskOf(&World::PlayerCurrencyBagMediator::RequestPlayerCurrencyItem, category,
                                       src.ItemId);
            if (!held) co_return Status::None;
            co_return ReachedPossessionItem(held.Value(), src.Amount, UiItem::MaxAmount(category));
        }
        default:
            co_return Status::Available;
    }
}

Routine<std::optional<Calculator::Held>> Calculator::FindHeld(ItemCategory kind, int32_t masterId) {
    // The entry, not its value, tells whether the bag was asked for: a failed one is there without
    // a value.
    if (!_bags.contains(kind)) co_await FetchBag(kind);
    const std::optional<Bag>& bag = _bags[kind];
    if (!bag) co_return std::nullopt;
    const auto found = bag->find(masterId);
    co_return found == bag->end() ? Held() : found->second;
}

Routine<> Calculator::FetchBag(ItemCategory kind) {
    using namespace World;
    // Not asked for again where it fails.
    std::optional<Bag>& bag = _bags[kind];
    // The reference stays good over the awaits, even as other kinds are added, because std::map
    // does not move its nodes.
    if (kind == ItemCategory::Weapon) {
        // The bag is emplaced in the loop's head, so an answer with no items gives an empty bag,
        // not a missing one. insert keeps the first entry of an id: of two weapons with one master
        // id, the first listed counts.
        if (const auto weapons = co_await AskOf(&PlayerWeaponBagMediator::RequestPlayerWeaponBag))
            for (bag.emplace(); const auto& it : *weapons)
                bag->insert({it->MasterWeaponId(), {it->Level(), it->ExperiencePoint()}});
    } else if (kind == ItemCategory::Armor) {
        if (const auto armor = co_await AskOf(&PlayerArmorBagMediator::RequestPlayerArmorBag))
            for (bag.emplace(); const auto& it : *armor)
                bag->insert({it.MasterArmorId, {it.Level, it.ExperiencePoint}});
    } else if (kind == ItemCategory::Accessory) {
        if (const auto worn = co_await AskOf(&PlayerAccessoryBagMediator::RequestPlayerAccessoryBag))
            for (bag.emplace(); const auto& it : *worn)
                bag->insert({it.MasterAccessoryId, {it.Level, it.ExperiencePoint}});
    } else if (kind == ItemCategory::Relic) {
        if (const auto relics = co_await AskOf(&PlayerRelicBagMediator::RequestPlayerRelicBag))
            for (bag.emplace(); const auto& it : *relics)
                bag->insert({it->Id(), {it->Level(), it->ExperiencePoint()}});
    } else {
        co_await FetchFoodBags();
    }
}

Routine<> Calculator::FetchFoodBags() {
    const auto pantry = co_await AskOf(&World::FoodOperationMediator::RequestFoodOperationInformation);
    // One answer serves all three kinds. Naming them here makes their entries even if it failed,
    // so the other two are not asked for again either.
    std::optional<Bag>&foodBag = _bags[ItemCategory::Food], &materialBag = _bags[ItemCategory::FoodMaterial],
    &recipeBag = _bags[ItemCategory::FoodRecipe];
    if (!pantry) co_return;
    const auto& [foods, materials, recipes] = *pantry;
    for (foodBag.emplace(); const auto& it : foods) foodBag->insert({it.MasterFoodId, {.Amount = it.Amount}});
    for (materialBag.emplace(); const auto& it : materials)
        materialBag->insert({it.MasterFoodMaterialId, {.Amount = it.Amount}});
    for (recipeBag.emplace(); const auto& it : recipes)
        recipeBag->insert({it.MasterFoodRecipeId, {it.Level, it.ExperiencePoint}});
}

// CalcExp counts up to obtainAmount + 1. Of 5 units, 0 useful is no gain at all, 3 means that 2
// are lost, and 5 or 6 that none is.
Status Calculator::CollectionBonusLevelStatus(int32_t useAmount, int32_t obtainAmount) {
    if (useAmount < 1) return Status::ReachedCollectionBonusLevel;
    return useAmount < obtainAmount ? Status::SomeLostCollectionBonusLevel : Status::Available;
}

Status Calculator::ReachedPossessionItem(int64_t nowAmount, int64_t addAmount, int64_t maxAmount) {
    if (nowAmount >= maxAmount) return Status::ReachedPossessionItem;
    // With a maximum of 100, 95 held and 10 added lose 5, while 90 and 10 just fit.
    return maxAmount < nowAmount + addAmount ? Status::SomeLostPossessionItem : Status::Available;
}

// For an item not held, with levels 1, 2 and 3 that need 10 each and units worth 10, the count
// starts at 1 for the item itself. The second unit brings level 2 and the third level 3, whose row
// is the last, so the loop stops at 3. Of 5 units, 2 are then lost.
Calculator::Growth Calculator::CalcExp(int32_t nowLv, int64_t nowExp,
                                       std::span<const Data::ItemGrowthParameter> levels,
                                       int32_t valuePerUnit, int32_t amount) {
    // The first unit is the item itself.
    Growth growth = nowLv < 1 ? Growth{1, 0, 1} : Growth{nowLv, nowExp, 0};
    auto level = std::ranges::find(levels, growth.Level, &Data::ItemGrowthParameter::Level);
    while (growth.UsefulCount <= amount) {
        // Fewer than two rows left means the last level, or a level the table lacks, for which
        // find gives end(). The check also makes sure that ++level below lands on a row.
        if (levels.end() - level < 2 || level->RequiredExperiencePoint < 1) {
            growth.Experience = 0;
            break;
        }
        ++growth.UsefulCount;
        growth.Experience += valuePerUnit;
        if (growth.Experience < level->RequiredExperiencePoint) continue;
        // What is over is carried on to the next level, yet one unit never climbs two: 25 against
        // a need of 10 gives one level and keeps 15.
        growth.Experience -= level->RequiredExperiencePoint;
        growth.Level = (++level)->Level;
    }
    return growth;
}

}
