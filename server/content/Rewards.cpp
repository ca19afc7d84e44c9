/*
 * Finds out what a shop's ware consists of, and tests that what the master rows promise as
 * rewards, wares and recipe products exists. CheckRewards walks the tables, turns each promise
 * into items and lets one Faults gather the complaints.
 */
#include "server/content/Rewards.h"

#include "server/content/Reading.h"

namespace Server {

using namespace Platform;

// The two enums are matched by name, not by number. A name that items lack becomes None, which
// Exists refuses, so CheckRewards reports it. A single ware counts once; a set brings the amounts
// of its elements.
std::vector<Item> GoodsOf(const ContentRow& row) {
    // Its other categories have the names that items have.
    if (row.ItemCategory != ShopItemCategory::SetItem)
        return {{FromName<ItemCategory>(NameOf(row.ItemCategory)).value_or(ItemCategory::None), row.ItemId}};
    std::vector<Item> goods;
    for (const auto& element : row.SetElemnts)
        goods.push_back({element.ItemCategory, element.ItemId, element.Amount});
    return goods;
}

Result<> CheckRewards() {
    const Data::MasterDataTable& rows = Rows();
    Faults faults;
    const auto expectItems = [&](const char* table, int32_t row, const std::vector<Item>& items) {
        faults.ExpectItems(items, Format("{0}, row {1}: ", table, row));
    };
    // Takes rows of different types, as long as they have the three fields that ItemOfReward
    // reads.
    const auto expect = [&](const char* table, int32_t row, const auto& reward) {
        expectItems(table, row, {ItemOfReward(reward)});
    };
    // The row reported is that of the quest, not of the single reward; jobs and campaigns below do
    // likewise.
    for (const auto& quest : rows.QuestRewardTable->items)
        for (const auto& clear : quest.ClearRewards)
            for (const auto& reward : clear.Rewards) expect("QuestRewardTable", quest.ID, reward);
    for (const auto& reward : rows.RandomQuestRewardTable->items)
        expect("RandomQuestRewardTable", reward.ID, reward);
    for (const auto& reward : rows.ExcelMissionRewardTable->items)
        expect("ExcelMissionRewardTable", reward.ID, reward);
    for (const auto& job : rows.JobLevelUpRewardTable->items)
        for (const auto& level : job.Levels)
            for (const auto& reward : level.Rewards) expect("JobLevelUpRewardTable", job.ID, reward);
    for (const auto& campaign : rows.LoginBonusTable->items)
        for (const auto& reward : campaign.Rewards) expect("LoginBonusTable", campaign.ID, reward);
    for (const auto& ware : rows.ShopContentTable->items)
        expectItems("ShopContentTable", ware.ID, GoodsOf(ware));
    for (const auto& recipe : rows.ExcelFoodRecipeTable->items) {
        const bool isFood = recipe.RecipeType == RecipeType::Food;
        expectItems("ExcelFoodRecipeTable", recipe.ID,
                    {{isFood ? ItemCategory::Food : ItemCategory::FoodMaterial, recipe.FinishedProductId}});
    }
    if (!faults.Text().empty()) return Failure{"masterdata.asset:" + faults.Text()};
    return {};
}

}
