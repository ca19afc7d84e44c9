#pragma once

#include <optional>
#include <string>
#include <utility>

#include "network/records/Channels.h"
#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/states/StateMachine.h"

// What both connection agents and their states share.
namespace Network {

class ConnectionSession;
class ServerConnection;
struct IResponse;

// The session of the agent whose state this is.
ConnectionSession& SessionOf(const Platform::StateBehaviour& state);

// Where a run begins, and where one that failed ends.
class StartState : public Platform::StateBehaviour {
  public:
    virtual void StartConnect() = 0;
};

// A state that a step of connecting must leave in time.
class TimedState : public Platform::StateBehaviour {
  public:
    float waitDuration = 0;  // seconds
    Platform::StateLink successState, failedState;
    FIELDS(waitDuration, successState, failedState);

    void OnEnter() override;
    void OnUpdate() override;

  protected:
    void Finish(bool success, const std::string& error);
    // The end of "Timeout : Failed To ".
    virtual const char* Aim() const = 0;

  private:
    double _waitTime = 0;
};

class ConnectState : public TimedState {
  public:
    void OnEnter() override;
};

class AuthenticationState : public TimedState {
  protected:
    void OnAnswer(Types::AuthenticationResultCode result);
};

// An HTTP call that leads on, back, or to the maintenance state.
class TokenState : public Platform::StateBehaviour {
  public:
    Platform::StateLink successState, failedState, maintenanceState;
    FIELDS(successState, failedState, maintenanceState);

    // The session has ended, and what the call brings is for nobody.
    void GiveUp() { Follow(failedState, Now); }

  protected:
    // For the answer to this visit's call. It must not be taken for that of the next visit.
    template <class Callback>
    auto InThisVisit(Callback callback) {
        return Platform::WhileAlive(_visit.emplace(), std::move(callback));
    }
    // The error's name where the server gave one, else how the call ended.
    template <class Response>
    static std::string ReasonOf(const Response& response) {
        if (response.Succeeded()) return "The answer has no usable address";
        const auto error = response.ErrorCode();
        return error ? Platform::NameOf(*error) : Platform::NameOf(response.GetResult());
    }
    // Takes the address to connect to. False for one that is none.
    template <class Address>
    static bool SetHostIp(ServerConnection& server, const Address& address) {
        return address && SetHostIp(server, address->Ip, address->Port);
    }
    static bool SetHostIp(ServerConnection& server, const std::string& ip, int64_t port);

  private:
    struct Visit : Platform::Alive {};
    std::optional<Visit> _visit;
};

// The link is up until it no longer is.
class ConnectedState : public Platform::StateBehaviour {
  public:
    Platform::StateLink disconnectState;
    FIELDS(disconnectState);
    Platform::Event<> OnConnected;

    void OnEnter() override;
    void OnUpdate() override;
};

class DisconnectState : public Platform::StateBehaviour {
  public:
    float pause = 0;  // seconds
    Platform::StateLink nextState;
    FIELDS(pause, nextState);
    Platform::Event<> OnDisconnected;

    void OnEnter() override;

  private:
    Platform::Routine<> GoOn();
};

class MaintenanceState : public Platform::StateBehaviour {
  public:
    Platform::StateLink nextState;
    FIELDS(nextState);

    void OnEnter() override;

  private:
    Platform::Routine<> GoOn();
};

// The states that a run passes on its way, in their order. Every failure ends in the disconnected one: it
// alone lets the link go.
struct ConnectingStates {
    StartState& Start;
    TokenState& Token;
    ConnectState& Connect;
    AuthenticationState& Authentication;
    ConnectedState& Connected;
    DisconnectState& Disconnect;
    MaintenanceState& Maintenance;

    // From the token on; where a run starts and maintenance leads to is the agent's own.
    void Link() const;
};

// The moment as a connection's number, which is never 0.
int64_t NewConnectionId();

// A state of a machine that code puts together.
template <class Behaviour>
Behaviour& AddState(Platform::SceneObject& machine, const char* name) {
    return *Platform::Create(name, &machine)->Add<Behaviour>();
}

}
