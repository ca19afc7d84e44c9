#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Singletons.h"
#include "platform/ui/touch/Gestures.h"

namespace Tovanel::UI {

using namespace Platform;

// Where the gestures on the free screen and the back key enter the game. Places and ways are pixels.
class GestureRecognizer final : public SingletonComponent<GestureRecognizer> {
  public:
    static constexpr SingletonOptions Options{.Persistent = true};

    static Event<> OnBeginDrag, OnEndDrag;
    // With the way since the last step.
    static Event<const glm::vec2&> OnDrag;
    static Event<const glm::vec2&> OnFlick;
    // Above 1 the fingers spread.
    static Event<float> OnPinch;
    static Event<const glm::vec2&> OnPointerDown, OnSingleTap;
    static Event<> OnEscapeKeyDown;

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override { _subscriptions.clear(); }

    FIELDS(AS(_dragGesture, "drag"), AS(_flickGesture, "flick"), AS(_pinchGesture, "pinch"),
           AS(_singleTapGesture, "singleTap"));

  private:
    Ref<DragGesture> _dragGesture;
    Ref<FlickGesture> _flickGesture;
    Ref<PinchGesture> _pinchGesture;
    Ref<TapGesture> _singleTapGesture;

    bool _enableEscapeKey = false;
    std::vector<Subscription> _subscriptions;
};

}
