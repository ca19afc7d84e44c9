#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <poll.h>
#include <span>
#include <thread>
#include <vector>

#include "network/engine/CircularBuffer.h"
#include "network/engine/TcpSocket.h"
#include "network/engine/TransactionData.h"
#include "network/engine/Transporter.h"

namespace Server {

// The far end of the game's TCP connections, on loopback: it shakes hands, answers pings and hands every
// other message over.
class GamePeer {
  public:
    using CircularBuffer = ixengine::foundation::CircularBuffer;
    using TransactionData = ixengine::network::channel::TransactionData;

    // A connected game.
    class Client {
      public:
        void Send(uint32_t contractId, CircularBuffer payload);
        // Asks the game to end the connection.
        void Terminate();
        // Ends it without a word.
        void HangUp() { _isOver = _hasNews = true; }
        bool IsOver() const { return _isOver; }
        // Whether the game has asked for the end.
        bool HasSaidGoodbye = false;

        // What a server may do wrong.
        void SendRaw(std::span<const uint8_t> bytes);
        bool IsSilent = false;  // sends nothing, not even answers to pings
        bool IsSlow = false;    // sends one byte in a pass

      private:
        friend class GamePeer;
        void Flush();

        ixengine::network::channel::Transporter _transporter{{}};
        bool _isOver = false;
        bool _hasNews = false;
    };

    // Port 0 takes a free one. Throws when the port is taken.
    explicit GamePeer(uint16_t port = 0);
    ~GamePeer();

    ixengine::foundation::IPEndPoint EndPoint() const;

    // Called where the server runs. A client is gone after OnGone.
    std::function<void(Client&)> OnConnected;
    std::function<void(Client&, TransactionData&)> OnMessage;
    std::function<void(Client&)> OnGone;
    const std::vector<std::unique_ptr<Client>>& Clients() const { return _clients; }

    // Runs on a thread of its own. Without this call, the steps of a loop run by hand carry it.
    void Start();

    // Does what there is to do, after waiting for it at most so many milliseconds.
    void Pass(int longestWait = 0);
    // For whoever waits for other things as well. False when there is something to do at once.
    bool AddTo(std::vector<pollfd>& polled) const;

  private:
    void Accept();
    void Serve(Client& client);
    void Answer(Client& client, TransactionData& message);

    ixengine::foundation::TcpSocketObserver _observer;
    std::unique_ptr<ixengine::foundation::TcpSocket> _listener;
    std::vector<std::unique_ptr<Client>> _clients;
    std::jthread _thread;
};

}
