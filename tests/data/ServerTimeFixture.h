/*
 * Lets a test set the game server's time. The constructor adds GameTime to the scene and has it
 * synchronize with a small server object; SetNow then changes the time which that object reports.
 */
#pragma once

#include "network/GameTime.h"
#include "network/tcp/GameServerClockSynchronizer.h"
#include "platform/frame/Clock.h"
#include "tests/platform/scene/SceneFixture.h"

// The game server's clock shows what the test wants.
class ServerTimeTest : public Platform::SceneTest {
  protected:
    struct Server : Network::IClockSynchronizer {
        int64_t now = 0;
        int32_t Latency() const override { return 0; }
        int64_t Now() const override { return now; }
        // Completes within the call, so no test waits for an answer.
        void Synchronize(Platform::Delegate<void()> completed) override { completed(); }
    };

    ServerTimeTest() {
        Platform::Create("Game Time")->Add<App::GameTime>()->StartSynchronization(server);
        Step(2, 0);
    }

    // "2026-01-05 10:00:00", in Japan.
    static int64_t Japan(std::string_view text) {
        const auto time = Platform::ParseDate("yyyy-MM-dd HH:mm:ss", text);
        // The text is first counted as if it were UTC, then nine hours in milliseconds are taken
        // off: 10:00 in Japan is 01:00 UTC.
        return Platform::Clock::FromCalendar(time.value()) - 9 * 3'600'000;
    }
    void SetNow(std::string_view japan) { server->now = Japan(japan); }

    // Initialized before the constructor's body, which hands it to GameTime.
    const std::shared_ptr<Server> server = std::make_shared<Server>();
};
