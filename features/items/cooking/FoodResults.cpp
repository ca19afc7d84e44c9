/*
 * Presents the outcome of cooking and of recipe trials in windows of their own. Each transition
 * pairs the getter of the page that is left with the setter of the window that opens; the setter
 * stores the result, and a getter can hand it on again. The cooking windows share a base that
 * switches the mastery notice and leaves the rest to a virtual Show. A found recipe is turned into
 * a FoodOrder, which FoodDescriptionMainState then describes.
 */
#include "features/items/cooking/FoodResults.h"

#include "data/events/GameEvents.h"
#include "features/items/details/DescriptionWindow.h"
#include "features/items/details/FoodDescriptionMainState.h"
#include "foundation/EventBus.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/UISound.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t SuccessText = 10169110, FailedText = 10169111, NewRecipeText = 10169120;

struct OpenFoodCreateResultTransition
    : OrderTransition<&IFoodCreateResultProperty::GetFoodCreateResult,
                      &IFoodCreateResultProperty::SetFoodCreateResult, HandOver::Last> {};

struct OpenFoodRecipeCreateResultTransition
    : OrderTransition<&IFoodRecipeCreateResultProperty::GetFoodRecipeCreateResult,
                      &IFoodRecipeCreateResultProperty::SetFoodRecipeCreateResult, HandOver::Last> {};

// A sentence about an <ITEM>, whose <NUMBER> stands out.
class FoodResultLine final : public Component {
  public:
    // Of nothing it says nothing.
    void SetupText(std::string source, const std::string& item, int32_t value) {
        constexpr std::string_view Item = "<ITEM>", Number = "<NUMBER>";
        // A value of 0 or less hides the line, as when all 5 of 5 portions succeed and none has
        // failed.
        Object().SetActive(value > 0);
        // The search goes on behind the inserted name, so a name that itself holds the mark can't
        // make the loop run for ever.
        for (size_t at = 0; (at = source.find(Item, at)) != source.npos; at += item.size())
            source.replace(at, Item.size(), item);
        const size_t number = source.find(Number);
        // If the number mark stands at index 6, _before gets characters 0 to 5 and _after begins
        // at 14, since the mark is 8 long. Without a mark the whole sentence goes to _before and
        // _after is empty.
        _before->SetText(source.substr(0, number));
        _number->SetText(std::to_string(value));
        _after->SetText(number == source.npos ? "" : source.substr(number + Number.size()));
    }

    FIELDS(_before, _number, _after);

  private:
    Ref<TextElement> _before, _number, _after;
};

// A window with a little show at its head, which its own appearing sets off.
class ResultWindow : public DescriptionWindow {
  public:
    // Who taps on while the pot is on the fire would close it unread, and cook again.
    void OnStart() override { Start(BlockUntilHandsRest()); }

    FIELDS_AFTER(DescriptionWindow, _headAnime, _sound);
    CALLS(PlayHeadAnimation);

  protected:
    void PlayHeadAnimation() {
        _headAnime->Play("Start");
        PlayUISound(_sound);
    }

  private:
    Ref<UIAnimation> _headAnime;
    std::string _sound;
};

// Tells whether the cook has learnt something.
class FoodCreateResultWindow : public ResultWindow, public IFoodCreateResultProperty {
  public:
    FoodCreateResult GetFoodCreateResult() final { return _foodCreateResult; }
    void SetFoodCreateResult(const FoodCreateResult& result) final {
        _foodCreateResult = result;
        _updateMasteryLevelText->SetActive(result.UptickCookMasteryLevel > 0);
        // The derived window fills its texts before SetInitialized declares the window ready.
        Show(result);
        SetInitialized();
    }

    FIELDS_AFTER(ResultWindow, _updateMasteryLevelText);

  private:
    virtual void Show(const FoodCreateResult&) {}

    Ref<SceneObject> _updateMasteryLevelText;
    FoodCreateResult _foodCreateResult;
};

// Adds nothing to the base: the mastery notice is all that varies with the result here.
class FoodCreateFailedState final : public FoodCreateResultWindow {};

