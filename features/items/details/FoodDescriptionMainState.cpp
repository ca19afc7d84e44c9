/*
 * Gathers what a food, material or recipe window tells and hands it to the blocks. SetupRoutine
 * asks for the player's bags and calls Show, which settles secrecy, amount, possession and level
 * before filling the blocks. Show also stores _order and _level, from which the bonus and
 * enchantment orders are answered, so it must have run before those are asked for. The stationary
 * window at the end starts this routine when it receives its order.
 */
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

// The order is taken by value because it is used again after the co_await. If the answer isn't
// ready, a first Show runs with unknown bags; an answer without bags is also shown as unknown.
Routine<> FoodDescriptionMainState::SetupRoutine(FoodOrder order) {
    World::Receiver<World::FoodOperationMediator> cooking;
    cooking.Register();
    auto asked = Ask(cooking->RequestFoodOperationInformation);
    if (!asked.Ready()) Show(order, nullptr);
    const auto bags = co_await asked;
    Show(order, bags ? &*bags : nullptr);
}

void FoodDescriptionMainState::Show(const FoodOrder& order, const Bags* bags) {
    _order = order;
    // Refers into the caller's order, not _order, so it stays valid when _order.Subject is
    // replaced below.
    const FoodInformationModel& given = Need(order.Subject);
    // A negative id marks something the player hasn't discovered, except in a reward, which is
    // never secret.
    const bool isSecret = !order.AsReward && (order.AsRecipe ? given.RecipeId : given.Id) < 0;
    const bool isFood = given.MasterFood != nullptr;
    OwnedAmount amount = given.Amount;
    std::optional<bool> isContained = !isSecret;
    // Who shows a reward doesn't know what the player has of it.
    if (order.AsReward && bags) {
        const auto& [foods, materials, recipes] = *bags;
        const auto* const food =
            isFood ? FirstWith(foods, &Types::Food::MasterFoodId, given.MasterId) : nullptr;
        const auto* const material =
            isFood ? nullptr
                   : FirstWith(materials, &Types::FoodMaterial::MasterFoodMaterialId, given.MasterId);
        const auto* const recipe =
            FirstWith(recipes, &Types::FoodRecipe::MasterFoodRecipeId, given.MasterRecipeId);
        // Rebuilt from the same master rows plus the player's own entries, any of which may be
        // null. ShowAsRecipe isn't among the arguments and has to be carried over.
        _order.Subject = FoodInformationModel::Create(given.MasterFoodRecipe, given.MasterFood,
                                                      given.MasterFoodMaterial, recipe, food, material);
        _order.Subject->ShowAsRecipe = given.ShowAsRecipe;
        amount = _order.Subject->Amount;
        isContained = order.AsRecipe ? recipe != nullptr : food || material;
    } else if (order.AsReward) {
        // Without bags, possession is unknown rather than false, so StatusBlock doesn't claim that
        // the item is missing.
        amount = {};
        isContained.reset();
    }

    const FoodInformationModel& subject = *_order.Subject;
    // A subject without a level of its own is treated as level 1, so a level of 0 becomes 1.
    _level = std::max(order.AsRecipe ? subject.RecipeLevel : subject.MaterialLevel, 1);
    _title->SetText(subject.Name);
    _highDifficultyMark->SetActive(order.AsRecipe && subject.GetCookDifficultyLevel() == 1);
    _foodStatus->Setup(_order.Subject, _level, order.AsRecipe, isSecret, amount, isContained);

    _foodEfficacy->Object().SetActive(isFood);
    if (isFood) _foodEfficacy->Setup(subject, isSecret);
    _foodBonus->Object().SetActive(order.AsRecipe || !isFood);
    _foodBonus->Setup(subject, _level, order.AsRecipe, isSecret);
    _foodRecipe->Object().SetActive(order.AsRecipe);
    if (order.AsRecipe) _foodRecipe->Setup(subject, bags ? &std::get<1>(*bags) : nullptr, isSecret);
}

BonusOrder FoodDescriptionMainState::GetBonusOrder() {
    if (_order.AsRecipe) return {.MasterRecipe = _order.Subject->MasterFoodRecipe, .Level = _level};
    return {.MasterMaterial = _order.Subject->MasterFoodMaterial, .Level = _level};
}

namespace {

class FoodDescriptionStationaryState final : public DescriptionWindow, public IFoodOrderSet {
  public:
    void SetFoodOrder(const FoodOrder& order) override {
        // An order without a subject closes the window, since Show needs one.
        if (!order.Subject) return CloseWindow();
        OpenWith(Need(FindUIBehaviour<FoodDescriptionMainState>()).SetupRoutine(order));
    }

    FIELDS_AFTER(DescriptionWindow);
};
COMPONENT(FoodDescriptionStationaryState);

}

}
