#pragma once

#include <cstdint>

#include "platform/core/Alive.h"
#include "platform/core/Delegate.h"

namespace Network {

// Where the game's clock gets its time from.
class IClockSynchronizer {
  public:
    virtual ~IClockSynchronizer() = default;
    virtual int32_t Latency() const = 0;  // the whole way there and back, in milliseconds
    virtual int64_t Now() const = 0;      // as it was when the answer left the server
    virtual void Synchronize(Platform::Delegate<void()> completed) = 0;
};

class GameServerClockSynchronizer : public IClockSynchronizer, public Platform::Alive {
  public:
    int32_t Latency() const override { return _latency; }
    int64_t Now() const override { return _serverTime; }
    // Only the answer to the latest request counts.
    void Synchronize(Platform::Delegate<void()> completed) override;

  private:
    int64_t _requests = 0;
    int32_t _latency = 0;
    int64_t _serverTime = 0;
};

}
