#pragma once

#include "platform/scene/OptionalRef.h"
#include "platform/system/Device.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

// Stretches its rectangle over its parent, clear of the screen's notches and bars as they are when it is
// made.
class UISafeArea final : public Component {
  public:
    static Device::Area GetSafeArea() { return Device::SafeArea(); }
    // The inset at the bottom, in pixels.
    static float FooterHeight();
    // The safe area's size on a canvas that is scaled to cover this one. Nothing uses it yet.
    static glm::vec2 CalculateCanvasScalerSafeArea(const glm::vec2& referenceResolution);

    void ApplySafeArea(const Device::Area& area);

    void OnCreated() override { ApplySafeArea(GetSafeArea()); }
};

// Makes two bands as high as the insets at the top and the bottom. Nothing uses it yet.
class SafeAreaBandBehaviour final : public Component {
  public:
    OptionalRef<Rectangle> header, footer;
    FIELDS(header, footer);

    void OnStart() override;
};

// Lifts the canvas beside it above the windows, to the layer of effects. Nothing uses it yet.
class UIOverrideSortingOrder final : public Component {
  public:
    void OnCreated() override;
};

}
