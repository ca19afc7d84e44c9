/*
 * Holds the loop to FPS by sleeping until a running deadline, which moves on by one frame with
 * each call of MillisecondsToSleep, so KeepPace belongs once in a frame.
 */
#include "app/session/FrameRateController.h"

#include <chrono>
#include <thread>

#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/System.h"

namespace App {

using namespace Platform;

COMPONENT(FrameRateController);

void FrameRateController::OnCreated() {
    EngineSingleton::OnCreated();
    _pause = System::OnPause.Add(Bind<&FrameRateController::OnApplicationPause>(this));
    _currentFrameTime = Clock::RealTime();
}

int FrameRateController::MillisecondsToSleep() {
    // At 30 FPS a frame of 50 ms ends 17 ms late and sleeps 0; if the next takes 10 ms, 6 ms are
    // left to sleep.
    _currentFrameTime += 1.0 / (FPS > 0 ? FPS : 30);
    const double left = _currentFrameTime - Clock::RealTime();
    return left > 0 ? int(left * 1000) : 0;
}

void FrameRateController::KeepPace() {
    FrameRateController* const controller = Get();
    if (!controller) return;
    std::this_thread::sleep_for(std::chrono::milliseconds(controller->MillisecondsToSleep()));
}

void FrameRateController::OnApplicationPause(bool paused) {
    // Otherwise the whole pause would count as lateness, and the frames after it would run without
    // sleep.
    if (!paused) _currentFrameTime = Clock::RealTime();
}

}
