/*
 * Drives the network engine's scheduler and the connections, registered by task id, from a single
 * coroutine. CreateClient puts a service into the scheduler, records its connection and starts the
 * pump if it stands still. Each cycle updates the scheduler first and the connections after it,
 * and a connection that reports Disconnected is released.
 */
#include "network/tcp/TovanelNetworkService.h"

#include <map>
#include <vector>

#include "foundation/Reset.h"
#include "network/engine/NetworkService.h"
#include "network/tcp/ServerConnection.h"
#include "platform/core/Guarded.h"
#include "platform/core/Waits.h"

namespace Network {

using namespace Platform;
using ixengine::foundation::Engine;
using ixengine::network::connection::NetworkService;

float TovanelNetworkService::UpdateTimeStep = 0;

namespace {

// Borrowed pointers: nothing here deletes a connection, so it must outlive its entry.
std::map<int32_t, ServerConnection*> s_servers;
TaskSlot s_pump;

const Foundation::OnReset s_resetService([] {
    s_pump.Stop();
    s_servers.clear();
    TovanelNetworkService::UpdateTimeStep = 0;
});

Routine<> SchedulerUpdate() {
    for (;;) {
        // A listener that fails must not end the pump, or no message would arrive any more.
        Guarded("The network engine", [] { Engine::GetScheduler().Update(0); });
        // What is called here may connect and release.
        std::vector<int32_t> ids;
        for (const auto& [id, server] : s_servers) ids.push_back(id);
        for (const int32_t id : ids) {
            // Looked up again, because an earlier update in this cycle may have released it.
            const auto server = s_servers.find(id);
            if (server == s_servers.end()) continue;
            // Stays Established when the update fails before it gives a status, so the connection
            // remains registered.
            ConnectionStatus status = ConnectionStatus::Established;
            Guarded("A connection", [&] { status = server->second->Update(); });
            if (status == ConnectionStatus::Disconnected) TovanelNetworkService::ReleaseClient(id);
        }
        if (TovanelNetworkService::UpdateTimeStep > 0) {
            co_await Seconds(TovanelNetworkService::UpdateTimeStep);
        } else {
            co_await NextFrame();
        }
    }
}

}

std::shared_ptr<NetworkService> TovanelNetworkService::CreateClient(int32_t taskId,
                                                                    ServerConnection& server) {
    auto service = Engine::GetScheduler().Search<NetworkService>(taskId);
    if (!service) {
        service = std::make_shared<NetworkService>();
        Engine::GetScheduler().Add(taskId, service, NetworkServiceUpdatePeriod);
    }
    // A repeated call with the same id keeps the service and only replaces the connection.
    s_servers[taskId] = &server;
    if (!s_pump.Running()) s_pump.Start(SchedulerUpdate());
    return service;
}

void TovanelNetworkService::ReleaseClient(int32_t taskId) {
    Engine::GetScheduler().Remove(taskId);
    s_servers.erase(taskId);
    // Tasks still in the scheduler keep the pump going even without a connection.
    if (s_servers.empty() && Engine::GetScheduler().GetTaskNum() == 0) s_pump.Stop();
}

}
