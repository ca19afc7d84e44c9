/*
 * Edits a text by keys and keeps its selection as two places, an anchor and a caret. Open ends the
 * former keyboard and shows a new one; while shown, it takes the keys and watches presses through
 * its KeyboardBar. Nearly all edits go through Insert, which replaces the selection, and moves go
 * through MoveTo. End sets the final status once and hides the bar, after which the text can still
 * be read.
 */
#include "platform/ui/controls/ScreenKeyboard.h"

#include <algorithm>
#include <utility>

#include "platform/core/Text.h"
#include "platform/text/Signs.h"
#include "platform/ui/controls/KeyboardBar.h"
#include "platform/ui/touch/Pointers.h"

namespace Platform {

namespace {

// Weak, so that the keyboard lives only as long as its users hold it.
std::weak_ptr<ScreenKeyboard> s_open;

}

ScreenKeyboard::ScreenKeyboard(const std::string& text, const Options& options)
    : _options(options), _text(ToUtf16(text)), _anchor(int(_text.size())), _caret(_anchor) {}

ScreenKeyboard::~ScreenKeyboard() { Hide(); }

std::shared_ptr<ScreenKeyboard> ScreenKeyboard::Open(const std::string& text, const Options& options) {
    // The former one must end before the new one shows, for its Hide would take away the new one's
    // keys.
    if (const auto former = s_open.lock()) former->End(KeyboardStatus::LostFocus);
    const std::shared_ptr<ScreenKeyboard> keyboard(new ScreenKeyboard(text, options));
    s_open = keyboard;
    keyboard->Show();
    return keyboard;
}

void ScreenKeyboard::Show() {
    // One that has ended can't be shown again; one that was only hidden still has the status
    // Visible.
    if (IsShown() || _status != KeyboardStatus::Visible) return;
    _bar = KeyboardBar::Make(*this);
    Input::SetKeyTaker(Bind<&ScreenKeyboard::TakeKey>(this));
    Input::WantText(true);
    _presses = Pointers::OnPressed.Add(Bind<&ScreenKeyboard::TakePresses>(this));
}

void ScreenKeyboard::Hide() {
    if (!IsShown()) return;
    Destroy(&_bar->Object());
    _bar = nullptr;
    _presses.End();
    Input::SetKeyTaker({});
    Input::WantText(false);
}

// Only the first end counts. The unfinished text is fetched and inserted before Hide tells the
// input that no text is wanted. Canceled drops it, but leaves what was typed before.
void ScreenKeyboard::End(KeyboardStatus status) {
    if (_status != KeyboardStatus::Visible) return;
    const std::string unfinished = Input::Composition();
    if (status != KeyboardStatus::Canceled && !unfinished.empty()) Insert(ToUtf16(unfinished));
    _status = status;
    Hide();
}

std::string ScreenKeyboard::Text() const { return ToUtf8(_text); }

void ScreenKeyboard::SetText(const std::string& text) {
    _text = ToUtf16(text);
    SetSelection(Selection());
}

ScreenKeyboard::Range ScreenKeyboard::Selection() const {
    return {std::min(_anchor, _caret), std::abs(_anchor - _caret)};
}

// Steps back from one unit past each end, which gives the end itself or, within a sign, the sign's
// start. With an "a" and a sign of two units, 1 stays 1 by a step back from 2, and 2 becomes 1 by
// a step back from 3. The caret comes to the range's end.
void ScreenKeyboard::SetSelection(const Range& range) {
    // Never inside a sign.
    _anchor = PlaceBeside(_text, range.Start + 1, -1);
    _caret = PlaceBeside(_text, range.Start + range.Length + 1, -1);
}

void ScreenKeyboard::MoveTo(int place, bool select) {
    _caret = place;
    if (!select) _anchor = place;
}

// An empty text just deletes the selection. Afterwards nothing is selected and the caret stands
// behind what came in.
void ScreenKeyboard::Insert(std::u16string_view text) {
    const Range selection = Selection();
    _text.replace(size_t(selection.Start), size_t(selection.Length), text);
    MoveTo(selection.Start + int(text.size()), false);
}

void ScreenKeyboard::TakePresses(std::span<const PointerRecord> fingers) {
    const bool elsewhere = std::ranges::any_of(
        fingers, [&](const PointerRecord& finger) { return !_bar || !_bar->Contains(finger.Position); });
    if (elsewhere) End(KeyboardStatus::LostFocus);
}

void ScreenKeyboard::TakeKey(const KeyEvent& key) {
    const int length = int(_text.size());
    const auto selected = [&] {
        const Range selection = Selection();
        return std::u16string_view(_text).substr(size_t(selection.Start), size_t(selection.Length));
    };
    // Without a selection it selects the sign beside the caret, so that both cases are one
    // deletion and a sign goes as a whole.
    const auto remove = [&](int way) {
        if (!HasSelection()) MoveTo(PlaceBeside(_text, _caret, way), true);
        Insert({});
    };
    switch (key.Key) {
        case Key::Return:
            if (!_options.Multiline || key.Control) return End(KeyboardStatus::Done);
            return Insert(u"\n");
        case Key::Escape:
            return End(KeyboardStatus::Canceled);
        case Key::Backspace:
            return remove(-1);
        case Key::Delete:
            return remove(1);
        case Key::Left:
        case Key::Right: {
            const int way = key.Key == Key::Left ? -1 : 1;
            const Range selection = Selection();
            // A selection collapses to its end in the key's direction instead of moving on: from 2
            // to 5, Left gives 2 and Right 5.
            if (HasSelection() && !key.Shift)
                return MoveTo(way < 0 ? selection.Start : selection.Start + selection.Length, false);
            return MoveTo(PlaceBeside(_text, _caret, way), key.Shift);
        }
        case Key::Up:
        case Key::Down:
            return MoveTo(_bar->InLineBeside(_caret, key.Key == Key::Up ? -1 : 1), key.Shift);
        case Key::Home:
            return MoveTo(0, key.Shift);
        case Key::End:
            return MoveTo(length, key.Shift);
        default:
            break;
    }
    // With these keys held no character is typed, even where the letter has no meaning here.
    if (key.Control || key.Command) {
        const bool cuts = key.Key == Key::X;
        if (key.Key == Key::A) SetSelection({0, length});
        if ((cuts || key.Key == Key::C) && HasSelection()) {
            // The selected text of a secure keyboard isn't handed over, though cutting still
            // removes it.
            Input::SetClipboard(_options.Secure ? "" : ToUtf8(selected()));
            if (cuts) Insert({});
        }
        if (key.Key == Key::V) {
            std::u16string text = ToUtf16(Input::Clipboard());
            // A text of one line loses line breaks and tabs: "a", a line break and "b" become
            // "ab".
            if (!_options.Multiline) std::erase_if(text, [](char16_t unit) { return unit < 32; });
            Insert(text);
        }
    } else if (key.Character >= 32 && key.Character != 127) {
        const char32_t character = key.Character;
        if (character < 0x10000) return Insert(std::u16string(1, char16_t(character)));
        // Beyond 16 bits a character takes two units, and 0xd7c0 is 0xd800 less the 0x40 that
        // 0x10000 leaves after the shift. 0x1f600 gives 0xd83d and 0xde00.
        Insert(std::u16string{char16_t(0xd7c0 + (character >> 10)), char16_t(0xdc00 + (character & 0x3ff))});
    }
}

}
