/*
 * Leads the player from no connection to an authenticated link with the game server. The start
 * state goes through account creation only when no account is remembered on the device; both ways
 * meet at the session token request, followed by connecting and authentication. StartConnect sets
 * this going, and DoStartConnect watches the machine frame by frame until it can answer the
 * callback. OnCreated has to run first, since it builds the machine that the queries about the
 * current state read. Unlike the chat agent, nothing here starts a second attempt after a loss.
 */
#include "network/tcp/ConnectAgent.h"

#include <algorithm>

#include "network/http/AccountEndpoints.h"
#include "network/tcp/AgentStates.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/core/Log.h"
#include "platform/system/Preferences.h"

// The way to the game server, state by state.
namespace Game::State {

using namespace Network;
using namespace Platform;

namespace {

ConnectAgent& Agent() { return Need(ConnectAgent::Get()); }

}

class NoConnection : public StartState {
  public:
    StateLink toCreateAccountRequestState, toCreateSessionTokenRequestState;
    FIELDS(toCreateAccountRequestState, toCreateSessionTokenRequestState);

    void StartConnect() override {
        Log::Info("Start Connection");
        // On a fresh device the key is missing and the walk is account, token, connect; once
        // SetAccountExists(true) has run, it begins at the token.
        Follow(Agent().IsAccountExists() ? toCreateSessionTokenRequestState : toCreateAccountRequestState,
               Now);
    }
};

class RequestCreateStartupAccount : public TokenState {
  public:
    void OnEnter() override {
        StartupAccountCreateRequest({Agent().LinkSessionToken()})
            .Send(InThisVisit(Bind<&RequestCreateStartupAccount::OnResponse>(this)));
    }

  private:
    void OnResponse(const StartupAccountCreateResponse& response) {
        const ResponseResult result = response.GetResult();
        if (result == ResponseResult::MaintenanceMode) return Follow(maintenanceState);
        const auto error = response.ErrorCode();
        // An account that exists already is as good as a new one: the flag is set again and the
        // walk goes on, which mends a device whose preferences were lost.
        const bool existed = error == StartupAccountCreate::Error::AlreadyCreatedAccount;
        if (result != ResponseResult::Succeed && !existed) {
            Log::Error(ReasonOf(response) + " : アカウント作成に失敗しました。");
            return Follow(failedState);
        }
        // existed is true only when error holds that value, so *error can be read here.
        if (existed) Log::Warning(NameOf(*error) + " : アカウントは既に有りました。");
        Agent().SetAccountExists(true);
        Follow(successState);
    }
};

class RequestCreateSessionToken : public TokenState {
  public:
    void OnEnter() override {
        LoginSessionTokenCreateRequest({Agent().LinkSessionToken()})
            .Send(InThisVisit(Bind<&RequestCreateSessionToken::OnResponse>(this)));
    }

  private:
    void OnResponse(const LoginSessionTokenCreateResponse& response) {
        const ResponseResult result = response.GetResult();
        if (result == ResponseResult::MaintenanceMode) return Follow(maintenanceState);
        if (result == ResponseResult::Succeed && response.Data &&
            SetHostIp(GameServer::Instance(), response.Data->Proxy)) {
            // Kept before the state changes, because the authentication state reads it from the
            // agent.
            Agent().SetSessionToken(response.Data->SessionToken);
            return Follow(successState);
        }
        // Forgetting the account sends the next StartConnect through account creation; this run
        // still ends as failed.
        if (response.ErrorCode() == LoginSessionTokenCreate::Error::AccountNotFound)
            Agent().SetAccountExists(false);
        Log::Error(ReasonOf(response) + "。接続に失敗しました。");
        Follow(failedState);
    }
};

class ConnectToGameServer : public ConnectState {
    const char* Aim() const override { return "Connect To GameServer"; }
};

class RequestGameServerAuthentication : public AuthenticationState {
  public:
    void OnEnter() override {
        AuthenticationState::OnEnter();
        GameServer::Instance().SessionProtocol().SendAuthenticationRequest(
            Agent().SessionToken(), WhileAlive(*this, [this](Types::AuthenticationResultCode result,
                                                             const std::string&) { OnAnswer(result); }));
    }

