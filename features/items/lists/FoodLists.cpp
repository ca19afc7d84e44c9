/*
 * Builds lists of foods, recipes and materials, and the rules for sorting and filtering them.
 * OfRecipes and OfMaterials walk the master tables and add what the player has to each row,
 * leaving out rows that are neither owned nor revealed; OfFoods walks the player's foods instead.
 * The public rule makers start from CommonRules, under a setting name of their own, and add what
 * fits their list.
 */
#include "features/items/lists/FoodLists.h"

#include "data/masterdata/Growth.h"
#include "data/masterdata/MasterDataTable.h"
#include "ui/cards/sorting/ItemUpdateLog.h"

namespace Tovanel::UI::FoodLists {

namespace {

using Types::Food, Types::FoodMaterial, Types::FoodRecipe, Types::RecipeType;

// Null when the player doesn't have the recipe.
const FoodRecipe* FindRecipe(const Recipes& recipes, int32_t masterId) {
    return FirstWith(recipes, &FoodRecipe::MasterFoodRecipeId, masterId);
}

// Serves any bag whose records have a Level and a 64-bit master id; masterId says which member
// holds that id.
template <class Owned>
std::set<int32_t> UpdateSet(const Listing& listing, const std::vector<Owned>& bag,
                            int64_t Owned::* masterId) {
    return ItemUpdateLog::GetUpdateSet(listing.LogKey,
                                       ItemUpdateLog::EntriesOf(bag, masterId, &Owned::Level));
}

ListRules<Model> CommonRules(std::string settingName) {
    ListRules<Model> rules(std::move(settingName));
    rules.ByIdAndRarity();
    rules.Sort(60, &Model::LastObtainAt);
    rules.Sort(70, &Model::RecipeObtainAt);
    rules.Sort(80, &Model::Amount);
    return rules;
}

void FilterByDifficulty(ListRules<Model>& rules) {
    // Each pair joins a filter number to the value it lets through: 1 goes with difficulty 0, and
    // 2 with difficulty 1.
    rules.Filter(30, &Model::GetCookDifficultyLevel, {{1, 0}, {2, 1}});
}

// The group is a parameter because it differs by list: 20 in CookRules, 30 in
// CollectedRecipeRules.
void FilterByProduct(ListRules<Model>& rules, int32_t group) {
    rules.Filter(group, &Model::Type, {{1, RecipeType::Food}, {2, RecipeType::FoodMaterial}});
}

void FilterByBaseGroup(ListRules<Model>& rules) {
    using enum Types::BaseFoodMaterialGroup;
    // The numbers skip 6, so they can't be taken for positions in the list.
    rules.Filter(
        40, &Model::BaseFoodMaterialGroup,
        {{1, Grain}, {2, Meat}, {3, Seafood}, {4, Vegetable}, {5, Fruit}, {7, Other}, {8, ProcessFood}});
}

}

Model::Ptr OfRecipe(const Model::RecipeRow& row, const Foods& foods, const Materials& materials,
                    const Recipes& recipes) {
    const FoodRecipe* const recipe = FindRecipe(recipes, row.ID);
    const int32_t product = row.FinishedProductId;
    // With this very row: the product's own may name another recipe that makes it too.
    if (row.RecipeType == RecipeType::Food) {
        if (const Food* const food = FirstWith(foods, &Food::MasterFoodId, product))
            return Model::Create(&row, Data::Master().ExcelFoodTable->Find(product), nullptr, recipe, food);
    } else if (const auto* const material =
                   FirstWith(materials, &FoodMaterial::MasterFoodMaterialId, product)) {
        return Model::Create(&row, nullptr, Data::Master().ExcelFoodMaterialTable->Find(product), recipe,
                             nullptr, material);
    }
    // Reached when the player holds none of the product. A recipe they lack is then told by a
    // blank record with Id -1, which lives only until this function returns.
    FoodRecipe unknown;
    unknown.Id = -1;
    return Model::OfRecipe(&row, recipe ? recipe : &unknown);
}

Listed<Model> OfFoods(const Foods& foods, const Recipes& recipes) {
    Listed<Model> models;
    for (const Food& food : foods) {
        // A food without a master row is still listed, just without a recipe.
        const Model::FoodRow* const row = Data::Master().ExcelFoodTable->Find(int32_t(food.MasterFoodId));
        models.push_back(Model::Create(food, row ? FindRecipe(recipes, row->RecipeMasterId) : nullptr));
    }
    return models;
}

Listed<Model> OfRecipes(const Listing& listing, const Foods& foods, const Materials& materials,
                        const Recipes& recipes) {
    // The set is looked up by master id, hence the test with row.ID below.
    const std::set<int32_t> updated = UpdateSet(listing, recipes, &FoodRecipe::MasterFoodRecipeId);
    Listed<Model> models;
    for (const Model::RecipeRow& row : Data::Master().ExcelFoodRecipeTable->items) {
        const Model::Ptr model = OfRecipe(row, foods, materials, recipes);
        // A recipe the player lacks still appears if they hold its product or the listing reveals
        // its row.
        if (!HasRecipe(*model) && !HasProduct(*model) && !listing.IsRevealed(row)) continue;
        model->IsUpdate = updated.contains(row.ID);
        model->ShowAsRecipe = true;
        models.push_back(model);
    }
    return models;
}

Listed<Model> OfMaterials(const Listing& listing, const Materials& materials, const Recipes& recipes) {
    const std::set<int32_t> updated = UpdateSet(listing, materials, &FoodMaterial::MasterFoodMaterialId);
    Listed<Model> models;
    for (const Model::MaterialRow& row : Data::Master().ExcelFoodMaterialTable->items) {
        const FoodMaterial* const owned = FirstWith(materials, &FoodMaterial::MasterFoodMaterialId, row.ID);
        if (!owned && !listing.IsRevealed(row)) continue;
        // A revealed material the player lacks gets a record with Id -1 and its master id, so that
        // it goes through the same Create as an owned one.
        models.push_back(
            Model::Create(owned ? *owned : FoodMaterial{.Id = -1, .MasterFoodMaterialId = row.ID},
                          FindRecipe(recipes, row.RecipeMasterId)));
        models.back()->IsUpdate = updated.contains(row.ID);
    }
    return models;
}

ListRules<Model> DeckRules() {
    ListRules<Model> rules = CommonRules("Food-DeckEdit");
    FilterByDifficulty(rules);
    rules.Sort(40, &Model::ClassificationSortValue);
    return rules;
}

ListRules<Model> CookRules() {
    ListRules<Model> rules = CommonRules("Food-Cook");
    FilterByProduct(rules, 20);
    FilterByDifficulty(rules);
    // Ownership means the recipe here, not the dish made from it.
    rules.FilterByOwnership(50, HasRecipe);
    rules.Sort(40, &Model::ClassificationSortValue);
    return rules;
}

ListRules<Model> MaterialRules() {
    ListRules<Model> rules = CommonRules("Food-RecipeDevelop");
    FilterByBaseGroup(rules);
    // Judged by WasObtained here, but by HasProduct in CollectedMaterialRules, so the same filter
    // can split the two lists differently.
    rules.FilterByOwnership(50, WasObtained);
    rules.Sort(50, &Model::ClassificationSortValue);
    return rules;
}

ListRules<Model> CollectedRecipeRules() {
    ListRules<Model> rules = CommonRules("CollectionBonus-FoodRecipe");
    FilterByProduct(rules, 30);
    rules.FilterByOwnership(50, HasRecipe);
    // The model names a single job while the filter takes TargetJobs, hence the wrapping.
    rules.FilterByJob(70,
                      [](const Model& model) { return TargetJobs{model.RecipeCollectionBonusTargetJob}; });
    rules.Sort(11, &Model::IsUpdate);
    rules.Sort(40, &Model::FoodCategory);
    rules.SortByStats(2010, &Model::RecipeCollectionBonusParameter);
    return rules;
}

ListRules<Model> CollectedMaterialRules() {
    ListRules<Model> rules = CommonRules("CollectionBonus-FoodMaterial");
    FilterByBaseGroup(rules);
    rules.FilterByOwnership(50, HasProduct);
    rules.FilterByJob(70,
                      [](const Model& model) { return TargetJobs{model.MaterialCollectionBonusTargetJob}; });
    // Sorts by the flag that OfMaterials sets from the update log; in a list built without it,
    // this sort would have nothing to go by.
    rules.Sort(11, &Model::IsUpdate);
    rules.Sort(50, &Model::BaseFoodMaterialGroup);
    rules.SortByStats(2010, &Model::MaterialCollectionBonusParameter);
    return rules;
}

}
