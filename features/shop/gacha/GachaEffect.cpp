/*
 * Presents a finished draw in a window of its own: first movies and a timeline, then the reveal of
 * the prize. The order comes in through SetGachaEffectOrder and lies in GachaEffectSharedValue,
 * which the window and its two steps share. GachaEffectMovieState plays only when the drawn weapon
 * is known, and leaves its movie part there; GachaEffectMainState destroys that part, awaits the
 * reveal and then sets w_CanClose. Until that moment a try to close only speeds up what is on
 * show. GachaEffectTest opens the same window with a made-up order.
 */
#include "assets/AssetSystem.h"
#include "data/sound/SoundDucker.h"
#include "data/sound/SoundOptions.h"
#include "features/rewards/CoRewardEffect.h"
#include "features/shop/gacha/GachaEffectMoviePart.h"
#include "features/shop/gacha/GachaEffectOrder.h"
#include "platform/scene/Template.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/ItemOrders.h"
#include "ui/framework/graph/SimplyToNextState.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI {

namespace {

// What the steps of a draw's presentation share.
class GachaEffectSharedValue final : public UIBehaviour {
  public:
    std::optional<GachaEffectOrder> o_Order;
    Ref<GachaEffectMoviePart> w_InstanceMoviePart;
    bool w_CanClose = false;

    // Null where the draw has brought no weapon that the game knows.
    std::shared_ptr<WeaponCardModel> DrawnCard() const {
        // o_Order has to be set before this is called. Only the first weapon of the draw counts.
        if (!o_Order->ObtainedDraw || o_Order->ObtainedDraw->ObtainedWeapons.empty()) return nullptr;
        return Need(CardModelBuilder::Get()).GetWeaponCardModel(int32_t(Drawn().AfterWeapon.MasterWeaponId));
    }
    // Valid only where DrawnCard has returned a card, as nothing is checked here.
    const Types::ObtainedWeapon& Drawn() const { return o_Order->ObtainedDraw->ObtainedWeapons.front(); }

    FIELDS_AFTER(UIBehaviour);
};
COMPONENT(GachaEffectSharedValue);

// The window. Before the prize has been seen a try to close it hurries what is shown, as a tap would.
class GachaEffectStationaryState final : public ModalWindowViewBase,
                                         public ICloseTriggerReceiver,
                                         public ITransitionEndToSubWindowNodeReceiver {
  public:
    void SetGachaEffectOrder(const GachaEffectOrder& order) { _sharedValue->o_Order = order; }
    bool IsInitialized() const override { return _sharedValue->o_Order.has_value(); }

    void OnReceiveTransitionEndToSubWindowNode() override { _stateBase->RequestTransition(); }
    void OnCloseTriggered() override {
        // The order of the tests matters: once closing is allowed, a tap must close and no longer
        // skip. The second test relies on the reference being empty after the movie part is
        // destroyed, so that a later tap reaches the reward effect.
        if (_sharedValue->w_CanClose) return CloseWindow();
        if (const auto& movies = _sharedValue->w_InstanceMoviePart) return movies->OnClick();
        if (auto* const effect = Object().GetBelow<RewardEffect>()) effect->Hurry();
    }

    FIELDS_AFTER(ModalWindowViewBase, _stateBase, _sharedValue);

  private:
    Ref<SimplyToNextState> _stateBase;
    Ref<GachaEffectSharedValue> _sharedValue;
};
COMPONENT(GachaEffectStationaryState);

struct GachaEffectOrderTransition
    : OrderTransition<&IGachaEffectOrderGet::GetGachaEffectOrder,
                      &GachaEffectStationaryState::SetGachaEffectOrder, HandOver::Last> {};
COMPONENT(GachaEffectOrderTransition);

// Movies and timeline, with the music lowered.
class GachaEffectMovieState final : public UIBehaviour {
  public:
    void OnStart() override { Start(Play()); }

    FIELDS_AFTER(UIBehaviour, _sharedValue, _toNext, _templateMoviePart, _nodeMoviePart, _soundDucker);

  private:
    Routine<> Play() {
        // Without a known weapon there is no card for the timeline to show, so the step passes
        // straight on.
        if (const auto card = _sharedValue->DrawnCard()) {
            // So that the reveal follows without a gap.
            _icon = Foundation::AssetSystem::LoadAssetAsync<Sprite>(card->WeaponIconPath());
            _soundDucker->StartDucking();
            // Raises the music again when this block is left, also if the routine is ended early.
            // The ducker may be gone by then, hence the test.
            const GiveBack raiseMusic([ducker = _soundDucker] {
                if (ducker) ducker->StopDucking();
            });
            GachaEffectMoviePart& part = *Instantiate(_templateMoviePart, _nodeMoviePart.Get());
            // Set before playing starts, so that OnCloseTriggered can already pass a tap on.
            _sharedValue->w_InstanceMoviePart = part;
            // The timeline reads these visuals while PlayRoutine runs, so they have to be there
            // first.
            part.SetCardVisuals(card->WeaponStatus);
            co_await part.PlayRoutine(Sound::GetCategoryVolumeFromOption(Sound::SoundOptionCategory::Effects),
                                      _sharedValue->o_Order->Id);
        }
        Transition(_toNext);
    }

