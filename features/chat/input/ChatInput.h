#pragma once

#include "platform/ui/CanvasGroup.h"
#include "ui/widgets/input/InputField.h"

namespace Tovanel::UI {

using namespace Platform;

// The input bar's text. Where keys go into the field itself it is seen as soon as it holds something.
class ChatInput final : public Component {
  public:
    // What was not sent stays in the field.
    Event<const std::string& /*text*/, bool /*wasCanceled*/> EventDeactivate;

    void Activate(KeyboardKind keyboardType);
    Utility::InputField& InputField() const { return *_inputField; }

    void OnCreated() override;
    FIELDS(_inputField, _visibility);

  private:
    void OnEndEdit(const std::string& text, bool wasCanceled);
    void SetUsable(bool usable);
    void ShowOrHide();

    Ref<Utility::InputField> _inputField;
    Ref<CanvasGroup> _visibility;
};

}
