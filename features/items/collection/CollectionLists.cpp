/*
 * Builds the entries of the collection pages for weapons, armors, accessories and relics, and the
 * filters and sorts of those pages. The four list functions hand the builder's cards, the player's
 * bag and a small completing lambda to List, which matches cards and bag by master id, drops what
 * is neither owned nor revealed, and fills in the shared fields. PossessionOf and RowOf let List
 * read kinds whose fields have different names. The rule functions add their own filters and sorts
 * to CommonRules. FollowGrowth later refreshes one weapon entry in place through the same SetLevel
 * that List used.
 */
#include "features/items/collection/CollectionLists.h"

#include <unordered_map>

#include "data/masterdata/MasterDataTable.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/sorting/ItemUpdateLog.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI::CollectionLists {

namespace {

using Card = CollectionBonusCardModel;
using WeaponCard = CollectionBonusWeaponCardModel;
using Weapon = std::shared_ptr<World::WeaponInfo>;
using Relic = std::shared_ptr<World::RelicInfo>;

struct Possession {
    int64_t MasterId, Level, ObtainedAt;
};

Possession PossessionOf(const Weapon& weapon) {
    return {weapon->MasterWeaponId(), weapon->Level(), weapon->ObtainedAt()};
}
Possession PossessionOf(const Types::Armor& armor) {
    return {armor.MasterArmorId, armor.Level, armor.ObtainedAt};
}
Possession PossessionOf(const Types::Accessory& accessory) {
    return {accessory.MasterAccessoryId, accessory.Level, accessory.ObtainedAt};
}
Possession PossessionOf(const Relic& relic) { return PossessionOf(relic->Relic); }

const auto& RowOf(const WeaponCardModel& card) { return card.WeaponStatus; }
const auto& RowOf(const ArmorCardModel& card) { return card.ArmorStatus; }
// Relic cards have no overload here, so they must convert to one of these three for List to
// compile.
const auto& RowOf(const AccessoryRowModel& card) { return card.AccessoryStatus; }

// What is not owned has the figures of its first level.
void SetLevel(Card& entry, const auto& row, int64_t level) {
    const Data::MasterDataTable& master = Data::Master();
    // The entry keeps the true level while the tables are asked for at least 1: level 0 is stored
    // as 0 with the figures of 1, and level 7 gives 7 for both.
    const auto shown = int32_t(std::max<int64_t>(level, 1));
    entry.Level = level;
    // Only the address of the table's row is kept, so an entry can be used no longer than the
    // table holds that row.
    entry.CollectionBonusParameter =
        &master.CollectionBonusParameterTable->FindOrDefault(row.CollectionBonusParameterType, shown);
    entry.AdditionalParameter =
        &master.AdditionalParameterLimitTable->FindOrDefault(row.AdditionalParameterLimitType, shown);
}

// Fills in what all kinds have; complete(entry, its card, the player's own or none) does the rest.
template <class Model, class Cards, class Owned, class Complete>
Listed<Model> List(const Listing& listing, const Cards& cards, const std::vector<Owned>& bag,
                   const Complete& complete) {
    const auto id = [](const Owned& item) { return PossessionOf(item).MasterId; };
    const auto level = [](const Owned& item) { return PossessionOf(item).Level; };
    // Worked out once from the whole bag, so that each entry below only has to look up its own id.
    const std::set<int32_t> updated =
        ItemUpdateLog::GetUpdateSet(listing.LogKey, ItemUpdateLog::EntriesOf(bag, id, level));
    std::unordered_map<int64_t, std::optional<Owned>> byMasterId;
    // Of several items with one master id the last in the bag wins. Weapons and relics are read
    // through their pointers here, so the bag must hold no null.
    for (const Owned& item : bag) byMasterId[PossessionOf(item).MasterId] = item;

    Listed<Model> entries;
    for (const auto& card : cards) {
        const auto& row = RowOf(*card);
        // For a card without an owned item the lookup adds an empty optional, so the reference is
        // valid either way.
        const std::optional<Owned>& owned = byMasterId[row.ID];
        // Owning an item is enough to list it, revealed or not. The check comes before the entry
        // is made, so no half-filled entry stays behind.
        if (!owned && !listing.IsRevealed(row)) continue;
        Model& entry = *entries.emplace_back(std::make_shared<Model>());
        entry.MasterId = row.ID;
        entry.Rarity = row.Rarity;
        entry.Jobs = *card;
        entry.IsUpdate = updated.contains(row.ID);
        entry.IsContained = owned.has_value();
        if (owned) entry.ObtainedAt = PossessionOf(*owned).ObtainedAt;
        SetLevel(entry, row, owned ? PossessionOf(*owned).Level : 0);
        // Runs last, so a completing lambda finds the shared fields already set.
        complete(entry, card, owned);
    }
    return entries;
}

CardModelBuilder& Builder() { return Need(CardModelBuilder::Get()); }

// The groups for ownership and job are parameters because group 60 is already the consumed anima
// on the weapon page: weapons pass 70 and 90, the other pages 60 and 80.
template <class Model>
ListRules<Model> CommonRules(std::string settingName, int32_t ownershipGroup, int32_t jobGroup) {
    ListRules<Model> rules(std::move(settingName));
    rules.ByIdAndRarity();
    rules.FilterByOwnership(ownershipGroup, &Model::IsContained);
    rules.FilterByJob(jobGroup, &Model::Jobs);
    rules.Sort(11, &Model::IsUpdate);
    rules.Sort(30, &Model::Level);
    rules.SortByStats(2010, &Model::CollectionBonusParameter);
    rules.SortByStats(3010, &Model::AdditionalParameter);
    return rules;
}

// The entry stores its slot as a plain number, so Slot must be the same enum that the list
// function cast from. The filter turns the number back into that enum, while sort 40 goes by the
// number itself.
template <class Slot>
ListRules<Card> AvatarRules(std::string settingName, const std::map<int32_t, Slot>& slots) {
    ListRules<Card> rules = CommonRules<Card>(std::move(settingName), 60, 80);
    rules.Filter(20, [](const Card& card) { return Slot(card.Slot); }, slots);
    rules.Sort(40, &Card::Slot);
    rules.Sort(50, &Card::ObtainedAt);
    return rules;
}

}

