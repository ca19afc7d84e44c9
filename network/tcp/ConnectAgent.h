#pragma once

#include <cstdint>
#include <string>

#include "platform/core/Event.h"
#include "platform/core/Routine.h"
#include "platform/scene/Singletons.h"
#include "platform/states/StateMachine.h"

namespace Network {

// Brings the player from no connection to an authenticated one with the game server, and tells of its loss.
// It connects only when asked, and never again by itself.
class ConnectAgent : public Platform::EngineSingleton<ConnectAgent> {
  public:
    static constexpr const char* AccountExistsKey = "ConnectAgent.AccountExists";

    // An agent with its states, which lives on across scenes.
    static ConnectAgent* Create();

    // True once connected; false when that failed, or while another run is under way.
    Platform::Routine<> StartConnect(Platform::Delegate<void(bool)> connectionResultCallback);
    void Disconnect();

    bool IsConnected() const { return _connectionId != 0; }
    bool IsConnecting() const;
    bool IsNoConnectionState() const;

    // Whether an account was made on this device.
    bool IsAccountExists() const;
    void SetAccountExists(bool exists);

    // Tokens open the account: they are in no log.
    void SetLinkSessionToken(std::string token) { _linkSessionToken = std::move(token); }
    void SetSessionToken(std::string token) { _sessionToken = std::move(token); }
    const std::string& LinkSessionToken() const { return _linkSessionToken; }
    const std::string& SessionToken() const { return _sessionToken; }
    void SetConnectionId(int64_t id) { _connectionId = id; }
    int64_t ConnectionId() const { return _connectionId; }

    Platform::SceneObject* GetCurrentState() const { return _connectionStates->Current(); }
    Platform::SceneObject* GetStartState() const { return _connectionStates->StartState(); }

    Platform::Event<> OnConnected;
    Platform::Event<> OnDisconnected;

    void OnCreated() override;

  private:
    Platform::Routine<> DoStartConnect(Platform::Delegate<void(bool)> callback);

    Platform::Ref<Platform::StateMachine> _connectionStates;
    std::vector<int32_t> _connectingStates;
    std::string _linkSessionToken, _sessionToken;
    int64_t _connectionId = 0;
};

}