  private:
    const char* Aim() const override { return "Receive GameServer Authentication"; }
};

using Connected = ConnectedState;
using Disconnect = DisconnectState;
using ServerMaintenance = MaintenanceState;

}

namespace Network {

using namespace Platform;

ServerConnection& ConnectAgent::Server() const { return GameServer::Instance(); }

SceneObject& ConnectAgent::BuildStates() {
    namespace State = Game::State;
    SceneObject* const object = Create("States", &Object());
    // Switched on again only when the exits below are set, so no state runs half linked.
    object->SetActive(false);
    object->Add<StateMachine>();

    auto& none = AddState<State::NoConnection>(*object, "NoConnection");
    auto& account = AddState<State::RequestCreateStartupAccount>(*object, "CreateAccount");
    auto& token = AddState<State::RequestCreateSessionToken>(*object, "CreateSessionToken");
    auto& connect = AddState<State::ConnectToGameServer>(*object, "Connect");
    auto& authentication = AddState<State::RequestGameServerAuthentication>(*object, "Authentication");
    auto& connected = AddState<State::Connected>(*object, "Connected");
    auto& disconnect = AddState<State::Disconnect>(*object, "Disconnect");
    auto& maintenance = AddState<State::ServerMaintenance>(*object, "Maintenance");

    // The account state isn't among these, so its exits are set by hand below.
    ConnectingStates{none, token, connect, authentication, connected, disconnect, maintenance}.Link();
    none.toCreateAccountRequestState = &account.Object();
    none.toCreateSessionTokenRequestState = account.successState = &token.Object();
    // Copied from the token state, so only after Link has filled that one's exits.
    account.failedState = token.failedState;
    account.maintenanceState = token.maintenanceState;
    disconnect.pause = 1.0f / 30;
    // Back to the start without passing the disconnected state, unlike the chat agent;
    // DoStartConnect then answers false on seeing the start state.
    maintenance.nextState = &none.Object();

    object->SetActive(true);
    return *object;
}

void ConnectAgent::OnCreated() {
    EngineSingleton::OnCreated();
    SceneObject& states = BuildStates();
    FollowStates(states);
    MakePersistent();
    // Picked by component and not by name, so a further token or timed state counts as connecting
    // without a change here.
    for (SceneObject* state : states.Get<StateMachine>()->States()) {
        if (state->Get<TokenState>() || state->Get<TimedState>())
            _connectingStates.push_back(state->InstanceId());
    }
}

bool ConnectAgent::IsConnecting() const {
    const SceneObject* const current = GetCurrentState();
    return current && std::ranges::find(_connectingStates, current->InstanceId()) != _connectingStates.end();
}

bool ConnectAgent::IsNoConnectionState() const {
    const SceneObject* const current = GetCurrentState();
    return current && current->Get<StartState>();
}

// Only the key's presence counts, not its value, which is why SetAccountExists removes it instead
// of writing 0.
bool ConnectAgent::IsAccountExists() const { return Preferences::Has(AccountExistsKey); }

void ConnectAgent::SetAccountExists(bool exists) {
    if (exists) {
        Preferences::SetInt(AccountExistsKey, 1);
    } else {
        Preferences::Remove(AccountExistsKey);
    }
    Preferences::Save();
}

Routine<> ConnectAgent::StartConnect(Delegate<void(bool)> connectionResultCallback) {
    if (IsConnecting() || IsConnected()) {
        // Two cases in one call: true when connected already, false when another run is still
        // under way, whose own callback gets its result.
        connectionResultCallback(IsConnected());
    } else {
        co_await DoStartConnect(connectionResultCallback);
    }
}

void ConnectAgent::Disconnect() {
    // A run that still waits for its token has no link to release, so it is given up separately.
    GiveUpToken();
    if (GameServer::HasInstance()) GameServer::Instance().ReleaseClient();
}

}
