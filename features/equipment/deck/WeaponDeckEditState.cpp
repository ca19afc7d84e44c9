/*
 * Handles the player's input while a deck is edited: drags between cards, taps, the remove area,
 * the undo frame and the buttons that open windows. Card events are subscribed in OnStart and let
 * go in OnEnd, while buttons and the remove area are wired in OnCreated. A drag runs from
 * OnBeginDrag, which sets _draggingItem, through hover and drop handlers that read it, to
 * OnEndDrag, which clears it and calls Rest. Rest has the reasons worked out for no card in hand
 * and shows the undo frame if there is an operation to take back.
 */
#include "features/equipment/deck/WeaponDeckEditState.h"

#include "data/events/DialogEvents.h"
#include "features/equipment/deck/FavoriteDeckController.h"

namespace Tovanel::UI {

using Self = WeaponDeckEditState;

COMPONENT(WeaponDeckEditState);

namespace {

constexpr int32_t EmptySlotNotice = 40000007;

// Posts the notice as a side effect, so it suits only a direct answer to the player. An id of 0
// means that the card may be taken.
bool MayBeTaken(const DeckCard& card) {
    const int32_t notice = card.IsEmpty() ? EmptySlotNotice : card.GetUnequippableReasonMessageId();
    if (notice) Events::SimpleNotificationEvent::Post(notice);
    return !notice;
}

}

void WeaponDeckEditState::OnCreated() {
    Wire(_recommendButton, Bind<&Self::OnClickRecommendButton>(this));
    Wire(_favoriteButton, Bind<&Self::OpenFavoriteDeckWindow>(this));
    WireRoutine(_jobChangeButton, Bind<&Self::OnClickJobChangeButton>(this));
    _sortFilterBar->OnClickSortAction = Bind<&Self::OpenSortFilterWindow>(this);
    _sortFilterBar->OnClickFilterAction = Bind<&Self::OpenSortFilterWindow>(this);
    _sortFilterBar->OnClickSortDirectionAction = Bind<&Self::OnClickSortDirection>(this);
    _removeArea->Entered += Bind<&Self::OnPointerEnterRemoveArea>(this);
    _removeArea->Exited += Bind<&Self::OnPointerExitRemoveArea>(this);
    _removeArea->Dropped += Bind<&Self::OnDropRemoveArea>(this);
}

void WeaponDeckEditState::OnStart() {
    _sortFilterBar->Apply(GetSortFilterSetting());
    for (DeckCardEvents* const cards : CardLists()) {
        // The subscriptions are kept so that OnEnd can let go of them together; otherwise the next
        // OnStart would add every handler a second time.
        _cardEvents.push_back(cards->OnBeginDragItem.Add(Bind<&Self::OnBeginDrag>(this)));
        _cardEvents.push_back(cards->OnEndDragItem.Add(Bind<&Self::OnEndDrag>(this)));
        _cardEvents.push_back(cards->OnDropItem.Add(Bind<&Self::OnDrop>(this)));
        _cardEvents.push_back(cards->OnClickedItem.Add(Bind<&Self::OnClicked>(this)));
        _cardEvents.push_back(cards->OnPointerEnterItem.Add(Bind<&Self::OnPointerEnter>(this)));
        _cardEvents.push_back(cards->OnPointerExitItem.Add(Bind<&Self::OnPointerExit>(this)));
    }
    _jobChangeButton->SetInteractable(true);
    Rest();
    // The exchange empties ReserveSelectCard, so a reserved card is followed up once and not again
    // at the next OnStart.
    if (ReserveSelectCard)
        Start(TransitionToSelectWeaponStateNextFrame(std::exchange(ReserveSelectCard, {})));
}

void WeaponDeckEditState::OnEnd() {
    // Comes before the early return, as the subscriptions must go even when the object is dying.
    // The views below are touched only if it lives on.
    _cardEvents.clear();
    if (Object().IsDying()) return;
    _jobChangeButton->SetInteractable(false);
    if (_draggingItem) StopDragging();
}

std::shared_ptr<SortFilterSetting> WeaponDeckEditState::GetSortFilterSetting() {
    return Controller().WeaponStockView().SortFilterSetting();
}

void WeaponDeckEditState::OnBeginDrag(DeckCardView& view, PointerEvent& eventData) {
    const DeckCard::Ptr card = view.EditModel();
    // IsIdle is asked first, so a second finger gets no notice while a card is held.
    if (!IsIdle() || !MayBeTaken(*card)) return;
    _draggingItem = card;
    _draggingFinger = eventData.Id;
    _draggingCard->Activate(view, eventData);
    DetachUndoFrame();
    TakeInHand(card, {}, WeaponDeckOperationNavigator::OperationType::DragAndDrop);
    // Only lead and sub slots can be emptied, so the area stays hidden for the main weapon and for
    // cards of the stock.
    if (card->IsLeadOrSub()) _removeArea->Show();
}

void WeaponDeckEditState::OnPointerEnter(DeckCardView& view) {
    const DeckCard& card = *view.EditModel();
    // One of the two cards must be in the deck: with a stock card in hand, another stock card gets
    // no frame, but an equippable slot with a different weapon does.
    if (_draggingItem && !card.HoldsSameWeapon(*_draggingItem) && card.IsEquippable() &&
        (card.IsInDeck() || _draggingItem->IsInDeck()))
        Attach(_hoveredFrame, _hoveredFrameTemplate, card);
}

void WeaponDeckEditState::OnDrop(SceneObject&, DeckCardView& dropped) {
    // Who puts a card back where it was needs no notice.
    if (_draggingItem && _draggingItem != dropped.EditModel()) Drop(_draggingItem, dropped.EditModel());
}

void WeaponDeckEditState::OnEndDrag(DeckCardView&, PointerEvent&) {
    // A drag that OnBeginDrag refused ends here too, with nothing in hand.
    if (!_draggingItem) return;
    StopDragging();
    Rest();
}

void WeaponDeckEditState::StopDragging() {
    // The exchange clears _draggingItem and still hands over the old card for the test.
    if (std::exchange(_draggingItem, {})->IsLeadOrSub()) _removeArea->Hide();
    _draggingCard->Inactivate();
    DetachHoveredFrame();
    LayDown();
}

void WeaponDeckEditState::DetachHoveredFrame() {
    if (_hoveredFrame) _hoveredFrame->Hide();
}

bool WeaponDeckEditState::IsRemoving(const PointerEvent& eventData) const {
    return _draggingItem && _draggingItem->IsLeadOrSub() && eventData.Id == _draggingFinger;
}

void WeaponDeckEditState::OnDropRemoveArea(PointerEvent& eventData) {
    if (IsRemoving(eventData)) Editor().RemoveWeapon(*_draggingItem);
}

void WeaponDeckEditState::OnPointerEnterRemoveArea(PointerEvent& eventData) {
    if (IsRemoving(eventData)) _removeArea->SetHovered(true);
}

void WeaponDeckEditState::OnPointerExitRemoveArea(PointerEvent& eventData) {
    if (IsRemoving(eventData)) _removeArea->SetHovered(false);
}

// With no card in hand.
void WeaponDeckEditState::Rest() {
    Controller().CheckForEquippable(nullptr);
    const IWeaponDeckOperation* const last = Editor().GetLastOperation();
    if (!last) return DetachUndoFrame();
    Rectangle& slot = Need(Controller().WeaponDeckView().FindView(*last->UndoTarget())).Rect();
    if (!_undoFrame) {
        // Made at the first need and then reused, so the button is wired only once.
        _undoFrame = Instantiate(_undoFrameTemplate, &slot.Object());
        Wire(_undoFrame->Button(), Bind<&Self::OnClickUndoFrame>(this));
    }
    _undoFrame->Show(slot, slot);
}

void WeaponDeckEditState::DetachUndoFrame() {
    if (_undoFrame) _undoFrame->Hide();
}

void WeaponDeckEditState::OnClickUndoFrame() {
    if (!IsIdle()) return;
    if (Editor().HasOperationHistory()) {
        Transition(_toUndoConfirmWindow);
    } else {
        DetachUndoFrame();
    }
}

void WeaponDeckEditState::OnClicked(DeckCardView& view) {
    if (MayBeTaken(*view.EditModel())) TransitionToNextState(view.EditModel());
}

Routine<> WeaponDeckEditState::TransitionToSelectWeaponStateNextFrame(DeckCard::Ptr card) {
    // IsIdle is tested after this wait, in TransitionToNextState. An empty card is passed over
    // without the notice that a tap would give.
    co_await NextFrame();
    if (!card->IsEmpty()) TransitionToNextState(std::move(card));
}

void WeaponDeckEditState::TransitionToNextState(DeckCard::Ptr card) {
    if (!IsIdle()) return;
    // Stored before the transition, so that it is set when the next state begins, and after the
    // idle test, so that a refused tap keeps the former selection.
    CurrentSelectedCard = std::move(card);
    DetachUndoFrame();
    Transition(_toSelectWeaponState);
}

void WeaponDeckEditState::OpenWithoutUndo(const UITransitionDestination& window) {
    if (!IsIdle()) return;
    // Nothing is cleared until the idle test has passed, so a refused click leaves the undo as it
    // was.
    DetachUndoFrame();
    Editor().ClearOperationHistory();
    Transition(window);
}

Routine<> WeaponDeckEditState::OnClickJobChangeButton() {
    if (!IsIdle()) co_return;
    // Saving may take a while, so OpenWithoutUndo tests IsIdle again: a drag begun meanwhile keeps
    // the window shut.
    co_await Controller().SaveIfWhole();
    OpenWithoutUndo(_toSimpleJobChangeWindow);
}

void WeaponDeckEditState::OpenFavoriteDeckWindow() {
    std::optional<int32_t>& slot = Favorites().SelectingFavoriteDeckSlotIndex;
    // The selected favourite is kept only while the edited deck still matches it. A null favourite
    // counts as no match.
    if (slot && !Controller().EditDeckModel().IsSameDeck(Favorites().GetFavoriteDeck(*slot).get()))
        slot.reset();
    OpenWithoutUndo(_toFavoriteDeckWindow);
}

void WeaponDeckEditState::OpenSortFilterWindow() {
    if (IsIdle()) Transition(_toSortFilterWindow);
}

}
