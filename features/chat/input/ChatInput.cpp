/*
 * Switches the chat text field between typing and rest. Activate opens it for input; the end of an
 * edit closes it, clears text that was confirmed and reports the result through EventDeactivate.
 */
#include "features/chat/input/ChatInput.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(ChatInput);

void ChatInput::OnCreated() {
    SetUsable(false);
    _inputField->OnValueChanged += [this](const std::string&) { ShowOrHide(); };
    _inputField->OnEndEdit += Bind<&ChatInput::OnEndEdit>(this);
}

void ChatInput::Activate(KeyboardKind keyboardType) {
    SetUsable(true);
    _inputField->SetKeyboardType(keyboardType);
    _inputField->ActivateInputField();
    // What was not sent is gone on with.
    _inputField->MoveTextEnd(false);
}

void ChatInput::OnEndEdit(const std::string& text, bool wasCanceled) {
    SetUsable(false);
    // Ending with a status other than Done counts as cancelled, so the text stays.
    wasCanceled |= _inputField->Status() != KeyboardStatus::Done;
    // Cleared before the event, because the input bar's handler puts the next draft into this same
    // field.
    if (!wasCanceled) _inputField->SetText("");
    EventDeactivate.RaiseSafely(text, wasCanceled);
}

void ChatInput::SetUsable(bool usable) {
    _visibility->SetInteractable(usable);
    _visibility->SetTakesHits(usable);
    ShowOrHide();
}

void ChatInput::ShowOrHide() {
    const bool holdsSomething = _visibility->IsInteractable() || !_inputField->Text().empty();
    _visibility->SetAlpha(holdsSomething && !Input::HasScreenKeyboard() ? 1 : 0);
}

}
