#pragma once

#include <glm/vec2.hpp>
#include <memory>
#include <span>
#include <string>

#include "platform/core/Alive.h"
#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/core/Ref.h"
#include "platform/window/Input.h"

namespace Platform {

class KeyboardBar;

ENUM(KeyboardKind, (Default, 0), (AsciiCapable, 1), (NumbersAndPunctuation, 2), (Url, 3), (NumberPad, 4),
     (PhonePad, 5), (NamePhonePad, 6), (EmailAddress, 7));
ENUM(KeyboardStatus, (Visible, 0), (Done, 1), (Canceled, 2), (LostFocus, 3));

// What a phone's keyboard is to a text field: it keeps the text while it is typed, and shows it along the
// bottom of the screen. All keys belong to it. Return is done, Escape cancels, a press elsewhere takes it
// away; what the input method has not finished then counts as typed. In a text of several lines Return begins
// a new one, and is done together with Control.
class ScreenKeyboard : public Alive {
  public:
    struct Options {
        KeyboardKind Kind = KeyboardKind::Default;
        bool Autocorrect = true;
        bool Multiline = false;
        bool Secure = false;  // shows no letter
    };
    // The former one, if it is still open, loses the focus.
    static std::shared_ptr<ScreenKeyboard> Open(const std::string& text, const Options& options);
    ~ScreenKeyboard();

    // It stays readable after the end.
    KeyboardStatus Status() const { return _status; }
    std::string Text() const;
    void SetText(const std::string& text);

    // In 16-bit units of the text.
    struct Range {
        int Start = 0, Length = 0;
        bool operator==(const Range&) const = default;
    };
    Range Selection() const;
    void SetSelection(const Range& range);

    // Takes it off the screen, with its status as it is. Shown again it goes on.
    void Hide();
    void Show();
    bool IsShown() const { return bool(_bar); }

  private:
    friend class KeyboardBar;
    ScreenKeyboard(const std::string& text, const Options& options);

    void TakeKey(const KeyEvent& key);
    void TakePresses(std::span<const PointerRecord> fingers);
    void End(KeyboardStatus status);
    void Insert(std::u16string_view text);
    void MoveTo(int place, bool select);
    bool HasSelection() const { return _anchor != _caret; }

    const Options _options;
    std::u16string _text;
    // The end of the selection that stays and the one that moves.
    int _anchor = 0, _caret = 0;
    KeyboardStatus _status = KeyboardStatus::Visible;
    Ref<KeyboardBar> _bar;
    Subscription _presses;
};

}
