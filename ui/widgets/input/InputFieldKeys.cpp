/*
 * Turns keys, pasted text and input method compositions into changes of the text and of the
 * selection between _anchor and _focus. TakeKey sends a key through KeyPressed and then redraws.
 * Typed and pasted text goes through Append, which filters it piece by piece, to Insert, which
 * replaces the selection; removal goes through EraseBeside. Compositions arrive by
 * OnUpdateSelected and are only shown until their finished text is typed. Both ends are equal when
 * nothing is selected, and they count 16-bit units.
 */
#include <unicode/utf16.h>

#include "platform/core/Text.h"
#include "platform/text/Signs.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI::Utility {

bool InputField::OnUpdateSelected() {
    if (!_takesKeys) return IsFocused();
    std::u16string composition = ToUtf16(Input::Composition());
    // An unchanged composition needs no work. Past this line at least one of the two is not empty.
    if (composition == _composition || readOnly) return true;
    // It takes the place of what is selected, as the finished text will.
    if (_composition.empty() && HasSelection()) {
        // Has to be read before EraseBeside, which collapses the selection.
        _replaced = Selected();
        EraseBeside(0);
    }
    _composition = std::move(composition);
    // Finished text that was inserted has already cleared _replaced in Insert, so nothing comes
    // back then.
    if (_composition.empty()) GiveBackReplaced();
    UpdateLabel();
    return true;
}

// When the word was not finished but given up.
void InputField::GiveBackReplaced() {
    // Emptied while it is read, so the text is given back once at most.
    const std::u16string replaced = std::exchange(_replaced, {});
    if (replaced.empty()) return;
    const int from = _anchor;
    Store(Units().insert(size_t(from), replaced));
    // Selected again as it was put back: three characters at 2 give the anchor 5 and the focus 2.
    _anchor = from + int(replaced.size());
    _focus = from;
    Changed();
}

// Redraws after the key, so most of the methods that KeyPressed calls need not do it.
void InputField::TakeKey(const KeyEvent& key) {
    if (KeyPressed(key) == EditState::Finish) DeactivateInputField();
    UpdateLabel();
}

InputField::EditState InputField::KeyPressed(const KeyEvent& key) {
    // Alt is excluded because Control with Alt is AltGr on many keyboards and types characters.
    if (key.Control && !key.Shift && !key.Alt && TakeShortcut(key.Key)) return EditState::Continue;
    switch (key.Key) {
        case Key::Backspace:
        case Key::Delete:
            EraseBeside(key.Key == Key::Delete ? 1 : -1);
            break;
        case Key::Return:
            // Other line types end the edit with Return, even those that show several lines.
            if (_lineType == LineType::MultiLineNewline) {
                TakeCharacter('\n');
                break;
            }
            _lastStatus = KeyboardStatus::Done;
            return EditState::Finish;
        case Key::Escape:
            _wasCanceled = true;
            _lastStatus = KeyboardStatus::Canceled;
            return EditState::Finish;
        case Key::Left:
        case Key::Right:
            MoveSideways(key.Key == Key::Right ? 1 : -1, key.Shift, key.Control);
            break;
        case Key::Up:
        case Key::Down:
            MoveByLine(key.Key == Key::Down ? 1 : -1, key.Shift);
            break;
        case Key::Home:
            MoveTextStart(key.Shift);
            break;
        case Key::End:
            MoveTextEnd(key.Shift);
            break;
        default:
            // A key without a character gives 0, which Append drops.
            TakeCharacter(key.Character);
    }
    return EditState::Continue;
}

std::u16string InputField::Selected() const {
    return Units().substr(size_t(std::min(_anchor, _focus)), size_t(std::abs(_anchor - _focus)));
}

bool InputField::TakeShortcut(Key key) {
    if (key == Key::A) {
        SelectAll();
    } else if (key == Key::V) {
        Append(ToUtf16(Input::Clipboard()));
    } else if (key == Key::C || key == Key::X) {
        // A password is not handed out, though cutting still removes the selection.
        Input::SetClipboard(_inputType == InputType::Password ? "" : ToUtf8(Selected()));
        if (key == Key::X) EraseBeside(0);
    } else {
        return false;
    }
    return true;
}

void InputField::TakeCharacter(char32_t character) {
    if (character == '\r' || character == 3) character = '\n';
    char16_t units[2];
    size_t count = 0;
    // Characters above 0xffff become two units: 0x1f600 is written as 0xd83d and 0xde00. The macro
    // does not check for room, so the array has to hold two.
    U16_APPEND_UNSAFE(units, count, character);
    Append({units, count});
}

