#pragma once

#include <atomic>
#include <cstdint>
#include <exception>
#include <functional>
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
        // So much may wait for a peer that doesn't read.
        int32_t LongestQueue = 16 << 20;
    };

    explicit Transporter(const Sizes& sizes, Channel stages = DefaultChannelFactory().CreateTransporter());

    // Queues a message; false where the queue is full. Throws where it is longer than any frame may be. For
    // any thread.
    bool PushMessagePool(const TransactionData& message);

    // Frames what is queued into the send buffer. What finds no room there stays queued.
    void CheckExecuteForward();
    // The same, then offers the send buffer to the socket.
    void Send(int64_t now = 0);

    // Reads once and adds the batches that are complete. False when the peer has closed or the link is
    // broken; throws where the next frame can't be found. So it does for a frame whose body is of no use,
    // unless somebody wants to hear of that: then it goes on behind it.
    bool Receive(std::vector<foundation::CircularBuffer>& batches,
                 const std::function<void(std::exception_ptr)>& onUnusable = nullptr);

    std::unique_ptr<foundation::TcpSocket> Socket;
    foundation::CircularBuffer SendBuffer;
    // Any thread may read these. Bytes through the socket, when it was last offered some, and since when
    // there is silence.
    std::atomic<int64_t> TotalSendSize = 0, TotalReceiveSize = 0, LastSendTime = 0, LastReceiveTime = 0;
    // Bytes that the next pass takes. For any thread. Nothing uses it yet.
    size_t MessagePoolSize() const {
        const std::lock_guard hold(_poolLock);
        return _messagePool.Records.size();
    }

  private:
    // Records, one behind the other, and where a batch has to end among them.
    struct Queue {
        std::vector<uint8_t> Records;
        std::vector<size_t> ForcedEnds;
    };

    bool TakeQueued();
    bool MakeBody();

    const size_t _minimumSizeOfTransmission;
    const size_t _longestBatch, _longestQueue;
    Channel _stages;
    checkpoint::Packetize _packetize;
    foundation::CircularBuffer _receiveBuffer;
    TransactionData _body{0, foundation::CircularBuffer(0)};
    bool _bodyWaits = false;  // for room in the send buffer

    mutable std::mutex _poolLock;
    Queue _messagePool;
    // Taken out of the pool, and how much of it is in bodies.
    Queue _queued;
    size_t _framed = 0;
};

}
