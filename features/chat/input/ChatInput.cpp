#include "features/chat/input/ChatInput.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(ChatInput);

void ChatInput::OnCreated() {
    _visibility->SetAlpha(0);
    SetUsable(false);
    _inputField->OnEndEdit += Bind<&ChatInput::OnEndEdit>(this);
}

void ChatInput::Activate(KeyboardKind keyboardType) {
    SetUsable(true);
    _inputField->SetKeyboardType(keyboardType);
    _inputField->ActivateInputField();
}

bool ChatInput::GiveBack(const std::string& text) {
    if (_inputField->IsFocused() || !_inputField->Text().empty()) return false;
    _inputField->SetText(text);
    return true;
}

void ChatInput::OnEndEdit(const std::string& text, bool wasCanceled) {
    wasCanceled |= _inputField->Status() != KeyboardStatus::Done;
    EventDeactivate.RaiseSafely(text, wasCanceled);
    SetUsable(false);
    if (!wasCanceled) _inputField->SetText("");
}

void ChatInput::SetUsable(bool usable) {
    _visibility->SetInteractable(usable);
    _visibility->SetTakesHits(usable);
}

}
