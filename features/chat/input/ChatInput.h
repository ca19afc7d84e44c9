#pragma once

#include "platform/ui/CanvasGroup.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

using namespace Platform;

// The input bar's text. Its field is never seen: the player types into the screen's keyboard.
class ChatInput final : public Component {
  public:
    // What was not sent stays for the next time.
    Event<const std::string& /*text*/, bool /*wasCanceled*/> EventDeactivate;

    void Activate(KeyboardKind keyboardType);
    // Of a text that could not be sent. What the player types meanwhile goes before it: then it says false.
    bool GiveBack(const std::string& text);
    Utility::InputField& InputField() const { return *_inputField; }

    void OnCreated() override;
    FIELDS(_inputField, _visibility);

  private:
    void OnEndEdit(const std::string& text, bool wasCanceled);
    void SetUsable(bool usable);

    Ref<Utility::InputField> _inputField;
    Ref<CanvasGroup> _visibility;
};

}
