#pragma once

#include "platform/ui/Rectangle.h"
#include "ui/cards/UiParameter.h"

namespace Tovanel::UI {

using namespace Platform;

// Beside the scroll view of a window that fits its contents: the view is as high as what it holds, until the
// window is as high as one may be, and scrolls only from there on. ui/common/ScrollWindow has one.
class ScrollAdjuster final : public Component {
  public:
    void RebuildLayout();
    void OnLateUpdate() override { RebuildLayout(); }

    FIELDS(_window, _content, _maxHeight);

  private:
    Ref<Rectangle> _window, _content;
    // Where the view is to stay lower than the window would let it.
    float _maxHeight = UiParameter::ModalWindow::MaxHeight;
};

}
