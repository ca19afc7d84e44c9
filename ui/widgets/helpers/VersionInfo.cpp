/*
 * Holding the pointer down on the label for the switching time swaps which version it shows. A
 * press stores its start time, OnUpdate measures against it each frame, and lifting the pointer
 * clears it. Without a guide both states show the build's own version.
 */
#include <optional>

#include "network/BuildInformation.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Tovanel::UI {

using namespace Platform;

namespace {

// Shows the version of the game; a long press changes to that of its content, and back.
class VersionInfo final : public Component, public TakesPointerDown, public TakesPointerUp {
  public:
    void OnStart() override { Refresh(); }

    void OnPointerDown(PointerEvent&) override { _pointerDownTime = Clock::RealTime(); }
    void OnPointerUp(PointerEvent&) override { _pointerDownTime.reset(); }

    void OnUpdate() override {
        // With the default of 2, a press begun at 10.0 switches in the first update at or after
        // 12.0.
        if (!_pointerDownTime || Clock::RealTime() - *_pointerDownTime < _switchingTimeSpan) return;
        // Cleared so that one press switches once, however long it goes on.
        _pointerDownTime.reset();
        _isDisplayVersion = !_isDisplayVersion;
        Refresh();
    }

    FIELDS(_text, _switchingTimeSpan);

  private:
    void Refresh() const {
        const auto& guide = Network::DestinationPointInformation::Get();
        _text->SetText(_isDisplayVersion || !guide.HasGuide() ? "Ver." + App::BuildInformation::Load().Version
                                                              : guide.RemoteAssetBundleVersion());
    }

    Ref<TextElement> _text;
    float _switchingTimeSpan = 2;

    std::optional<double> _pointerDownTime;
    bool _isDisplayVersion = true;
};

COMPONENT(VersionInfo);

}

}
