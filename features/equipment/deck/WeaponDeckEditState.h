/*
 * Declares the state that turns touches on cards into editor calls and transitions. IsIdle guards
 * the opening of its windows, and _draggingItem with _draggingFinger describes the one drag that
 * its handlers share until StopDragging. The members named in FIELDS_AFTER are never assigned by
 * this class, while the ones from _hoveredFrame on are its own working data.
 */
#pragma once

#include "features/equipment/deck/WeaponDeckState.h"
#include "features/equipment/deck/WeaponDragViews.h"
#include "ui/cards/sorting/SortFilterBar.h"

namespace Tovanel::UI {

// The deck editor at rest: cards are dragged or tapped, and its windows open from here.
class WeaponDeckEditState final : public WeaponDeckCardState, public ISortFilterSettingProperty {
  public:
    // The card that was tapped; one to select as soon as this state is back.
    DeckCard::Ptr CurrentSelectedCard, ReserveSelectCard;

    // Hides the frame but keeps the undo history; OpenWithoutUndo drops both.
    void DetachUndoFrame();

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;
    void OnClickBackButton() override { Controller().TransitionToExit({}); }
    std::shared_ptr<SortFilterSetting> GetSortFilterSetting() override;

    FIELDS_AFTER(WeaponDeckCardState, _toSortFilterWindow, _toSelectWeaponState, _toFavoriteDeckWindow,
                 _toRecommendWindow, _toSimpleJobChangeWindow, _toUndoConfirmWindow, _removeArea,
                 _draggingCard, _hoveredFrameTemplate, _undoFrameTemplate, _sortFilterBar, _recommendButton,
                 _favoriteButton, _jobChangeButton);
    CALLS(OpenFavoriteDeckWindow);

  private:
    // A second finger opens nothing while the first one holds a card.
    bool IsIdle() const { return IsEnable() && !_draggingItem && !HasTransitionProcess(); }

    void OnBeginDrag(DeckCardView& view, PointerEvent& eventData);
    void OnEndDrag(DeckCardView& view, PointerEvent& eventData);
    void OnDrop(SceneObject& dragged, DeckCardView& dropped);
    void OnClicked(DeckCardView& view);
    void OnPointerEnter(DeckCardView& view);
    void OnPointerExit(DeckCardView&) { DetachHoveredFrame(); }
    // Needs a card in hand, which both callers test. It leaves out Rest, so that OnEnd can use it
    // as well.
    void StopDragging();
    void DetachHoveredFrame();

    // True only for the finger that holds a lead or sub card; the three handlers below ask it
    // before they act.
    bool IsRemoving(const PointerEvent& eventData) const;
    void OnDropRemoveArea(PointerEvent& eventData);
    void OnPointerEnterRemoveArea(PointerEvent& eventData);
    void OnPointerExitRemoveArea(PointerEvent& eventData);

    void Rest();
    void OnClickUndoFrame();
    Routine<> TransitionToSelectWeaponStateNextFrame(DeckCard::Ptr card);
    void TransitionToNextState(DeckCard::Ptr card);

    void OpenWithoutUndo(const UITransitionDestination& window);
    void OnClickRecommendButton() { OpenWithoutUndo(_toRecommendWindow); }
    Routine<> OnClickJobChangeButton();
    void OpenFavoriteDeckWindow();
    void OpenSortFilterWindow();
    void OnClickSortDirection() { Controller().WeaponStockView().SetupCardList(false); }

    UITransitionDestination _toSortFilterWindow, _toSelectWeaponState, _toFavoriteDeckWindow,
        _toRecommendWindow, _toSimpleJobChangeWindow, _toUndoConfirmWindow;
    Ref<WeaponRemoveArea> _removeArea;
    Ref<DraggingWeaponCardController> _draggingCard;
    Asset<SelectFrame> _hoveredFrameTemplate;
    Asset<UndoFrame> _undoFrameTemplate;
    Ref<SortFilterBar> _sortFilterBar;
    Ref<UIButton> _recommendButton, _favoriteButton, _jobChangeButton;

    // Both frames are null until first needed, which is why the Detach methods test them. Later
    // they are hidden and shown again.
    Ref<SelectFrame> _hoveredFrame;
    Ref<UndoFrame> _undoFrame;
    std::vector<Subscription> _cardEvents;
    // Null when no card is held, which is how IsIdle tells rest from a drag.
    DeckCard::Ptr _draggingItem;
    // Means something only while _draggingItem is set, since the old id stays here after a drag.
    int64_t _draggingFinger = 0;
};

}
