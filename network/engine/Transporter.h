#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "network/engine/Checkpoints.h"
#include "network/engine/CircularBuffer.h"
#include "network/engine/TcpSocket.h"
#include "network/engine/TransactionData.h"

namespace ixengine::network::channel {

// One end of a connection, the same at either: messages leave in batches, batches arrive. It belongs to one
// thread, but for PushMessagePool.
class Transporter {
  public:
    struct Sizes {
        int32_t SendBufferSize = 1048576;
        int32_t RecvBufferSize = 1048576;
        // A batch that has reached this size leaves, any other at the end of the pass.
        int32_t MinimumSizeOfTransmission = 1024;
    };

    explicit Transporter(const Sizes& sizes);

    // Queues a message. Throws where it is longer than any frame may be. For any thread.
    void PushMessagePool(const TransactionData& message);

    // Frames what is queued into the send buffer. What finds no room there stays queued.
    void CheckExecuteForward();
    // The same, then offers the send buffer to the socket.
    void Send();

    // Reads once and adds the batches that are complete. False when the peer has closed or the link is
    // broken; throws where the rest can't be read.
    bool Receive(std::vector<foundation::CircularBuffer>& batches);

    std::unique_ptr<foundation::TcpSocket> Socket;
    foundation::CircularBuffer SendBuffer;

  private:
    bool TakeQueued();

    const size_t _minimumSizeOfTransmission;
    const size_t _longestBatch;
    checkpoint::Packetize _packetize;
    foundation::CircularBuffer _receiveBuffer;
    foundation::CircularBuffer _body{0};

    // Records, one behind the other.
    std::mutex _poolLock;
    std::vector<uint8_t> _messagePool;
    // Taken out of the pool, and how much of it is in frames.
    std::vector<uint8_t> _queued;
    size_t _framed = 0;
};

}
