/*
 * Fits rectangles to the screen's safe area and puts a canvas on the layer of effects. The area
 * counts y from the top and the rectangle's offsets count it from the bottom, so the vertical
 * edges change places.
 */
#include "ui/framework/UISafeArea.h"

#include "platform/scene/ComponentFields.h"
#include "platform/scene/GetOrAdd.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIManager.h"

namespace Tovanel::UI {

COMPONENT(UISafeArea);
COMPONENT(SafeAreaBandBehaviour);
COMPONENT(UIOverrideSortingOrder);

float UISafeArea::FooterHeight() { return float(Device::ScreenHeight()) - GetSafeArea().yMax; }

glm::vec2 UISafeArea::CalculateCanvasScalerSafeArea(const glm::vec2& referenceResolution) {
    const glm::vec2 size(GetSafeArea().Width(), GetSafeArea().Height());
    // The larger ratio makes the scaled area cover the reference on both axes: 500 by 800 against
    // 1000 by 2000 gives max(2, 2.5), so 1250 by 2000.
    return size * std::max(referenceResolution.x / size.x, referenceResolution.y / size.y);
}

void UISafeArea::ApplySafeArea(const Device::Area& area) {
    Rectangle& rectangle = GetOrAdd<Rectangle>(Object());
    rectangle.SetAnchors({0, 0}, {1, 1});
    // On a screen 2000 high, an area from y 100 to 1950 gives a bottom offset of 50 and a top
    // offset of -100.
    rectangle.SetOffsetMin({area.xMin, float(Device::ScreenHeight()) - area.yMax});
    rectangle.SetOffsetMax({area.xMax - float(Device::ScreenWidth()), -area.yMin});
}

void SafeAreaBandBehaviour::OnStart() {
    if (header) header->SetHeight(UISafeArea::GetSafeArea().yMin);
    if (footer) footer->SetHeight(UISafeArea::FooterHeight());
}

void UIOverrideSortingOrder::OnCreated() {
    Canvas& canvas = Need(Object().Get<Canvas>());
    const UIManager* const manager = UIManager::Get();
    canvas.sortsAlone = true;
    canvas.sortingOrder = manager ? manager->SortOrderBase(SortOrderLevel::ContentsEffect) : 0;
}

}
