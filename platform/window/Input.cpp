/*
 * Gathers input between frames and hands it out one frame at a time. Press, Move, Turn, PressKey
 * and their like write into the Coming members of s_state; Deliver, once a frame in Stage::Input,
 * polls the window, takes those members away and passes them on. Keys go out first, then pointers,
 * then a pause, then the wish to quit. What handlers add meanwhile waits for the next frame.
 */
#include "platform/window/Input.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <unicode/utf8.h>
#include <vector>

#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/system/System.h"
#include "platform/window/Window.h"

namespace Platform::Input {

// Others listen from the start of the program on.
constinit Event<std::span<const PointerRecord>> OnPointers;

namespace {

struct State {
    // What has come in since the last frame.
    std::vector<PointerRecord> Coming;
    std::vector<KeyEvent> ComingKeys;
    float ComingNotches = 0;
    // The last wish counts: a pause and a resume within one frame are told as a resume alone.
    std::optional<bool> ComingPause;
    bool QuitAsked = false;

    // The last known place is kept because a release or cancel brings none of its own.
    struct Finger {
        int64_t Id;
        int Button;
        glm::vec2 Position;
    };
    std::vector<Finger> Fingers;
    int64_t LastId = 0;

    // What this frame reads.
    std::vector<Key> WentDown;
    float Notches = 0;
    glm::vec2 WheelPosition{};

    Delegate<void(const KeyEvent&)> KeyTaker;
    std::optional<bool> HasScreenKeyboard;
    std::string Composition;
    std::string Clipboard;
} s_state;

// False when no window could be opened; the text and clipboard functions then get by with s_state
// alone.
bool HasDisplay() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

auto FindFinger(int64_t id) {
    return std::find_if(s_state.Fingers.begin(), s_state.Fingers.end(),
                        [&](const auto& finger) { return finger.Id == id; });
}

// The finger is removed at once, so a second end, or a move after it, finds nothing and is
// ignored.
void End(int64_t id, PointerRecord::Kind how) {
    const auto finger = FindFinger(id);
    if (finger == s_state.Fingers.end()) return;
    s_state.Coming.push_back({how, id, finger->Button, finger->Position});
    s_state.Fingers.erase(finger);
}

void DeliverKeys() {
    // Cleared each frame, which is why WentDown holds for one frame.
    s_state.WentDown.clear();
    for (const KeyEvent& key : std::exchange(s_state.ComingKeys, {})) {
        // Asked for each key: the first may close what takes them.
        if (s_state.KeyTaker) {
            s_state.KeyTaker(key);
            continue;
        }
        s_state.WentDown.push_back(key.Key);
    }
}

void Deliver() {
    Window::Poll();
    s_state.Notches = std::exchange(s_state.ComingNotches, 0.0f);
    DeliverKeys();
    const std::vector<PointerRecord> pointers = std::exchange(s_state.Coming, {});
    OnPointers.RaiseSafely(pointers);
    if (const auto pause = std::exchange(s_state.ComingPause, {})) System::SetPaused(*pause);
    // The wish is cleared even when MayQuit() refuses, so it has to be asked again.
    if (std::exchange(s_state.QuitAsked, false) && System::MayQuit()) Loop::Quit();
}
const Loop::Turn s_turn(Stage::Input, &Deliver);

}

float WheelNotches() { return s_state.Notches; }
glm::vec2 WheelPosition() { return s_state.WheelPosition; }
bool WentDown(Key key) {
    return std::find(s_state.WentDown.begin(), s_state.WentDown.end(), key) != s_state.WentDown.end();
}
bool BackPressed() { return WentDown(Key::Escape); }

void SetKeyTaker(Delegate<void(const KeyEvent&)> taker) { s_state.KeyTaker = std::move(taker); }

bool HasScreenKeyboard() {
    return s_state.HasScreenKeyboard.value_or(HasDisplay() && SDL_HasScreenKeyboardSupport());
}
void SetHasScreenKeyboard(bool has) { s_state.HasScreenKeyboard = has; }

void WantText(bool wanted) {
    // An unfinished composition would go on holding back named keys in PressKey.
    if (!wanted) s_state.Composition.clear();
    if (!HasDisplay()) return;
    if (wanted) {
        SDL_StartTextInput();
    } else {
        SDL_StopTextInput();
    }
}

void SetCaret(const Rect& place) {
    const SDL_Rect caret = Window::FromSurface(place);
    if (HasDisplay()) SDL_SetTextInputRect(&caret);
}

const std::string& Composition() { return s_state.Composition; }

std::string Clipboard() {
    if (!HasDisplay()) return s_state.Clipboard;
    // SDL hands over memory that must go back through SDL_free, so the text is copied first.
    char* const text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void SetClipboard(const std::string& text) {
    // Kept here as well, since Clipboard() reads this copy when there is no display.
    s_state.Clipboard = text;
    if (HasDisplay()) SDL_SetClipboardText(text.c_str());
}

int64_t Press(glm::vec2 position, int button) {
    // Counted up before use, so the first finger is 1 and 0 is never given out.
    const int64_t id = ++s_state.LastId;
    s_state.Fingers.push_back({id, button, position});
    s_state.Coming.push_back({PointerRecord::Kind::Press, id, button, position});
    return id;
}

void Move(int64_t id, glm::vec2 position) {
    const auto finger = FindFinger(id);
    if (finger == s_state.Fingers.end() || finger->Position == position) return;
    finger->Position = position;
    auto& coming = s_state.Coming;
    // Searched from the back for this finger's latest record, whatever other fingers did since.
    // Moves to 10, 20 and 30 leave one record at 30; a press is not overwritten, so a move right
    // after it adds a second record.
    const auto last =
        std::find_if(coming.rbegin(), coming.rend(), [&](const auto& record) { return record.Id == id; });
    if (last != coming.rend() && last->What == PointerRecord::Kind::Move)
        last->Position = position;
    else
        coming.push_back({PointerRecord::Kind::Move, id, finger->Button, position});
}

void Release(int64_t id) { End(id, PointerRecord::Kind::Release); }

void CancelAll() {
    while (!s_state.Fingers.empty()) End(s_state.Fingers.front().Id, PointerRecord::Kind::Cancel);
}

void Turn(float notches, glm::vec2 position) {
    // Turns add up while the place is the latest: 1 and 0.5 notches in a frame make 1.5.
    s_state.ComingNotches += notches;
    s_state.WheelPosition = position;
}

void PressKey(const KeyEvent& key) {
    // During a composition named keys are dropped, not kept for later.
    if (key.Key == Key::None || s_state.Composition.empty()) s_state.ComingKeys.push_back(key);
}

void Type(std::string_view text) {
    // The text finishes the composition. Cleared first, so named keys pass again from here on.
    s_state.Composition.clear();
    for (int32_t i = 0; i < int32_t(text.size());) {
        UChar32 character = 0;
        // U8_NEXT moves i past one character and gives a negative value for malformed bytes, which
        // are skipped.
        U8_NEXT(text.data(), i, int32_t(text.size()), character);
        if (character >= 0) PressKey({.Character = char32_t(character)});
    }
}

void Compose(std::string text) { s_state.Composition = std::move(text); }

void SetPaused(bool paused) {
    // The cancels are queued now and Deliver raises them before it tells the pause.
    if (paused) CancelAll();
    s_state.ComingPause = paused;
}

void AskToQuit() { s_state.QuitAsked = true; }

void ResetForTests() { s_state = {}; }

}
