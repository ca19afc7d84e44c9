#pragma once

#include <cstdint>
#include <memory>

#include "network/engine/Connection.h"
#include "network/engine/Scheduler.h"
#include "network/engine/Task.h"
#include "network/engine/TcpSocket.h"

namespace ixengine::network::connection {

// Connections to servers, with a thread that does their reading and writing. A task of
// Engine::GetScheduler(): each update of that brings what has arrived to the contracts, on the main thread.
// Removing the task ends the connections and the thread.
class NetworkService final : public foundation::AsyncTask {
  public:
    // The name under which the timings and buffer sizes are registered. A list that is registered before the
    // first service is made takes the place of the usual values.
    static constexpr const char* DEFAULT_CONFIG = "DefaultConfig";

    NetworkService();
    ~NetworkService() override;

    // Starts to connect. Contracts are added before the next update, which may bring messages. With an
    // interval the connection works only every so many milliseconds, else whenever there is something to do.
    std::shared_ptr<Client> Connect(
        const foundation::IPEndPoint& endPoint, uint32_t interval = 0,
        const channel::IChannelFactory& factory = channel::DefaultChannelFactory());

    // For its connections.
    foundation::TcpSocketObserver& FindSocketObserver() { return _observer; }
    foundation::Scheduler& GetScheduler() { return _scheduler; }

  protected:
    Result onExecute() override;
    void Dispose() override;
    void asyncExecute(int longestWait) override;
    void Wake() override { _observer.Wake(); }

  private:
    foundation::TcpSocketObserver _observer;
    foundation::Scheduler _scheduler;
};

}
