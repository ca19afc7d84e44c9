#pragma once

#include "platform/scene/OptionalRef.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

// Lies over a card and follows it, in a layer above its list or, where that is the card itself, inside it.
class CardOverlay : public Component {
  public:
    void Show(Rectangle& parent, Rectangle& focusedCardView);
    void Hide() { Object().SetActive(false); }

    // After the lists have moved.
    static constexpr int Order = 1100;
    void OnLateUpdate() override { Place(); }

  private:
    void Place();

    Ref<Rectangle> _parentLayer, _focusedCardView;
};

// Marks the card in hand (ui/cards/SelectFrame) or the one below it (ui/cards/HoveredFrame).
class SelectFrame final : public CardOverlay {
  public:
    using CardOverlay::Show;
    void Show(Rectangle& parent, Rectangle& focusedCardView, bool isEquipped);
    void Show(Rectangle& parent, Rectangle& focusedCardView, int32_t equippedCount);

    // For a card that is in the deck so many times.
    static std::string EquippedCountText(int32_t equippedCount);

    FIELDS(_equipped, _equippedCountText);

  private:
    void ShowMark(bool isShown, std::string text);

    OptionalRef<SceneObject> _equipped;
    OptionalRef<TextElement> _equippedCountText;
};

}
