#pragma once

#include <cstdint>
#include <string>

#include "platform/core/Event.h"
#include "platform/core/Routine.h"
#include "platform/scene/Singletons.h"
#include "platform/states/StateMachine.h"

namespace Network {

// Connects to the chat server and, whenever that link is lost, connects again once the game's own link is
// usable.
class ChatConnectAgent : public Platform::EngineSingleton<ChatConnectAgent> {
  public:
    // An agent with its states, which lives on across scenes.
    static ChatConnectAgent* Create();

    // The callback may be none. False also when the chat is connected already.
    void StartConnect(Platform::Delegate<void(bool)> connectionResultCallback);

    bool IsConnected() const { return _connectionId != 0; }
    bool IsConnectingWork() const { return _connectTask.Running(); }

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
    Platform::Event<> OnReconnected;

    void OnCreated() override;

  private:
    Platform::Routine<> DoStartConnect(Platform::Delegate<void(bool)> callback);
    Platform::Routine<> Reconnect();
    void OnStateDisconnected();
    void OnGameDisconnected() { _connectTask.Stop(); }

    Platform::Ref<Platform::StateMachine> _connectionStates;
    Platform::RoutineSlot _connectTask;
    Platform::TaskSlot _reconnection;
    std::string _linkSessionToken, _sessionToken;
    int64_t _connectionId = 0;
};

}
