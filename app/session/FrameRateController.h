#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Singletons.h"

namespace App {

// Paces the game: the time of each frame is counted from the one before, so that after a slow frame the next
// ones make up for it.
class FrameRateController : public Platform::EngineSingleton<FrameRateController> {
  public:
    float FPS = 30;
    FIELDS_AFTER(EngineSingleton, FPS);

    // At the end of a frame: how long to sleep until the next one is due, in whole milliseconds.
    int MillisecondsToSleep();
    // For the loop: sleeps that long.
    static void KeepPace();

    void OnCreated() override;

  private:
    void OnApplicationPause(bool paused);

    double _currentFrameTime = 0;
    Platform::Subscription _pause;
};

}
