#include "network/GameTime.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/system/System.h"

namespace App {

using namespace Platform;

void GameTime::OnCreated() {
    SingletonComponent::OnCreated();
    _pause = System::OnPause.Add(Bind<&GameTime::OnApplicationPause>(this));
}

void GameTime::StartSynchronization(std::shared_ptr<Network::IClockSynchronizer> clockSynchronizer) {
    if (!clockSynchronizer) throw ArgumentNull("clockSynchronizer");
    StopSynchronization();
    _clockSynchronizer = std::move(clockSynchronizer);
    _forceResync = true;
}

void GameTime::StopSynchronization() {
    _clockSynchronizer = nullptr;
    _isSyncing = _isFirstSyncEnd = false;
    _nextSynchronizeTime = 0;
}

int64_t GameTime::Now() const {
    if (!IsReady()) throw InvalidOperation("clockSynchronizer is not ready yet");
    return _clockSynchronizer->Now() + int64_t((Clock::RealTime() - _lastSyncTime) * 1000);
}

int32_t GameTime::Latency() const {
    if (!IsReady()) throw InvalidOperation("clockSynchronizer is not ready yet");
    return _clockSynchronizer->Latency();
}

CalendarTime GameTime::DateTimeUtc() const { return Clock::UtcTime(Now()); }
CalendarTime GameTime::DateTimeNow() const { return Clock::LocalTime(Now()); }
CalendarTime GameTime::DateTimeJst() const { return Clock::JapanTime(Now()); }

void GameTime::OnUpdate() {
    if (!_clockSynchronizer) return;
    const double now = Clock::RealTime();
    if (_isSyncing) {
        if (_syncTimeout > now) return;
        _isSyncing = false;
        Log::Error("GameTime synchronize failed.");
    }
    if (!_forceResync && _nextSynchronizeTime >= now) return;
    _forceResync = false;
    _isSyncing = true;
    _syncTimeout = now + SynchronizeTimeout;
    _clockSynchronizer->Synchronize(Bind<&GameTime::OnSynchronizeComplete>(this));
}

void GameTime::OnSynchronizeComplete() {
    _lastSyncTime = Clock::RealTime();
    _nextSynchronizeTime = _lastSyncTime + SynchronizationPeriod;
    _isSyncing = false;
    _isFirstSyncEnd = true;
}

void GameTime::OnApplicationPause(bool paused) {
    if (paused) {
        _pauseStartTime = Clock::RealTime();
        Log::Info("application pause");
    } else {
        _forceResync = true;
        Log::Info(
            Format("application resume (elaspedTime{0} sec)", float(Clock::RealTime() - _pauseStartTime)));
    }
}

}
