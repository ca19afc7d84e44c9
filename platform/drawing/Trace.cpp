/*
 * Sums up what goes into a frame and skips the frame when the screen shows the same already.
 * Drawing code feeds AddBytes and asks MayDraw, while DrawUnlessShown runs that code dry or for
 * real. The state is shared and has no locks, so all of this belongs to one thread.
 */
#include "platform/drawing/Trace.h"

#include <string_view>
#include <utility>

#include "platform/core/GiveBack.h"
#include "platform/drawing/Gl.h"
#include "platform/drawing/Graphics.h"

namespace Platform::Gl::Trace {

namespace {

struct Mark {
    // MarkOf restarts Sum but not Changes: a single NoteChange since the last shown frame makes
    // the next one differ.
    uint64_t Sum = 0, Changes = 0;
    bool operator==(const Mark&) const = default;
};

enum class Run { None, Dry, Real };

Mark s_now, s_shown;
Run s_run = Run::None;
bool s_framesRepeat = false;
uint64_t s_drawCallsOnScreen = 0;

Mark MarkOf(void (*drawFrame)(), Run run) {
    s_run = run;
    const GiveBack end([] { s_run = Run::None; });
    s_now.Sum = 0;
    drawFrame();
    return s_now;
}

}

void AddBytes(const void* bytes, size_t size) {
    const std::string_view text(static_cast<const char*>(bytes), size);
    s_now.Sum = (s_now.Sum ^ std::hash<std::string_view>()(text)) * 0x9E3779B97F4A7C15 + 1;
}

void NoteChange() { ++s_now.Changes; }

bool MayDraw() {
    RenderTexture* const target = Graphics::ActiveTarget();
    if (target && target != &Graphics::Screen()) {
        NoteNewPixels(target->DeviceName());
        return true;
    }
    if (s_run == Run::Dry) return false;
    // What is drawn between frames must go again.
    if (s_run == Run::None) NoteChange();
    ++s_drawCallsOnScreen;
    return true;
}

void DrawUnlessShown(void (*drawFrame)()) {
    // Of equal frames the first two are drawn; from the third on a dry run is enough. A frame that
    // differs is run twice, and after it frames are drawn straight away until two match again.
    if (s_framesRepeat && MarkOf(drawFrame, Run::Dry) == s_shown) return;
    const Mark before = std::exchange(s_shown, MarkOf(drawFrame, Run::Real));
    s_framesRepeat = s_shown == before;
}

uint64_t DrawCallsOnScreen() { return s_drawCallsOnScreen; }

KeepSum::KeepSum() : _sum(s_now.Sum) {}
KeepSum::~KeepSum() { s_now.Sum = _sum; }

uint64_t SumOf(const std::function<void()>& draw) {
    const KeepSum keep;
    const GiveBack end([former = std::exchange(s_run, Run::Dry)] { s_run = former; });
    s_now.Sum = 0;
    draw();
    // Read before the destructors put the former run and sum back.
    return s_now.Sum;
}

}
