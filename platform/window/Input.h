#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <optional>
#include <span>
#include <string>

#include "platform/core/Event.h"
#include "platform/core/Rect.h"

namespace Platform {

// One thing that one finger did. The left mouse button is a finger, and other buttons come with their number.
// Places are pixels of the drawing surface, from its lower left corner.
struct PointerRecord {
    // Cancel is a release that clicks nothing: the system or a pause took the finger away.
    enum class Kind : uint8_t { Press, Move, Release, Cancel };
    Kind What;
    // Keeps its number from press to release; it is never used again.
    int64_t Id;
    int Button;
    glm::vec2 Position;
};

enum class Key : uint8_t {
    None,  // a typed character and no more
    Backspace,
    Delete,
    Return,
    Escape,
    Tab,
    Up,
    Down,
    Left,
    Right,
    Home,
    End,
    A,
    C,
    V,
    X,
};

struct KeyEvent {
    Platform::Key Key = Platform::Key::None;
    char32_t Character = 0;
    bool Shift = false, Control = false, Alt = false, Command = false;
};

// What the player does with hands, as it comes from the window or from a test.
namespace Input {

// Raised once a frame, in Stage::Input, also when nothing happened. A pause is told after it, so that no
// finger is left pressed. Of one finger's moves in a frame only the last is reported.
extern Event<std::span<const PointerRecord>> OnPointers;

// Notches that the mouse wheel turned in this frame, up being positive, and where.
float WheelNotches();
glm::vec2 WheelPosition();

// In the one frame in which it happened.
bool WentDown(Key key);
// Escape, or the system's back key.
bool BackPressed();
// While there is one, all keys go to it alone, back and Escape too.
void SetKeyTaker(Delegate<void(const KeyEvent&)> taker);

// Whether people type on the glass, as on a phone. The system knows, unless it is set.
bool HasScreenKeyboard();
void SetHasScreenKeyboard(bool has);

// Typed text comes only while it is wanted. The input method shows its candidates beside the caret. Its
// unfinished text is the composition; until that is finished, keys other than typed characters are its own.
void WantText(bool wanted);
void SetCaret(const Rect& place);
const std::string& Composition();

std::string Clipboard();
void SetClipboard(const std::string& text);

// From the window, or from a test in its place; they arrive in the next frame.
int64_t Press(glm::vec2 position, int button = 0);
void Move(int64_t id, glm::vec2 position);
void Release(int64_t id);
void CancelAll();
void Turn(float notches, glm::vec2 position);
void PressKey(const KeyEvent& key);
void Type(std::string_view text);
void Compose(std::string text);
void SetPaused(bool paused);
void AskToQuit();

void ResetForTests();

}

}
