#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "platform/core/Event.h"
#include "platform/core/Routine.h"
#include "platform/states/StateMachine.h"

namespace Network {

class ServerConnection;

// What an agent knows of its connection, and how it walks its states.
class ConnectionSession {
  public:
    // The server that it is about.
    virtual ServerConnection& Server() const = 0;

    bool IsConnected() const { return _connectionId != 0; }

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

  protected:
    ~ConnectionSession() = default;

    // Passes on what the states of the agent's machine tell.
    void FollowStates(Platform::SceneObject& states);

    // Ends a run that has no link yet. One that has ends with it.
    void GiveUpToken();

    // A run from the start state to the connected one, or back.
    Platform::Routine<> DoStartConnect(Platform::Delegate<void(bool)> callback);

  private:
    Platform::Ref<Platform::StateMachine> _connectionStates;
    std::string _linkSessionToken, _sessionToken;
    int64_t _connectionId = 0;
};

}
