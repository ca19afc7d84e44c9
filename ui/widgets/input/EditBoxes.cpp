/*
 * Wraps an input field for screens: its events are passed on to two optional delegates, and
 * SetInteractable hands the state to the field before ShowInteractable, which each kind of box
 * implements, changes the look. The events are bound in OnCreated, so nothing is passed on before
 * it.
 */
#include "ui/widgets/input/EditBoxes.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(UIEditBox);
COMPONENT(CharacterCommentEditBox);

void EditBoxBase::OnCreated() {
    _inputField->OnValueChanged += Bind<&EditBoxBase::OnValueChange>(this);
    _inputField->OnEndEdit += Bind<&EditBoxBase::OnEndEdit>(this);
}

void EditBoxBase::SetInteractable(bool enable) {
    _interactable = enable;
    _inputField->SetInteractable(enable);
    ShowInteractable(enable);
}

void EditBoxBase::OnValueChange(const std::string& text) {
    if (OnValueChangeAction) OnValueChangeAction(text);
}

void EditBoxBase::OnEndEdit(const std::string& text, bool wasCancel) {
    // It also ends when the screen goes, which can start nothing any more.
    if (OnEndEditAction && Object().IsActiveInHierarchy()) OnEndEditAction(text, wasCancel);
}

void UIEditBox::ShowInteractable(bool enable) {
    _frame->SetEnabled(enable);
    if (PlainText* const text = InputField().TextComponent())
        text->SetColor(enable ? _editableColor : _uneditableColor);
}

void CharacterCommentEditBox::ShowInteractable(bool enable) {
    // The placeholder is optional, the limit's text is not.
    if (Graphic* const placeholder = InputField().Placeholder()) placeholder->Object().SetActive(enable);
    _textCharacterLimit->Object().SetActive(enable);
    _textCharacterLimit->Format(InputField().CharacterLimit());
}

void CharacterCommentEditBox::SetCharacterLimit(int limit) {
    InputField().SetCharacterLimit(limit);
    // Read back from the field, which raises a negative limit to 0: -5 is shown as 0.
    _textCharacterLimit->Format(InputField().CharacterLimit());
}

}
