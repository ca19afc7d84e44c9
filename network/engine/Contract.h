#pragma once

#include <cstdint>
#include <memory>

#include "network/engine/CircularBuffer.h"
#include "network/engine/TransactionData.h"
#include "platform/core/Alive.h"
#include "platform/core/Error.h"

namespace ixengine::network {

// What a contract throws where a field can't be read, and where it does not know the function.
struct IProtocolParseFailedException : Platform::Error {
    IProtocolParseFailedException() : Error("") {}
};
struct UnknownProcedureCallException : Platform::Error {
    UnknownProcedureCallException() : Error("") {}
};

}

namespace ixengine::network::connection {

class Connection;

// One end of a protocol family. It can be added to one connection after the other; once it is gone, its
// messages are dropped.
class Contract : public Platform::Alive {
  public:
    // Both ends give the family the same id: the CRC-32 of its name.
    explicit Contract(uint32_t id) : Id(id) {}
    Contract(const Contract&) = delete;
    virtual ~Contract() = default;

    const uint32_t Id;

    // A message has arrived; its payload starts with the function id. On the main thread. What it throws
    // reaches the connection's onException, and the next message comes.
    virtual void ReceiveSendDataMessage(channel::TransactionData& data) = 0;

    // The connection that it was added to last, while that exists.
    std::shared_ptr<Connection> GetConnection() const { return _connection.lock(); }

  protected:
    // Throws before the contract has been added to any connection. Once that is gone the message is dropped.
    void Send(foundation::CircularBuffer payload);

  private:
    friend class Connection;

    std::weak_ptr<Connection> _connection;
    bool _wasAdded = false;
};

}
