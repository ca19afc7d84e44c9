/*
 * Keeps the text of an input field valid and runs its edits. ActivateInputField only asks for an
 * edit; the next OnLateUpdate starts it in BeginEdit, with either the screen keyboard or a key
 * taker. A keyboard is then polled every frame, and what it holds is filtered, cut and written
 * back if it differs. DeactivateInputField ends either kind, restores the former text after a
 * cancel and raises OnEndEdit. New text goes through Store, which keeps the selection inside it,
 * and then through Changed.
 */
#include "ui/widgets/input/InputField.h"

#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include "platform/core/Text.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/Signs.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI::Utility {

COMPONENT(InputField);

namespace {

// What a content type prescribes. A false IsSingleLine leaves the line type as it is and does not
// ask for several lines.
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
// Never inside a sign.
int InputField::Clamped(int position) const { return PlaceBeside(Units(), position + 1, -1); }

void InputField::Store(std::u16string_view units) {
    _text = ToUtf8(units);
    // When the text ends before the anchor, the selection collapses: with anchor 8, focus 2 and 5
    // units left, both go to the end.
    if (_anchor > int(units.size())) _focus = _anchor;
    _anchor = Clamped(_anchor);
    _focus = Clamped(_focus);
}

std::u16string InputField::Limited(std::u16string units) const {
    // The cut falls between signs: a limit of 5 with an emoji in units 4 and 5 leaves 4 units. A
    // limit of 0 cuts nothing.
    if (_characterLimit > 0 && int(units.size()) > _characterLimit)
        units.resize(size_t(PlaceBeside(units, _characterLimit + 1, -1)));
    return units;
}

void InputField::SetText(const std::string& text) {
    if (text == _text) return;
    std::u16string units = ToUtf16(text);
    std::erase_if(units, [&](char16_t c) { return c == 0 || (!MultiLine() && (c == '\n' || c == '\t')); });
    if (OnValidateInput || _characterValidation != CharacterValidation::None) {
        // Validation is given the selection too, so it must not point into the former text.
        _anchor = _focus = int(units.size());
        std::u16string accepted;
        // The cut comes before validation, so later units don't move up for refused ones: with a
        // limit of 3 and digits refused, "a1bc" becomes "ab" and not "abc".
        for (const char16_t unit : Limited(units))
            if (const char16_t taken = Accepted(accepted, int(accepted.size()), unit)) accepted += taken;
        units = accepted;
    }
    Store(Limited(units));
    // Otherwise FollowKeyboard would find the keyboard's older text different and take it back in.
    if (_keyboard) _keyboard->SetText(_text);
    Changed();
}

void InputField::Changed() {
    // Listeners get a copy, as one of them may set the text again. The label follows afterwards
    // and so shows the outcome.
    OnValueChanged.RaiseSafely(std::string(_text));
    UpdateLabel();
}

char16_t InputField::Accepted(std::u16string_view text, int position, char16_t character) const {
    return OnValidateInput ? OnValidateInput(text, position, character) : Validate(text, position, character);
}

char16_t InputField::Validate(std::u16string_view text, int position, char16_t character) const {
    // A field that is not enabled skips its validation and goes by the general rules below.
    if (_characterValidation != CharacterValidation::None && IsEnabled())
        return Validated(_characterValidation, {text, position, _anchor, _focus}, character);
    if (character == '\t' || character == '\n') return character;
    // Half of a surrogate pair is no character by itself; whole pairs go through AcceptsPair.
    const bool isHalf = character >= 0xd800 && character < 0xe000;
    const bool shows = CanShow(text.substr(0, size_t(position)), character);
    return character != 127 && !isHalf && shows ? character : 0;
}

// Validators know single units. An emoji or a rare kanji has two, and goes in where all can be shown.
bool InputField::AcceptsPair(std::u16string_view text, char16_t first, char16_t second) const {
    return !OnValidateInput && _characterValidation == CharacterValidation::None &&
           CanShow(text, char32_t(U16_GET_SUPPLEMENTARY(first, second)));
}

// Fonts have glyphs for joiners and the like, too, which show nothing.
bool InputField::CanShow(std::u16string_view text, char32_t character) const {
    if (u_hasBinaryProperty(UChar32(character), UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
        return BelongsToEmoji(text, character);
    const Font& font = _textComponent ? *_textComponent->GetFont() : *Font::Default();
    return font.HasGlyph(character);
}

bool InputField::HasRoomFor(std::u16string_view text) const {
    // MaxTextLength holds even without a limit, and caps a larger one.
    const int most = _characterLimit > 0 ? std::min(_characterLimit, MaxTextLength) : MaxTextLength;
    if (int(text.size()) > most) return false;
    if (_lineLimit <= 0 || !_textComponent) return true;
    const float width = _textComponent->GetRectangle().Width();
    // Lines are counted as laid out at the text's present width, so the same text may fit in a
    // wider field.
    const TextLayout layout = TextLayout::Make(text, _textComponent->Settings(), {width, 0});
    return int(layout.Lines.size()) <= _lineLimit;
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
    // The other content types but Custom prescribe a single line, which EnforceContentType would
    // bring back if the type stayed.
    if (_contentType != ContentType::Standard && _contentType != ContentType::Autocorrected)
        _contentType = ContentType::Custom;
    if (_textComponent) _textComponent->SetWraps(MultiLine());
}

void InputField::EnforceContentType() {
    // Custom is 9, one past the last preset, and so keeps its settings.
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
    // An inactive field follows its text from OnEnabled on.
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
    // First, while the keyboard and the selected state that it reads are still there.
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
    // Cleared before the edit ends, since DeactivateInputField takes an unselected field for a
    // cancel unless ignoreDeselectCancel is set.
    _isSelect = _shouldActivateNextUpdate = false;
    DeactivateInputField();
    Selectable::OnDeselect();
}

bool InputField::IsAnyEdited() {
    const SceneObject* const selected = Selection::Selected();
    const auto* const field = selected ? selected->Get<InputField>() : nullptr;
    // An edit that has been asked for counts before it begins.
    return field && (field->_allowInput || field->_shouldActivateNextUpdate);
}

void InputField::OnSubmit() {
    if (!IsFocused()) ActivateInputField();
}

void InputField::OnPointerClick(PointerEvent& event) {
    if (event.Button == 0) ActivateInputField();
}

void InputField::Show(SelectableState state, bool atOnce) {
    // After the first press the field stays highlighted, whatever state is asked for, until
    // DeactivateInputField clears the flag.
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
    // A line is mostly written anew, a longer text is gone on with.
    if (!IsFocused() && !_shouldActivateNextUpdate) {
        // Done for the first request only, so that a second one before the edit begins leaves the
        // selection alone. BeginEdit puts the caret at the end anyway if there is a screen
        // keyboard.
        SelectAll();
        if (MultiLine()) _focus = _anchor;
    }
    _shouldActivateNextUpdate = true;
}

void InputField::BeginEdit() {
    Selection::Select(&Object());
    _isSelect = true;
    _lastStatus = KeyboardStatus::LostFocus;  // unless a key ends it
    if (Input::HasScreenKeyboard()) {
        _keyboard = ScreenKeyboard::Open(_text, {.Kind = _keyboardType,
                                                 .Autocorrect = _inputType == InputType::AutoCorrect,
                                                 .Multiline = MultiLine(),
                                                 .Secure = _inputType == InputType::Password});
        _anchor = _focus = Utf16Length(_text);
    } else {
        // All keys, so that Escape ends the edit and not the window too.
        Input::SetKeyTaker(Bind<&InputField::TakeKey>(this));
        Input::WantText(_takesKeys = true);
    }
    _allowInput = true;
    _wasCanceled = false;
    // Kept for DeactivateInputField, which puts it back after a cancel.
    _originalText = _text;
    SetCaretVisible();
    UpdateLabel();
}

void InputField::OnLateUpdate() {
    if (_shouldActivateNextUpdate && !IsFocused()) {
        BeginEdit();
        // Cleared after BeginEdit, because OnSelect, if selecting the object runs it, asks for an
        // edit once more.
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
    // With equal texts only the selection can have moved. A read-only field overwrites what was
    // typed.
    if (keyboard->Text() == _text) {
        FollowKeyboardSelection();
    } else if (readOnly) {
        keyboard->SetText(_text);
    } else if (!TakeKeyboardText()) {
        return OnDeselect();
    }
    // A listener may have ended the edit while the text was taken, and it must not end twice.
    if (keyboard->Status() == KeyboardStatus::Visible || !IsFocused()) return;
    _wasCanceled |= keyboard->Status() == KeyboardStatus::Canceled;
    OnDeselect();
}

// False at a line feed that submits, which is left out.
bool InputField::TakeKeyboardText() {
    const std::string typed = _keyboard->Text();
    const std::u16string units = ToUtf16(typed);
    std::u16string accepted;
    std::vector<int> places;  // where each unit has come to stand
    bool goesOn = true;
    for (size_t at = 0; at < units.size(); ++at) {
        // Maps keyboard positions to accepted ones. In a single line "a", tab, "b" gives 0, 1, 1,
        // 2, so a caret after the tab goes to 1.
        places.push_back(int(accepted.size()));
        char16_t unit = units[at];
        // Both halves are used up at once, and the place between them maps to behind the pair, or
        // to where it was left out.
        if (SplitsPair(units, int(at) + 1)) {
            if (AcceptsPair(accepted, unit, units[++at])) accepted.append(units, at - 1, 2);
            places.push_back(int(accepted.size()));
            continue;
        }
        if (unit == '\r' || unit == 3) unit = '\n';
        if (!MultiLine() && (unit == '\n' || unit == '\t')) continue;
        unit = Accepted(accepted, int(accepted.size()), unit);
        const bool submits = unit == '\n' && _lineType == LineType::MultiLineSubmit;
        // The loop runs on, so text behind the line feed is still taken.
        goesOn &= !submits;
        if (unit && !submits) accepted += unit;
    }
    places.push_back(int(accepted.size()));
    if (const Range excess = ExcessOf(accepted); excess.Length > 0) {
        accepted.erase(size_t(excess.Start), size_t(excess.Length));
        // Places behind the gap move left, those inside it go to its start: without units 5 and 6,
        // place 9 becomes 7 and place 6 becomes 5.
        for (int& place : places)
            if (place > excess.Start) place = std::max(place - excess.Length, excess.Start);
        OnLeftOut.RaiseSafely();
    }

    // The caret has moved only by what was accepted.
    const Range selected = _keyboard->Selection();
    const int start = places[size_t(selected.Start)], end = places[size_t(selected.Start + selected.Length)];
    Store(accepted);
    if (_text != typed) {
        _keyboard->SetText(_text);
        _keyboard->SetSelection({start, end - start});
    }
    // Before Changed, so that listeners already find the new caret.
    FollowKeyboardSelection();
    Changed();
    return goesOn;
}

// Of what is new in a text, the end for which there is no room.
InputField::Range InputField::ExcessOf(std::u16string_view text) const {
    const std::u16string former = Units();
    const int added = int(text.size()) - int(former.size());
    // Comparing from the end finds where the new part stops. If "abc" becomes "abXYc", only "c"
    // matches, so end is 4; with a limit of 4, one step back leaves out "Y" and keeps "abXc".
    const auto same = std::mismatch(text.rbegin(), text.rend(), former.rbegin(), former.rend()).first;
    const int end = PlaceBeside(text, int(text.rend() - same) - 1, 1);
    for (int count = 0;; ++count) {
        const int start = PlaceBeside(text, end - count + 1, -1);
        const std::u16string rest = std::u16string(text).erase(size_t(start), size_t(end - start));
        // No more steps than units were added, so a text that got shorter loses nothing even if it
        // is still too long.
        if (count >= added || HasRoomFor(rest)) return {start, end - start};
    }
}

void InputField::FollowKeyboardSelection() {
    const Range range = _keyboard->Selection();
    const int anchor = Clamped(range.Start), focus = Clamped(range.Start + range.Length);
    if (anchor == _anchor && focus == _focus) return;
    _anchor = anchor;
    _focus = focus;
    UpdateLabel();
}

void InputField::DeactivateInputField() {
    // The flag falls first, so a listener that ends the edit again from in here returns at once.
    if (!std::exchange(_allowInput, false)) return;
    _hasDoneFocusTransition = false;
    _composition.clear();
    if (std::exchange(_takesKeys, false)) {
        // What the input method has not finished counts as typed.
        if (!_wasCanceled) Append(ToUtf16(Input::Composition()));
        GiveBackReplaced();
        Input::SetKeyTaker({});
        Input::WantText(false);
    } else if (_keyboard && !readOnly && _keyboard->Text() != _text) {
        // Takes what was typed since the last frame; whether it submits no longer matters.
        TakeKeyboardText();
    }
    MarkGeometryAsDirty();
    if (_placeholder) _placeholder->SetEnabled(_text.empty());
    // Such an end restores nothing and raises no OnEndEdit.
    if (!_textComponent || !IsInteractable()) return;

    if (!ignoreDeselectCancel)
        _wasCanceled |= !_isSelect || (_keyboard && _keyboard->Status() != KeyboardStatus::Done);
    // While the keyboard is still held, so that SetText corrects its text too.
    if (_wasCanceled && !keepsCanceled) SetText(_originalText);
    // Status answers from this once the keyboard is let go.
    if (_keyboard) _lastStatus = _keyboard->Status();
    _keyboard = nullptr;
    _anchor = _focus = 0;
    UpdateLabel();
    // Last, so that listeners find the edit fully ended.
    OnEndEdit.RaiseSafely(std::string(_text), bool(_wasCanceled));
}

}