Listed<WeaponCard> OfWeapons(const Listing& listing, const std::vector<Weapon>& bag) {
    const auto complete = [](WeaponCard& entry, const std::shared_ptr<WeaponCardModel>& card,
                             const std::optional<Weapon>& owned) {
        // Null stands for a weapon that is not owned, and each figure below then comes from the
        // card instead.
        const Weapon weapon = owned.value_or(nullptr);
        entry.ItemModel = std::make_shared<WeaponItemModel>(card, weapon);
        entry.WeaponModelData = card;
        // The entry shares the weapon object with the bag, which is how FollowGrowth can see a
        // later level.
        entry.WeaponInfo = weapon;
        entry.RequireAnimaCount = weapon ? weapon->RequireAnimaCount() : CountOf(card->RequireAnimas());
        entry.ConsumeAnimaCount = weapon ? weapon->ConsumeAnimaCount() : CountOf(card->ConsumeAnimas());
        entry.MainParameter = weapon ? weapon->CurrentWeaponParameter() : card->GetWeaponParameter(1);
    };
    return List<WeaponCard>(listing, Builder().GetAllWeaponCardModel(), bag, complete);
}

// Reads the shared weapon again and renews the level, the parameters that depend on it and the
// main parameter. The anima counts, IsUpdate and ObtainedAt stay as they were when the list was
// made.
void FollowGrowth(WeaponCard& entry) {
    if (!entry.WeaponInfo) return;
    SetLevel(entry, entry.WeaponModelData->WeaponStatus, entry.WeaponInfo->Level());
    entry.MainParameter = entry.WeaponInfo->CurrentWeaponParameter();
}

Listed<Card> OfArmors(const Listing& listing, const std::vector<Types::Armor>& bag, Types::Race race) {
    const auto complete = [race](Card& entry, const std::shared_ptr<ArmorCardModel>& card,
                                 const std::optional<Types::Armor>& owned) {
        // The race goes into both the item model and the icon path, so entries made for one race
        // don't suit another.
        entry.ItemModel = std::make_shared<ArmorItemModel>(race, card, owned);
        entry.Face = {card->Visual, card->GetIconPath(race)};
        entry.Slot = int32_t(card->ArmorSlot());
    };
    return List<Card>(listing, Builder().GetAllArmorCardModel(), bag, complete);
}

