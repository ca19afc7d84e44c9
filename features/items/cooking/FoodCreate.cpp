/*
 * Shows one ordered recipe with its materials, lets a slider choose how many portions to cook,
 * sends the request and passes the outcome on to a result window. A FoodOrder enters through
 * FoodCreateStationaryState, which has FoodCreateMainState load the bags and closes the window if
 * they can't be had. Each load replaces _modelSubject and _modelSubstance, from which the cards,
 * the slider's range and the checks before cooking are drawn, so one must succeed before the
 * controls are of use. The slider holds the chosen amount, and a load puts it back to 1.
 */
#include "data/events/DialogEvents.h"
#include "data/masterdata/CookingChance.h"
#include "features/items/cooking/CookingRules.h"
#include "features/items/cooking/FoodResults.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionWindow.h"
#include "features/items/details/FoodBlocks.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/PlainText.h"
#include "platform/ui/controls/Slider.h"
#include "ui/cards/ItemOrders.h"
#include "ui/cards/UiParameter.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/helpers/UsualUtility.h"
#include "world/mediators/Asking.h"
#include "world/mediators/ObtainedChange.h"
#include "world/mediators/food/FoodOperationMediator.h"

namespace Tovanel::UI {

namespace {

using Model = FoodInformationModel;
using namespace Types;

// The pot is watched for this long, however soon the servers answer.
constexpr double CookSeconds = 1;
constexpr int32_t NotCookedNotificationId = 50000000, NoRoomNotificationId = 50000002,
                  NoMaterialsNotificationId = 50000003;

// The pot on the fire, into which the materials drop: ui/items/cooking/Stove.
class CookAnimation final : public Component {
  public:
    void Play(const Listed<Model>& materials) {
        Object().SetActive(true);
        for (size_t i = 0; i < _materials.size(); ++i) {
            // The pictures repeat when there are fewer materials than images: with 2 materials and
            // 5 images the rows taken are 0, 1, 0, 1, 0. Without materials the test for empty
            // keeps the modulo from dividing by zero, and the images get an empty string.
            const Model::MaterialRow* const row =
                materials.empty() ? nullptr : materials[i % materials.size()]->MasterFoodMaterial;
            _materials[i]->Setup(row ? row->Icon : std::string());
        }
        Need(Object().Get<UIAnimation>()).Play("Start");
        PlayUISound("Cooking");
    }

    void Stop() { Need(Object().Get<UIAnimation>()).Play("Stop"); }

    FIELDS(_materials);

