/*
 * Listens on a local port and carries messages between the games connected there and the callbacks
 * of its owner. One Pass waits for events, accepts newcomers, reads and answers every client,
 * flushes what is queued for them and finally drops those that are over. Passes are made by the
 * program's loop until Start hands them to a thread of the peer's own. System messages such as
 * pings are answered here; the others go to OnMessage.
 */
#include "server/GamePeer.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <iterator>
#include <netinet/tcp.h>
#include <string>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>
#include <utility>

#include "network/engine/Checkpoints.h"
#include "network/engine/SystemContract.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"

namespace Server {

using ixengine::foundation::IPEndPoint;
using ixengine::foundation::TcpSocket;
using ixengine::network::channel::checkpoint::SplitToContract;
using System = ixengine::network::connection::ClientSystemContract;

namespace {

// Peers whose passes the loop makes. Start takes a peer off, so that two threads never pass the
// same one.
std::vector<GamePeer*> s_peersByHand;

const Platform::Loop::Turn s_passPeers(Platform::Stage::ByHand, [] {
    for (GamePeer* server : s_peersByHand) server->Pass();
});

GamePeer::CircularBuffer SystemCall(uint32_t function) {
    GamePeer::CircularBuffer call(32);
    call.Push(function);
    return call;
}

}

void GamePeer::Client::Send(uint32_t contractId, CircularBuffer payload) {
    // A game that has stopped reading long ago gets no stream with holes in it.
    if (!_transporter.PushMessagePool({contractId, std::move(payload)})) HangUp();
    _hasNews = true;
}

void GamePeer::Client::Terminate() { Send(System::ContractId, SystemCall(System::FUNCTION_ID_Terminate)); }

void GamePeer::Client::SendRaw(std::span<const uint8_t> bytes) {
    _transporter.CheckExecuteForward();
    _transporter.SendBuffer.Push(bytes);
}

// A silent client is sent nothing, and a slow one gets a single byte a flush, then waits for the
// socket to be writable again.
void GamePeer::Client::Flush() {
    _hasNews = false;
    if (IsSilent) return _transporter.Socket->AwaitWrite(false);
    if (!IsSlow) return _transporter.Send();
    _transporter.CheckExecuteForward();
    if (_transporter.SendBuffer.GetUsedSize() == 0) return;
    CircularBuffer byte(1);
    _transporter.SendBuffer.PopNotLength(byte, 1);
    _transporter.Socket->Send(byte);
    _transporter.Socket->AwaitWrite(true);
}

GamePeer::GamePeer(uint16_t port) {
    const int handle = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    _listener = std::make_unique<TcpSocket>(_observer, handle);
    const int on = 1;
    // Lets the port be bound again while connections of an earlier run are still winding down.
    setsockopt(handle, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    if (bind(handle, reinterpret_cast<const sockaddr*>(&address), sizeof address) < 0 ||
        listen(handle, SOMAXCONN) < 0)
        throw std::system_error(errno, std::generic_category(), "Listening on port " + std::to_string(port));
    s_peersByHand.push_back(this);
}

GamePeer::~GamePeer() {
    std::erase(s_peersByHand, this);
    if (!_thread.joinable()) return;
    _thread.request_stop();
    // The thread may be in the middle of a wait of up to a second; waking it lets it see the stop
    // request at once.
    _observer.Wake();
    _thread.join();
}

void GamePeer::Start() {
    std::erase(s_peersByHand, this);
    _thread = std::jthread([this](const std::stop_token& stop) {
        while (!stop.stop_requested()) Pass(1000);
    });
}

// Asks the socket itself, so a peer made with port 0 reports the port the system chose.
IPEndPoint GamePeer::EndPoint() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(_listener->GetSocket(), reinterpret_cast<sockaddr*>(&address), &size);
    return {"127.0.0.1", ntohs(address.sin_port)};
}

void GamePeer::Pass(int longestWait) {
    _observer.Wait(longestWait);
    if (_listener->Happened(TcpSocket::HAPPENED_EVENT_READ)) Accept();
    for (const auto& client : _clients) Serve(*client);

    const auto gone = std::ranges::partition(_clients, [](const auto& client) { return !client->_isOver; });
    // Moved out before the erasing, so OnGone gets a client that still lives but is no longer
    // listed.
    const std::vector<std::unique_ptr<Client>> left(std::move_iterator(gone.begin()),
                                                    std::move_iterator(gone.end()));
    _clients.erase(gone.begin(), gone.end());
    for (const auto& client : left) {
        if (OnGone) OnGone(*client);
    }
}

bool GamePeer::AddTo(std::vector<pollfd>& polled) const {
    _observer.AddTo(polled);
    // A client served early in a pass can be sent something by a later one. That waits for the
    // next flush, and until then the answer here is false.
    return std::ranges::none_of(_clients, [](const auto& client) { return client->_hasNews; });
}

void GamePeer::Accept() {
    _listener->ResetEvent();
    // Takes all who are waiting and ends when accept4 fails, so the listener must not block.
    for (int handle; (handle = accept4(_listener->GetSocket(), nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        Client& client = *_clients.emplace_back(std::make_unique<Client>());
        client._transporter.Socket = std::make_unique<TcpSocket>(_observer, handle);
        // Queued before OnConnected, so it precedes whatever that sends.
        client.Send(System::ContractId, SystemCall(System::FUNCTION_ID_CompletePreparation));
        if (OnConnected) OnConnected(client);
    }
}

void GamePeer::Serve(Client& client) {
    TcpSocket& socket = *client._transporter.Socket;
    try {
        std::vector<CircularBuffer> batches;
        // What arrived before the connection ended is still answered below.
        if (socket.Happened(TcpSocket::HAPPENED_EVENT_READ) && !client._transporter.Receive(batches))
            client._isOver = true;
        TransactionData message(0, CircularBuffer(0));
        for (CircularBuffer& batch : batches) {
            while (SplitToContract::TransferBackward(batch, message)) Answer(client, message);
        }
    } catch (...) {
        // A failure ends this client alone; the others are served on.
        Platform::Log::Exception(std::current_exception(), "Serving a game");
        client._isOver = true;
    }
    const int on = 1;
    // Linux does not keep this setting for good, so it is renewed on every pass.
    setsockopt(socket.GetSocket(), IPPROTO_TCP, TCP_QUICKACK, &on, sizeof on);
    socket.ResetEvent();
    // Also done for a client that is over, so its last answers get a chance to leave.
    client.Flush();
}

void GamePeer::Answer(Client& client, TransactionData& message) {
    if (message.ContractId != System::ContractId) {
        if (OnMessage) OnMessage(client, message);
        return;
    }
    uint32_t function;
    message.Payload.Pop(function);
    if (function == System::FUNCTION_ID_Terminate) client.HasSaidGoodbye = client._isOver = true;
    if (function != System::FUNCTION_ID_Ping) return;
    int64_t requestId;
    uint32_t clientTime;
    message.Payload.Pop(requestId);
    message.Payload.Pop(clientTime);
    CircularBuffer answer = SystemCall(System::FUNCTION_ID_Ping_Response);
    answer.Push(requestId);
    answer.Push(clientTime);
    // Cut to 32 bits, so it starts again from zero after about 49.7 days.
    answer.Push(static_cast<uint32_t>(Platform::Clock::RealMilliseconds()));
    client.Send(System::ContractId, std::move(answer));
}

}
