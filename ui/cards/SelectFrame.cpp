/*
 * Lays a frame over a card and marks whether, or how many times, the card is equipped. Show stores
 * the layer and the card, and Place copies the card's size and position, once at that moment and
 * again on each late update. SelectFrame sets its mark first and leaves the placing to
 * CardOverlay.
 */
#include "ui/cards/SelectFrame.h"

#include "platform/scene/ComponentFields.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

COMPONENT(SelectFrame);

namespace {

constexpr int32_t EquippedText = 10000000, CountPrefixText = 10000001;

}

void CardOverlay::Show(Rectangle& parent, Rectangle& focusedCardView) {
    _parentLayer = parent;
    _focusedCardView = focusedCardView;
    Place();
}

void CardOverlay::Place() {
    // Before the first Show there is nothing to follow, so the overlay stays as it is.
    if (!_parentLayer || !_focusedCardView) return;
    // Since this runs again and again, the parent is set only when the layer has changed.
    if (Object().Parent() != &_parentLayer->Object())
        Object().SetParent(&_parentLayer->Object(), Keep::Local);
    const auto corners = _focusedCardView->WorldCorners();
    Need(Object().Get<Rectangle>()).SetSize(_focusedCardView->Size());
    // Corners 0 and 2 lie opposite each other, so half their sum is the centre: (0, 0) and (4, 2)
    // give (2, 1).
    Object().SetWorldPosition((corners[0] + corners[2]) * 0.5f);
    Object().SetActive(true);
}

void SelectFrame::Show(Rectangle& parent, Rectangle& focusedCardView, bool isEquipped) {
    ShowMark(isEquipped, UiText::Format(UiTextType::UiWeaponDeckText, EquippedText));
    Show(parent, focusedCardView);
}

void SelectFrame::Show(Rectangle& parent, Rectangle& focusedCardView, int32_t equippedCount) {
    ShowMark(equippedCount > 0, EquippedCountText(equippedCount));
    Show(parent, focusedCardView);
}

std::string SelectFrame::EquippedCountText(int32_t equippedCount) {
    return UiText::Format(UiTextType::UiWeaponDeckText, CountPrefixText) + std::to_string(equippedCount);
}

void SelectFrame::ShowMark(bool isShown, std::string text) {
    if (_equipped) _equipped->SetActive(isShown);
    // While the mark is hidden the text keeps its former value, so a count of 0 is never written.
    if (_equippedCountText && isShown) _equippedCountText->SetText(std::move(text));
}

}
