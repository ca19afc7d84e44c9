#include "data/masterdata/MasterDataTable.h"
#include "tests/ui/UiTest.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/cards/UiItem.h"

namespace Tovanel::UI {

namespace {

using Types::ItemCategory;
using ItemTexts = UiTest;

TEST_F(ItemTexts, AnItemWithoutARowIsNamedByItsKindAndId) {
    using enum ItemCategory;
    const std::tuple<ItemCategory, int64_t, const char*> cases[] = {{GuildCoin, -1, "ギルドコイン"},
                                                                    {Weapon, -7, "Weapon(-7)"},
                                                                    {Ticket, -7, "Ticket-7"},
                                                                    {FoodRecipe, -7, ""},
                                                                    {CollectTool, 1, ""},
                                                                    {None, 1ll << 40, "??\?(1099511627776)"}};
    for (const auto& [category, id, name] : cases) EXPECT_EQ(UiItem::ToName(category, id), name);
}

TEST_F(ItemTexts, ARecipeIsToldOfAsItsProduct) {
    for (const auto& recipe : Data::Master().ExcelFoodRecipeTable->items) {
        const auto product =
            recipe.RecipeType == Types::RecipeType::Food ? ItemCategory::Food : ItemCategory::FoodMaterial;
        EXPECT_EQ(UiItem::ToName(ItemCategory::FoodRecipe, recipe.ID),
                  UiItem::ToName(product, recipe.FinishedProductId));
        EXPECT_EQ(UiItem::ToDescription(ItemCategory::FoodRecipe, recipe.ID),
                  UiItem::ToDescription(product, recipe.FinishedProductId));
    }
}

TEST(MasterDataTableUtility, OnlyThreeGroupsOfDigitsAreATextId) {
    EXPECT_EQ(MasterDataTableUtility::TryGetId("01_002_0003"), 10020003);
    for (const char* other : {"", "Rarity", "a10_002_0003", "10_002_000399", "10-002-0003", "1x_002_0003"})
        EXPECT_FALSE(MasterDataTableUtility::TryGetId(other)) << other;
}

}

}