Listed<Card> OfAccessories(const Listing& listing, const std::vector<Types::Accessory>& bag,
                           Types::Race race) {
    const auto complete = [race](Card& entry, const std::shared_ptr<AccessoryCardModel>& card,
                                 const std::optional<Types::Accessory>& owned) {
        entry.ItemModel = std::make_shared<AccessoryItemModel>(race, card, owned);
        entry.Face = {card->Visual, card->GetIconPath(race)};
        entry.Slot = int32_t(card->AccessorySlot());
    };
    return List<Card>(listing, Builder().GetAllAccessoryCardModel(), bag, complete);
}

Listed<Card> OfRelics(const Listing& listing, const std::vector<Relic>& bag) {
    const auto complete = [](Card& entry, const std::shared_ptr<RelicCardModel>& card,
                             const std::optional<Relic>& owned) {
        entry.ItemModel = std::make_shared<RelicItemModel>(card, owned.value_or(nullptr));
        entry.Face = {card->Visual, card->IconPath()};
    };
    return List<Card>(listing, Builder().GetAllRelicCardModel(), bag, complete);
}

ListRules<WeaponCard> WeaponRules() {
    using enum Types::SkillCategory;
    using enum Types::Element;
    const auto category = [](const WeaponCard& card) { return card.WeaponModelData->FatalSkillCategory(); };
    const auto weaponClass = [](const WeaponCard& card) { return card.WeaponModelData->WeaponClass(); };
    const auto element = [](const WeaponCard& card) { return card.WeaponModelData->Element(); };
    constexpr int32_t ManyCopies = 4;

    ListRules<WeaponCard> rules = CommonRules<WeaponCard>("CollectionBonus-Weapon", 70, 90);
    rules.Filter(20, category, {{1, Attack}, {2, Healing}, {3, Support}});
    // The choices are not listed here: each value handed in is compared with the weapon class as a
    // number.
    rules.FilterByTable(
        30, [=](const WeaponCard& card, int32_t value) { return int32_t(weaponClass(card)) == value; });
    rules.Filter(40, element, {{1, Normal}, {2, Fire}, {3, Water}, {4, Wind}, {5, Light}, {6, Dark}});
    for (int32_t copies = 1; copies <= ManyCopies; ++copies) {
        // The last choice gathers all higher limits: a weapon with a limit of 7 is cut to 4 and
        // passes only choice 4, one with 2 passes only choice 2. What is not owned passes all
        // four. The plus sign makes a temporary value, because std::min takes references and the
        // lambda doesn't capture the constant.
        rules.Filters[50][copies] = [copies](const std::shared_ptr<WeaponCard>& card) {
            return !card->WeaponInfo || std::min(card->WeaponInfo->MaxCountPerDeck(), +ManyCopies) == copies;
        };
    }
    // The first number is the choice and the second the count it lets through, so choice 1000
    // means no anima consumed. A count of 4 or more matches none of them.
    rules.Filter(60, &WeaponCard::ConsumeAnimaCount, {{1000, 0}, {1, 1}, {2, 2}, {3, 3}});

    rules.Sort(40, weaponClass);
    rules.Sort(50, category);
    rules.Sort(60, [](const WeaponCard& card) { return card.WeaponModelData->FatalSkillCost(); });
    rules.Sort(70, &WeaponCard::RequireAnimaCount);
    rules.Sort(80, &WeaponCard::ConsumeAnimaCount);
    rules.Sort(90, &WeaponCard::ObtainedAt);
    // The entry holds this parameter by value, so the rule takes its address, where the two common
    // stats are pointers already.
    rules.SortByStats(1010, [](const WeaponCard& card) { return &card.MainParameter; });
    return rules;
}

ListRules<Card> ArmorRules() {
    using enum Types::ArmorSlot;
    return AvatarRules<Types::ArmorSlot>("CollectionBonus-Armor",
                                         {{1, Chest}, {2, Pants}, {3, Arms}, {4, Boots}});
}

ListRules<Card> AccessoryRules() {
    using enum Types::AccessorySlot;
    // The choices go on from the armor page's 1 to 4 within the same filter group 20.
    return AvatarRules<Types::AccessorySlot>("CollectionBonus-Accessory",
                                             {{5, Head}, {6, Face}, {7, Back}, {8, Hip}});
}

// Built without AvatarRules because OfRelics leaves Slot at 0, which gives nothing to filter or
// sort by.
ListRules<Card> RelicRules() {
    ListRules<Card> rules = CommonRules<Card>("CollectionBonus-Relic", 60, 80);
    rules.Sort(50, &Card::ObtainedAt);
    return rules;
}

}
