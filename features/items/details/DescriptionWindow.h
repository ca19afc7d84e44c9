#pragma once

#include "platform/text/TextElement.h"
#include "platform/ui/Layout.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "world/mediators/Asking.h"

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
    // Opens with what this asks for. An answer that takes long finds the window open, and is shown there.
    void OpenWith(Routine<> telling) { Start(Open(Start(std::move(telling)))); }

    Ref<TextElement> _title;
    Ref<SceneObject> _content;

  private:
    Routine<> Open(RoutineHandle telling) {
        co_await World::EndsInTime(telling, World::OpeningSeconds);
        SetInitialized();
    }

    Ref<UIButton> _closeButton;
    bool _isInitialized = false;
};

}
