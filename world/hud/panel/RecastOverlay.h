#pragma once

#include "platform/scene/ComponentFields.h"
#include "platform/scene/OptionalRef.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Image.h"

namespace World {

using namespace Platform;

// The shade over a card or a button that wears away until it can be used again, with the seconds left.
class RecastOverlay final : public Component {
  public:
    Delegate<void()> OnFinished;

    // By the server's clock. False where that time has come; one that runs goes on to the new time.
    bool Play(int64_t reusableTime);
    // Takes the shade away, and does not call OnFinished.
    void Stop();
    bool IsRunning() const { return _total > 0; }

    void OnCreated() override { Show(0); }
    void OnUpdate() override;
    void OnDisabled() override { Stop(); }

    FIELDS(_cooldownImage, _seconds);

  private:
    void Show(int64_t left);

    Ref<Image> _cooldownImage;
    OptionalRef<TextElement> _seconds;
    int64_t _reusableTime = 0, _total = 0;
};

// In Unix milliseconds.
int64_t ServerTime();

}
