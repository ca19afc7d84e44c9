#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "network/engine/CircularBuffer.h"
#include "network/engine/TcpSocket.h"
#include "network/engine/TransactionData.h"
#include "network/engine/Transporter.h"

namespace Server {

// The far end of the game's connections, on loopback: it shakes hands, answers pings and hands every other
// message over. Its owner waits on the observer, which several servers may share, and then calls Pass.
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
        void HangUp() { _isOver = true; }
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
    };

    // Port 0 is any free one.
    explicit GamePeer(ixengine::foundation::TcpSocketObserver& observer, uint16_t port = 0);

    ixengine::foundation::IPEndPoint EndPoint() const;
    // Does what there is to do. A client whose connection has ended is gone when it returns.
    void Pass();
    const std::vector<std::unique_ptr<Client>>& Clients() const { return _clients; }

    std::function<void(Client&)> OnConnected;
    std::function<void(Client&, TransactionData&)> OnMessage;
    std::function<void(Client&)> OnGone;

  private:
    void Accept();
    void Serve(Client& client);
    void Answer(Client& client, TransactionData& message);

    ixengine::foundation::TcpSocketObserver& _observer;
    std::unique_ptr<ixengine::foundation::TcpSocket> _listener;
    std::vector<std::unique_ptr<Client>> _clients;
};

}
