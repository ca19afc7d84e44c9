/*
 * Turns the callbacks of four gesture components and the back key into static events, so that
 * listeners need no instance. The subscriptions last from enabling to disabling, so enabling again
 * does not deliver a gesture twice.
 */
#include "ui/framework/GestureRecognizer.h"

#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "platform/window/Input.h"

namespace Tovanel::UI {

COMPONENT(GestureRecognizer);

Event<> GestureRecognizer::OnBeginDrag, GestureRecognizer::OnEndDrag, GestureRecognizer::OnEscapeKeyDown;
Event<const glm::vec2&> GestureRecognizer::OnDrag, GestureRecognizer::OnFlick;
Event<const glm::vec2&> GestureRecognizer::OnPointerDown, GestureRecognizer::OnSingleTap;
Event<float> GestureRecognizer::OnPinch;

void GestureRecognizer::OnCreated() {
    SingletonComponent::OnCreated();
    const std::string platform = Device::PlatformName();
    // The back key is polled on Android and on platforms whose name begins with "Windows";
    // elsewhere OnEscapeKeyDown is not raised from here.
    _enableEscapeKey = platform == "Android" || platform.starts_with("Windows");
}

void GestureRecognizer::OnEnabled() {
    // Collects the subscriptions for OnDisabled, which ends them together by clearing the list.
    const auto keep = [this](Subscription subscription) {
        _subscriptions.push_back(std::move(subscription));
    };
    // Raised while the touch may still become a tap, so a pointer down can come without a single
    // tap after it.
    keep(_singleTapGesture->Possible.Add(
        [this] { OnPointerDown.RaiseSafely(_singleTapGesture->Position()); }));
    keep(_singleTapGesture->Ended.Add([this] { OnSingleTap.RaiseSafely(_singleTapGesture->Position()); }));
    keep(_flickGesture->Flicked.Add([](const glm::vec2& way) { OnFlick.RaiseSafely(way); }));
    keep(_pinchGesture->Scaled.Add([](float scale) { OnPinch.RaiseSafely(scale); }));
    keep(_dragGesture->Stepped.Add([](const glm::vec2& way) { OnDrag.RaiseSafely(way); }));
    keep(_dragGesture->Began.Add([] { OnBeginDrag.RaiseSafely(); }));
    keep(_dragGesture->Ended.Add([] { OnEndDrag.RaiseSafely(); }));
}

void GestureRecognizer::OnUpdate() {
    if (_enableEscapeKey && Input::BackPressed()) OnEscapeKeyDown.RaiseSafely();
}

}
