#pragma once

#include <cstdint>
#include <vector>

#include "network/tcp/ConnectionSession.h"
#include "platform/scene/Singletons.h"

namespace Network {

// Brings the player from no connection to an authenticated one with the game server, and tells of its loss.
// It connects only when asked, and never again by itself.
class ConnectAgent : public Platform::EngineSingleton<ConnectAgent>, public ConnectionSession {
  public:
    static constexpr const char* AccountExistsKey = "ConnectAgent.AccountExists";

    ServerConnection& Server() const override;

    // True once connected; false when that failed, or while another run is under way.
    Platform::Routine<> StartConnect(Platform::Delegate<void(bool)> connectionResultCallback);
    // Ends a run that is under way, too.
    void Disconnect();

    bool IsConnecting() const;
    bool IsNoConnectionState() const;

    // Whether an account was made on this device.
    bool IsAccountExists() const;
    void SetAccountExists(bool exists);

    void OnCreated() override;

  private:
    Platform::SceneObject& BuildStates();

    std::vector<int32_t> _connectingStates;
};

}
