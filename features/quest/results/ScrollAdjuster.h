#pragma once

#include "platform/ui/Rectangle.h"
#include "platform/ui/ScrollView.h"

namespace Tovanel::UI {

using namespace Platform;

// Lets a scroll area grow with its content up to a height, and scroll only from there on.
class ScrollAdjuster final : public Component {
  public:
    // After the content has been set.
    void RebuildLayout();

    Ref<ScrollView> scrollRect;
    Ref<Rectangle> scrollRectTransform, contentRectTransform;
    // Parts of the content that are laid out first.
    std::vector<Ref<Rectangle>> doRebuildRayoutContents;
    float scrollHeightOffset = 0, maxHeight = 0;
    FIELDS(scrollRect, scrollRectTransform, contentRectTransform, doRebuildRayoutContents, scrollHeightOffset,
           maxHeight);
};

}
