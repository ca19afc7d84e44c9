/*
 * Builds animations from a way to read a value and a way to write it. Both hold the component by
 * reference, so it is also set as the target that the animation must not outlive.
 */
#include "platform/ui/CanvasAnimations.h"

#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

ValueAnimation<float> AnimateAlpha(CanvasGroup& group, float to, double seconds) {
    return Animate([&group] { return group.Alpha(); }, [&group](float alpha) { group.SetAlpha(alpha); }, to,
                   seconds)
        .Target(&group);
}

ValueAnimation<float> AnimateAlpha(Graphic& graphic, float to, double seconds) {
    // The colour is read anew at each write, so changes to red, green and blue made meanwhile are
    // kept.
    const auto write = [&graphic](float alpha) {
        Color color = graphic.GetColor();
        color.a = alpha;
        graphic.SetColor(color);
    };
    return Animate([&graphic] { return graphic.GetColor().a; }, write, to, seconds).Target(&graphic);
}

ValueAnimation<glm::vec2> AnimateAnchoredPosition(Rectangle& rectangle, const glm::vec2& to, double seconds) {
    return Animate([&rectangle] { return rectangle.AnchoredPosition(); },
                   [&rectangle](const glm::vec2& place) { rectangle.SetAnchoredPosition(place); }, to,
                   seconds)
        .Target(&rectangle);
}

}
