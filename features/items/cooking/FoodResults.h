/*
 * Holds what cooking and recipe trials hand to their result windows, with the interfaces by which
 * a result is read from one window and set on the next.
 */
#pragma once

#include "network/records/Obtained.h"
#include "ui/cards/FoodInformationModel.h"

namespace Tovanel::UI {

// OpenFoodCreateResultTransition, into ui/items/FoodSuccess and FoodFailed.
struct FoodCreateResult {
    // The product, as the player has it now.
    FoodInformationModel::Ptr Model;
    int32_t AmountCreate = 0, AmountSuccess = 0;
    int32_t UptickCookMasteryLevel = 0;

    // With 5 asked for and 3 gained, 2 have failed.
    int32_t AmountFailed() const { return AmountCreate - AmountSuccess; }
};
struct IFoodCreateResultProperty {
    virtual FoodCreateResult GetFoodCreateResult() = 0;
    virtual void SetFoodCreateResult(const FoodCreateResult& result) = 0;
};

// OpenFoodRecipeCreateResultTransition, into ui/items/RecipeSuccess and RecipeFailed.
struct FoodRecipeCreateResult {
    Types::FoodRecipeResearchResult Result{};
    std::vector<Types::FoodMaterial> ConsumedMaterials;
    std::optional<Types::ObtainedFoodRecipe> ObtainedFoodRecipe;
    // What the trial has yielded, if anything.
    std::optional<Types::ObtainedFood> ObtainedFood;
    std::optional<Types::ObtainedFoodMaterial> ObtainedMaterial;

    // Null when no recipe was obtained. The pointer leads into this object, so it must not be used
    // once the object is gone or ObtainedFoodRecipe is replaced; mind this with the copy that
    // GetFoodRecipeCreateResult returns.
    const Types::FoodRecipe* Recipe() const {
        return ObtainedFoodRecipe ? &ObtainedFoodRecipe->AfterFoodRecipe : nullptr;
    }
};
struct IFoodRecipeCreateResultProperty {
    virtual FoodRecipeCreateResult GetFoodRecipeCreateResult() = 0;
    virtual void SetFoodRecipeCreateResult(const FoodRecipeCreateResult& result) = 0;
};

}
