#pragma once

#include <cstdint>
#include <memory>

namespace ixengine::network::connection {
class NetworkService;
}

// Pumps the network engine once a frame, on the main thread, as long as there is a connection: received
// messages reach the protocol families there.
namespace Network {

class ServerConnection;

namespace TovanelNetworkService {

constexpr int32_t TASK_ID_GAME_NETWORK_SERVICE = 30;
constexpr int32_t TASK_ID_CHAT_NETWORK_SERVICE = 31;
constexpr uint32_t NetworkServiceUpdatePeriod = 10;  // milliseconds

// The engine's service for this connection, made if it is missing.
std::shared_ptr<ixengine::network::connection::NetworkService> CreateClient(int32_t taskId,
                                                                            ServerConnection& server);
void ReleaseClient(int32_t taskId);

// Seconds between two cycles of the pump; at 0 or less, one a frame.
extern float UpdateTimeStep;

}

}
