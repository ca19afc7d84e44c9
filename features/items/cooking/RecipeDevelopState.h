#pragma once

#include "features/items/cooking/FoodOperationNavigator.h"
#include "features/items/cooking/FoodResults.h"
#include "features/items/lists/FoodListPage.h"
#include "world/mediators/food/FoodOperationMediator.h"

namespace Tovanel::UI {

// Where materials would be mixed into a new recipe: ui/items/cooking/Workbench.
struct RecipeWorkbench final : Component {
    static constexpr size_t SlotCount = 5;

    Ref<ListSheet> materials;
    std::vector<Ref<Rectangle>> slotAnchors;
    Asset<DraggableFoodObject> cardTemplate;
    Asset<UIAnimation> cookAnimation;
    Ref<UIButton> developButton;
    Ref<FoodOperationNavigator> navigator;
    // It moves with the finger, and carries the dragged card at this scale.
    Ref<Rectangle> dragItemHolder;
    float cardScale = 1;
    FIELDS(materials, slotAnchors, cardTemplate, cookAnimation, developButton, navigator, dragItemHolder,
           cardScale);
};

// Recipes are found and bought, not invented. This page has the template of its workbench and its ways to the
// windows of a result, but lists nothing and sends nothing.
class RecipeDevelopState final : public ContentPage,
                                 public IFoodOrderGet,
                                 public ISortFilterSettingProperty,
                                 public ISortFilterSettingExitTransitionBeginHandler,
                                 public IFoodRecipeCreateResultProperty {
  public:
    enum class Proc { Default, CardToCard, SlotToCard };

    // A mixture in the making. Nothing uses it yet.
    struct Trial {
        Trial() { WorkRecipeSlots.reserve(RecipeWorkbench::SlotCount); }

        Listed<FoodInformationModel> AllModels, FilteredModels;
        std::vector<Types::FoodRecipeSlot> WorkRecipeSlots;
        std::vector<Ref<DraggableFoodObject>> SlotCards;
        Ref<FoodInformationCardView> CurrentCard;
        Ref<DraggableFoodObject> DragCard, DraggingItem;
        Delegate<void()> OnClickTopNavigation;
        Proc CurrentProc = Proc::Default;
        RoutineSlot CreatingRoutine;
        World::Receiver<World::FoodOperationMediator> Kitchen;
    };

    const RecipeWorkbench& Workbench() const { return *_workbench; }

    FoodOrder GetFoodOrder() override { return _orderFood; }
    std::shared_ptr<SortFilterSetting> GetSortFilterSetting() override { return _setting; }
    void SetSortFilterSetting(std::shared_ptr<SortFilterSetting> setting) { _setting = std::move(setting); }
    FoodRecipeCreateResult GetFoodRecipeCreateResult() override { return _recipeCreateResult; }
    void SetFoodRecipeCreateResult(const FoodRecipeCreateResult& result) override {
        _recipeCreateResult = result;
    }

    // Without cards there is nothing to set up, sort, choose or mix.
    Routine<> SetupRoutine(bool /*playAnimation*/) { co_return; }
    void OnWindowStart() {}
    void OnWindowEnd() {}
    void OnSortFilterSettingExitTransitionBegin(bool) override {}
    void SelectFrame(const FoodInformationCardView&) {}
    void OnClickCard() {}
    void OnClickDescription() {}
    void OnClickEquipUnset() {}
    void OnClickTopNavigation() {}
    void OnClickDevelop() {}
    CALLS(OnWindowStart, OnWindowEnd, OnClickCard, OnClickDescription, OnClickEquipUnset,
          OnClickTopNavigation, OnClickDevelop);

    UITransitionDestination toMaterialDescription, toCreateSuccess, toCreateFailed, toSortFilterEdit;
    FIELDS_AFTER(ContentPage, _workbench, toMaterialDescription, toCreateSuccess, toCreateFailed,
                 toSortFilterEdit);

  private:
    Asset<RecipeWorkbench> _workbench;
    Trial _trial;
    FoodOrder _orderFood;
    std::shared_ptr<SortFilterSetting> _setting;
    FoodRecipeCreateResult _recipeCreateResult;
};

}
