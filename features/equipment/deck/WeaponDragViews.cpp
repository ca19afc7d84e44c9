/*
 * Drives what is seen during a drag. The floating copy takes the dragged card's model and follows
 * that card's drag events until Inactivate ends the subscription; the remove area blends between
 * two colours while it is hovered or left.
 */
#include "features/equipment/deck/WeaponDragViews.h"

#include <glm/common.hpp>

namespace Tovanel::UI {

COMPONENT(DraggingWeaponCardController);
COMPONENT(WeaponRemoveArea);
COMPONENT(UndoFrame);

void DraggingWeaponCardController::Activate(DeckCardView& dragTarget, const PointerEvent& eventData) {
    _draggingCardView->SetInteractable(false);
    _draggingCardView->SetupCard(dragTarget.EditModel(), true);
    _draggingCardHolder->SetLocalScale({_cardScale, _cardScale, 1});
    // Placed before the animation starts, so that it doesn't first show where the last drag ended.
    MoveTo(eventData.PressPosition, eventData);
    _draggingCardAnimation->Show();
    _moves =
        dragTarget.DraggableObject().OnDragItem.Add(Bind<&DraggingWeaponCardController::OnDragItem>(this));
}

void DraggingWeaponCardController::Inactivate() {
    _draggingCardAnimation->Hide();
    _moves.End();
}

void DraggingWeaponCardController::MoveTo(const glm::vec2& screenPoint, const PointerEvent& eventData) {
    // Without a local point the holder stays where it was.
    if (const auto place =
            ScreenToLocal(Need(Object().Get<Rectangle>()), screenPoint, eventData.PressCamera.Get()))
        _draggingCardHolder->SetLocalPosition({*place, 0});
}

void WeaponRemoveArea::Show() {
    SetColorTime(0);
    _uiAnimation->Show();
}

void WeaponRemoveArea::Hide() {
    // Otherwise the next Show would start blending towards the hovered colour at once.
    SetHovered(false);
    _uiAnimation->Hide();
}

void WeaponRemoveArea::OnUpdate() {
    // Moves by a fixed part each update: at 0.2 the full change takes five. Leaving halfway turns
    // back from the current colour, without a jump.
    SetColorTime(std::clamp(_colorTime + (_isHovered ? _colorDelta : -_colorDelta), 0.0f, 1.0f));
}

void WeaponRemoveArea::SetColorTime(float colorTime) {
    _colorTime = colorTime;
    const Color color = glm::mix(_normalColor, _hoveredColor, colorTime);
    _background->SetColor(color);
    _text->SetColor(color);
}

}
