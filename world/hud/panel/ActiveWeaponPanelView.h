/*
 * Declares the weapon card hand and the state behind it. A card view sits in the main slot, in one
 * of the drawn slots or in the pool, and the reserved and activating references only mark cards
 * that are in the hand. Notifications arrive in the OnReceive methods, which change those marks
 * through SetReservingCard and SetActivatingCard. Join must have registered the mediator before
 * the panel can be asked for anything.
 */
#pragma once

#include <array>
#include <vector>

#include "world/hud/panel/ActivatableWeaponCardView.h"
#include "world/hud/panel/ActiveDeckSkillInformationView.h"
#include "world/hud/panel/TrashWeaponCardHandButtonView.h"
#include "world/mediators/hud/ActiveWeaponPanelMediator.h"

namespace World {

// The hand of weapon cards: the main card, up to four drawn ones, and the buttons that draw and trash them.
// A card may be touched, reserved as the next command, or activating (charged or performed just now).
class ActiveWeaponPanelView final : public Tovanel::UI::UIBehaviour {
  public:
    // The slot arrays are this long and the hand size is clamped to it, so the scene has to supply
    // this many slots, lock marks and buttons.
    static constexpr size_t MaxHandInstance = 4;

    // A finger is on it, or a card is being explained.
    bool IsBusy() const { return _press->IsBusy(); }
    const std::array<Ref<SceneObject>, MaxHandInstance>& SubCardSlotRoots() const {
        return _subCardSlotRoots;
    }

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;

    FIELDS_AFTER(UIBehaviour, _cardPrefab, _press, _skillInformationView, _mainCardSlot, _subCardSlotRoots,
                 _subCardSlots, _lockMarks, _drawButtons, _stockSlot, _usingSlot, _effectSlot,
                 AS(_trashButton, "trashWeaponCardHandButton"));

  private:
    using CardView = ActivatableWeaponCardView;
    using Weapon = std::shared_ptr<ActivatableWeapon>;

    Routine<> Join();
    void OnReceiveBuildFirstHandNotify(const Weapon& mainWeapon, const WeaponCardList& leadHand,
                                       int32_t maxHandCount, int32_t masterJobId);
    void OnReceiveCombatStatusChangedNotify(bool isInCombat);
    void OnReceivePanelUsableStateChangedNotify(bool isUsable);
    void OnReceiveMpStatusChangedNotify(int32_t mp);
    void OnReceivePlayerAnimaUpdatedNotify(const AnimaCounts& animas, const AnimaAvailability&);
    void OnReceiveSkillCostChangedNotify();
    void OnReceiveSelectWeaponCardNotify(const Weapon& weapon);
    void OnReceiveDeselectWeaponCardNotify(const Weapon& weapon);
    void OnReceiveStartChargeCardSkillNotify(const Weapon& weapon);
    void OnReceiveInterruptChargeCardSkillNotify();
    void OnReceiveStartPerformCardSkillNotify(const Weapon& weapon);
    void OnReceiveStartRecastWeaponCardNotify(const Weapon& weapon);
    void OnReceiveUseCardNotify(const Weapon& oldCard, const Weapon&, const WeaponCardList&);

    // Compares scene objects, because a press knows the touched object and not its card view.
    // False when nothing is activating.
    bool IsActivating(SceneObject& card) { return _activatingCard && &_activatingCard->Object() == &card; }
    bool SelectCard(SceneObject& card);
    void ExplainCard(SceneObject& card);
    void OnClickDrawButton(size_t slot);
    void OnClickTrashWeaponCardHandButton();
    void OnCardDrawn(size_t slot, const Weapon& weapon);
    void OnHandTrashed(int64_t cooldown);
    void OnCardDisappeared(CardView& card);
    void EndRequest() { _onRequesting = false; }

    std::vector<CardView*> Cards() const;
    CardView* CardOf(const Weapon& weapon) const;
    SceneObject& SlotOf(const CardView& card) const;
    CardView& TakeCard(const Weapon& weapon, SceneObject& slot);
    // Takes the slot itself by reference, because it empties it.
    void StoreCard(Ref<CardView>& card);
    void SetReservingCard(CardView* card);
    void SetActivatingCard(CardView* card);

    void UpdateCards(bool doAnimation, bool force);
    void UpdateLeadSlots(int32_t masterJobId);
    void UpdateDrawButtons();
    void UpdateTrashButton();

    Asset<CardView> _cardPrefab;
    Ref<PressSession> _press;
    Ref<ActiveDeckSkillInformationView> _skillInformationView;
    // Unused cards wait under _stockSlot, and the activating card hangs under _usingSlot.
    // _effectSlot is passed to the charge, perform and draw animations.
    Ref<SceneObject> _mainCardSlot, _stockSlot, _usingSlot, _effectSlot;
    // The roots are the parents of the cards, while _subCardSlots are switched on or off by the
    // job's slot count.
    std::array<Ref<SceneObject>, MaxHandInstance> _subCardSlotRoots, _subCardSlots;
    std::array<Ref<Tovanel::UI::UIButton>, MaxHandInstance> _lockMarks, _drawButtons;
    Ref<TrashWeaponCardHandButtonView> _trashButton;

    Receiver<ActiveWeaponPanelMediator> _panel;
    RoutineSlot _joining;
    // What the cards need to know to judge whether they are usable. It outlives a hand, so newly
    // taken cards are set up with it.
    HandState _hand;
    size_t _maxHandCount = 0;
    Ref<CardView> _mainWeaponCard, _reservingCard, _activatingCard;
    // The index is the slot number, and null means an empty slot that may offer its draw button.
    std::array<Ref<CardView>, MaxHandInstance> _subWeaponCards;
    // Inactive views for reuse. A card in here is in no slot and bears no mark.
    std::vector<Ref<CardView>> _cardPools;
    bool _onRequesting = false;  // a draw or a trash awaits its answer
};

}
