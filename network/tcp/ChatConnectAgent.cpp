/*
 * Leads the chat link from nothing to an authenticated one: a session token and a host come over
 * HTTP, then the connection is made and the token is shown to the server. Each step is a state
 * object on one machine, which OnCreated builds once; the states keep the session token in the
 * agent and reach it through Agent(). When the disconnected state reports a loss, the agent waits
 * for the game server's link and starts the same walk again, as long as _isWanted is set.
 * EndSession lowers that flag.
 */
#include "network/tcp/ChatConnectAgent.h"

#include "network/SystemEvents.h"
#include "network/http/AccountEndpoints.h"
#include "network/tcp/AgentStates.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"

// The way to the chat server, state by state.
namespace Chat::State {

using namespace Network;
using namespace Platform;

namespace {

ChatConnectAgent& Agent() { return Need(ChatConnectAgent::Get()); }

}

class NoConnection : public StartState {
  public:
    StateLink nextState;
    FIELDS(nextState);

    void StartConnect() override {
        Log::Info("Start Connection");
        // DoStartConnect looks again one frame later and takes a start state for failure, so the
        // machine must have left this one by then.
        Follow(nextState, Now);
    }
};

class RequestCreateChatSessionToken : public TokenState {
  public:
    void OnEnter() override {
        ChatLoginSessionTokenCreateRequest({Agent().LinkSessionToken()})
            .Send(InThisVisit(Bind<&RequestCreateChatSessionToken::OnResponse>(this)));
    }

  private:
    void OnResponse(const ChatLoginSessionTokenCreateResponse& response) {
        const ResponseResult result = response.GetResult();
        if (result == ResponseResult::MaintenanceMode) return Follow(maintenanceState);
        // The host is set last and only when there is data; if SetHostIp refuses it, the run fails
        // although the request succeeded, and the old session token stays.
        if (result == ResponseResult::Succeed && response.Data &&
            SetHostIp(ChatServer::Instance(), response.Data->ChatServer)) {
            Agent().SetSessionToken(response.Data->SessionToken);
            return Follow(successState);
        }
        Log::Error(ReasonOf(response) + "。接続に失敗しました。");
        Follow(failedState);
    }
};

class ConnectToChatServer : public ConnectState {
    const char* Aim() const override { return "Connect To ChatServer"; }
};

class RequestChatServerAuthentication : public AuthenticationState {
  public:
    void OnEnter() override {
        AuthenticationState::OnEnter();
        ChatServer::Instance().ChatSessionProtocol().SendAuthenticationRequest(
            Agent().SessionToken(), WhileAlive(*this, [this](Types::AuthenticationResultCode result, int64_t,
                                                             const std::string&) { OnAnswer(result); }));
    }

  private:
    const char* Aim() const override { return "Receive ChatServer Authentication"; }
};

using Connected = ConnectedState;
using Disconnect = DisconnectState;
using ServerMaintenance = MaintenanceState;

}

namespace Network {

using namespace Platform;

ServerConnection& ChatConnectAgent::Server() const { return ChatServer::Instance(); }

SceneObject& ChatConnectAgent::BuildStates() {
    namespace State = Chat::State;
    SceneObject* const object = Create("States", &Object());
    // Inactive until the links are set, so that the machine doesn't start with states whose exits
    // are still empty.
    object->SetActive(false);
    object->Add<StateMachine>();

    auto& none = AddState<State::NoConnection>(*object, "NoConnection");
    auto& token = AddState<State::RequestCreateChatSessionToken>(*object, "CreateChatSessionToken");
    auto& connect = AddState<State::ConnectToChatServer>(*object, "Connect");
    auto& authentication = AddState<State::RequestChatServerAuthentication>(*object, "Authentication");
    auto& connected = AddState<State::Connected>(*object, "Connected");
    auto& disconnect = AddState<State::Disconnect>(*object, "Disconnect");
    auto& maintenance = AddState<State::ServerMaintenance>(*object, "Maintenance");

    ConnectingStates{none, token, connect, authentication, connected, disconnect, maintenance}.Link();
    none.nextState = &token.Object();
    // Connect waits for the start state, so this pause also holds back the next attempt.
    disconnect.pause = 1;
    // Only the disconnected state tries again.
    maintenance.nextState = &disconnect.Object();

    object->SetActive(true);
    return *object;
}

// Losing the game link only stops _connectTask; _isWanted keeps its value.
void ChatConnectAgent::ListenToTheGameConnection() {
    _gameDisconnected =
        App::SystemEvents::Get().OnDisconnected.Add(Bind<&ChatConnectAgent::OnGameDisconnected>(this));
}

void ChatConnectAgent::OnCreated() {
    EngineSingleton::OnCreated();
    ListenToTheGameConnection();
    FollowStates(BuildStates());
    OnDisconnected.Add(Bind<&ChatConnectAgent::OnStateDisconnected>(this)).Forever();
    MakePersistent();
}

void ChatConnectAgent::StartConnect(Delegate<void(bool)> connectionResultCallback) {
    if (IsConnectingWork() || IsConnected()) return connectionResultCallback(false);
    // Raised before the run begins, so a loss during the very first attempt leads to Reconnect
    // too.
    _isWanted = true;
    _connectTask.Start(*this, Connect(std::move(connectionResultCallback)));
}

Routine<> ChatConnectAgent::Connect(Delegate<void(bool)> callback) {
    // The machine may still be on its way back from a link that was lost.
    co_await Until([this] { return GetCurrentState() == GetStartState(); });
    // DoStartConnect doesn't check that the machine stands in its start state; the wait above sees
    // to that.
    co_await DoStartConnect(callback);
}

void ChatConnectAgent::EndSession() {
    // Lowered first, so that a disconnection raised by the steps below finds the flag down and
    // starts no Reconnect.
    _isWanted = false;
    _reconnection.Stop();
    _connectTask.Stop();
    GiveUpToken();
    if (ChatServer::HasInstance()) ChatServer::Instance().ReleaseClient();
    SetConnectionId(0);
}

Routine<> ChatConnectAgent::Reconnect() {
    co_await Until([] { return GameServer::HasInstance() && GameServer::Instance().IsConnect(); });
    co_await Seconds(1);
    // StartConnect only fills _connectTask and returns, so _reconnection doesn't wait for the
    // attempt to end.
    StartConnect(WhileAlive(*this, [this](bool success) {
        if (success) OnReconnected.Raise();
    }));
}

}