class FoodCreateSuccessState final : public FoodCreateResultWindow {
  public:
    void OnEnd() override { Foundation::EventBus::Post(Events::WindowCloseEvent{}); }

    FIELDS_AFTER(FoodCreateResultWindow, _cardSubject, _textSuccess, _textFailed);

  private:
    void Show(const FoodCreateResult& result) override {
        FoodInformationModel& model = Need(result.Model);
        // Here it is the dish.
        const bool showAsRecipe = std::exchange(model.ShowAsRecipe, false);
        // The model is shared with the cooking page, which has set ShowAsRecipe. The flag is
        // lowered only for this Setup and then put back, or that page would find its own model
        // changed.
        _cardSubject->Setup(result.Model);
        model.ShowAsRecipe = showAsRecipe;
        _textSuccess->SetupText(UiCommunicationText::Reference(SuccessText), model.Name,
                                result.AmountSuccess);
        _textFailed->SetupText(UiCommunicationText::Reference(FailedText), model.Name, result.AmountFailed());
    }

    Ref<FoodInformationCardView> _cardSubject;
    Ref<FoodResultLine> _textSuccess, _textFailed;
};

// Shows nothing of the result, but keeps it for the getter.
class FoodRecipeCreateFailedState final : public ResultWindow, public IFoodRecipeCreateResultProperty {
  public:
    FoodRecipeCreateResult GetFoodRecipeCreateResult() override { return _recipeCreateResult; }
    void SetFoodRecipeCreateResult(const FoodRecipeCreateResult& result) override {
        _recipeCreateResult = result;
        SetInitialized();
    }

  private:
    FoodRecipeCreateResult _recipeCreateResult;
};

// Describes the recipe that has been found out, as a reward.
class FoodRecipeCreateSuccessStationaryState final : public ResultWindow,
                                                     public IFoodRecipeCreateResultProperty,
                                                     public IFoodOrderSet {
  public:
    FoodRecipeCreateResult GetFoodRecipeCreateResult() override { return _recipeCreateResult; }
    void SetFoodRecipeCreateResult(const FoodRecipeCreateResult& result) override {
        _recipeCreateResult = result;
        // Both entries meet in SetFoodOrder, so a result and a plain order open the window alike.
        SetFoodOrder({.AsRecipe = true, .AsReward = true, .Subject = SubjectOf(result)});
    }
    void SetFoodOrder(const FoodOrder& order) override {
        // An order made from a result has no subject when the result holds neither food, material
        // nor recipe.
        if (!order.Subject) return CloseWindow();
        _txtName->SetText(order.Subject->Name);
        _txtMessage->SetText(UiCommunicationText::Reference(NewRecipeText));
        OpenWith(Need(FindUIBehaviour<FoodDescriptionMainState>()).SetupRoutine(order));
    }

    FIELDS_AFTER(ResultWindow, _txtName, _txtMessage);

  private:
    static FoodInformationModel::Ptr SubjectOf(const FoodRecipeCreateResult& result) {
        using Model = FoodInformationModel;
        const Types::FoodRecipe* const recipe = result.Recipe();
        // A product goes before the bare recipe, and food before material. If the trial yielded
        // only a recipe, the model is made from that; with none of the three it is null.
        if (result.ObtainedFood) return Model::Create(result.ObtainedFood->AfterFood, recipe);
        if (result.ObtainedMaterial) return Model::Create(result.ObtainedMaterial->AfterFoodMaterial, recipe);
        return recipe ? Model::Create(*recipe) : nullptr;
    }

    Ref<TextElement> _txtName, _txtMessage;
    FoodRecipeCreateResult _recipeCreateResult;
};

COMPONENT(OpenFoodCreateResultTransition);
COMPONENT(OpenFoodRecipeCreateResultTransition);
COMPONENT(FoodResultLine);
COMPONENT(FoodCreateFailedState);
COMPONENT(FoodCreateSuccessState);
COMPONENT(FoodRecipeCreateFailedState);
COMPONENT(FoodRecipeCreateSuccessStationaryState);

}

}
