#include "features/items/details/FoodDescriptionMainState.h"

#include "features/items/details/DescriptionWindow.h"
#include "world/mediators/Asking.h"
#include "world/mediators/food/FoodOperationMediator.h"

namespace Tovanel::UI {

COMPONENT(FoodDescriptionMainState);

void FoodDescriptionMainState::OnCreated() {
    Wire(_foodBonus->DescriptionButton(), [this] { Transition(_toBonusDescription); });
    Wire(_foodEfficacy->DescriptionButton(), [this] { Transition(_toSkillEnchantDetail); });
}

Routine<> FoodDescriptionMainState::SetupRoutine(FoodOrder order) {
    World::Receiver<World::FoodOperationMediator> cooking;
    cooking.Register();
    auto bags = co_await Ask(cooking->RequestFoodOperationInformation).Within(World::OpeningSeconds);

    const FoodInformationModel& given = Need(order.Subject);
    const bool isSecret = !order.AsReward && (order.AsRecipe ? given.RecipeId : given.Id) < 0;
    const bool isFood = given.MasterFood != nullptr;
    bool isContained = false;
    std::span<const Types::FoodMaterial> haveMaterials;
    if (bags) {
        const auto& [foods, materials, recipes] = *bags;
        const auto* const food =
            isFood ? FirstWith(foods, &Types::Food::MasterFoodId, given.MasterId) : nullptr;
        const auto* const material =
            isFood ? nullptr
                   : FirstWith(materials, &Types::FoodMaterial::MasterFoodMaterialId, given.MasterId);
        const auto* const recipe =
            FirstWith(recipes, &Types::FoodRecipe::MasterFoodRecipeId, given.MasterRecipeId);
        isContained = order.AsRecipe ? recipe != nullptr : food || material;
        haveMaterials = materials;
        // Who shows a reward doesn't know what the player has of it.
        if (order.AsReward) {
            const auto owned = FoodInformationModel::Create(given.MasterFoodRecipe, given.MasterFood,
                                                            given.MasterFoodMaterial, recipe, food, material);
            owned->ShowAsRecipe = given.ShowAsRecipe;
            order.Subject = owned;
        }
    }

    _order = order;
    const FoodInformationModel& subject = *_order.Subject;
    _level = std::max(order.AsRecipe ? subject.RecipeLevel : subject.MaterialLevel, 1);
    _title->SetText(subject.Name);
    _highDifficultyMark->SetActive(order.AsRecipe && subject.GetCookDifficultyLevel() == 1);
    _foodStatus->Setup(_order.Subject, _level, order.AsRecipe, isSecret, subject.Amount, isContained);

    _foodEfficacy->Object().SetActive(isFood);
    if (isFood) _foodEfficacy->Setup(subject, isSecret);
    _foodBonus->Object().SetActive(order.AsRecipe || !isFood);
    _foodBonus->Setup(subject, _level, order.AsRecipe, isSecret);
    _foodRecipe->Object().SetActive(order.AsRecipe);
    if (order.AsRecipe) _foodRecipe->Setup(subject, haveMaterials, isSecret);
}

BonusOrder FoodDescriptionMainState::GetBonusOrder() {
    if (_order.AsRecipe) return {.MasterRecipe = _order.Subject->MasterFoodRecipe, .Level = _level};
    return {.MasterMaterial = _order.Subject->MasterFoodMaterial, .Level = _level};
}

namespace {

class FoodDescriptionStationaryState final : public DescriptionWindow, public IFoodOrderSet {
  public:
    void SetFoodOrder(const FoodOrder& order) override {
        if (!order.Subject) return CloseWindow();
        Start(Setup(order));
    }

    FIELDS_AFTER(DescriptionWindow);

  private:
    Routine<> Setup(FoodOrder order) {
        co_await Need(FindUIBehaviour<FoodDescriptionMainState>()).SetupRoutine(std::move(order));
        SetInitialized();
    }
};
COMPONENT(FoodDescriptionStationaryState);

}

}
