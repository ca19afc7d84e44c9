#include "ui/widgets/input/InputField.h"

#include "platform/core/Text.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI::Utility {

COMPONENT(InputField);

namespace {

struct Preset {
    bool IsSingleLine;
    InputType Input;
    KeyboardKind Keyboard;
    CharacterValidation Validation;
};
// In the order of ContentType.
constexpr Preset s_presets[] = {
    {false, InputType::Standard, KeyboardKind::Default, CharacterValidation::None},
    {false, InputType::AutoCorrect, KeyboardKind::Default, CharacterValidation::None},
    {true, InputType::Standard, KeyboardKind::NumberPad, CharacterValidation::Integer},
    {true, InputType::Standard, KeyboardKind::NumbersAndPunctuation, CharacterValidation::Decimal},
    {true, InputType::Standard, KeyboardKind::AsciiCapable, CharacterValidation::Alphanumeric},
    {true, InputType::Standard, KeyboardKind::NamePhonePad, CharacterValidation::Name},
    {true, InputType::Standard, KeyboardKind::EmailAddress, CharacterValidation::EmailAddress},
    {true, InputType::Password, KeyboardKind::Default, CharacterValidation::None},
    {true, InputType::Password, KeyboardKind::NumberPad, CharacterValidation::Integer},
};

}

std::u16string InputField::Units() const { return ToUtf16(_text); }
int InputField::Clamped(int position) const { return std::clamp(position, 0, Utf16Length(_text)); }

void InputField::Store(std::u16string_view units) {
    _text = ToUtf8(units);
    const int length = int(units.size());
    if (_anchor > length) _anchor = _focus = length;
    _focus = std::min(_focus, length);
}

std::u16string InputField::Limited(std::u16string units) const {
    if (_characterLimit > 0 && int(units.size()) > _characterLimit)
        units.resize(size_t(_characterLimit - SplitsPair(units, _characterLimit)));
    return units;
}

void InputField::SetText(const std::string& text) {
    if (text == _text) return;
    std::u16string units = ToUtf16(text);
    std::erase_if(units, [&](char16_t c) { return c == 0 || (!MultiLine() && (c == '\n' || c == '\t')); });
    if (OnValidateInput || _characterValidation != CharacterValidation::None) {
        _anchor = _focus = int(units.size());
        std::u16string accepted;
        for (const char16_t unit : Limited(units))
            if (const char16_t taken = Accepted(accepted, int(accepted.size()), unit)) accepted += taken;
        units = accepted;
    }
    Store(Limited(units));
    if (_keyboard) _keyboard->SetText(_text);
    Changed();
}

void InputField::Changed() {
    OnValueChanged.RaiseSafely(std::string(_text));
    UpdateLabel();
}

char16_t InputField::Accepted(std::u16string_view text, int position, char16_t character) const {
    return OnValidateInput ? OnValidateInput(text, position, character) : Validate(text, position, character);
}

char16_t InputField::Validate(std::u16string_view text, int position, char16_t character) const {
    if (_characterValidation != CharacterValidation::None && IsEnabled())
        return Validated(_characterValidation, {text, position, _anchor, _focus}, character);
    if (character == '\t' || character == '\n') return character;
    const bool isHalf = character >= 0xd800 && character < 0xe000;
    return character != 127 && !isHalf && CanShow(character) ? character : 0;
}

bool InputField::CanShow(char32_t character) const {
    const Font& font = _textComponent ? *_textComponent->GetFont() : *Font::Default();
    return font.HasGlyph(character);
}

void InputField::SetCharacterLimit(int limit) {
    limit = std::max(limit, 0);
    if (std::exchange(_characterLimit, limit) != limit) UpdateLabel();
}

void InputField::SetContentType(ContentType type) {
    if (std::exchange(_contentType, type) != type) EnforceContentType();
}

void InputField::SetLineType(LineType type) {
    if (std::exchange(_lineType, type) == type) return;
    if (_contentType != ContentType::Standard && _contentType != ContentType::Autocorrected)
        _contentType = ContentType::Custom;
    if (_textComponent) _textComponent->SetWraps(MultiLine());
}

void InputField::EnforceContentType() {
    if (size_t(_contentType) < std::size(s_presets)) {
        const Preset& preset = s_presets[size_t(_contentType)];
        if (preset.IsSingleLine) _lineType = LineType::SingleLine;
        _inputType = preset.Input;
        _keyboardType = preset.Keyboard;
        _characterValidation = preset.Validation;
    }
    if (_textComponent) _textComponent->SetWraps(MultiLine());
}

char16_t InputField::AsteriskChar() const {
    return _asteriskChar.empty() ? u'*' : ToUtf16(_asteriskChar).front();
}

void InputField::SetAsteriskChar(char16_t character) {
    if (character == AsteriskChar()) return;
    _asteriskChar = ToUtf8({&character, 1});
    UpdateLabel();
}

void InputField::SetTextComponent(PlainText* text) {
    if (_textComponent == text) return;
    _textComponent = text;
    if (IsActiveAndEnabled()) FollowText();
    if (text) text->SetWraps(MultiLine());
}

// Another size or font changes what fits.
void InputField::FollowText() {
    _textChanges.clear();
    if (!_textComponent) return;
    _textChanges.push_back(_textComponent->OnVerticesDirty.Add(Bind<&InputField::UpdateLabel>(this)));
    _textChanges.push_back(_textComponent->OnMaterialDirty.Add(Bind<&InputField::MarkGeometryAsDirty>(this)));
}

void InputField::OnEnabled() {
    Selectable::OnEnabled();
    _drawStart = 0;
    _drawEnd = Utf16Length(_text);
    FollowText();
    UpdateLabel();
}

