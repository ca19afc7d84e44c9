/*
 * Declares the view of a deck editor card, which is also an item that can be dragged and clicked.
 * SetupCard has to come first, as the drawing methods read the model it stores. After that the
 * model's events drive the redraws, and the drag and click answers follow the model's current
 * state.
 */
#pragma once

#include "features/equipment/deck/WeaponDeckEditCardModel.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/cards/DragAndDropObject.h"
#include "ui/cards/WeaponCardView.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

// Draws one card of the deck editor and follows its changes: ui/equipment/deck/Card.
class WeaponDeckEditCardView final : public WeaponCardViewBase, public IDraggableItem {
  public:
    // A copy that is only looked at never turns grey.
    void SetupCard(DeckCard::Ptr model, bool ignoreUnequippableReason = false);
    const DeckCard::Ptr& EditModel() const { return _editModel; }

    Rectangle& Rect() const { return Need(Object().Get<Rectangle>()); }
    UIAnimation& BodyAnimation() const { return *_bodyAnimation; }
    CardEvents<WeaponDeckEditCardView>& DraggableObject() const;
    // Off lets fingers through.
    void SetInteractable(bool interactable) { _raycastTarget->SetTakesHits(interactable); }

    // False before SetupCard, and for an empty slot, which has nothing to pick up.
    bool IsDraggable() const override { return _editModel && !_editModel->IsEmpty(); }
    // Unlike dragging, a click works on an empty slot too, as long as the slot isn't locked.
    bool IsClickable() const override { return _editModel && !_editModel->IsLocked(); }
    ScrollView* ScrollRect() const override { return _scrollRect.Get(); }
    void SetScrollRect(ScrollView& scrollRect) { _scrollRect = scrollRect; }

    // Among the deck's slots of its kind.
    int32_t SlotIndex = 0;

    void UpdateView() override;
    void UpdateCost() override;

    FIELDS_AFTER(WeaponCardViewBase, _body, _equipped, _baseFrame, _updateMark, _plus, _levelText,
                 _unlockLevel, _raycastTarget, _grayScale, _bodyAnimation, _equipImageAnimation,
                 _equippedCountText);

  private:
    void OnNotifyUpdate(DeckCard::UpdateType updateType);
    // Without animation the card goes straight to its final look, as on first setup.
    void UpdateCardView(bool playAnimation);
    void ShowEmptySlot();
    void UpdateEquippedMark(bool playAnimation);
    void UpdateGrayScale();

    Ref<SceneObject> _body, _equipped, _updateMark, _plus;
    Ref<Image> _baseFrame;
    Ref<TextElement> _levelText, _unlockLevel, _equippedCountText;
    Ref<CanvasGroup> _raycastTarget, _grayScale;
    Ref<UIAnimation> _bodyAnimation, _equipImageAnimation;

    DeckCard::Ptr _editModel;
    // The callback is bound to this view, so the subscription is held here and must not outlive
    // it.
    Subscription _updates;
    Ref<ScrollView> _scrollRect;
    // _showsEquipped is the state of the mark last applied; the mark's animation plays only when
    // that differs.
    bool _ignoreUnequippableReason = false, _showsEquipped = false;
};

using DeckCardView = WeaponDeckEditCardView;
using DeckCardEvents = CardEvents<DeckCardView>;

}
