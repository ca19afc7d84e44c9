/*
 * Checks the names, descriptions and icon paths that UiItem gives for a category and an id. It
 * covers items without a row, rows that lack a name or an icon, and recipes, which borrow the
 * texts of what they produce. One test puts small tables of its own into the global master data,
 * while the others use the UiTest fixture.
 */
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "tests/data/LogLines.h"
#include "tests/ui/UiTest.h"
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

TEST(ItemRows, WhatTheyLackIsToldByItsId) {
    const auto master = std::make_shared<Data::MasterDataTable>();
    // The row has a description but no name, so the name falls back to category and id.
    master->WeaponTable->items = {{.ID = 12, .Description = "-"}};
    master->WeaponTable->OnLoaded();
    master->TicketTable->items = {{.ID = 5, .VisualKitId = 9}};
    master->TicketTable->OnLoaded();
    Data::MasterDataTable::Set(master);

    EXPECT_EQ(UiItem::ToName(ItemCategory::Weapon, 12), "Weapon(12)");
    EXPECT_EQ(UiItem::ToDescription(ItemCategory::Weapon, 12), "-");
    const LogLines log;
    // Ticket 5 has a row but its icon 9 has none, and ticket 6 has no row, so the log names a
    // different table for each.
    for (const int32_t id : {5, 6}) EXPECT_EQ(UiItem::SmallIconPath(ItemCategory::Ticket, id), "");
    EXPECT_EQ(log.Text(),
              "Error : TicketIcon に ID:9が見つかりませんでした。\n"
              "Error : Ticket.xlsxに ID:6が見つかりませんでした。\n");
    // The table is global and would otherwise stay in place for the tests that follow.
    Data::MasterDataTable::Set(nullptr);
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

}

}
