/*
 * Compares what a recipe needs with what the player has. MaterialsOf pairs the two slot by slot,
 * CalcCreatableAmount finds how many dishes the scarcest material allows, and RangeOf turns that
 * number into the limits of the slider.
 */
#include "features/items/cooking/CookingRules.h"

#include "ui/cards/UiParameter.h"

namespace Tovanel::UI::CookingRules {

Listed<FoodInformationModel> MaterialsOf(const FoodInformationModel::RecipeRow* recipe,
                                         const FoodLists::Materials& bag) {
    using namespace UiParameter::Cook::Recipe;
    Listed<FoodInformationModel> materials;
    for (int32_t slot = SlotValidIndexMin; slot <= SlotValidIndexMax; ++slot) {
        const int32_t id = ExcelFoodRecipeTableExt::MaterialId(recipe, slot);
        // A negative id marks a slot the recipe doesn't use.
        if (id < 0) continue;
        const auto* const owned = FirstWith(bag, &Types::FoodMaterial::MasterFoodMaterialId, id);
        materials.push_back(
            FoodInformationModel::Create(owned ? *owned : Types::FoodMaterial{.MasterFoodMaterialId = id}));
        materials.back()->Required = ExcelFoodRecipeTableExt::MaterialAmount(recipe, slot);
    }
    return materials;
}

int32_t CalcCreatableAmount(const Listed<FoodInformationModel>& materials) {
    std::optional<int32_t> creatable;
    for (const FoodInformationModel::Ptr& material : materials) {
        if (material->Required <= 0) continue;
        // Having 7 where 2 are required is enough for 3, having 5 where 5 are required for 1, so
        // the result is 1. Materials that require nothing are skipped, which also avoids dividing
        // by zero.
        const int32_t enoughFor = material->Amount / material->Required;
        creatable = std::min(creatable.value_or(enoughFor), enoughFor);
    }
    return creatable.value_or(0);
}

AmountRange RangeOf(int32_t creatable, int32_t owned, int32_t maxAmount) {
    // With 5 creatable, 8 owned and a limit of 10 there is room for 2, giving 1 to 2. With 0
    // creatable it is 1 to 1 and no cooking, and with no room 0 to 0.
    const int32_t room = std::max(maxAmount - owned, 0), most = std::min(std::max(creatable, 1), room);
    return {std::min(most, 1), most, room > 0 && creatable > 0};
}

}
