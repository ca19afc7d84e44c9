/*
 * Fits a scroll area to its content, laying out the listed parts first because the content's
 * height builds on theirs.
 */
#include "features/quest/results/ScrollAdjuster.h"

#include <algorithm>

#include "platform/ui/Layout.h"

namespace Tovanel::UI {

COMPONENT(ScrollAdjuster);

void ScrollAdjuster::RebuildLayout() {
    for (const Ref<Rectangle>& part : doRebuildRayoutContents) LayoutNow(part->Object());
    LayoutNow(contentRectTransform->Object());
    const float height = contentRectTransform->Height() + scrollHeightOffset;
    scrollRectTransform->SetHeight(std::min(height, maxHeight));
    // Scrolling starts at exactly maxHeight: with a limit of 400, content of 380 and an offset of
    // 20 already scrolls.
    scrollRect->vertical = height >= maxHeight;
}

}
