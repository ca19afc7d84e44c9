#pragma once

#include "platform/scene/Singletons.h"
#include "ui/framework/overlays/TouchBlock.h"

namespace Platform {
class Canvas;
}

namespace Tovanel::UI {

using namespace Platform;

// Swallows all touches while anybody holds a TouchBlock. Only the loading screen and the system's dialogs lie
// above it. A block that is held beyond its time leads to the error path.
class TouchBlocker final : public SingletonComponent<TouchBlocker> {
  public:
    // Null before the start-up has made it.
    static TouchBlocker* Get() { return Exists() ? SingletonComponent::Get(false) : nullptr; }

    static bool IsBlocking();
    static float DefaultTimeoutSec();

    // Drops all blocks but the strong ones.
    void Cleanup();

    void OnCreated() override;
    void OnUpdate() override;

    FIELDS(_rootCanvas);

  private:
    friend class TouchBlock;
    void Block(int32_t& count, float timeOut);
    void Unblock(int32_t& count);
    void ReleaseIfFree();

    Ref<Canvas> _rootCanvas;
    int32_t _normalBlockingCount = 0, _strongBlockingCount = 0;
    int64_t _period = 0;
    // In real time; 0 while nothing is held.
    double _blockTimeOut = 0;
    bool _hasTimedOut = false;
};

}
