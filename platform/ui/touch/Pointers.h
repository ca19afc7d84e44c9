#pragma once

#include <glm/vec2.hpp>
#include <span>
#include <vector>

#include "platform/core/Event.h"
#include "platform/ui/touch/PointerEvent.h"
#include "platform/window/Input.h"

namespace Platform {

class Graphic;

// All graphics under a point of the screen that take hits, the one on top first.
std::vector<Graphic*> Hits(const glm::vec2& point);

// Fingers on canvases. Their events come early in the frame.
namespace Pointers {

// The new fingers of the frame, whatever is under them, before any of their events.
extern Event<std::span<const PointerRecord>> OnPressed;
// Lifted or cancelled, after the last of its events.
extern Event<int64_t> OnEnded;

// How far a finger moves before it drags, in pixels.
float DragThreshold();

// Whether a finger is on the screen.
bool AnyDown();

// Forgets all fingers.
void ResetForTests();

}

}
