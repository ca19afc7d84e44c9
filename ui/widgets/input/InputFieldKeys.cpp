#include "platform/core/Text.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI::Utility {

bool InputField::OnUpdateSelected() {
    if (!_takesKeys) return IsFocused();
    std::u16string composition = ToUtf16(Input::Composition());
    if (composition == _composition || readOnly) return true;
    // It takes the place of what is selected, as the finished text will.
    if (HasSelection()) EraseBeside(0);
    _composition = std::move(composition);
    UpdateLabel();
    return true;
}

void InputField::TakeKey(const KeyEvent& key) {
    if (KeyPressed(key) == EditState::Finish) DeactivateInputField();
    UpdateLabel();
}

InputField::EditState InputField::KeyPressed(const KeyEvent& key) {
    if (key.Control && !key.Shift && !key.Alt && TakeShortcut(key.Key)) return EditState::Continue;
    switch (key.Key) {
        case Key::Backspace:
        case Key::Delete:
            EraseBeside(key.Key == Key::Delete ? 1 : -1);
            break;
        case Key::Return:
            if (_lineType != LineType::MultiLineNewline) return EditState::Finish;
            TakeCharacter('\n');
            break;
        case Key::Escape:
            _wasCanceled = true;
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
            TakeCharacter(key.Character);
    }
    return EditState::Continue;
}

bool InputField::TakeShortcut(Key key) {
    if (key == Key::A) {
        SelectAll();
    } else if (key == Key::V) {
        Append(ToUtf16(Input::Clipboard()));
    } else if (key == Key::C || key == Key::X) {
        const std::u16string selected =
            Units().substr(size_t(std::min(_anchor, _focus)), size_t(std::abs(_anchor - _focus)));
        Input::SetClipboard(_inputType == InputType::Password ? "" : ToUtf8(selected));
        if (key == Key::X) EraseBeside(0);
    } else {
        return false;
    }
    return true;
}

void InputField::TakeCharacter(char32_t character) {
    if (character > 0xffff) {
        Append(char16_t(0xd7c0 + (character >> 10)));
        return Append(char16_t(0xdc00 + (character & 0x3ff)));
    }
    Append(character == '\r' || character == 3 ? u'\n' : char16_t(character));
}

void InputField::Append(std::u16string_view text) {
    for (const char16_t unit : text)
        if (unit >= 32 || unit == '\t' || unit == '\n' || unit == '\r') Append(unit);
}

void InputField::Append(char16_t character) {
    if (!character || readOnly || HasScreenKeyboard()) return;
    if (!MultiLine() && (character == '\t' || character == '\n' || character == '\r')) return;
    std::u16string units = Units();
    if (units.size() >= MaxTextLength) return;
    const int from = std::min(_anchor, _focus), selected = std::abs(_anchor - _focus);
    character = Accepted(units, from, character);
    if (!character) return;
    const bool hasRoom = _characterLimit <= 0 || int(units.size()) - selected < _characterLimit;
    if (!hasRoom && selected == 0) return;
    units.replace(size_t(from), size_t(selected), hasRoom, character);
    _anchor = _focus = from + hasRoom;
    Store(units);
    OnValueChanged.RaiseSafely(std::string(_text));
}

void InputField::SelectAll() {
    _anchor = Utf16Length(_text);
    _focus = 0;
}

// The selection or, without one, the character on this side of the caret.
void InputField::EraseBeside(int way) {
    const int other = HasSelection() ? _focus : Beside(_anchor, way);
    if (readOnly || other == _anchor) return;
    const int from = std::min(_anchor, other), count = std::abs(_anchor - other);
    _anchor = _focus = from;
    Store(Units().erase(size_t(from), size_t(count)));
    Changed();
}

int InputField::Beside(int position, int way) const {
    const int next = Clamped(position + way);
    return SplitsPair(Units(), next) ? next + way : next;
}

void InputField::MoveTo(int position, bool shift) {
    _focus = Clamped(position);
    _focus -= SplitsPair(Units(), _focus);
    if (!shift) _anchor = _focus;
}

void InputField::MoveSideways(int way, bool shift, bool byWords) {
    if (HasSelection() && !shift)
        return MoveTo(way < 0 ? std::min(_anchor, _focus) : std::max(_anchor, _focus), false);
    if (!byWords) return MoveTo(Beside(_focus, way), shift);
    MoveTo(way < 0 ? PreviousWordStart(Units(), _focus) : NextWordStart(Units(), _focus), shift);
}

void InputField::MoveByLine(int way, bool shift) {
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
    if (_composition.empty()) _anchor = Clamped(position);
}

void InputField::SetSelectionFocusPosition(int position) {
    if (_composition.empty()) _focus = Clamped(position);
}

}
