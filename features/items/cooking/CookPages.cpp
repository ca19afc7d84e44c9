/*
 * Runs the recipe page and the material page of the kitchen, and a hidden window that decides
 * where a chosen recipe leads. CookListPage asks the mediator for the bags at each start and hands
 * them to the page's own Take, which fills _allModels before the list is shown. CookState also
 * adds up the mastery and marks the tab of the materials. FoodModalMediationState keeps the order
 * it is given and moves on from it at the end of the frame.
 */
#include "app/session/ProcessingScreen.h"
#include "features/items/lists/FoodListPage.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/sorting/ItemUpdateLog.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "world/mediators/Asking.h"
#include "world/mediators/food/FoodOperationMediator.h"

namespace Tovanel::UI {

namespace {

using namespace FoodLists;

// A list of the kitchen, made anew from the bags whenever it starts.
class CookListPage : public FoodListPage {
  public:
    void OnStart() final { Start(SetupRoutine(Content().PopChangeViewFlag())); }

  protected:
    using FoodListPage::FoodListPage;

  private:
    // Must fill _allModels, since ShowList follows directly. The references lead into the
    // routine's own bags, so an override has to copy what it wants to keep.
    virtual void Take(const Foods& foods, const Materials& materials, const Recipes& recipes) = 0;

    Routine<> SetupRoutine(bool playAnimation) {
        Waiting waiting;
        _kitchen.Register();
        const auto bags = co_await World::Loaded(Ask(_kitchen->RequestFoodOperationInformation), [&] {
            ShowFailure();
            waiting.Hide();
        });
        // The page may have been left while the answer was on its way, and then nothing of it is
        // touched.
        if (!bags || !IsEnable()) co_return;
        const auto& [foods, materials, recipes] = *bags;
        Take(foods, materials, recipes);
        ShowList(playAnimation);
    }

    World::Receiver<World::FoodOperationMediator> _kitchen;
};

// The log of the materials' page, spelt as devices have it.
constexpr const char* MaterialLog = "ItemLog.Food.Mateiral";
constexpr int32_t MaterialPage = 3;

// The recipes, and the mastery of them all.
class CookState final : public CookListPage {
  public:
    CookState() : CookListPage({.AsRecipe = true, .CanCreate = true, .Subject = {}}, HasRecipe) {}

    FIELDS_AFTER(FoodListPage, _textCookPowerValue);

  private:
    ListRules<Model> Rules() const override { return CookRules(); }

    void Take(const Foods& foods, const Materials& materials, const Recipes& recipes) override {
        int64_t cookPower = 0;
        // Levels 3, 5 and 10 give 18, and a player without recipes sees 0.
        for (const Types::FoodRecipe& recipe : recipes) cookPower += recipe.CookMasteryLevel;
        _textCookPowerValue->SetText(Format("{0:#,0}", cookPower));
        _allModels = OfRecipes(Listing::Now("ItemLog.Food.Cook"), foods, materials, recipes);
        // Asks the log under the same key that MaterialListState lists with, so the mark on the
        // tab and the page itself go by one record.
        Content().MarkTab(
            MaterialPage,
            ItemUpdateLog::HasUpdate(
                MaterialLog, ItemUpdateLog::EntriesOf(materials, &Types::FoodMaterial::MasterFoodMaterialId,
                                                      &Types::FoodMaterial::Level)));
    }

    Ref<TextElement> _textCookPowerValue;
};

class MaterialListState final : public CookListPage {
  public:
    MaterialListState() : CookListPage({}, WasObtained) {}

  private:
    ListRules<Model> Rules() const override { return MaterialRules(); }

    void Take(const Foods&, const Materials& materials, const Recipes& recipes) override {
        _allModels = OfMaterials(Listing::Now(MaterialLog), materials, recipes);
    }
};

// An unseen window that leads to the stove for a recipe that is owned, and else to its description.
class FoodModalMediationState final : public ModalWindowViewBase,
                                      public IFoodOrderSet,
                                      public IFoodOrderGet,
                                      public ISubWindowFailedReceiver {
  public:
    bool IsInitialized() const override { return _order.has_value(); }
    // Throws while no order has been set, so IsInitialized has to be asked first.
    FoodOrder GetFoodOrder() override { return _order.value(); }
    void SetFoodOrder(const FoodOrder& order) override {
        // Stored before the routine starts, because LeadOn reads the order from the member.
        _order = order;
        Start(LeadOn());
    }
    // With nothing of its own to show, this window must not stay open when the one it leads to
    // fails.
    void OnSubWindowFailed() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _toCreate, _toDescription);

  private:
    Routine<> LeadOn() {
        // Puts the transition off until the call to SetFoodOrder is over.
        co_await EndOfFrame();
        // The subject is tested before it is dereferenced: an order that may create but names no
        // recipe leads to the description.
        const bool canCreate = _order->CanCreate && _order->Subject && HasRecipe(*_order->Subject);
        Transition(canCreate ? _toCreate : _toDescription);
    }

    UITransitionDestination _toCreate, _toDescription;
    std::optional<FoodOrder> _order;
};

COMPONENT(CookState);
COMPONENT(MaterialListState);
COMPONENT(FoodModalMediationState);

}

}
