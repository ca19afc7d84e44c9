/*
 * Runs the window in which a weapon is levelled with experience material. An order sets the weapon
 * and starts SetupRoutine, which finds the material and its stack and lets UpdateDisplay fetch the
 * predictions. Their list drives the rest: its length sets the slider's range and the buttons, and
 * the slider's value picks the entry for the gauges and for the request. After a build-up the
 * stack is replaced, the predictions are fetched again and the reward screen follows.
 */
#include <algorithm>

#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/equipment/buildup/BuildupViews.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionWindow.h"
#include "features/rewards/UniversalRewardEffect.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/ui/controls/Slider.h"
#include "ui/cards/ItemOrders.h"
#include "ui/cards/UiParameter.h"
#include "ui/cards/WeaponCardView.h"
#include "world/ecs/components/WeaponInfo.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t AtMaxLevelNotice = 40010000, NotBuiltUpNotice = 40010003;

// Levels a weapon with the material of its rarity, and shows beforehand what so many pieces will make of it.
class WeaponBuildupMainState final : public DescriptionWindow,
                                     public IWeaponOrderSet,
                                     public IUniversalRewardEffectOrderGet {
    using Self = WeaponBuildupMainState;

  public:
    void OnCreated() override {
        DescriptionWindow::OnCreated();
        WireRoutine(_buttonBuildup, Bind<&Self::OnClickBuildup>(this));
        // A disabled button still answers a click, with the reason: either the top level is
        // reached, or the material is short.
        _buttonBuildup->OnDisableButtonClick += WhileAlive(*this, [this] {
            if (_predictions.empty() || _predictions.front().IsMaxLevel)
                return Events::SimpleNotificationEvent::Post(AtMaxLevelNotice);
            Events::NotifyShortOf(_materialName->Text());
        });
        _sliderUseCount->Changed += WhileAlive(*this, [this](float) { OnChangeValueSlider(); });
        // Set before the card's first Setup, which already writes the amount.
        _experienceCardView->AmountTextAction = Bind<&Self::WriteAmount>(this);
    }

    void SetWeaponOrder(const WeaponOrder& order) override {
        _targetWeapon = order.Item0;
        Start(SetupRoutine());
    }
    UniversalRewardEffectOrder GetUniversalRewardEffectOrder() override { return _orderReward; }

    FIELDS_AFTER(DescriptionWindow, _toRewardEffect, _lvexpBefore, _lvexpAfter, _weaponCardView,
                 _experienceCardView, _materialName, _textUseCount, _sliderUseCount,
                 AS(_buttonBuildup, "buildupButton"), AS(_buttonPlus, "plusButton"),
                 AS(_buttonMinus, "minusButton"));
    CALLS(OnClickSliderAdjust);

  private:
    const WeaponCardModel& Weapon() const { return *_targetWeapon->WeaponCardModel; }
    int32_t MaterialId() const { return int32_t(_consumeMaterial.MasterExperienceMaterialId); }
    int32_t UseCount() const { return int32_t(_sliderUseCount->Value()); }

    Routine<> SetupRoutine() {
        // Weapon() and SetupExp dereference both without a check, so the window closes before
        // either is used.
        if (!_targetWeapon || !_targetWeapon->WeaponInfo) co_return CloseWindow();
        _materials.Register();
        auto bag = co_await World::Loaded(Ask(_materials->RequestExperienceMaterialBag));
        const auto& rows = Data::Master().ExperienceMaterialTable->items;
        // The weapon's rarity alone decides which material is used; the first row with that rarity
        // counts.
        auto* const stone = FirstWith(rows, &Data::ExperienceMaterialTable::ExperienceMaterial::Rarity,
                                      Weapon().WeaponRarity());
        if (!bag || !stone) {
            Log::Error(Format("No experience materials to build up weapon<{0}>", Weapon().MasterWeaponId()));
            co_return CloseWindow();
        }
        // Starts as an empty stack, so a player who owns none of the material sees 0 and not a
        // missing card.
        _consumeMaterial = {stone->ID, 0};
        for (const Types::ExperienceMaterial& stack : bag.Value<0>()) {
            if (stack.MasterExperienceMaterialId == stone->ID) _consumeMaterial = stack;
        }
        _title->SetText(Weapon().Name());
        _materialName->SetText(stone->Name);
        _weaponCardView->SetupCard(Weapon().MasterWeaponId());
        if (!co_await UpdateDisplay()) {
            Events::NotifyNotLoaded();
            co_return CloseWindow();
        }
        SetInitialized();
    }

    // False, and all as it was, where nothing can be told of the weapon.
    Routine<bool> UpdateDisplay() {
        auto predicted = co_await Ask(_materials->RequestPredictConsumeExperienceMaterialResult,
                                      Weapon().MasterWeaponId(), MaterialId());
        // Left before a member or a control is touched, which keeps the former display whole.
        if (!predicted) co_return false;
        _predictions = predicted.Value<0>();

        // The first entry stands for no piece at all, so at least two are needed before one can be
        // spent.
        const bool canUse = _predictions.size() >= 2;
        // Six entries give a range from 1 to 5. With fewer than two, both ends are 0.
        _sliderUseCount->SetRange(canUse, canUse ? float(_predictions.size() - 1) : 0);
        // Starts at one piece, or at 0 where none can be used. As this is silent,
        // OnChangeValueSlider is called by hand below, after the range and the card are ready.
        _sliderUseCount->SetSilently(canUse);
        _sliderUseCount->SetInteractable(canUse);
        for (const Ref<UIButton>& button : {_buttonBuildup, _buttonPlus, _buttonMinus})
            button->SetInteractable(canUse);
        _experienceCardView->Setup(_consumeMaterial);
        OnChangeValueSlider();
        co_return true;
    }

    void OnClickSliderAdjust(int32_t adjust) {
        _sliderUseCount->Set(_sliderUseCount->Value() + float(adjust));
        // Quick taps all count.
        for (const Ref<UIButton>& button : {_buttonPlus, _buttonMinus}) button->ResetTrigger();
    }

    // Brings the count, both gauges and the card's amount in line with the slider; what depends on
    // the count belongs here.
    void OnChangeValueSlider() {
        _textUseCount->SetText(std::to_string(UseCount()));
        SetupExp(size_t(UseCount()));
        _experienceCardView->UpdateAmountView();
    }

    // An entry's place is the number of pieces. The first has risen already by what the weapon holds to
    // spare, which it does only with a piece.
    void SetupExp(size_t useCount) {
        const int32_t level = _targetWeapon->WeaponInfo->Level();
        if (_predictions.empty()) {
            for (const Ref<LvExpView>& gauge : {_lvexpBefore, _lvexpAfter}) gauge->SetupAsMaxLevel(level);
            return;
        }
        const LvExpView::Prediction& now = _predictions.front();
        // At level 5 with a first entry of level 6, the weapon has gathered enough but not risen
        // yet. The 1 of 1 draws level 5 with a full bar and nothing remaining.
        if (now.Level > level) {
            _lvexpBefore->Setup(level, 1, 1);
        } else if (now.IsMaxLevel) {
            _lvexpBefore->SetupAsMaxLevel(level);
        } else {
            _lvexpBefore->Setup(level, now.Experience, now.RequiredExperience);
        }
        // Three pieces compare entry 2 with entry 3, so the gauge shows what the last piece adds.
        // With no piece the first entry is compared with itself. A count past the list leaves the
        // gauge unchanged.
        if (useCount < _predictions.size())
            _lvexpAfter->Setup(level, _predictions[useCount ? useCount - 1 : 0], _predictions[useCount]);
    }

    void WriteAmount(PlainText& text, const Types::ExperienceMaterial& stack) {
        using namespace UiParameter::Cook::Amount;
        // With 10 held and 3 chosen, 7 remain. With 2 held it would be -1, which is shown in the
        // alert colour.
        const int64_t remaining = stack.Amount - UseCount();
        text.SetOutlineColor(remaining >= 0 ? NormalFontOutlineColor : AlertFontOutlineColor);
        text.SetText(DescriptionTextReference::AmountAtoB(stack.Amount, remaining));
    }

    Routine<> OnClickBuildup() {
        // The slider's range follows the predictions and not the stock, so the count is checked
        // against both. The second check also protects the index used in the request.
        if (UseCount() > _consumeMaterial.Amount || UseCount() >= std::ssize(_predictions)) co_return;
        Busy busy;
        // The very prediction on display goes with the request, next to the weapon and the
        // material.
        auto built = co_await Ask(_materials->RequestPlayerConsumeExperienceMaterial,
                                  Weapon().MasterWeaponId(), MaterialId(), _predictions[size_t(UseCount())]);
        if (built) {
            // Must be stored before the transition below, as GetUniversalRewardEffectOrder hands
            // out this member.
            _orderReward = {built.Value<0>()};
            _consumeMaterial = built.Value<1>();
        } else {
            Log::Info(Format("Types.WeaponExperienceMaterialConsumeResultCode {0}", built.Error()));
            Events::SimpleNotificationEvent::Post(NotBuiltUpNotice);
        }
        // Done after a refusal too, which puts the slider back to its start if the predictions can
        // be fetched.
        co_await UpdateDisplay();
        // Hidden by hand, since the object would otherwise last until after the transition.
        busy.Hide();
        if (built) Transition(_toRewardEffect);
    }

    UITransitionDestination _toRewardEffect;
    Ref<LvExpView> _lvexpBefore, _lvexpAfter;
    Ref<WeaponCardView> _weaponCardView;
    Ref<ExperienceCardView> _experienceCardView;
    Ref<TextElement> _materialName, _textUseCount;
    Ref<Slider> _sliderUseCount;
    Ref<UIButton> _buttonBuildup, _buttonPlus, _buttonMinus;

    World::Receiver<World::PlayerExperienceMaterialBagMediator> _materials;
    // Null until an order comes. Its level is read anew whenever the gauges are drawn.
    std::shared_ptr<WeaponItemModel> _targetWeapon;
    Types::ExperienceMaterial _consumeMaterial;
    // Empty where there is nothing to gain.
    std::vector<LvExpView::Prediction> _predictions;
    UniversalRewardEffectOrder _orderReward;
};
COMPONENT(WeaponBuildupMainState);

}

}
