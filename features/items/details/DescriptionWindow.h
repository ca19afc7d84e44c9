#pragma once

#include "platform/text/TextElement.h"
#include "platform/ui/Layout.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

// A window that tells of something, and stays unseen until it has taken its order. Its frame is
// ui/items/details/Frame.
class DescriptionWindow : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    void OnCreated() override { Wire(_closeButton, Bind<&DescriptionWindow::OnCloseTriggered>(this)); }
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _title, _content, _closeButton);

  protected:
    void SetInitialized() {
        LayoutNow(Object());
        _isInitialized = true;
    }

    Ref<TextElement> _title;
    Ref<SceneObject> _content;

  private:
    Ref<UIButton> _closeButton;
    bool _isInitialized = false;
};

}
