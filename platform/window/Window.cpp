/*
 * Opens the SDL window, shows the finished screen in it, and turns SDL's events into calls on
 * Input. The surface is fitted into the window with bars beside it, and Place holds that fit for
 * drawing, touches and the caret alike. Surface places count from the lower left, window places
 * from the upper left, so crossing over turns y around. Poll is called at the start of Input's
 * turn, and Show runs at the end of the frame. While s_window is null, Poll, Show, SetIcon and
 * FromSurface do nothing or return an empty result.
 */
#include "platform/window/Window.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/system/System.h"
#include "platform/window/Input.h"

namespace Platform::Window {

namespace {

SDL_Window* s_window = nullptr;
// Without a graphics card the window needs no device: it takes pictures from memory.
bool s_takesPictures = false;
// The version of the screen that the window shows; none after anything has happened to the window.
std::optional<uint64_t> s_shown;

// By SDL's numbers; the left mouse button and its neighbours are negative.
std::map<int64_t, int64_t> s_fingers;

// Where the surface stands in the window, in the window's own units from its upper left corner, and how many
// of those a pixel of the surface takes.
struct Shown {
    glm::vec2 Corner;
    float Scale;
};
// The smaller ratio makes the whole surface fit, and what is left is halved into two bars. A
// surface of 1080 by 1920 in a window of 1200 by 960 has ratios 1.11 and 0.5, so Scale is 0.5 and
// Corner (330, 0). The lower limit keeps ToSurface from dividing by zero when the window has no
// size.
Shown Place(int width, int height) {
    const glm::vec2 surface(Device::ScreenWidth(), Device::ScreenHeight());
    const float scale = std::min(float(width) / surface.x, float(height) / surface.y);
    return {(glm::vec2(width, height) - surface * scale) / 2.0f, std::max(scale, 1e-4f)};
}
Shown PlaceNow() {
    int width = 0, height = 0;
    SDL_GetWindowSize(s_window, &width, &height);
    return Place(width, height);
}

// With a Corner of (330, 0), a Scale of 0.5 and a surface 1920 high, the window's point (600, 240)
// is (540, 480) from the top and so (540, 1440) from below.
glm::vec2 ToSurface(float x, float y) {
    const Shown shown = PlaceNow();
    const glm::vec2 fromTop = (glm::vec2(x, y) - shown.Corner) / shown.Scale;
    return {fromTop.x, float(Device::ScreenHeight()) - fromTop.y};
}

// What is pressed on the bars beside the surface touches nothing.
bool IsOnSurface(glm::vec2 place) {
    return Rect(0, 0, float(Device::ScreenWidth()), float(Device::ScreenHeight())).Contains(place);
}

// Pixels of the surface for an inch of the real display.
float DotsPerInch() {
    float dpi = 0;
    const int display = SDL_GetWindowDisplayIndex(s_window);
    if (display < 0 || SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr) != 0) return 0;
    int width = 0, pixels = 0;
    SDL_GetWindowSize(s_window, &width, nullptr);
    SDL_GL_GetDrawableSize(s_window, &pixels, nullptr);
    // The display's dots become window units and then pixels of the surface. With 200 dots per
    // inch, a window 540 wide that has 1080 real pixels, and a Scale of 0.5, this is 200 * 540 /
    // 1080 / 0.5 = 200. 0 means unknown.
    return width > 0 && pixels > 0 ? dpi * float(width) / float(pixels) / PlaceNow().Scale : 0;
}

void TakeShape() {
    int width = 0, height = 0;
    SDL_GetWindowSize(s_window, &width, &height);
    Device::Screen screen;
    // The height that gives a surface 1080 wide the window's shape, within limits. A window of 540
    // by 1170 gets 2340; a square one would get 1080, is held at 1920 and has bars at its sides.
    screen.Height = std::clamp(int(std::lround(1080.0 * height / std::max(width, 1))), 1920, 2400);
    Device::SetScreen(screen);
    // After SetScreen, because DotsPerInch works with the Scale of the new surface.
    Device::SetDotsPerInch(DotsPerInch());
}

// As high as the display allows, in the shape of a phone.
SDL_Point WantedSize() {
    // Stays as it is when SDL cannot tell the bounds.
    SDL_Rect room{0, 0, 540, 960};
    SDL_GetDisplayUsableBounds(0, &room);
    // The window is 9 by 16 of these parts, in nine tenths of the height. Room of 1920 by 1040
    // gives min(936 / 16, 1920 / 9) = 58, a window of 522 by 928. The limits allow 270 by 480 up
    // to 1080 by 1920.
    const int part = std::clamp(std::min(room.h * 9 / 10 / 16, room.w / 9), 30, 120);
    return {part * 9, part * 16};
}

// Without a display SDL takes a driver that shows nothing, unless it is told one by name.
bool StartVideo() {
    const bool named = std::getenv("SDL_VIDEODRIVER");
    // SDL_SetError returns -1, so the comparison gives false and leaves a message for the warning
    // in Open.
    if (!named && !std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
        return SDL_SetError("there is no display") == 0;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // SDL may settle for one of these drivers by itself, and then nobody would see the window.
    // Named in the environment, they are accepted.
    if (named || (driver != "offscreen" && driver != "dummy")) return true;
    return SDL_SetError("the display does not answer") == 0;
}

// Hints come before the video starts, as SDL reads some of them just then, and the GL attributes
// before the window they shape. On failure s_window may already be set; Open cleans up.
bool MakeWindow(const char* title) {
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    // Fingers and mouse are both handled in Poll. If SDL also made one into the other, a single
    // touch would press twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // The click that brings the window forward is a tap too.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    // Long compositions then come as SDL_TEXTEDITING_EXT, which Poll takes too.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
    // A window's memory is to be just that, and no texture of a second device.
    SDL_SetHintWithPriority(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0", SDL_HINT_OVERRIDE);
    if (!StartVideo()) return false;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    const SDL_Point size = WantedSize();
    s_window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    // SDL makes the new context current, and LeaveDeviceOut relies on that to find it.
    return s_window && SDL_GL_CreateContext(s_window);
}

// The same fit as PlaceNow, but in real pixels, which outnumber window units on a dense display.
Rect PlaceInPixels(int width, int height) {
    const Shown shown = Place(width, height);
    const glm::vec2 size = glm::vec2(Device::ScreenWidth(), Device::ScreenHeight()) * shown.Scale;
    return {shown.Corner.x, shown.Corner.y, size.x, size.y};
}

void Show() {
    if (!s_window || System::IsPaused()) return;
    // Stores the current version and compares the one before. An unchanged screen is not shown
    // twice; an empty s_shown equals no version, so the picture is drawn again.
    if (std::exchange(s_shown, Graphics::ScreenVersion()) == Graphics::ScreenVersion()) return;
    if (s_takesPictures) {
        // Asked for each time, because SDL replaces this memory when the window changes size.
        const SDL_Surface& memory = Need(SDL_GetWindowSurface(s_window));
        Graphics::Present(memory.w, memory.h, PlaceInPixels(memory.w, memory.h), memory.pixels, memory.pitch);
        SDL_UpdateWindowSurface(s_window);
        return;
    }
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(s_window, &width, &height);
    Graphics::Present(width, height, PlaceInPixels(width, height));
    SDL_GL_SwapWindow(s_window);
}
// After the drawing of all modules.
const Loop::Turn s_show(Stage::EndOfFrame, &Show);

// Not every window can: Wayland's have no such memory, and few displays have other colours.
bool CanTakePictures() {
    const SDL_Surface* const memory = SDL_GetWindowSurface(s_window);
    return memory && memory->format->format == SDL_PIXELFORMAT_XRGB8888;
}

void LeaveDeviceOut() {
    // The processor is asked about first, so no window memory is requested where a graphics card
    // paints.
    if (!Graphics::ProcessorPaints() || !CanTakePictures()) return;
    const SDL_GLContext context = SDL_GL_GetCurrentContext();
    // The context is let go before Graphics starts without it, but not deleted yet: if that start
    // fails, it is made current again and the window is drawn through it.
    SDL_GL_MakeCurrent(s_window, nullptr);
    s_takesPictures = Graphics::StartBesideWindow();
    if (s_takesPictures) {
        SDL_GL_DeleteContext(context);
    } else {
        SDL_GL_MakeCurrent(s_window, context);
    }
}

void OnKey(const SDL_KeyboardEvent& event) {
    static const std::map<SDL_Keycode, Key> keys{{SDLK_BACKSPACE, Key::Backspace},
                                                 {SDLK_DELETE, Key::Delete},
                                                 {SDLK_RETURN, Key::Return},
                                                 {SDLK_KP_ENTER, Key::Return},
                                                 {SDLK_ESCAPE, Key::Escape},
                                                 {SDLK_AC_BACK, Key::Escape},
                                                 {SDLK_TAB, Key::Tab},
                                                 {SDLK_UP, Key::Up},
                                                 {SDLK_DOWN, Key::Down},
                                                 {SDLK_LEFT, Key::Left},
                                                 {SDLK_RIGHT, Key::Right},
                                                 {SDLK_HOME, Key::Home},
                                                 {SDLK_END, Key::End},
                                                 {SDLK_a, Key::A},
                                                 {SDLK_c, Key::C},
                                                 {SDLK_v, Key::V},
                                                 {SDLK_x, Key::X}};
    const auto found = keys.find(event.keysym.sym);
    // Keys outside the table are dropped here; what they type arrives as SDL_TEXTINPUT.
    if (found == keys.end()) return;
    const auto held = [&](int mask) { return (event.keysym.mod & mask) != 0; };
    KeyEvent key{.Key = found->second,
                 .Shift = held(KMOD_SHIFT),
                 .Control = held(KMOD_CTRL),
                 .Alt = held(KMOD_ALT),
                 .Command = held(KMOD_GUI)};
    // Return and Tab bring no text event of their own, so their characters are added here.
    if (key.Key == Key::Return) key.Character = '\n';
    if (key.Key == Key::Tab) key.Character = '\t';
    // Letters come as typed text, unless they are commands. What repeats while it is held is no new wish to
    // go back, or on.
    const bool letter = key.Key >= Key::A;
    const bool leads = key.Key == Key::Escape || key.Key == Key::Return;
    // A plain c stops here and comes through Input::Type, while Control and c passes as Key::C. A
    // held Backspace goes on repeating; a held Escape or Return counts once.
    if ((letter && !key.Control && !key.Command) || (leads && event.repeat)) return;
    Input::PressKey(key);
}

// A press on the bars gets no entry, so its moves and its release are ignored as well. A finger
// that began on the surface is followed beyond it. After Input::CancelAll an entry stays until the
// finger is lifted, which does no harm, since Input ignores ids it has ended.
void FollowFinger(int64_t number, int button, glm::vec2 place, bool down, bool up) {
    if (down && IsOnSurface(place)) s_fingers[number] = Input::Press(place, button);
    const auto finger = s_fingers.find(number);
    if (down || finger == s_fingers.end()) return;
    // The release itself carries no place, so the final one is told before it.
    Input::Move(finger->second, place);
    if (!up) return;
    Input::Release(finger->second);
    s_fingers.erase(finger);
}

void OnFinger(const SDL_TouchFingerEvent& event) {
    int width = 0, height = 0;
    SDL_GetWindowSize(s_window, &width, &height);
    // SDL gives touches as parts of the window from 0 to 1, so they are multiplied by its size.
    const glm::vec2 place = ToSurface(event.x * float(width), event.y * float(height));
    FollowFinger(event.fingerId, 0, place, event.type == SDL_FINGERDOWN, event.type == SDL_FINGERUP);
}

void OnButton(const SDL_MouseButtonEvent& event) {
    const bool down = event.type == SDL_MOUSEBUTTONDOWN;
    // SDL counts the left button as 1 and the right as 3, so they become fingers -1 and -3 with
    // buttons 0 and 2.
    FollowFinger(-int64_t(event.button), event.button - SDL_BUTTON_LEFT,
                 ToSurface(float(event.x), float(event.y)), down, !down);
}

void OnMouseMove(const SDL_MouseMotionEvent& event) {
    // Each held button is a finger of its own, and they all move with the one mouse.
    for (const auto& [finger, id] : s_fingers)
        if (finger < 0) Input::Move(id, ToSurface(float(event.x), float(event.y)));
}

void OnWindow(const SDL_WindowEvent& event) {
    // Any window event may have spoiled what is visible, so the next Show draws even an unchanged
    // screen.
    s_shown.reset();
    switch (event.event) {
        case SDL_WINDOWEVENT_FOCUS_LOST:
            // Once the focus is elsewhere, the release may never be reported here.
            Input::CancelAll();
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN:
            Input::SetPaused(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN:
            Input::SetPaused(false);
            break;
        case SDL_WINDOWEVENT_SIZE_CHANGED:
        // Another display can have another density, even when the size stays the same.
        case SDL_WINDOWEVENT_DISPLAY_CHANGED:
            TakeShape();
            break;
        default:
            break;
    }
}

// The cursor itself is the memory of the state: busy is set while the waiting arrow is shown. If
// SDL cannot make one it stays null, and the next poll tries again.
void FollowActivityIndicator() {
    static SDL_Cursor* busy = nullptr;
    if (Device::IsActivityIndicatorShown() == (busy != nullptr)) return;
    if (busy) {
        // The usual one takes its place.
        SDL_FreeCursor(std::exchange(busy, nullptr));
    } else if ((busy = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_WAITARROW))) {
        SDL_SetCursor(busy);
    }
}

void OnWheel(const SDL_MouseWheelEvent& event) {
    // preciseY keeps parts of a notch, as touchpads send them.
    Input::Turn(event.preciseY, ToSurface(float(event.mouseX), float(event.mouseY)));
}

}

bool Open(const char* title) {
    // A second call changes nothing, not even the title.
    if (s_window) return true;
    if (Graphics::HasStarted()) throw InvalidOperation("The window must open before anything is drawn");
    if (!MakeWindow(title)) {
        // The message is read before the clean-up, whose own SDL calls could replace it. Having no
        // window is no exception: the caller learns it from the result.
        Log::Warning(std::string("No window: ") + SDL_GetError());
        if (s_window) SDL_DestroyWindow(s_window);
        s_window = nullptr;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return false;
    }
    SDL_SetWindowMinimumSize(s_window, 180, 320);
    // No picture is torn. How many there are is for the loop's pacer to say.
    SDL_GL_SetSwapInterval(1);
    // Needs the context that MakeWindow has just made current.
    LeaveDeviceOut();
    // SDL can begin with text input on; it stays off until Input::WantText asks for it.
    SDL_StopTextInput();
    // Gives the surface its first shape; later ones come from OnWindow.
    TakeShape();
    return true;
}

bool IsOpen() { return s_window != nullptr; }

void Alert(const char* title, const char* text) {
    // Has no parent window, so it also works when none could be opened.
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title, text, nullptr);
}

void SetIcon(Texture& icon) {
    if (!s_window) return;
    SDL_Surface* const surface =
        SDL_CreateRGBSurfaceWithFormat(0, icon.Width(), icon.Height(), 32, SDL_PIXELFORMAT_RGBA32);
    if (!surface) return;
    for (int y = 0; y < surface->h; ++y)
        for (int x = 0; x < surface->w; ++x) {
            // The texture's rows count from below and SDL's from above: with a height of 64, row 0
            // here reads row 63.
            const Color color = icon.PixelAt(x, surface->h - 1 - y);
            // Rows are stepped by pitch, which may be more than width * 4.
            uint8_t* const pixel = static_cast<uint8_t*>(surface->pixels) + y * surface->pitch + x * 4;
            for (int channel = 0; channel < 4; ++channel) pixel[channel] = uint8_t(color[channel] * 255);
        }
    SDL_SetWindowIcon(s_window, surface);
    // SDL keeps its own copy of the icon, so the surface can go.
    SDL_FreeSurface(surface);
}

void Poll() {
    if (!s_window) return;
    // Compares SDL's state with the wish and calls SDL just when they differ.
    const bool maySleep = SDL_IsScreenSaverEnabled() == SDL_TRUE;
    if (maySleep && Device::IsKeptAwake()) SDL_DisableScreenSaver();
    if (!maySleep && !Device::IsKeptAwake()) SDL_EnableScreenSaver();
    FollowActivityIndicator();
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
            case SDL_QUIT:
                Input::AskToQuit();
                break;
            case SDL_APP_LOWMEMORY:
                System::RaiseLowMemory();
                break;
            case SDL_WINDOWEVENT:
                OnWindow(event.window);
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP:
                OnFinger(event.tfinger);
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                OnButton(event.button);
                break;
            case SDL_MOUSEMOTION:
                OnMouseMove(event.motion);
                break;
            case SDL_MOUSEWHEEL:
                OnWheel(event.wheel);
                break;
            case SDL_KEYDOWN:
                OnKey(event.key);
                break;
            case SDL_TEXTINPUT:
                Input::Type(event.text.text);
                break;
            case SDL_TEXTEDITING:
                Input::Compose(event.edit.text);
                break;
            case SDL_TEXTEDITING_EXT:
                Input::Compose(event.editExt.text);
                // SDL allocates the text of this event and leaves it to the receiver. Compose has
                // its own copy by now.
                SDL_free(event.editExt.text);
                break;
            default:
                break;
        }
    }
}

// The way back from ToSurface. With a Corner of (330, 0), a Scale of 0.5 and a surface 1920 high,
// a place with x from 100 to 300 and y from 1800 to 1850 becomes corner (380, 35) and size (100,
// 25).
SDL_Rect FromSurface(const Rect& place) {
    if (!s_window) return {};
    const Shown shown = PlaceNow();
    const glm::vec2 corner =
        shown.Corner + glm::vec2(place.XMin(), float(Device::ScreenHeight()) - place.YMax()) * shown.Scale;
    // A caret may have no width; SDL still gets at least one unit each way.
    const glm::vec2 size = glm::max(place.Size() * shown.Scale, 1.0f);
    return {int(corner.x), int(corner.y), int(size.x), int(size.y)};
}

}
