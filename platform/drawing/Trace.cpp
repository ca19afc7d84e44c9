#include "platform/drawing/Trace.h"

#include <functional>
#include <string_view>
#include <utility>

#include "platform/core/GiveBack.h"
#include "platform/drawing/Graphics.h"

namespace Platform::Gl::Trace {

namespace {

struct Mark {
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
    const RenderTexture* const target = Graphics::ActiveTarget();
    const bool onScreen = !target || target == &Graphics::Screen();
    // A texture may be shown on the screen, and what is drawn there between frames must go again.
    if (!onScreen || s_run == Run::None) NoteChange();
    if (onScreen && s_run == Run::Dry) return false;
    s_drawCallsOnScreen += onScreen;
    return true;
}

void DrawUnlessShown(void (*drawFrame)()) {
    if (s_framesRepeat && MarkOf(drawFrame, Run::Dry) == s_shown) return;
    const Mark before = std::exchange(s_shown, MarkOf(drawFrame, Run::Real));
    s_framesRepeat = s_shown == before;
}

uint64_t DrawCallsOnScreen() { return s_drawCallsOnScreen; }

}
