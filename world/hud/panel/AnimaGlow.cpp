/*
 * Looks up the style sheet colour of an element and tints graphics with it.
 */
#include "world/hud/panel/AnimaGlow.h"

#include "platform/scene/SceneObject.h"
#include "platform/scene/StyleSheet.h"

namespace World {

COMPONENT(AnimaGlow);

Color GlowOf(Types::Element element) {
    // The order must match the values of Types::Element. Anything outside 0 to 5 takes index 0,
    // white.
    constexpr const char* names[] = {"white", "fire", "water", "wind", "light", "dark"};
    return StyleSheet::ColorOf(names[size_t(element) < std::size(names) ? size_t(element) : 0]);
}

void AnimaGlow::SetElement(Types::Element element) {
    _element = element;
    const Color color = GlowOf(element);
    if (_effects.empty()) Need(Object().Get<Graphic>()).SetTint(color);
    for (const Ref<Graphic>& effect : _effects) effect->SetTint(color);
}

}
