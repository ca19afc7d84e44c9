#pragma once

#include "features/items/details/BonusBlock.h"
#include "features/items/details/FoodBlocks.h"

namespace Tovanel::UI {

// All that is told of a food, a material or a recipe, for any window that holds its blocks.
class FoodDescriptionMainState final : public UIBehaviour,
                                       public IBonusOrderGet,
                                       public ISkillEnchantDetailOrderGet {
  public:
    // Shows it at once, and again when the bags have told what the player has.
    Routine<> SetupRoutine(FoodOrder order);

    BonusOrder GetBonusOrder() override;
    SkillEnchantDetailOrder GetSkillEnchantDetailOrder() override { return {_order.Subject->MasterSkill}; }
    void OnCreated() override;

    FIELDS_AFTER(UIBehaviour, _title, _highDifficultyMark, _foodStatus, _foodEfficacy, _foodBonus,
                 _foodRecipe, _toBonusDescription, _toSkillEnchantDetail);

  private:
    using Bags = std::tuple<std::vector<Types::Food>, std::vector<Types::FoodMaterial>,
                            std::vector<Types::FoodRecipe>>;
    // Null for bags that are not known.
    void Show(const FoodOrder& order, const Bags* bags);

    Ref<TextElement> _title;
    Ref<SceneObject> _highDifficultyMark;
    Ref<StatusBlock> _foodStatus;
    Ref<EfficacyBlock> _foodEfficacy;
    Ref<FoodBonusBlock> _foodBonus;
    Ref<RecipeBlock> _foodRecipe;
    UITransitionDestination _toBonusDescription, _toSkillEnchantDetail;

    FoodOrder _order;
    int32_t _level = 1;
};

}
