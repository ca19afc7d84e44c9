#pragma once

#include <cstdint>
#include <memory>

#include "network/tcp/GameServerClockSynchronizer.h"
#include "platform/core/Date.h"
#include "platform/core/Event.h"
#include "platform/scene/Singletons.h"

namespace App {

// The game server's clock, kept in step: asked anew every 30 seconds and after each pause, counted on with
// the device's own time in between. Everything derived from Now throws until the server has answered once.
class GameTime : public Platform::SingletonComponent<GameTime> {
  public:
    static constexpr Platform::SingletonOptions Options{.Persistent = true};
    static constexpr double SynchronizationPeriod = 30;
    static constexpr double SynchronizeTimeout = 90;

    void StartSynchronization(std::shared_ptr<Network::IClockSynchronizer> clockSynchronizer);
    void StopSynchronization();
    bool HasSynchronizer() const { return bool(_clockSynchronizer); }
    bool IsReady() const { return _clockSynchronizer && _isFirstSyncEnd; }

    int64_t Now() const;  // Unix milliseconds
    int32_t Latency() const;
    // Nothing uses it yet.
    Platform::CalendarTime DateTimeUtc() const;
    Platform::CalendarTime DateTimeNow() const;  // in the device's zone
    Platform::CalendarTime DateTimeJst() const;
    static constexpr int64_t GetJSTTimeOffset() { return 9 * 60 * 60 * 1000; }  // milliseconds

    void OnCreated() override;
    void OnUpdate() override;

  private:
    void OnSynchronizeComplete();
    void OnApplicationPause(bool paused);

    std::shared_ptr<Network::IClockSynchronizer> _clockSynchronizer;
    bool _forceResync = false, _isSyncing = false, _isFirstSyncEnd = false;
    double _nextSynchronizeTime = 0, _pauseStartTime = 0, _lastSyncTime = 0, _syncTimeout = 0;
    Platform::Subscription _pause;
};

}
