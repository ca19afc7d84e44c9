#pragma once

#include <span>

namespace Platform {

class Component;
struct AnimatorState;

// Gives these states, each a tenth of a second long, to the animators that a plain template has for the
// component: on its object or just below. Without any there will be one beside the component.
void GivePlainStates(Component& component, std::span<const AnimatorState> states);

}
