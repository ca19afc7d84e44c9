#pragma once

#include <glm/vec2.hpp>

#include "platform/motion/Animation.h"

// Animations of what stands on a canvas. Each ends with its object.
namespace Platform {

class CanvasGroup;
class Graphic;
class Rectangle;

ValueAnimation<float> AnimateAlpha(CanvasGroup& group, float to, double seconds);
ValueAnimation<float> AnimateAlpha(Graphic& graphic, float to, double seconds);
ValueAnimation<glm::vec2> AnimateAnchoredPosition(Rectangle& rectangle, const glm::vec2& to, double seconds);

}
