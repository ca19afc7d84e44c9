#pragma once

#include <optional>

#include "platform/core/Color.h"
#include "platform/drawing/pictures/Picture.h"
#include "tools/media/IconShape.h"

namespace Media {

// A shape as a game shows it: lit from above, with an outline and, where a colour is given, on a plate.
Platform::Picture PaintIcon(const Coverage& shape, Platform::Color ink, std::optional<Platform::Color> plate);

// The same as a sticker: above its words, with a white rim around both.
Platform::Picture PaintSticker(const Coverage& shape, Platform::Color ink, const Coverage& words);

// The shape alone.
Platform::Picture PaintFlat(const Coverage& shape, Platform::Color ink);

}