  private:
    std::vector<Ref<AssetImage>> _materials;
};

// An Amount of 0 is a cook that was answered but yielded nothing, which leads to the failure
// window; no Yield at all means no answer.
struct Yield {
    int32_t Amount = 0, Uptick = 0;
};

// None where the servers have not cooked.
template <class Answered>
std::optional<Yield> YieldOf(const Answered& answer, int64_t recipeId) {
    if (!answer) return std::nullopt;
    const auto& [products, materials, recipes] = *answer;
    // An entry without a before state can't be compared and is passed over. If the recipe went
    // from mastery 3 to 4 the uptick is 1; if it isn't among the entries the uptick stays 0.
    const auto recipe = std::ranges::find_if(recipes, [recipeId](const ObtainedFoodRecipe& obtained) {
        return obtained.BeforeFoodRecipe && obtained.BeforeFoodRecipe->Id == recipeId;
    });
    Yield yield;
    if (!products.empty()) yield.Amount = int32_t(World::ChangeOf(products.front()).Gained());
    if (recipe != recipes.end()) {
        yield.Uptick =
            int32_t(recipe->AfterFoodRecipe.CookMasteryLevel - recipe->BeforeFoodRecipe->CookMasteryLevel);
    }
    return yield;
}

// Shows a recipe with its materials, and cooks it as often as the slider says.
class FoodCreateMainState final : public UIBehaviour,
                                  public IFoodCreateResultProperty,
                                  public ISkillEnchantDetailOrderGet {
  public:
    // False where the bags can't be had, which the player has read then.
    Routine<bool> SetupRoutine(FoodOrder order) {
        // Stored first, because IsSecret and the later load read the order from the member.
        _createOrder = std::move(order);
        const Model& subject = Need(_createOrder.Subject);
        const bool isFood = subject.MasterFood != nullptr;
        _blockEfficacy->Object().SetActive(isFood);
        if (isFood) _blockEfficacy->Setup(subject, IsSecret());
        _highDifficultyIcon->SetActive(subject.GetCookDifficultyLevel() == 1);
        _nameSubject->SetText(subject.Name);
        _kitchen.Register();
        co_return co_await UpdateDisplayRequest();
    }

    FoodCreateResult GetFoodCreateResult() override { return _foodCreateResult; }
    void SetFoodCreateResult(const FoodCreateResult& result) override { _foodCreateResult = result; }
    SkillEnchantDetailOrder GetSkillEnchantDetailOrder() override {
        return {_createOrder.Subject->MasterSkill};
    }

    void OnCreated() override {
        WireRoutine(_createButton, Bind<&FoodCreateMainState::ProcCreate>(this));
        _createButton->OnDisableButtonClick += WhileAlive(*this, [this] {
            // Fullness is tested first: with neither room nor materials the player reads about
            // room.
            const bool isFull = _modelSubject->Amount >= _modelSubject->MaxAmount();
            Events::SimpleNotificationEvent::Post(isFull ? NoRoomNotificationId : NoMaterialsNotificationId);
        });
        Wire(_blockEfficacy->DescriptionButton(), [this] { Transition(_toSkillEnchantDetail); });
        WireStep(_minusButton, -1);
        WireStep(_plusButton, 1);
        _sliderCreate->Changed += WhileAlive(*this, [this](float) { ShowAmount(); });
    }

    FIELDS_AFTER(UIBehaviour, AS(_blockStatus, "foodStatus"), AS(_blockEfficacy, "foodEfficacy"),
                 _toSkillEnchantDetail, _toResultSuccess, _toResultFailed, _cardTemplate,
                 AS(_nodeMaterials, "materials"), _createButton, _minusButton, _plusButton,
                 _highDifficultyIcon, AS(_nameSubject, "title"), AS(_textOrderAmount, "orderAmount"),
                 _successRateText, AS(_sliderCreate, "slider"), AS(_cookAnimation, "stove"));

  private:
    bool IsSecret() const { return !FoodLists::HasRecipe(*_createOrder.Subject); }
    // The cast drops any fraction, so 2.9 counts as 2.
    int32_t Amount() const { return int32_t(_sliderCreate->Value()); }

    // Quick taps all count.
    void WireStep(const Ref<UIButton>& button, float step) {
        const auto add = [this, button, step] {
            _sliderCreate->Set(_sliderCreate->Value() + step);
            button->ResetTrigger();
        };
        Wire(button, add, Rearm::ByHand);
    }

    Routine<bool> UpdateDisplayRequest() {
        const auto bags = co_await World::Loaded(Ask(_kitchen->RequestFoodOperationInformation));
        // Leaves before anything is assigned, so a failed load keeps the models and the display as
        // they were.
        if (!bags) co_return false;
        const auto& [foods, materials, recipes] = *bags;
        _modelSubject =
            FoodLists::OfRecipe(Need(_createOrder.Subject->MasterFoodRecipe), foods, materials, recipes);
        _modelSubject->ShowAsRecipe = true;
        _modelSubstance = CookingRules::MaterialsOf(_modelSubject->MasterFoodRecipe, materials);
        const int32_t chance =
            Data::CookingChance(*_modelSubject->MasterFoodRecipe, _modelSubject->RecipeMasteryLevel);
        // Integer division drops the last digit: 855 is shown as 85.
        _successRateText->Format(chance / 10);
        UpdateDisplay();
        co_return true;
    }

    void UpdateDisplay() {
        _blockStatus->Setup(_modelSubject, _createOrder.Subject->RecipeLevel, true, IsSecret(),
                            _modelSubject->Amount, true);
        // Hidden first, so that cards from an earlier, longer list don't stay in view when fewer
        // are set up below.
        UsualUtility::HideAll(_cardMaterials);
        for (size_t i = 0; i < _modelSubstance.size(); ++i) {
            auto& card = UsualUtility::RecycleInstantiate(_cardMaterials, i, _cardTemplate, *_nodeMaterials);
            card.AmountTextAction = Bind<&FoodCreateMainState::WriteRemaining>(this);
            card.Setup(_modelSubstance[i]);
        }

        const auto range = CookingRules::RangeOf(CookingRules::CalcCreatableAmount(_modelSubstance),
                                                 _modelSubject->Amount, _modelSubject->MaxAmount());
        _sliderCreate->SetRange(float(range.Min), float(range.Max));
        // The slider goes back to 1 after each successful load, and ShowAmount is called by hand
        // to write the texts for it.
        _sliderCreate->SetSilently(1);
        ShowAmount();
        _sliderCreate->SetInteractable(range.CanCook);
        for (const Ref<UIButton>& button : {_minusButton, _plusButton, _createButton})
            button->SetInteractable(range.CanCook);
    }

    void ShowAmount() {
        _textOrderAmount->SetText(std::to_string(Amount()));
        for (const Ref<FoodInformationCardView>& card : _cardMaterials) {
            card->UpdateAmountView();
            // The need shown is for at least one portion: with Required 2, the slider at 0 gives 2
            // and at 3 gives 6.
            Need(card->Object().GetBelow<UITextReferenceBind>(Inactive::Include))
                .Format(card->Model()->Required * std::max(Amount(), 1));
        }
    }

    void WriteRemaining(TextElement& text, const Model& material) {
        using namespace UiParameter::Cook::Amount;
        // Widened before the product is taken, so that it can't overflow 32 bits. With 10 in the
        // bags and 3 required, an amount of 3 leaves 1, and 4 leaves -2, which takes the alert
        // outline.
        const int64_t remaining = material.Amount - int64_t(material.Required) * Amount();
        text.SetText(DescriptionTextReference::AmountAtoB(material.Amount, remaining));
        dynamic_cast<PlainText&>(text).SetOutlineColor(remaining < 0 ? AlertFontOutlineColor
                                                                     : NormalFontOutlineColor);
    }

    Routine<> ProcCreate() {
        // Kept now, because the reload below puts the slider back to 1 before the result is made
        // up.
        const int32_t requested = Amount();
        // Checked again at the press against the materials last loaded. This and the recipe check
        // return before touches are blocked or the stove starts, so nothing needs undoing.
        if (CookingRules::CalcCreatableAmount(_modelSubstance) < requested) co_return;
        if (!FoodLists::HasRecipe(*_modelSubject)) co_return;

        // Lives in the routine's frame across the waits, and is released on whichever path the
        // routine ends.
        const TouchBlock block;
        _cookAnimation->Play(_modelSubstance);
        const std::optional<Yield> yield = _modelSubject->Type == RecipeType::Food
                                               ? co_await Cook(_kitchen->RequestFoodOperationCreateFood)
                                               : co_await Cook(_kitchen->RequestFoodOperationCreateMaterial);
        // Runs whether or not the cook was answered, and before the stove stops. If it succeeds,
        // _modelSubject is the newly loaded one, which the result below then carries.
        co_await UpdateDisplayRequest();
        _cookAnimation->Stop();
        if (!yield) {
            Log::Warning("料理作成 通信 失敗....");
            co_return Events::SimpleNotificationEvent::Post(NotCookedNotificationId);
        }
        // Filled before the transition, which takes it through GetFoodCreateResult. Asking for 5
        // and gaining 3 goes to the success window with 2 failed; only a gain below 1 goes to the
        // failure window.
        _foodCreateResult = {_modelSubject, requested, yield->Amount, yield->Uptick};
        Transition(yield->Amount < 1 ? _toResultFailed : _toResultSuccess);
    }

    template <class Create>
    Routine<std::optional<Yield>> Cook(const Create& request) {
        // The request is made before the wait and its answer taken after it, so even an immediate
        // answer isn't acted on before CookSeconds have passed.
        auto asked = Ask(request, _modelSubject->MasterRecipeId, Amount());
        co_await Seconds(CookSeconds);
        co_return YieldOf(co_await std::move(asked), _modelSubject->RecipeId);
    }

    Ref<StatusBlock> _blockStatus;
    Ref<EfficacyBlock> _blockEfficacy;
    UITransitionDestination _toSkillEnchantDetail, _toResultSuccess, _toResultFailed;
    Asset<FoodInformationCardView> _cardTemplate;
    Ref<SceneObject> _nodeMaterials, _highDifficultyIcon;
    Ref<UIButton> _createButton, _minusButton, _plusButton;
    Ref<TextElement> _nameSubject, _textOrderAmount;
    Ref<UITextReferenceBind> _successRateText;
    Ref<Slider> _sliderCreate;
    Ref<CookAnimation> _cookAnimation;

    World::Receiver<World::FoodOperationMediator> _kitchen;
    FoodOrder _createOrder;
    // The product and its materials, as the bags last had them.
    Model::Ptr _modelSubject;
    Listed<Model> _modelSubstance;
    std::vector<Ref<FoodInformationCardView>> _cardMaterials;
    FoodCreateResult _foodCreateResult;
};

class FoodCreateStationaryState final : public DescriptionWindow, public IFoodOrderSet {
  public:
    void SetFoodOrder(const FoodOrder& order) override { Start(Setup(order)); }

  private:
    // The order is taken by value, because the routine can outlive the reference that SetFoodOrder
    // was given.
    Routine<> Setup(FoodOrder order) {
        const bool success =
            co_await Need(FindUIBehaviour<FoodCreateMainState>()).SetupRoutine(std::move(order));
        if (success) {
            SetInitialized();
        } else {
            CloseWindow();
        }
    }
};

COMPONENT(CookAnimation);
COMPONENT(FoodCreateMainState);
COMPONENT(FoodCreateStationaryState);

}

}
