#pragma once

#include "ui/widgets/UITextReference.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

// A field that its screen opens for editing and closes again.
class EditBoxBase : public Component {
  public:
    Delegate<void(const std::string& text)> OnValueChangeAction;
    Delegate<void(const std::string& text, bool wasCancel)> OnEndEditAction;

    Utility::InputField& InputField() const { return *_inputField; }
    const std::string& String() const { return _inputField->Text(); }
    void SetString(const std::string& text) { _inputField->SetText(text); }

    // The authored value is only reported: it shows once it is set.
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool enable);

    void OnValueChange(const std::string& text);
    void OnEndEdit(const std::string& text, bool wasCancel);
    void OnCreated() override;

    FIELDS(_inputField, _interactable);

  private:
    virtual void ShowInteractable(bool enable) = 0;

    Ref<Utility::InputField> _inputField;
    bool _interactable = true;
};

// Has a frame, and another ink, while it can be edited.
class UIEditBox final : public EditBoxBase {
  public:
    FIELDS_AFTER(EditBoxBase, _frame, _editableColor, _uneditableColor);

  private:
    void ShowInteractable(bool enable) override;

    Ref<Graphic> _frame;
    Color _editableColor = Color(107, 69, 38, 255) / 255.0f,
          _uneditableColor = Color(252, 243, 206, 255) / 255.0f;
};

// Shows its placeholder and its limit while it can be edited.
class CharacterCommentEditBox final : public EditBoxBase {
  public:
    void SetCharacterLimit(int limit);

    FIELDS_AFTER(EditBoxBase, AS(_textCharacterLimit, "limit"));

  private:
    void ShowInteractable(bool enable) override;

    Ref<UITextReferenceBind> _textCharacterLimit;
};

}