    Ref<GachaEffectSharedValue> _sharedValue;
    UITransitionDestination _toNext;
    Asset<GachaEffectMoviePart> _templateMoviePart;
    Ref<SceneObject> _nodeMoviePart;
    Ref<Sound::SoundDucker> _soundDucker;

    // A member, so that the icon's handle is still held after Play has ended.
    Foundation::OwnedHandle<Asset<Sprite>> _icon;
};
COMPONENT(GachaEffectMovieState);

// Reveals the weapon, with what came with it below its card.
class GachaEffectMainState final : public UIBehaviour, public IWeaponOrderGet {
  public:
    WeaponOrder GetWeaponOrder() override { return _orderWeapon; }

    void OnCreated() override {
        // ParamWith gives every effect a pointer to this event, so the button reaches whichever
        // one is on show.
        Wire(_closeButton, WhileAlive(*this, [this] { _eventSkip.Raise(); }));
    }
    void OnStart() override { Start(Reveal()); }

    FIELDS_AFTER(UIBehaviour, _sharedValue, _toExit, _templateRewardEffect, _nodeRewardEffect, _closeButton);

  private:
    Routine<> Reveal() {
        if (const auto& part = _sharedValue->w_InstanceMoviePart) Destroy(&part->Object());
        const auto card = _sharedValue->DrawnCard();
        co_await (card ? RevealWeapon(card) : RevealWhatThereIs());
        // Set only after the whole reveal; from here on a try to close does close the window.
        _sharedValue->w_CanClose = true;
        Transition(_toExit);
    }

    Routine<> RevealWeapon(std::shared_ptr<WeaponCardModel> card) {
        const Types::ObtainedWeapon& drawn = _sharedValue->Drawn();
        // Filled before the effect starts, because the callback below opens a window with this
        // state as the source of its weapon order.
        _orderWeapon = {std::make_shared<WeaponItemModel>(
            card, std::make_shared<World::WeaponInfo>(card->WeaponStatus, drawn.AfterWeapon))};
        const GachaEffectOrder& order = *_sharedValue->o_Order;
        co_await CoRewardEffect::DoGetWeapon(
            ParamWith(
                GachaObtainedItem::ToGachaObtainedItemList(order.ObtainedAppendix, order.ObtainedOmake)),
            drawn, WhileAlive(*this, [this] { ShowWindow("WeaponDescriptionUI", this); }));
    }

    Routine<> RevealWhatThereIs() {
        const GachaEffectOrder& order = *_sharedValue->o_Order;
        // Shows the items one by one, those of the prize first, then appendix and omake, each
        // waiting for the last to end. The braces copy the sets, so the loop doesn't depend on the
        // shared order while it waits.
        for (const auto& set : {order.ObtainedDraw, order.ObtainedAppendix, order.ObtainedOmake}) {
            if (!set) continue;
            for (const RewardItem& item : RewardItemUtility::CreateRewardItems(*set))
                co_await CoRewardEffect::DoGet(ParamWith({}), item);
        }
    }

    RewardEffect::Param ParamWith(std::vector<GachaObtainedItem> supplements) {
        // Takes the supplements by value, since the effect is made after this method has returned.
        const auto onInstantiate = [this, supplements](RewardEffect& effect) {
            for (const GachaObtainedItem& item : supplements) {
                // Any reason other than GachaOmake counts as appendix.
                const bool isOmake = item.Reason == Types::ObtainedReason::GachaOmake;
                effect.AddSupplemntItem(item.Category, item.Id, item.Amount,
                                        isOmake ? SupplementType::Omake : SupplementType::Appendix);
            }
            effect.OnEnterIdleState += WhileAlive(*this, [this] { _closeButton->Object().SetActive(true); });
        };
        return {_templateRewardEffect, _nodeRewardEffect, &_eventSkip, WhileAlive(*this, onInstantiate)};
    }

    Ref<GachaEffectSharedValue> _sharedValue;
    UITransitionDestination _toExit;
    Asset<RewardEffect> _templateRewardEffect;
    Ref<SceneObject> _nodeRewardEffect;
    Ref<UIButton> _closeButton;

    Event<> _eventSkip;
    WeaponOrder _orderWeapon;
};
COMPONENT(GachaEffectMainState);

// For developers: a button that shows the presentation without a draw. Its page is
// ui/shop/gacha/EffectTest.
class GachaEffectTest final : public Component, public IGachaEffectOrderGet {
  public:
    int32_t effectId = 1, masterWeaponId = 600;
    FIELDS(effectId, masterWeaponId);
    CALLS(Show);

    void Show() {
        if (UIManagerUtility::HasFadeView()) UIManagerUtility::GetFadeView()->Object().SetActive(false);
        ShowWindow(GachaEffectOrder::WindowKey, this);
    }

    GachaEffectOrder GetGachaEffectOrder() override {
        const Types::Weapon weapon{.Id = 1, .MasterWeaponId = masterWeaponId, .Level = 3, .SkillLevel = 1};
        // One weapon in the draw set is enough for DrawnCard to find a card, provided the game
        // knows masterWeaponId. The other two sets stay empty, so no supplements appear.
        return {effectId, Types::ObtainedItemSet{.ObtainedReason = Types::ObtainedReason::Gacha,
                                                 .ObtainedWeapons = {{.AfterWeapon = weapon}}}};
    }
};
COMPONENT(GachaEffectTest);

}

}
