/*
 * Turns the lists of a grant into one list in the order of the reveal. CreateRewardItems passes
 * each record to TryGetRewardItem, which takes its Gain, decides whether a job counts as new or as
 * experience, finds the rarity and packs the sort order into one number through GetPriority. A
 * record without a rarity is dropped, so for items with a master row the rarity lookup is also the
 * check that the row exists.
 */
#include "features/rewards/RewardItem.h"

#include <algorithm>

#include "data/masterdata/Foods.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "data/records/RecordConverters.h"
#include "features/rewards/Gain.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"

namespace Tovanel::UI::RewardItemUtility {

using namespace Platform;
using Types::ItemCategory, Types::Rarity;

namespace {

template <class Table>
auto FindRow(const Table& table, int32_t id, const char* what, const char* sheet) {
    const auto* const row = table->Find(id);
    if (!row)
        Log::Error(Format("{0}<{1}>が見つかりませんでした。{2}.xlsxを確認してください。", what, id, sheet));
    return row;
}

// A recipe is as rare as what it makes.
std::optional<Rarity> FindRarity(ItemCategory category, int32_t id) {
    using enum ItemCategory;
    const Data::MasterDataTable& data = Data::Master();
    const auto of = [id](const auto& table, const char* what, const char* sheet) {
        const auto* const row = FindRow(table, id, what, sheet);
        return row ? std::optional(row->Rarity) : std::nullopt;
    };
    switch (category) {
        case Accessory:
            return of(data.ExcelAccessoryTable, "アクセサリデータ", "Accessory");
        case Armor:
            return of(data.ExcelArmorTable, "防具カードモデル", "Armor");
        case Food:
            return of(data.ExcelFoodTable, "料理カードモデル", "Food");
        case FoodMaterial:
            return of(data.ExcelFoodMaterialTable, "食材カードモデル", "FoodMaterial");
        case Weapon:
            return of(data.WeaponTable, "武器データ", "Weapon");
        case ExperienceMaterial:
            return of(data.ExperienceMaterialTable, "武器強化素材データ", "ExperienceMaterial");
        case Ticket:
            return of(data.TicketTable, "チケットデータ", "Ticket");
        // Coins, new jobs and experience get a fixed rarity without a row being looked up, so they
        // are not dropped for a missing one.
        case GuildCoin:
        case Job:
            return Rarity::Rainbow;
        case Exp:
            return Rarity::Common;
        case FoodRecipe: {
            const auto* const recipe =
                FindRow(data.ExcelFoodRecipeTable, id, "料理レシピデータ", "FoodRecipe");
            // An unknown recipe type gives None, which ends in the default below and drops the
            // recipe.
            return recipe ? FindRarity(ProductCategory(recipe->RecipeType), recipe->FinishedProductId)
                          : std::nullopt;
        }
        default:
            return std::nullopt;
    }
}

SortItemCategory SortKey(ItemCategory category) {
    using enum SortItemCategory;
    switch (category) {
        case ItemCategory::GuildCoin:
            return GuildCoin;
        case ItemCategory::Job:
            return Job;
        case ItemCategory::Weapon:
            return Weapon;
        case ItemCategory::Armor:
            return Armor;
        case ItemCategory::Accessory:
            return Accessory;
        case ItemCategory::FoodRecipe:
            return FoodRecipe;
        case ItemCategory::Food:
            return Food;
        case ItemCategory::FoodMaterial:
            return FoodMaterial;
        case ItemCategory::Ticket:
            return Ticket;
        case ItemCategory::ExperienceMaterial:
            return ExperienceMaterial;
        default:
            // From TryGetRewardItem only Exp gets here: FindRarity has already turned away the
            // other categories that are not listed above.
            return Exp;
    }
}

}

ItemCategory ProductCategory(Types::RecipeType type) {
    if (type == Types::RecipeType::Food) return ItemCategory::Food;
    return type == Types::RecipeType::FoodMaterial ? ItemCategory::FoodMaterial : ItemCategory::None;
}

// Three fields in one number: bit 16 for new, bits 8 to 15 for the rarity turned round, the lowest
// 8 for the category. A weapon (4) of rarity 5 that is not new gets 250 * 256 + 4 = 64004, a new
// one 129540. The rarity must stay within 0 to 255, or it spills into the bit for new.
int32_t GetPriority(bool firstObtained, Rarity rarity, SortItemCategory sortItemCategory) {
    return firstObtained << 16 | (255 - int32_t(rarity)) << 8 | int32_t(sortItemCategory);
}

std::optional<RewardItem> TryGetRewardItem(RewardItem::Record record, bool asNewJob) {
    Gain gain = Gain::Of(record);
    if (const auto* job = std::get_if<Types::ObtainedJob>(&record)) {
        const Data::ObtainedJobType type = Data::GetObtainedJobType(*job, asNewJob);
        if (type == Data::ObtainedJobType::Other) return std::nullopt;
        gain.IsFirst = type == Data::ObtainedJobType::NewJobs;
        // Changed before rarity and sort key are looked up, so that experience is ranked as Exp
        // and not as a job. The record itself stays an ObtainedJob.
        if (!gain.IsFirst) gain.Category = ItemCategory::Exp;
    }
    const std::optional<Rarity> rarity = FindRarity(gain.Category, gain.MasterId);
    if (!rarity) return std::nullopt;
    return RewardItem{GetPriority(gain.IsFirst, *rarity, SortKey(gain.Category)), gain.Category,
                      std::move(record)};
}

std::vector<RewardItem> CreateRewardItems(const Types::ObtainedItemSet& set,
                                          std::vector<Types::ObtainedJob>* obtainedExps) {
    std::vector<RewardItem> items;
    const auto add = [&](RewardItem::Record record, bool asNewJob = false) {
        std::optional<RewardItem> item = TryGetRewardItem(std::move(record), asNewJob);
        if (item) items.push_back(std::move(*item));
        return item.has_value();
    };
    const auto addAll = [&](const auto&... lists) { (std::ranges::for_each(lists, add), ...); };

    // Emptied even if no job follows, so a list that is used again keeps nothing from the last
    // grant.
    if (obtainedExps) obtainedExps->clear();
    addAll(set.ObtainedAccessories, set.ObtainedArmors, set.ObtainedFoods, set.ObtainedFoodMaterials,
           set.ObtainedFoodRecipes, set.ObtainedWeapons, set.ObtainedExperienceMaterials,
           set.ObtainedTickets);
    for (const Types::ObtainedJob& job : set.ObtainedJobs)
        if (add(job) && obtainedExps) obtainedExps->push_back(job);
    for (const Types::ObtainedJob& job : set.ObtainedNewJobs) add(job, true);
    if (set.ObtainedGuildCoin) add(*set.ObtainedGuildCoin);
    // Stable, so that items of equal priority stay in the order in which they were added above.
    std::ranges::stable_sort(items, {}, &RewardItem::Priority);
    return items;
}

}
