/*
 * Checks the rules behind the item lists: how slots exchange dishes, how much can be cooked, what
 * is listed and in which order, and which choices of sorting and filtering exist. Most of it runs
 * on plain records without opening a window, but the lists are built against the real master data,
 * so ids and counts here depend on those tables. Lists are made for a name and a time, and the
 * name also ties them to what was listed before. Two result windows for recipes close the round.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/ScheduleUtility.h"
#include "features/items/collection/CollectionLists.h"
#include "features/items/cooking/CookingRules.h"
#include "features/items/cooking/FoodResults.h"
#include "features/items/cooking/FoodSlots.h"
#include "tests/data/ServerTimeFixture.h"
#include "tests/ui/cards/CardTest.h"
#include "tests/whole/Tour.h"

namespace Tovanel::UI {

namespace {

using Types::FoodMaterial;

// As a listing's time this lies before every reveal, so only what the player's own things bring in
// is listed. At time 0 the whole recipe table is listed.
constexpr int64_t Never = -1;

// Keeps the order of the models. The condition goes through std::invoke, so that a lambda, a
// function or a pointer to a member such as IsUpdate can be passed.
template <class Model, class Keep>
std::vector<int32_t> IdsOf(const Listed<Model>& models, Keep keep) {
    std::vector<int32_t> ids;
    for (const auto& model : models)
        if (std::invoke(keep, *model)) ids.push_back(model->MasterId);
    return ids;
}

template <class Model>
std::vector<int32_t> IdsOf(const Listed<Model>& models) {
    return IdsOf(models, [](const Model&) { return true; });
}

using Ids = std::vector<int32_t>;

// The record's id differs from the master id on purpose of contrast: dish 3 has the id 103. A
// mix-up of the two would show in the lists.
Types::Food Dish(int64_t masterId) {
    Types::Food food;
    food.Id = 100 + masterId;
    food.MasterFoodId = masterId;
    food.Amount = 3;
    return food;
}

Types::FoodRecipe Recipe(int64_t masterId, int64_t level = 1) {
    Types::FoodRecipe recipe;
    recipe.Id = 200 + masterId;
    recipe.MasterFoodRecipeId = masterId;
    recipe.Level = level;
    return recipe;
}

// A card with a number lies in that slot, counted from 0, and one without comes from the list. If
// the listed dish is carried already, its slot takes part: B from the list onto the empty slot 2
// turns {A, B, None} into {A, None, B}, so that no dish is carried twice. Two dishes that are both
// not carried change nothing.
TEST(FoodSlots, TwoCardsExchangeTheirDishes) {
    constexpr int64_t A = 11, B = 12, C = 13, D = 14, None = FoodSlots::Empty;
    const struct {
        const char* what;
        FoodSlots::Card source, destination;
        FoodSlots after;
    } cases[] = {
        {"two slots", {A, 0}, {B, 1}, {{B, A, None}}},
        {"into an empty slot", {A, 0}, {None, 2}, {{None, B, A}}},
        {"an empty slot first", {None, 2}, {A, 0}, {{None, B, A}}},
        {"from the list over a dish", {C}, {A, 0}, {{C, B, None}}},
        {"a slot, then the list", {B, 1}, {C}, {{A, C, None}}},
        {"an empty slot, then the list", {None, 2}, {C}, {{A, B, C}}},
        {"a carried dish from the list", {B}, {None, 2}, {{A, None, B}}},
        {"two carried dishes in the list", {A}, {B}, {{B, A, None}}},
        {"onto its own slot", {A}, {A, 0}, {{A, B, None}}},
        {"two that are not carried", {C}, {D}, {{A, B, None}}},
    };
    for (const auto& c : cases) {
        // Each case starts from fresh slots, so no exchange depends on an earlier one.
        FoodSlots slots{{A, B, None}};
        slots.Exchange(c.source, c.destination);
        EXPECT_EQ(slots.Ids, c.after.Ids) << c.what;
    }
}

// The range holds the least, the greatest and whether cooking is possible. With 96 owned and a
// limit of 99 there is room for 3, though 50 could be made. Lacking materials leave {1, 1}
// switched off, while a full bag gives {0, 0}, also when 120 are owned and the room would be
// negative.
TEST(CookingRules, TheSliderOffersWhatMaterialsAndBagAllow) {
    const struct {
        int32_t creatable, owned;
        CookingRules::AmountRange range;
    } cases[] = {{2, 0, {1, 2, true}},
                 {50, 96, {1, 3, true}},
                 {0, 0, {1, 1, false}},
                 {5, 99, {0, 0, false}},
                 {5, 120, {0, 0, false}}};
    for (const auto& c : cases)
        EXPECT_EQ(CookingRules::RangeOf(c.creatable, c.owned, 99), c.range) << c.creatable << ", " << c.owned;
}

using Secrets = ServerTimeTest;

TEST_F(Secrets, AreOutOnTheDayThatTheTableNamesAlsoBeforeALeapYear) {
    const CalendarTime day{.Year = 2027, .Month = 10, .Day = 31};
    const Data::WeaponTable::Weapon broom{.CollectionRevealDatetime =
                                              Data::ScheduleUtility::DateTimeToTickTime(day)};
    // One tick before the day begins by the local calendar the broom is still secret, and the next
    // tick reveals it. Listing::Now is asked again each time, since it takes the time when it is
    // called.
    server->now = Clock::FromLocalCalendar(day) - 1;
    EXPECT_FALSE(Listing::Now("").IsRevealed(broom));
    server->now += 1;
    EXPECT_TRUE(Listing::Now("").IsRevealed(broom));
}

class ItemLists : public CardTest {};

TEST_F(ItemLists, TheScarcestMaterialDecidesHowMuchIsCooked) {
    // Fills the places 1 and 3 and marks the rest with -1, so that a gap between materials must be
    // skipped.
    FoodInformationModel::RecipeRow row;
    row.FoodMaterial1Id = 1;
    row.FoodMaterial1Amount = 3;
    row.FoodMaterial3Id = 2;
    row.FoodMaterial3Amount = 2;
    row.FoodMaterial2Id = row.FoodMaterial4Id = row.FoodMaterial5Id = -1;
    const FoodMaterial first{.MasterFoodMaterialId = 1, .Amount = 10},
        second{.MasterFoodMaterialId = 2, .Amount = 5};
    // The bag is passed in reverse, yet the materials come in the recipe's order.
    const auto materials = CookingRules::MaterialsOf(&row, {second, first});
    EXPECT_EQ(IdsOf(materials), (Ids{1, 2}));
    // 10 pieces at 3 each are enough for 3, and 5 at 2 each for 2, so 2 can be made. A material
    // that is absent from the bag counts as 0, and no materials at all give 0 instead of an
    // unlimited amount.
    EXPECT_EQ(CookingRules::CalcCreatableAmount(materials), 2);
    EXPECT_EQ(CookingRules::CalcCreatableAmount(CookingRules::MaterialsOf(&row, {first})), 0);
    EXPECT_EQ(CookingRules::CalcCreatableAmount({}), 0);
}

TEST_F(ItemLists, BeforeItsTimeARecipeIsListedOnlyWithItselfOrItsProduct) {
    // The material's own id is 7, so finding 15 in the lists shows that the master id was used.
    const FoodLists::Materials flour{{.Id = 7, .MasterFoodMaterialId = 15}};
    const auto list = [&](int64_t now, int64_t level) {
        return FoodLists::OfRecipes({"Recipes", now}, {Dish(3)}, flour, {Recipe(1), Recipe(2, level)});
    };
    // Recipes 1 and 2 are listed for themselves, 3 for its dish and 15 for the flour that is
    // owned.
    const auto first = list(Never, 1);
    EXPECT_EQ(IdsOf(first), (Ids{1, 2, 3, 15}));
    EXPECT_EQ(IdsOf(first, FoodLists::HasRecipe), (Ids{1, 2}));
    // The order of the listings matters here, as the levels seen by one are remembered for the
    // next. At first both recipes are news; then only recipe 2, which rose from level 1 to 2; and
    // the third listing, with the same levels, has none.
    EXPECT_EQ(IdsOf(first, &FoodInformationModel::IsUpdate), (Ids{1, 2}));
    EXPECT_EQ(IdsOf(list(Never, 2), &FoodInformationModel::IsUpdate), Ids{2});

    const auto revealed = list(0, 2);
    EXPECT_EQ(revealed.size(), Data::Master().ExcelFoodRecipeTable->items.size());
    EXPECT_EQ(IdsOf(revealed, FoodLists::HasRecipe), (Ids{1, 2}));
    EXPECT_EQ(IdsOf(revealed, &FoodInformationModel::IsUpdate), Ids{});
    EXPECT_EQ(IdsOf(FoodLists::OfMaterials({"Materials", Never}, flour)), Ids{15});
}

TEST_F(ItemLists, ASecretIsListedOnceItIsOwnedAndTheUnownedAreObtainedLast) {
    constexpr int32_t Secret = 31, OtherSecret = 32;
    // Secret is owned at level 3 and OtherSecret is not. Only the first may be listed, although
    // the time is the same for both.
    const auto armors =
        CollectionLists::OfArmors({"Armors", 0}, {{Secret, 3, 0, 500}, {12, 1, 0, 900}}, Types::Race::Man);
    const ListRules rules = CollectionLists::ArmorRules();
    const auto setting = SortFilter::Create(rules.SettingName);
    setting->Sort2.Set(SortValue{50, false});
    const auto sorted = rules.Apply(armors, *setting);
    const Ids ids = IdsOf(sorted);
    // The owned ones come by their last value, 500 before 900, and 11, which isn't owned, follows.
    // Just the first three are compared, since the rest depends on the table.
    EXPECT_EQ(Ids(ids.begin(), ids.begin() + 3), (Ids{Secret, 12, 11}));
    EXPECT_EQ(std::ranges::count(ids, OtherSecret), 0);
    EXPECT_EQ(sorted[0]->CollectionBonusParameter->Level, 3);
    // What isn't owned has level 0 itself, but its bonus is described as that of level 1.
    EXPECT_EQ(sorted[2]->CollectionBonusParameter->Level, 1);
    EXPECT_EQ(sorted[2]->Level, 0);
}

TEST_F(ItemLists, EveryChoiceThatTheTableOffersIsUnderstood) {
    const auto check = [](const auto& rules, const auto& models) {
        SCOPED_TRACE(rules.SettingName);
        // An empty list would pass the loops below without checking a filter.
        ASSERT_FALSE(models.empty());
        for (const SortItem& item : SortFilter::SortGroup(rules.SettingName).Items)
            EXPECT_TRUE(rules.Sorts.contains(item.id)) << item.id;
        for (const FilterGroup& group : SortFilter::FilterGroups(rules.SettingName)) {
            // What no item takes would vanish as soon as any is switched off.
            for (const auto& model : models) {
                const auto takes = [&](const auto& item) {
                    // Both lookups use at, so a group or choice that the table offers and the
                    // rules don't know throws and fails the test.
                    return rules.Filters.at(group.id).at(item.id)(model);
                };
                EXPECT_GT(std::ranges::count_if(group.Elements, takes), 0)
                    << group.id << ": " << model->MasterId;
            }
        }
    };
    // Time 0 with empty bags brings in the tables' unowned items too, so the filters meet far more
    // than one player's things. The deck lists dishes that are owned, which is why it is given
    // two.
    const Listing now{"All", 0};
    const auto recipes = FoodLists::OfRecipes(now, {}, {}, {});
    const auto materials = FoodLists::OfMaterials(now, {});
    check(FoodLists::DeckRules(), FoodLists::OfFoods({Dish(1), Dish(10)}, {}));
    check(FoodLists::CookRules(), recipes);
    check(FoodLists::MaterialRules(), materials);
    check(FoodLists::CollectedRecipeRules(), recipes);
    check(FoodLists::CollectedMaterialRules(), materials);
    check(CollectionLists::WeaponRules(), CollectionLists::OfWeapons(now, {}));
    check(CollectionLists::ArmorRules(), CollectionLists::OfArmors(now, {}, Types::Race::Man));
    check(CollectionLists::AccessoryRules(), CollectionLists::OfAccessories(now, {}, Types::Race::Man));
    check(CollectionLists::RelicRules(), CollectionLists::OfRelics(now, {}));
}

class RecipeResults : public CardTest {};

TOUR(RecipeResults, ASuccessDescribesTheRecipeAndAFailureOnlySaysSo) {
    const std::string edge = "OpenFoodRecipeCreateResultTransition";
    // Left empty it is the result of a failure; with a recipe filled in below, the same object
    // opens the success window.
    FoodRecipeCreateResult result;
    Open("ui/items/RecipeFailed", result, edge);
    Fingers::WaitFor("レシピはひらめきませんでした…");
    NotePicture("no new recipe");
    Fingers::Tap("CloseButton");
    Fingers::WaitUntilGone("RecipeFailed");

    // Recipe 4 is the omelette. The pair's first half is empty and the second holds the new
    // recipe.
    result.ObtainedFoodRecipe = {std::nullopt, Recipe(4)};
    Open("ui/items/RecipeSuccess", result, edge);
    EXPECT_TRUE(Fingers::Shows("新しいレシピをひらめきました！"));
    EXPECT_TRUE(Fingers::Shows("草原オムレツ"));
    EXPECT_TRUE(Fingers::Shows("―/2")) << "its materials are no secret, also where nobody counts them";
    NotePicture("a new recipe");
}

}

}
