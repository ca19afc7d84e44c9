/*
 * Carries messages between a connection's owner and its socket. Going out, any thread appends
 * records to the pool, and the owning thread swaps them out, cuts them into batches, runs each
 * through the stages and frames it into the send buffer. Coming in, frames are cut from the
 * receive buffer and go back through the stages. The socket has to be set before Send or Receive.
 */
#include "network/engine/Transporter.h"

#include <algorithm>
#include <string>
#include <utility>

namespace ixengine::network::channel {

using checkpoint::Compressor;
using checkpoint::Packetize;
using checkpoint::SplitToContract;
using foundation::CircularBuffer;

Transporter::Transporter(const Sizes& sizes, Channel stages)
    : SendBuffer(sizes.SendBufferSize),
      _minimumSizeOfTransmission(static_cast<size_t>(sizes.MinimumSizeOfTransmission)),
      _longestBatch(Compressor::LongestBatch(sizes.SendBufferSize - Packetize::LONGEST_HEADER_SIZE)),
      _longestQueue(static_cast<size_t>(sizes.LongestQueue)),
      _stages(std::move(stages)),
      _receiveBuffer(sizes.RecvBufferSize) {}

bool Transporter::PushMessagePool(const TransactionData& message) {
    const auto size = static_cast<size_t>(message.Payload.GetUsedSize());
    // A record is never split over batches, so message and header together have to fit into the
    // longest one.
    if (size + SplitToContract::HEADER_SIZE > _longestBatch)
        throw Platform::ArgumentError("A message of " + std::to_string(size) +
                                      " bytes is too long to be sent");
    const std::lock_guard hold(_poolLock);
    // Counts the pool alone, not what TakeQueued has already taken out.
    if (_messagePool.Records.size() + size > _longestQueue) return false;
    if (size > 0) SplitToContract::TransferForward(message, _messagePool.Records);
    // An empty message adds no record, but with ForceSend it still ends the batch of those queued
    // before it.
    if (message.ForceSend && !_messagePool.Records.empty())
        _messagePool.ForcedEnds.push_back(_messagePool.Records.size());
    return true;
}

void Transporter::CheckExecuteForward() {
    // A waiting body has already been through the stages, so it is only framed again, and before
    // anything newer, which keeps the order.
    while (_bodyWaits || TakeQueued()) {
        if (!_bodyWaits && !MakeBody()) continue;
        _bodyWaits = !_packetize.TransferForward(_body.Payload, SendBuffer);
        if (_bodyWaits) return;
    }
}

bool Transporter::MakeBody() {
    // Finds the first forced end beyond what is framed: with ends at 40 and 90 and 40 bytes
    // framed, the rest is bytes 40 to 89.
    const auto forced = std::ranges::upper_bound(_queued.ForcedEnds, _framed);
    const size_t end = forced == _queued.ForcedEnds.end() ? _queued.Records.size() : *forced;
    const auto rest = std::span<const uint8_t>(_queued.Records).first(end).subspan(_framed);
    const size_t size = SplitToContract::NextBatch(rest, _minimumSizeOfTransmission, _longestBatch);
    _framed += size;

    CircularBuffer& batch = _body.Payload;
    if (static_cast<size_t>(batch.GetCapacity()) < size) batch = CircularBuffer(static_cast<int32_t>(size));
    batch.Clear();
    batch.Push(rest.first(size));
    return _stages.ExecuteForward(_body);
}

bool Transporter::TakeQueued() {
    if (_framed < _queued.Records.size()) return true;
    _queued.Records.clear();
    _queued.ForcedEnds.clear();
    _framed = 0;
    // A rush leaves no memory behind.
    if (_queued.Records.capacity() > static_cast<size_t>(SendBuffer.GetCapacity())) _queued = {};
    const std::lock_guard hold(_poolLock);
    // Hands the emptied vectors to the pool for reuse and holds the lock no longer than the swap
    // takes.
    std::swap(_queued, _messagePool);
    return !_queued.Records.empty();
}

void Transporter::Send(int64_t now) {
    CheckExecuteForward();
    if (const int32_t offered = SendBuffer.GetUsedSize()) {
        LastSendTime = now;
        Socket->Send(SendBuffer);
        TotalSendSize += offered - SendBuffer.GetUsedSize();
    }
    // Asked for only while something is left, since a socket with room would otherwise end every
    // wait at once.
    Socket->AwaitWrite(SendBuffer.GetUsedSize() > 0 || _bodyWaits);
}

bool Transporter::Receive(std::vector<CircularBuffer>& batches,
                          const std::function<void(std::exception_ptr)>& onUnusable) {
    const int32_t before = _receiveBuffer.GetUsedSize();
    const bool isOpen = Socket->Receive(_receiveBuffer);
    TotalReceiveSize += _receiveBuffer.GetUsedSize() - before;
    // One read may bring several frames or part of one. Those already complete are delivered even
    // when the peer has closed, as isOpen is answered only after them.
    for (;;) {
        TransactionData body(0, CircularBuffer(0));
        if (!_packetize.TransferBackward(_receiveBuffer, body.Payload)) return isOpen;
        try {
            if (_stages.ExecuteBackward(body)) batches.push_back(std::move(body.Payload));
        } catch (...) {
            if (!onUnusable) throw;
            onUnusable(std::current_exception());
        }
    }
}

}