void InputField::OnDisabled() {
    DeactivateInputField();
    _keyboard = nullptr;
    _isSelect = _shouldActivateNextUpdate = _updateDrag = false;
    _textChanges.clear();
    if (_caret) _caret->Clear();
    Selectable::OnDisabled();
}

void InputField::OnSelect() {
    _isSelect = true;
    Selectable::OnSelect();
    ActivateInputField();
}

void InputField::OnDeselect() {
    _isSelect = _shouldActivateNextUpdate = false;
    DeactivateInputField();
    Selectable::OnDeselect();
}

void InputField::OnSubmit() {
    if (!IsFocused()) ActivateInputField();
}

void InputField::OnPointerClick(PointerEvent& event) {
    if (event.Button == 0) ActivateInputField();
}

void InputField::Show(SelectableState state, bool atOnce) {
    if (_hasDoneFocusTransition) state = SelectableState::Highlighted;
    _hasDoneFocusTransition |= state == SelectableState::Pressed;
    Selectable::Show(state, atOnce);
}

void InputField::ActivateInputField() {
    if (!_textComponent || !IsActiveAndEnabled() || !IsInteractable()) return;
    if (IsFocused() && _keyboard && !_keyboard->IsShown() && _keyboard->Status() == KeyboardStatus::Visible) {
        _keyboard->Show();
        _keyboard->SetText(_text);
    }
    _shouldActivateNextUpdate = true;
}

void InputField::BeginEdit() {
    Selection::Select(&Object());
    _isSelect = true;
    if (HasScreenKeyboard()) {
        _keyboard = ScreenKeyboard::Open(_text, {.Kind = _keyboardType,
                                                 .Autocorrect = _inputType == InputType::AutoCorrect,
                                                 .Multiline = MultiLine(),
                                                 .Secure = _inputType == InputType::Password});
        _anchor = _focus = Utf16Length(_text);
    } else {
        // All keys, so that Escape ends the edit and not the window too.
        Input::SetKeyTaker(Bind<&InputField::TakeKey>(this));
        Input::WantText(_takesKeys = true);
        SelectAll();
    }
    _allowInput = true;
    _wasCanceled = false;
    _originalText = _text;
    SetCaretVisible();
    UpdateLabel();
}

void InputField::OnLateUpdate() {
    if (_shouldActivateNextUpdate && !IsFocused()) {
        BeginEdit();
        _shouldActivateNextUpdate = false;
        return;
    }
    _shouldActivateNextUpdate = false;
    if (!IsFocused()) return;
    Blink();
    if (!_takesKeys) FollowKeyboard();
}

void InputField::FollowKeyboard() {
    // Those who hear of a change may end the edit.
    const std::shared_ptr<ScreenKeyboard> keyboard = _keyboard;
    if (!keyboard) return OnDeselect();
    if (keyboard->Text() == _text) {
        FollowKeyboardSelection();
    } else if (readOnly) {
        keyboard->SetText(_text);
    } else if (!TakeKeyboardText()) {
        return OnDeselect();
    }
    if (keyboard->Status() == KeyboardStatus::Visible || !IsFocused()) return;
    _wasCanceled |= keyboard->Status() == KeyboardStatus::Canceled;
    OnDeselect();
}

// False at a line feed that submits.
bool InputField::TakeKeyboardText() {
    const std::string typed = _keyboard->Text();
    const std::u16string units = ToUtf16(typed);
    // Validators know single units. An emoji or a rare kanji has two, and goes in where all can be shown.
    const bool takesPairs = !OnValidateInput && _characterValidation == CharacterValidation::None;
    std::u16string accepted;
    bool goesOn = true;
    for (size_t at = 0; at < units.size(); ++at) {
        char16_t unit = units[at];
        if (SplitsPair(units, int(at) + 1)) {
            const char32_t whole = 0x10000 + ((unit - 0xd800u) << 10) + (units[++at] - 0xdc00u);
            if (takesPairs && CanShow(whole)) accepted.append(units, at - 1, 2);
            continue;
        }
        if (unit == '\r' || unit == 3) unit = '\n';
        if (!MultiLine() && (unit == '\n' || unit == '\t')) continue;
        unit = Accepted(accepted, int(accepted.size()), unit);
        goesOn = unit != '\n' || _lineType != LineType::MultiLineSubmit;
        if (!goesOn) break;
        if (unit) accepted += unit;
    }
    Store(Limited(accepted));
    FollowKeyboardSelection();
    if (_text != typed) _keyboard->SetText(_text);
    Changed();
    return goesOn;
}

void InputField::FollowKeyboardSelection() {
    const ScreenKeyboard::Range range = _keyboard->Selection();
    const int anchor = Clamped(range.Start), focus = Clamped(range.Start + range.Length);
    if (anchor == _anchor && focus == _focus) return;
    _anchor = anchor;
    _focus = focus;
    UpdateLabel();
}

void InputField::DeactivateInputField() {
    if (!std::exchange(_allowInput, false)) return;
    _hasDoneFocusTransition = false;
    _composition.clear();
    if (std::exchange(_takesKeys, false)) {
        Input::SetKeyTaker({});
        Input::WantText(false);
    }
    MarkGeometryAsDirty();
    if (_placeholder) _placeholder->SetEnabled(_text.empty());
    if (!_textComponent || !IsInteractable()) return;

    if (!ignoreDeselectCancel)
        _wasCanceled |= !_isSelect || (_keyboard && _keyboard->Status() != KeyboardStatus::Done);
    if (_wasCanceled) SetText(_originalText);
    _lastStatus = _keyboard ? _keyboard->Status() : KeyboardStatus::Canceled;
    _keyboard = nullptr;
    _anchor = _focus = 0;
    UpdateLabel();
    OnEndEdit.RaiseSafely(std::string(_text), bool(_wasCanceled));
}

}
