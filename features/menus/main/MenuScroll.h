#pragma once

#include <cstddef>

// The rules of the main menu's stack. A card lies in the pile at the top until the scroll position has passed
// its own, and from there on falls like a stone.
namespace Tovanel::UI {

struct MenuScroll {
    // The scroll position from one card to the next.
    static constexpr float MenuOffset = 5;
    static constexpr float ScrollBias = -5;
    // Where the pile is.
    static constexpr float ScrollLimit = -20;
    // Scroll position for a unit of the finger's way, where it holds no card.
    static constexpr float PerUnit = -0.02f;
    // What a card measures before it is scaled.
    static constexpr float CardWidth = 540, CardHeight = 960;

    // The own position of the front card, which then hangs in the middle of a list of this height.
    static float CalcOriginOffset(float listHeight);
    static float HeightOf(float position, float cardOffset);
    // The position at which a card hangs at this height.
    static float CalcScrollPosition(float height, float cardOffset);
    // 0.9 in the pile, 1 well below it.
    static float ScaleAt(float height);

    // A sixtieth of a second without a finger: it slows down, and springs back from beyond its ends.
    void Coast(size_t cardCount);

    float Position = 0;
    // The finger's last step.
    float Delta = 0;
};

}
