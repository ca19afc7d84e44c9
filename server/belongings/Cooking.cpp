/*
 * Cooks dishes and prepared materials, and sets which foods are in the food slots. Cook checks an
 * order in full, rolls each unit, then pays, grants and raises mastery within one hero.Change.
 * Messages go out only once that change is saved, and the progress of quests follows after the
 * answer. UpdateFoodDeck works in the same order on a copy of the slots.
 */
#include <algorithm>

#include "data/masterdata/CookingChance.h"
#include "network/tcp/EconomyFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Hand.h"
#include "server/belongings/Grants.h"
#include "server/field/Hero.h"
#include "server/quests/Deeds.h"

// Cooking, and which foods are at hand.
namespace Server {

namespace {

using Recipe = Data::ExcelFoodRecipeTable::FoodRecipe;

constexpr int32_t PerMille = 1000;

// Adds up slots that name the same material, because Cook checks each entry by itself. With slots
// (7, 2) and (7, 1) and 3 units this gives one entry of 9; entries of 6 and 3 would both pass with
// only 6 held.
std::vector<Item> MaterialsOf(const Recipe& row, int64_t units) {
    const std::pair<int32_t, int32_t> slots[] = {{row.FoodMaterial1Id, row.FoodMaterial1Amount},
                                                 {row.FoodMaterial2Id, row.FoodMaterial2Amount},
                                                 {row.FoodMaterial3Id, row.FoodMaterial3Amount},
                                                 {row.FoodMaterial4Id, row.FoodMaterial4Amount},
                                                 {row.FoodMaterial5Id, row.FoodMaterial5Amount}};
    std::vector<Item> materials;
    for (const auto& [id, amount] : slots) {
        if (id <= 0) continue;
        Item* same = FirstWith(materials, &Item::Id, id);
        (same ? *same : materials.emplace_back(ItemCategory::FoodMaterial, id, 0)).Amount += amount * units;
    }
    return materials;
}

bool Cook(Hero& hero, RecipeType type, int64_t recipeId, int64_t units, ObtainedItemSet& set,
          std::vector<FoodMaterial>& left) {
    Character& character = hero.Character;
    FoodRecipe* recipe = FirstWith(character.Recipes, &FoodRecipe::MasterFoodRecipeId, recipeId);
    const Recipe* row = RowOf(Rows().ExcelFoodRecipeTable, recipeId);
    if (!recipe || !row || row->RecipeType != type) return false;

    const bool isFood = type == RecipeType::Food;
    const ObtainedReason reason = isFood ? ObtainedReason::CreateFood : ObtainedReason::CreateFoodMaterial;
    Item product{isFood ? ItemCategory::Food : ItemCategory::FoodMaterial, row->FinishedProductId, 0};
    Grants grants(hero);
    // Room is counted as if every unit succeeded: with a limit of 100 and 96 held, an order of 5
    // is refused whatever the rolls would give.
    const int64_t room =
        Parameters().GetInt(isFood ? "FOOD_AMOUNT_MAX" : "FOOD_MATERIAL_AMOUNT_MAX") - grants.Held(product);
    if (units < 1 || units > room) return false;
    const std::vector<Item> materials = MaterialsOf(*row, units);
    // Pay throws where CanPay is false, so a shortage has to be found before the change begins.
    if (!std::ranges::all_of(materials, [&](const Item& material) { return grants.CanPay(material); }))
        return false;

    // Taken once, so all units of an order are rolled at the mastery from before it.
    const int32_t rate = Data::CookingChance(*row, recipe->CookMasteryLevel);
    bool hasLearnt = false;
    for (int64_t unit = 0; unit < units; ++unit) {
        const bool succeeds = Roll(rate, PerMille);
        product.Amount += succeeds;
        // A failed unit may teach too, at its own rate. The flag makes it one level at most for an
        // order, however many units teach.
        hasLearnt |=
            Roll(succeeds ? row->MasteryLevelUpRateOnSuccess : row->MasteryLevelUpRateOnFailed, PerMille);
    }
    // Of what is prepared for other dishes no quest speaks.
    std::vector<Deed> deeds;
    if (isFood) deeds.push_back({QuestEventTriggerKind::CreateFood, product.Id, product.Amount});
    Progress progress(hero, deeds);
    const bool isSaved = hero.Change([&] {
        for (const Item& material : materials) grants.Pay(material);
        // Granting an amount of 0 would still put a record of the dish into the bag.
        if (product.Amount > 0) grants.Grant(reason, {product});
        // A copy, since the next line changes the recipe in place and the set shows both states.
        const FoodRecipe before = *recipe;
        recipe->CookMasteryLevel += hasLearnt;
        grants.SetOf(reason).ObtainedFoodRecipes = {{before, *recipe}};
        progress.Save();
    });
    if (!isSaved) return false;

    grants.Tell(hero);
    set = grants.SetOf(reason);
    // Pay leaves a used-up stack in the bag with amount 0, so it is still found here.
    for (const Item& material : materials)
        left.push_back(*FirstWith(character.FoodMaterials, &FoodMaterial::MasterFoodMaterialId, material.Id));
    // Captured by value: the local is gone by the time this runs.
    AfterAnswer([progress] { progress.Tell(); });
    return true;
}

auto Cooks(RecipeType type) {
    return [type](Hero& hero, int64_t recipeId, int64_t units, ObtainedItemSet& set,
                  std::vector<FoodMaterial>& left,
                  int64_t& result) { result = Cook(hero, type, recipeId, units, set, left) ? 0 : Refused; };
}

void UpdateFoodDeck(Hero& hero, const std::vector<FoodDeckSlotForUpdate>& changes, int64_t& result) {
    // Each early return below thus counts as a refusal.
    result = Refused;
    Ids slots = hero.Character.FoodSlots;
    for (const FoodDeckSlotForUpdate& change : changes) {
        if (change.SlotNumber < 1 || change.SlotNumber > std::ssize(slots)) return;
        // Only the record is looked for, not its amount: a food that is used up may stay in a
        // slot.
        if (change.FoodId && !FirstWith(hero.Character.Foods, &Food::Id, *change.FoodId)) return;
        slots[size_t(change.SlotNumber - 1)] = change.FoodId.value_or(0);
    }
    // Checked after all changes, so two foods can trade places: 5, 8, 0 becomes 8, 8, 0 halfway
    // and 8, 5, 0 at the end.
    if (std::ranges::any_of(slots, [&](int64_t id) { return id != 0 && std::ranges::count(slots, id) > 1; }))
        return;
    if (!hero.Change([&] { hero.Character.FoodSlots = slots; })) return;
    result = 0;
    AfterAnswer([&hero] { TellFoodDeck(hero); });
}

}

void AnswerCooking(Servers& servers) {
    auto& food = *servers.Game.Food;
    food.SendCreateFoodRequest.Serve(Cooks(RecipeType::Food));
    food.SendCreateMaterialRequest.Serve(Cooks(RecipeType::FoodMaterial));
    food.SendDeckUpdateRequest.Serve(UpdateFoodDeck);
    // Recipes are found and bought, never invented.
    food.SendCreateFoodRecipeRequest.Handler =
        [](Player&, const std::vector<FoodRecipeSlot>&, ObtainedItemSet&, std::vector<FoodMaterial>&,
           FoodRecipeResearchResult& result) { result = FoodRecipeResearchResult::UnknownError; };
}

}
