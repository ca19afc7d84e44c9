/*
 * Holds the steps that the card-in-hand states share, and the state that waits for the editor to
 * load. Taking a card in hand frames it, has the controller check what is equippable, and opens
 * the navigator with the weapon to compare against; laying it down hides both. Drop passes the
 * move to the editor and turns a refusal into a notice.
 */
#include "features/equipment/deck/WeaponDeckState.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/equipment/deck/FavoriteDeckController.h"

namespace Tovanel::UI {

// Defined here because the header only declares FavoriteDeckController.
FavoriteDeckController& WeaponDeckState::Favorites() const {
    return Need(FindUIBehaviour<FavoriteDeckController>());
}

std::array<DeckCardEvents*, 2> WeaponDeckCardState::CardLists() const {
    return {&Controller().WeaponDeckView(), &Controller().WeaponStockView()};
}

void WeaponDeckCardState::TakeInHand(const DeckCard::Ptr& card, Delegate<void()> onClickDetail,
                                     WeaponDeckOperationNavigator::OperationType operationType) {
    AttachSelectFrame(*card);
    Controller().CheckForEquippable(card.get());
    const DeckCard& main = *Controller().EditDeckModel().MainWeapon();
    // The weapon already in the main slot counts too. If the slot is empty, the card is compared
    // with itself, so each value shows without a change; a null weapon makes the navigator show
    // its "can't equip" message instead.
    const bool mayBeMain = main.IsEquippable() || main.HoldsSameWeapon(*card);
    const WeaponPtr& compared = main.IsEmpty() ? card->WeaponInfo() : main.WeaponInfo();
    _operationNavigator->Show(card, mayBeMain ? compared : nullptr, std::move(onClickDetail), operationType);
}

void WeaponDeckCardState::LayDown() {
    if (_operationNavigator) _operationNavigator->Hide();
    if (_selectFrame) _selectFrame->Hide();
}

bool WeaponDeckCardState::Drop(const DeckCard::Ptr& dragged, const DeckCard::Ptr& dropped) {
    // Zero means that the drop went through; any other id is posted and makes the result false.
    const int32_t notice = DeckCard::MessageIdOf(Editor().DropToDeck(dragged, dropped));
    if (notice) Events::SimpleNotificationEvent::Post(notice);
    return !notice;
}

void WeaponDeckCardState::Attach(Ref<SelectFrame>& frame, const Asset<SelectFrame>& original,
                                 const DeckCard& card) const {
    const DeckCardView* const view = card.IsInDeck() ? Controller().WeaponDeckView().FindView(card)
                                                     : Controller().WeaponStockView().FindView(card);
    // Made before the view is checked, so that there is a frame to hide when the card has no view
    // at present.
    if (!frame) frame = Instantiate(original, &_selectFrameParent->Object());
    if (!view) return frame->Hide();
    // For a deck card the frame goes into the card's own rectangle. For a stock card it goes into
    // the shared parent and is only laid over the view, so it must be attached again when the list
    // scrolls.
    frame->Show(card.IsInDeck() ? view->Rect() : *_selectFrameParent, view->Rect(), card.EquippedCount());
}

namespace WeaponDeck {

// Waits, behind the busy overlay, until there is a deck to edit.
class InitializeState final : public WeaponDeckState {
  public:
    void OnStart() override {
        Controller().Animations().Reset("Show");
        Favorites().Animations().Reset("Hide");
        Start(WaitForInitializeAll());
    }
    void OnClickBackButton() override {}
    void OnClickMainMenuButton() override {}

    FIELDS_AFTER(WeaponDeckState, _toSelectState);

  private:
    Routine<> WaitForInitializeAll() {
        const Busy busy;
        // The overlay lasts as long as this routine, through the wait. A failure also ends the
        // wait, but without a transition.
        co_await Until([this] { return Controller().IsInitialized() || Controller().HasFailed(); });
        if (Controller().IsInitialized()) Transition(_toSelectState);
    }

    UITransitionDestination _toSelectState;
};
COMPONENT(InitializeState);

}

}
