#pragma once

#include "features/items/lists/ListRules.h"
#include "features/items/lists/Listing.h"
#include "ui/cards/FoodInformationModel.h"

// What the kitchen and the collection list of foods, materials and recipes, and by which rules.
namespace Tovanel::UI::FoodLists {

using Model = FoodInformationModel;
using Foods = std::vector<Types::Food>;
using Materials = std::vector<Types::FoodMaterial>;
using Recipes = std::vector<Types::FoodRecipe>;

// With what the player owns of its product. Without the recipe itself and its product, its level is 0.
Model::Ptr OfRecipe(const Model::RecipeRow& row, const Foods& foods, const Materials& materials,
                    const Recipes& recipes);

// Those that are owned.
Listed<Model> OfFoods(const Foods& foods, const Recipes& recipes);
// Those that are owned or revealed, in the order of their table; a recipe also once its product is owned.
Listed<Model> OfRecipes(const Listing& listing, const Foods& foods, const Materials& materials,
                        const Recipes& recipes);
Listed<Model> OfMaterials(const Listing& listing, const Materials& materials, const Recipes& recipes = {});

inline bool HasRecipe(const Model& model) { return model.RecipeId >= 0; }
inline bool HasProduct(const Model& model) { return model.Id >= 0; }
inline bool WasObtained(const Model& model) { return model.LastObtainAt > 0; }

// The pages of the kitchen.
ListRules<Model> DeckRules();
ListRules<Model> CookRules();
ListRules<Model> MaterialRules();
// Those of the collection.
ListRules<Model> CollectedRecipeRules();
ListRules<Model> CollectedMaterialRules();

}
