#pragma once

#include "platform/text/PlainText.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/ScreenKeyboard.h"
#include "platform/ui/controls/Selectable.h"
#include "ui/widgets/input/InputRules.h"

namespace Tovanel::UI::Utility {

using namespace Platform;

// Each but Custom sets the lines, the input, the keyboard and the validation.
ENUM(ContentType, (Standard, 0), (Autocorrected, 1), (IntegerNumber, 2), (DecimalNumber, 3),
     (Alphanumeric, 4), (Name, 5), (EmailAddress, 6), (Password, 7), (Pin, 8), (Custom, 9));
ENUM(InputType, (Standard, 0), (AutoCorrect, 1), (Password, 2));
// What Return does in several lines: end the edit, or begin a new line.
ENUM(LineType, (SingleLine, 0), (MultiLineSubmit, 1), (MultiLineNewline, 2));

// A text that the player edits, on the screen's keyboard or with keys and an input method. Positions, lengths
// and the limit count 16-bit units. An edit that ends because the field is no longer selected, as every edit
// on the screen's keyboard does, is taken back unless ignoreDeselectCancel is set; kit/TextField sets it.
class InputField : public Selectable,
                   public TakesUpdateSelected,
                   public TakesBeginDrag,
                   public TakesDrag,
                   public TakesEndDrag,
                   public TakesPointerClick,
                   public TakesSubmit,
                   public WishesSize {
  public:
    static constexpr int MaxTextLength = 16382;

    Event<const std::string&> OnValueChanged;
    // With whether it was cancelled; the text is then the former one, or what was typed if that is kept.
    Event<const std::string&, bool> OnEndEdit;
    // Once for each key or paste of which something had no room and was left out.
    Event<> OnLeftOut;
    // In place of Validate.
    Delegate<char16_t(std::u16string_view text, int position, char16_t added)> OnValidateInput;

    bool ignoreDeselectCancel = false;
    // A message is gone on with, also after Escape.
    bool keepsCanceled = false;
    // Selecting and copying still work.
    bool readOnly = false;

    const std::string& Text() const { return _text; }
    // It is validated and cut like what is typed.
    void SetText(const std::string& text);

    // The edit begins late in the frame.
    void ActivateInputField();
    void DeactivateInputField();
    bool IsFocused() const { return _allowInput; }
    // Whether the player writes in any field, or is about to.
    static bool IsAnyEdited();
    bool IsSelect() const { return _isSelect; }
    bool WasCanceled() const { return _wasCanceled; }
    // After an edit, how it has ended: Return is Done.
    KeyboardStatus Status() const { return _keyboard ? _keyboard->Status() : _lastStatus; }

    // 0 is none, for both. What is there already is not cut.
    int CharacterLimit() const { return _characterLimit; }
    void SetCharacterLimit(int limit);
    // Of lines as its text shows them.
    void SetLineLimit(int limit) { _lineLimit = limit; }
    ContentType GetContentType() const { return _contentType; }
    void SetContentType(ContentType type);
    LineType GetLineType() const { return _lineType; }
    void SetLineType(LineType type);
    bool MultiLine() const { return _lineType != LineType::SingleLine; }
    // Changing one of these makes the content type Custom.
    InputType GetInputType() const { return _inputType; }
    void SetInputType(InputType type) { Customize(_inputType, type); }
    KeyboardKind KeyboardType() const { return _keyboardType; }
    void SetKeyboardType(KeyboardKind kind) { Customize(_keyboardType, kind); }
    CharacterValidation GetCharacterValidation() const { return _characterValidation; }
    void SetCharacterValidation(CharacterValidation validation) {
        Customize(_characterValidation, validation);
    }

    // They count an unfinished text of the input method, and can't be set while there is one.
    int CaretPosition() const { return SelectionFocusPosition(); }
    int SelectionAnchorPosition() const { return _anchor + int(_composition.size()); }
    int SelectionFocusPosition() const { return _focus + int(_composition.size()); }
    void SetCaretPosition(int position);
    void SetSelectionAnchorPosition(int position);
    void SetSelectionFocusPosition(int position);
    void MoveTextStart(bool shift);
    void MoveTextEnd(bool shift);
    void ProcessEvent(const KeyEvent& key) { KeyPressed(key); }

    PlainText* TextComponent() const { return _textComponent.Get(); }
    void SetTextComponent(PlainText* text);
    Graphic* Placeholder() const { return _placeholder.Get(); }
    void SetPlaceholder(Graphic* placeholder) { _placeholder = placeholder; }
    char16_t AsteriskChar() const;
    void SetAsteriskChar(char16_t character);
    // The text's own, unless it is to be custom.
    Color CaretColor() const;
    void SetCaretColor(const Color& color) { Restyle(_caretColor, color); }
    bool CustomCaretColor() const { return _customCaretColor; }
    void SetCustomCaretColor(bool custom) { Restyle(_customCaretColor, custom); }
    const Color& SelectionColor() const { return _selectionColor; }
    void SetSelectionColor(const Color& color) { Restyle(_selectionColor, color); }
    int CaretWidth() const { return _caretWidth; }
    void SetCaretWidth(int width) { Restyle(_caretWidth, width); }
    // In a second; 0 is steady.
    float CaretBlinkRate() const { return _caretBlinkRate; }
    void SetCaretBlinkRate(float rate) { Restyle(_caretBlinkRate, rate); }
    // Where it is not, the keyboard's own box shows the caret.
    bool ShouldHideMobileInput() const { return _hideMobileInput || !Input::HasScreenKeyboard(); }
    void SetShouldHideMobileInput(bool hide) { _hideMobileInput = hide; }
    void ForceLabelUpdate() { UpdateLabel(); }
    // In the plane of the text.
    glm::vec2 ScreenToLocal(const glm::vec2& screenPoint) const;

    void OnCreated() override { EnforceContentType(); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnSubmit() override;
    bool OnUpdateSelected() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    SizeWish Wish(int axis) override;
    int WishPriority() const override { return 1; }

    FIELDS_AFTER(Selectable, ignoreDeselectCancel, keepsCanceled, readOnly, _text, _textComponent,
                 _placeholder, _characterLimit, _contentType, _lineType, _inputType, _keyboardType,
                 _characterValidation, _asteriskChar, _hideMobileInput, _caretColor, _customCaretColor,
                 _selectionColor, _caretBlinkRate, _caretWidth);

  protected:
    virtual void Append(std::u16string_view text);
    virtual void Append(char16_t character);
    // The character to insert; 0 refuses it.
    char16_t Validate(std::u16string_view text, int position, char16_t character) const;

    void Show(SelectableState state, bool atOnce) override;

  private:
    enum class EditState { Continue, Finish };

    template <class T>
    void Customize(T& field, T value) {
        if (std::exchange(field, value) != value) _contentType = ContentType::Custom;
    }
    template <class T>
    void Restyle(T& field, const T& value) {
        if (std::exchange(field, value) != value) MarkGeometryAsDirty();
    }

    // InputField.cpp: the text, and how an edit begins and ends.
    std::u16string Units() const;
    int Clamped(int position) const;
    void Store(std::u16string_view units);
    std::u16string Limited(std::u16string units) const;
    char16_t Accepted(std::u16string_view text, int position, char16_t character) const;
    bool AcceptsPair(std::u16string_view text, char16_t first, char16_t second) const;
    bool CanShow(std::u16string_view text, char32_t character) const;
    bool HasRoomFor(std::u16string_view text) const;
    void Changed();
    void EnforceContentType();
    void FollowText();
    void BeginEdit();
    void FollowKeyboard();
    bool TakeKeyboardText();
    using Range = ScreenKeyboard::Range;
    Range ExcessOf(std::u16string_view text) const;
    void FollowKeyboardSelection();

    // InputFieldKeys.cpp
    void TakeKey(const KeyEvent& key);
    EditState KeyPressed(const KeyEvent& key);
    bool TakeShortcut(Key key);
    void TakeCharacter(char32_t character);
    void GiveBackReplaced();
    bool HasSelection() const { return _anchor != _focus; }
    std::u16string Selected() const;
    void SelectAll();
    void EraseBeside(int way);
    void Insert(std::u16string_view character);
    void MoveTo(int position, bool shift);
    void MoveSideways(int way, bool shift, bool byWords);
    void MoveByLine(int way, bool shift);

    // InputFieldDisplay.cpp
    void UpdateLabel();
    void KeepInLine(int caret);
    void KeepInLines(int caret);
    int InLineBeside(int position, int way) const;
    void MarkGeometryAsDirty();
    void UpdateGeometry();
    void MakeCaretObject();
    void AddCaret(GraphicMesh& mesh) const;
    void AddBand(GraphicMesh& mesh, int from, int to, const Color& color, float height) const;
    void SetCaretVisible();
    void Blink();
    int CharacterAt(const glm::vec2& place) const;
    bool MayDrag(const PointerEvent& event) const;
    Routine<> ScrollWhileOutside(std::shared_ptr<PointerEvent> event);

    std::string _text;
    OptionalRef<PlainText> _textComponent;
    OptionalRef<Graphic> _placeholder;
    int32_t _characterLimit = 0;
    int _lineLimit = 0;
    ContentType _contentType = ContentType::Standard;
    LineType _lineType = LineType::SingleLine;
    InputType _inputType = InputType::Standard;
    KeyboardKind _keyboardType = KeyboardKind::Default;
    CharacterValidation _characterValidation = CharacterValidation::None;
    std::string _asteriskChar = "*";
    bool _hideMobileInput = false;
    Color _caretColor = Color(50, 50, 50, 255) / 255.0f;
    bool _customCaretColor = false;
    Color _selectionColor = Color(168, 206, 255, 192) / 255.0f;
    float _caretBlinkRate = 0.85f;
    int32_t _caretWidth = 1;

    bool _isSelect = false, _allowInput = false, _shouldActivateNextUpdate = false;
    bool _wasCanceled = false, _hasDoneFocusTransition = false, _takesKeys = false;
    std::string _originalText;
    std::shared_ptr<ScreenKeyboard> _keyboard;
    KeyboardStatus _lastStatus = KeyboardStatus::Canceled;
    // The end of the selection that stays and the one that moves, in the text without the composition.
    int _anchor = 0, _focus = 0;
    std::u16string _composition;
    std::u16string _replaced;  // what it has taken the place of
    bool _hasLeftOut = false;

    // All of what is shown, of which the text component has the part between these.
    TextLayout _whole;
    int _drawStart = 0, _drawEnd = 0;
    bool _updatingLabel = false;
    std::vector<Subscription> _textChanges;
    Ref<CanvasRenderer> _caret;
    bool _caretVisible = false;
    double _blinkStartTime = 0;
    bool _updateDrag = false, _dragIsOutside = false;
    RoutineSlot _dragScroll;
};

}
