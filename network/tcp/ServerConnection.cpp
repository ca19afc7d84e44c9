/*
 * Runs the link to the game or chat server from connecting to release. Connect drops the former
 * link, makes a new client, attaches the contracts and leaves a waiting routine to report success;
 * Update then watches for silence. Both servers share this path and differ in task id, contracts
 * and what they raise.
 */
#include "network/tcp/ServerConnection.h"

#include "foundation/Reset.h"
#include "network/SystemEvents.h"
#include "network/engine/NetworkService.h"
#include "network/tcp/Family.h"
#include "network/tcp/TovanelNetworkService.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"

namespace Network {

using namespace Platform;

void ServerConnection::Connect(Delegate<void(bool)> response) {
    // Without an address the answer is false at once and the former link stays untouched.
    if (!IpAddress) return response(false);
    ReleaseClient();
    try {
        const auto service = TovanelNetworkService::CreateClient(_taskId, *this);
        _client = service->Connect(*IpAddress);
        // Captures only a bool, so the handler never reaches back into this connection.
        _client->onException += [chat = _taskId == TovanelNetworkService::TASK_ID_CHAT_NETWORK_SERVICE](
                                    const std::exception_ptr& error) {
            Log::Exception(error,
                           chat ? "The connection to the chat server" : "The connection to the game server");
        };
        _contracts.AddContractsTo(*_client);
        _toldOfSilence = false;
        _waiting.Start(WaitUntilConnected(response));
    } catch (...) {
        Log::Error("Exception : " + Describe(std::current_exception()));
        _waiting.Stop();
        response(false);
    }
}

// The caller hears first, then OnEstablished runs. There is no time limit: stopping _waiting is
// what ends a fruitless wait.
Routine<> ServerConnection::WaitUntilConnected(Delegate<void(bool)> response) {
    co_await Until([this] { return IsEstablished(); });
    response(true);
    OnEstablished();
}

bool ServerConnection::IsEstablished() const { return _client && _client->IsEstablished(); }
bool ServerConnection::IsConnect() const { return IsEstablished() && !_client->IsTimeoutCommunication(); }

ConnectionStatus ServerConnection::Update() {
    // The exchange runs only for a client that has timed out. The first such frame gets false and
    // goes on; later ones get true and return Established, which here means nothing new to tell.
    // Connect rearms it.
    if (!_client || !_client->IsTimeoutCommunication() || std::exchange(_toldOfSilence, true)) {
        return ConnectionStatus::Established;
    }
    _contracts.ClearProtocolListener();
    OnSilent();
    return ConnectionStatus::Disconnected;
}

void ServerConnection::ReleaseClient() {
    // The wait stops first so it cannot report a link being dropped. _client is emptied before
    // Terminate, so IsReleased already holds during it.
    _waiting.Stop();
    if (const auto client = std::exchange(_client, nullptr)) {
        client->onException.Clear();
        client->Terminate();
    }
    TovanelNetworkService::ReleaseClient(_taskId);
    _contracts.ClearProtocolListener();
}

namespace {

std::unique_ptr<GameServer> s_game;
std::unique_ptr<ChatServer> s_chat;

const Foundation::OnReset s_resetServers([] {
    if (s_game) s_game->ReleaseClient();
    if (s_chat) s_chat->ReleaseClient();
    s_game.reset();
    s_chat.reset();
});

}

// GameContractBuilder is the first base, so it is already built when *this is handed on as the
// contracts.
GameServer::GameServer() : ServerConnection(TovanelNetworkService::TASK_ID_GAME_NETWORK_SERVICE, *this) {}
GameServer& GameServer::Instance() {
    if (!s_game) s_game.reset(new GameServer);
    return *s_game;
}
bool GameServer::HasInstance() { return bool(s_game); }

void GameServer::OnEstablished() { App::SystemEvents::Get().OnConnected.RaiseSafely(); }
void GameServer::OnSilent() { App::SystemEvents::Get().OnDisconnected.RaiseSafely(); }

ChatServer::ChatServer() : ServerConnection(TovanelNetworkService::TASK_ID_CHAT_NETWORK_SERVICE, *this) {}
ChatServer& ChatServer::Instance() {
    if (!s_chat) s_chat.reset(new ChatServer);
    return *s_chat;
}
bool ChatServer::HasInstance() { return bool(s_chat); }

}
