/*
 * Ties an agent to its state machine: FollowStates passes the states' events on as the agent's own
 * and must come first, since the other methods read the machine it stores.
 */
#include "network/tcp/ConnectionSession.h"

#include "network/tcp/AgentStates.h"
#include "platform/core/Waits.h"

namespace Network {

using namespace Platform;

void ConnectionSession::FollowStates(SceneObject& states) {
    _connectionStates = states.Get<StateMachine>();
    for (SceneObject* state : _connectionStates->States()) {
        if (auto* connected = state->Get<ConnectedState>()) {
            // Added for good, so a second FollowStates would raise each event twice.
            connected->OnConnected.Add([this] { OnConnected.Raise(); }).Forever();
        }
        if (auto* disconnect = state->Get<DisconnectState>()) {
            disconnect->OnDisconnected.Add([this] { OnDisconnected.Raise(); }).Forever();
        }
    }
}

void ConnectionSession::GiveUpToken() {
    SceneObject* const current = GetCurrentState();
    if (auto* const token = current ? current->Get<TokenState>() : nullptr) token->GiveUp();
}

Routine<> ConnectionSession::DoStartConnect(Delegate<void(bool)> callback) {
    SceneObject* const start = GetStartState();
    auto* const begin = start ? start->Get<StartState>() : nullptr;
    if (!begin) co_return callback(false);
    begin->StartConnect();
    for (;;) {
        // A frame passes before the first look, so a start state seen after it means that the run
        // came back.
        co_await NextFrame();
        const SceneObject* const current = GetCurrentState();
        if (current->Get<ConnectedState>()) co_return callback(true);
        if (current->Get<DisconnectState>() || current->Get<StartState>()) co_return callback(false);
    }
}

}
