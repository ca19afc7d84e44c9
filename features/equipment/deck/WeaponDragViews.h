#pragma once

#include "features/equipment/deck/WeaponDeckEditCardView.h"
#include "ui/cards/SelectFrame.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// The copy of a card that follows the finger, over its own rectangle.
class DraggingWeaponCardController final : public Component {
  public:
    void Activate(DeckCardView& dragTarget, const PointerEvent& eventData);
    void Inactivate();
    // The floating card's own.
    Event<SceneObject&, DeckCardView&>& OnDropItem() const {
        return _draggingCardView->DraggableObject().OnDropItem;
    }

    FIELDS(_draggingCardHolder, _draggingCardView, _draggingCardAnimation, _cardScale);

  private:
    void OnDragItem(DeckCardView&, PointerEvent& eventData) { MoveTo(eventData.Position, eventData); }
    void MoveTo(const glm::vec2& screenPoint, const PointerEvent& eventData);

    Ref<SceneObject> _draggingCardHolder;
    Ref<DeckCardView> _draggingCardView;
    Ref<UIAnimation> _draggingCardAnimation;
    float _cardScale = 1;

    Subscription _moves;
};

// Where a card is dropped to leave the deck. It changes its colour while one is over it.
class WeaponRemoveArea final : public Component,
                               public TakesPointerEnter,
                               public TakesPointerExit,
                               public TakesDrop {
  public:
    void Show();
    void Hide();
    void SetHovered(bool isHovered) { _isHovered = isHovered; }

    Event<PointerEvent&> Entered, Exited, Dropped;

    void OnPointerEnter(PointerEvent& event) override { Entered.Raise(event); }
    void OnPointerExit(PointerEvent& event) override { Exited.Raise(event); }
    void OnDrop(PointerEvent& event) override { Dropped.Raise(event); }
    void OnUpdate() override;

    FIELDS(_colorDelta, _uiAnimation, _background, _text, _normalColor, _hoveredColor);

  private:
    void SetColorTime(float colorTime);

    // The part of the way between its colours that it goes in a frame.
    float _colorDelta = 0.2f;
    Ref<UIAnimation> _uiAnimation;
    Ref<Graphic> _background, _text;
    Color _normalColor, _hoveredColor;

    bool _isHovered = false;
    float _colorTime = 0;
};

// The badge on the slot whose last change can be taken back.
class UndoFrame final : public CardOverlay {
  public:
    const Ref<UIButton>& Button() const { return _button; }

    FIELDS(_button);

  private:
    Ref<UIButton> _button;
};

}
