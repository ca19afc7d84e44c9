#include "ui/widgets/lists/ScrollAdjuster.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Layout.h"
#include "platform/ui/controls/ScrollView.h"

namespace Tovanel::UI {

COMPONENT(ScrollAdjuster);

void ScrollAdjuster::RebuildLayout() {
    const float height = Need(Object().Get<Rectangle>()).Height();
    const float maxHeight =
        std::clamp(UiParameter::ModalWindow::MaxHeight - (_window->Height() - height), 0.0f, _maxHeight);
    const float wanted = std::clamp(_content->Height(), 0.0f, maxHeight);
    if (std::abs(wanted - height) > 0.5f) Need(Object().Get<LayoutElement>()).SetFixed(1, wanted);
    ScrollView& view = Need(Object().Get<ScrollView>());
    const bool scrolls = _content->Height() >= maxHeight;
    // Contents that fit again can't be moved any more, and would stay where they were scrolled to.
    if (std::exchange(view.vertical, scrolls) && !scrolls) view.SetVerticalPosition(1);
}

}
