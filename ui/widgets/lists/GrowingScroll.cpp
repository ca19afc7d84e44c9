/*
 * Every late update fits its own height to that of the content, up to what the rest of the window
 * leaves of the maximum height.
 */
#include "ui/widgets/lists/GrowingScroll.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Layout.h"
#include "ui/cards/UiParameter.h"

namespace Tovanel::UI {

COMPONENT(GrowingScroll);

void GrowingScroll::OnLateUpdate() {
    const float height = Need(Object().Get<Rectangle>()).Height();
    const float room = UiParameter::ModalWindow::MaxHeight - (_window->Height() - height);
    const float wanted = std::clamp(_content->Height(), 0.0f, std::max(room, 0.0f));
    // Half a unit of tolerance avoids needless layout changes.
    if (std::abs(wanted - height) > 0.5f) Need(Object().Get<LayoutElement>()).SetFixed(1, wanted);
}

}