void InputField::Append(std::u16string_view text) {
    if (readOnly || Input::HasScreenKeyboard()) return;
    // Taken one by one, because an inserted character changes the text and the place against which
    // the next is judged. A pair is inserted as a whole, so no half of it is left alone; control
    // characters other than tab and line breaks are dropped.
    while (!text.empty()) {
        const char16_t unit = text.front();
        const bool isPair = SplitsPair(text, 1);
        const size_t place = size_t(std::min(_anchor, _focus));
        if (isPair && AcceptsPair(Units().substr(0, place), unit, text[1])) Insert(text.substr(0, 2));
        if (!isPair && (unit >= 32 || unit == '\t' || unit == '\n' || unit == '\r')) Append(unit);
        text.remove_prefix(1 + isPair);
    }
    // Raised once for a whole paste, however many characters found no room.
    if (std::exchange(_hasLeftOut, false)) OnLeftOut.RaiseSafely();
}

void InputField::Append(char16_t character) {
    if (!character || readOnly || Input::HasScreenKeyboard()) return;
    if (!MultiLine() && (character == '\t' || character == '\n' || character == '\r')) return;
    // The rule may exchange the character, for instance for its capital, or refuse it with 0.
    character = Accepted(Units(), std::min(_anchor, _focus), character);
    if (character) Insert({&character, 1});
}

// In place of the selection, if there is room.
void InputField::Insert(std::u16string_view character) {
    std::u16string units = Units();
    const int from = std::min(_anchor, _focus);
    units.replace(size_t(from), size_t(std::abs(_anchor - _focus)), character);
    // Checked on a copy, so a full field keeps its text and its selection. Otherwise "hello" with
    // 1 to 3 selected and "y" typed becomes "hylo", with the caret at 2.
    if (!HasRoomFor(units)) {
        _hasLeftOut = true;
        return;
    }
    _replaced.clear();
    _anchor = _focus = from + int(character.size());
    Store(units);
    OnValueChanged.RaiseSafely(std::string(_text));
}

void InputField::SelectAll() {
    // The focus is at the start, and the window follows the focus, so the beginning of a long text
    // is shown.
    _anchor = Utf16Length(_text);
    _focus = 0;
}

// The selection or, without one, the character on this side of the caret.
void InputField::EraseBeside(int way) {
    const int other = HasSelection() ? _focus : PlaceBeside(Units(), _anchor, way);
    // At an end of the text there is no neighbour, and nothing is changed or reported.
    if (readOnly || other == _anchor) return;
    const int from = std::min(_anchor, other), count = std::abs(_anchor - other);
    _anchor = _focus = from;
    Store(Units().erase(size_t(from), size_t(count)));
    Changed();
}

void InputField::MoveTo(int position, bool shift) {
    _focus = Clamped(position);
    // With shift the anchor stays, and the selection reaches from there to the new place.
    if (!shift) _anchor = _focus;
}

void InputField::MoveSideways(int way, bool shift, bool byWords) {
    // A selection from 3 to 7 collapses to 3 on the way left and to 7 on the way right, without a
    // further step and also with Control.
    if (HasSelection() && !shift)
        return MoveTo(way < 0 ? std::min(_anchor, _focus) : std::max(_anchor, _focus), false);
    if (!byWords) return MoveTo(PlaceBeside(Units(), _focus, way), shift);
    MoveTo(way < 0 ? PreviousWordStart(Units(), _focus) : NextWordStart(Units(), _focus), shift);
}

void InputField::MoveByLine(int way, bool shift) {
    // Collapses to the side it moves towards first, so the line is counted from there. In a field
    // of one line, up leads to the start and down to the end.
    if (HasSelection() && !shift) MoveSideways(way, false, false);
    MoveTo(MultiLine() ? InLineBeside(_focus, way) : way < 0 ? 0 : Utf16Length(_text), shift);
}

void InputField::MoveTextStart(bool shift) {
    MoveTo(0, shift);
    UpdateLabel();
}

void InputField::MoveTextEnd(bool shift) {
    MoveTo(Utf16Length(_text), shift);
    UpdateLabel();
}

void InputField::SetCaretPosition(int position) {
    SetSelectionAnchorPosition(position);
    SetSelectionFocusPosition(position);
}

void InputField::SetSelectionAnchorPosition(int position) {
    // The composition is shown at the anchor, so neither end may be moved from outside while one
    // is open.
    if (_composition.empty()) _anchor = Clamped(position);
}

void InputField::SetSelectionFocusPosition(int position) {
    if (_composition.empty()) _focus = Clamped(position);
}

}
