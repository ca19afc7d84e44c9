#include "ui/widgets/input/EditBoxes.h"

#include <algorithm>

#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/widgets/UIButton.h"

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
    if (OnEndEditAction) OnEndEditAction(text, wasCancel);
    if (TouchBlocker::IsBlocking() && IsActiveAndEnabled()) Start(HandOnTap(text));
}

// Whatever takes the text blocks touches, and with them the tap that has ended the typing. The button under
// it clicks as soon as that is over, unless the text was refused.
Routine<> EditBoxBase::HandOnTap(std::string text) {
    co_await EndOfFrame();
    const std::vector<UIButton*> buttons = FindAll<UIButton>();
    const auto pressed = std::ranges::find_if(buttons, &UIButton::IsPressed);
    if (pressed == buttons.end()) co_return;
    const Ref<UIButton> button = *pressed;
    bool isLost = true;
    co_await Until([&] { return !button || !button->IsPressed() || !(isLost = TouchBlocker::IsBlocking()); });
    if (!isLost) co_return;
    co_await Until([] { return !TouchBlocker::IsBlocking(); });
    if (button && _inputField->Text() == text) button->Press();
}

void UIEditBox::ShowInteractable(bool enable) {
    _frame->SetEnabled(enable);
    if (PlainText* const text = InputField().TextComponent())
        text->SetColor(enable ? _editableColor : _uneditableColor);
}

void CharacterCommentEditBox::ShowInteractable(bool enable) {
    if (Graphic* const placeholder = InputField().Placeholder()) placeholder->Object().SetActive(enable);
    _textCharacterLimit->Object().SetActive(enable);
    _textCharacterLimit->Format(InputField().CharacterLimit());
}

void CharacterCommentEditBox::SetCharacterLimit(int limit) {
    InputField().SetCharacterLimit(limit);
    _textCharacterLimit->Format(InputField().CharacterLimit());
}

}
