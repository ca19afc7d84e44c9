/*
 * Drives a TCP connection from state to state, with a time limit on connecting and authenticating.
 * The states share the ConnectionSession found by SessionOf and act on its server. Success leads
 * from token through connect and authentication to connected; failure leads to DisconnectState,
 * which releases the client, pauses and goes back to the start. Link must have set these ways
 * before a run begins.
 */
#include "network/tcp/AgentStates.h"

#include "network/tcp/ConnectionSession.h"
#include "network/tcp/ServerConnection.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/frame/Clock.h"

namespace Network {

using namespace Platform;

// The machine's object must have a parent, and that parent must hold the ConnectionSession.
ConnectionSession& SessionOf(const StateBehaviour& state) {
    return Need(state.Machine().Object().Parent()->Get<ConnectionSession>());
}

// Keeps a deadline, not a countdown: entered at 100 with a waitDuration of 15, it gives up at the
// first update after 115. An override must call this, or the deadline of an earlier visit stays.
void TimedState::OnEnter() { _waitTime = Clock::GameTime() + waitDuration; }

void TimedState::OnUpdate() {
    // The session has ended meanwhile, and the next one is not to wait for this.
    if (SessionOf(*this).Server().IsReleased()) return Follow(failedState, Now);
    if (_waitTime >= Clock::GameTime()) return;
    Log::Error(std::string("Timeout : Failed To ") + Aim());
    Follow(failedState, Now);
}

void TimedState::Finish(bool success, const std::string& error) {
    if (!success) Log::Error(error);
    Follow(success ? successState : failedState);
}

void ConnectState::OnEnter() {
    TimedState::OnEnter();
    SessionOf(*this).Server().Connect(
        WhileAlive(*this, [this](bool success) { Finish(success, std::string("Failed To ") + Aim()); }));
}

void AuthenticationState::OnAnswer(Types::AuthenticationResultCode result) {
    Finish(result == Types::AuthenticationResultCode::Success,
           std::string("Failed To ") + Aim() + " : " + NameOf(result));
}

// When the address can't be parsed, the server keeps the one it had.
bool TokenState::SetHostIp(ServerConnection& server, const std::string& ip, int64_t port) {
    const auto address = ixengine::foundation::IPEndPoint::Parse(ip, port);
    if (address) server.SetHostIp(*address);
    return bool(address);
}

void ConnectedState::OnEnter() {
    // Set before the event, so that listeners already find the new id in the session.
    SessionOf(*this).SetConnectionId(NewConnectionId());
    OnConnected.Raise();
}

void ConnectedState::OnUpdate() {
    if (!SessionOf(*this).Server().IsConnect()) Follow(disconnectState);
}

void DisconnectState::OnEnter() {
    // A link that the game has let go itself is no trouble.
    (SessionOf(*this).Server().IsReleased() ? Log::Info : Log::Error)("Disconnect");
    SessionOf(*this).SetConnectionId(0);
    // Has to come after the log line above, which asks whether the client had been released
    // before.
    SessionOf(*this).Server().ReleaseClient();
    // First, so that a listener that fails keeps nobody here.
    Start(GoOn());
    OnDisconnected.Raise();
}

Routine<> DisconnectState::GoOn() {
    co_await Seconds(pause);
    Follow(nextState);
}

void MaintenanceState::OnEnter() {
    Log::Error("ServerMaintenance");
    Start(GoOn());
}

Routine<> MaintenanceState::GoOn() {
    co_await Seconds(1);
    Follow(nextState);
}

// Const although it changes the states, since the members are references. It leaves
// Disconnect.pause alone, which stays 0 unless set elsewhere.
void ConnectingStates::Link() const {
    Token.successState = &Connect.Object();
    Token.maintenanceState = &Maintenance.Object();
    Connect.successState = &Authentication.Object();
    Authentication.successState = &Connected.Object();
    Token.failedState = Connect.failedState = Authentication.failedState = Connected.disconnectState =
        &Disconnect.Object();
    Disconnect.nextState = &Start.Object();
    Connect.waitDuration = 15;  // longer than the engine tries
    Authentication.waitDuration = 10;
}

int64_t NewConnectionId() {
    return Clock::ToTicks(Clock::FromCalendar(Clock::LocalTime(Clock::UtcMilliseconds())));
}

}
