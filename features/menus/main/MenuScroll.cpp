/*
 * Works out the heights, scales and scroll positions of the stack, and the damped step it makes
 * without a finger.
 */
#include "features/menus/main/MenuScroll.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Tovanel::UI {

float MenuScroll::CalcOriginOffset(float listHeight) {
    return -std::sqrt(std::abs(((listHeight - CardHeight) * 0.5f - ScrollLimit) / ScrollBias));
}

float MenuScroll::HeightOf(float position, float cardOffset) {
    const float beyond = std::max(position - cardOffset, 0.0f);
    return ScrollLimit + ScrollBias * beyond * beyond;
}

float MenuScroll::CalcScrollPosition(float height, float cardOffset) {
    // Undoes HeightOf: with an offset of -10, height -520 gives the root of 100, hence position 0.
    return cardOffset + std::sqrt(std::abs((std::min(height, ScrollLimit) - ScrollLimit) / ScrollBias));
}

float MenuScroll::ScaleAt(float height) {
    const float fallen = std::clamp(height - ScrollLimit, -250.0f, 0.0f) / -250;
    return std::lerp(0.9f, 1.0f, std::sin(fallen * std::numbers::pi_v<float> / 2));
}

void MenuScroll::Coast(size_t cardCount) {
    constexpr float rest = 0.001f;
    // The max keeps an empty stack from wrapping below zero.
    const float last = MenuOffset * float(std::max<size_t>(cardCount, 1) - 1);
    Delta *= 0.92f;
    Position += Delta * PerUnit;
    if (Position < 0) {
        Position *= 0.8f;
        if (Position > -rest) *this = {};
    } else if (Position > last) {
        const float over = (Position - last) * 0.92f;
        // With four cards last is 15, so a position of 17 becomes 16.84.
        Position = last + over;
        if (over < rest) *this = {last};
        if (over > MenuOffset) *this = {last + MenuOffset};
    }
}

}
