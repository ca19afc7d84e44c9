#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Rect.h"

namespace Platform {
class SceneObject;
}

// What a player sees on the canvases, above all for tests and tools.
namespace Platform::Sight {

// In pixels of the screen. None for what is off, transparent, outside the screen or on no canvas.
std::optional<Rect> PlaceOf(const SceneObject& object);

// All that is switched on and not transparent, in the order of drawing.
std::vector<SceneObject*> All();

// All that can be seen and has this name or shows this text, in the order of drawing; where there is none,
// all whose text contains it. "Dialog/OK" is an OK anywhere below a Dialog.
std::vector<SceneObject*> Find(std::string_view what);

// A line for each object that shows something, with its text and its place from the upper left corner. A
// button that takes no taps is "off", or "off by Footer" where a canvas group above has done it.
std::string Tree();

}
