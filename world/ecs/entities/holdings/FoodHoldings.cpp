/*
 * Keeps the food cards for battle and the bags of foods, materials and recipes. The cards are
 * shared objects that are replaced as a whole, with an event for those who show them. The bags
 * take one full list each and are then kept current by updates of whole records, without any
 * event.
 */
#include "world/ecs/entities/holdings/FoodHoldings.h"

#include "world/ecs/entities/holdings/Search.h"

namespace World {

using namespace Holdings;

// Has no guard, so a deck can be set again at any time. The event follows the move, so the new
// cards are already in place when it is raised.
void IActiveFoodDeckComponent::SetDeckInfo(std::vector<std::shared_ptr<ActivatableFood>> foods) {
    Foods = std::move(foods);
    NotifyDeckInfoUpdate.Raise();
}

std::shared_ptr<ActivatableFood> IActiveFoodDeckComponent::TryGetFood(int32_t masterFoodId) const {
    // Empty slots are passed over. If two slots held the same food, the first would be returned.
    return FindShared(Foods, masterFoodId, &ActivatableFood::MasterFoodId);
}

bool IActiveFoodDeckComponent::ContainsFood(int32_t masterFoodId) const {
    const auto food = TryGetFood(masterFoodId);
    return food && food->AvailableAmount > 0;
}

void IFoodBagComponent::Set(std::vector<Types::Food> foods) {
    // A later list is dropped even if it is newer; after the first one, changes have to come
    // through UpdateFood.
    if (!std::exchange(AlreadySetFoods, true)) Foods = std::move(foods);
}

// Foods are matched by their own Id, not by a master id. The whole record is overwritten, so the
// caller must pass a complete one.
void IFoodBagComponent::UpdateFood(const Types::Food& food) { AddOrReplace(Foods, food, &Types::Food::Id); }

void IFoodBagComponent::UpdateFoods(const std::vector<Types::Food>& foods) {
    for (const auto& food : foods) UpdateFood(food);
}

const Types::Food* IFoodBagComponent::FindFood(int64_t id) const {
    return FirstWith(Foods, &Types::Food::Id, id);
}

void IFoodMaterialBagComponent::Set(std::vector<Types::FoodMaterial> materials) {
    if (!std::exchange(AlreadySetMaterials, true)) Materials = std::move(materials);
}

void IFoodMaterialBagComponent::UpdateMaterial(const Types::FoodMaterial& material) {
    // Materials are matched by master id, so the bag grows by at most one record for each kind of
    // material.
    AddOrReplace(Materials, material, &Types::FoodMaterial::MasterFoodMaterialId);
}

void IFoodMaterialBagComponent::UpdateMaterials(const std::vector<Types::FoodMaterial>& materials) {
    for (const auto& material : materials) UpdateMaterial(material);
}

const Types::FoodMaterial* IFoodMaterialBagComponent::FindMaterial(int64_t masterMaterialId) const {
    return FirstWith(Materials, &Types::FoodMaterial::MasterFoodMaterialId, masterMaterialId);
}

void IFoodRecipeBagComponent::Set(std::vector<Types::FoodRecipe> recipes) {
    if (!std::exchange(AlreadySetRecipes, true)) Recipes = std::move(recipes);
}

void IFoodRecipeBagComponent::UpdateRecipe(const Types::FoodRecipe& recipe) {
    // Like foods, recipes go by their own Id, which is also what FindRecipe expects.
    AddOrReplace(Recipes, recipe, &Types::FoodRecipe::Id);
}

void IFoodRecipeBagComponent::UpdateRecipes(const std::vector<Types::FoodRecipe>& recipes) {
    for (const auto& recipe : recipes) UpdateRecipe(recipe);
}

const Types::FoodRecipe* IFoodRecipeBagComponent::FindRecipe(int64_t id) const {
    return FirstWith(Recipes, &Types::FoodRecipe::Id, id);
}

ActiveFoodDeckNode& FoodDeckFactory::BuildActiveDeck(int64_t id) {
    return BuildPlain<ActiveFoodDeckNode, IActiveFoodDeckComponent>(id);
}

FoodRelatedBagNode& FoodRelatedBagFactory::Build(int64_t id) {
    // The three bags share one id and one node, but each has its own flag and may be filled at a
    // different time.
    return BuildPlain<FoodRelatedBagNode, IFoodBagComponent, IFoodMaterialBagComponent,
                      IFoodRecipeBagComponent>(id);
}

}
