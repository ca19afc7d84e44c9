/*
 * Connects to the chat server from a task that first waits for the agent to be idle. Connect()
 * also subscribes Disconnect() to the game's disconnect event.
 */
#include "features/chat/engines/GodOfChat.h"

#include "network/SystemEvents.h"
#include "network/tcp/ChatConnectAgent.h"
#include "network/tcp/ServerConnection.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"

namespace World {

using namespace Platform;

namespace {

Network::ChatConnectAgent& Agent() { return Need(Network::ChatConnectAgent::Get()); }

// Trying again after a failure is the agent's own business.
Routine<> ConnectWhenIdle() {
    co_await Until([] { return !Agent().IsConnectingWork(); });
    // The work waited for may have ended in a connection; then there is nothing to start.
    if (!Agent().IsConnected()) Agent().StartConnect({});
}

}

void GodOfChat::Connect() {
    _gameDisconnected = App::SystemEvents::Get().OnDisconnected.Add(Bind<&GodOfChat::Disconnect>(this));
    _connectTask.Start(ConnectWhenIdle());
}

void GodOfChat::Disconnect() {
    Log::Info("GodOfChat.Disconnect");
    // Stopped before the release, so that a task still waiting cannot connect again afterwards.
    _connectTask.Stop();
    if (Network::ChatServer::HasInstance()) Network::ChatServer::Instance().ReleaseClient();
}

}
