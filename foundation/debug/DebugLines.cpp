/*
 * Collects lines in one shared list and empties it on the first draw or read of a new frame, so
 * nobody has to clear it when a frame ends.
 */
#include "foundation/debug/DebugLines.h"

#include <utility>

#include "foundation/Reset.h"
#include "platform/frame/Clock.h"

namespace Foundation::DebugLines {

namespace {

std::vector<Line> s_lines;
int64_t s_frame = 0;
const OnReset s_reset([] { s_lines.clear(); });

std::vector<Line>& Lines() {
    const int64_t frame = Platform::Clock::Frame();
    if (std::exchange(s_frame, frame) != frame) s_lines.clear();
    return s_lines;
}

}

void Draw(const glm::vec3& from, const glm::vec3& to, const Platform::Color& color) {
    Lines().push_back({from, to, color});
}

const std::vector<Line>& OfThisFrame() { return Lines(); }

}
