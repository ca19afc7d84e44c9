#include "network/engine/Transporter.h"

#include <string>
#include <utility>

namespace ixengine::network::channel {

using checkpoint::Compressor;
using checkpoint::Packetize;
using checkpoint::SplitToContract;
using foundation::CircularBuffer;

Transporter::Transporter(const Sizes& sizes)
    : SendBuffer(sizes.SendBufferSize),
      _minimumSizeOfTransmission(sizes.MinimumSizeOfTransmission),
      _longestBatch(Compressor::LongestBatch(sizes.SendBufferSize - Packetize::LONGEST_HEADER_SIZE)),
      _batch(_longestBatch),
      _receiveBuffer(sizes.RecvBufferSize) {}

void Transporter::PushMessagePool(TransactionData message) {
    const int32_t size = message.Payload.GetUsedSize();
    if (size > _longestBatch - SplitToContract::HEADER_SIZE)
        throw Platform::ArgumentError("A message of " + std::to_string(size) +
                                      " bytes is too long to be sent");
    if (size == 0) return;
    const std::lock_guard hold(_poolLock);
    _messagePool.push_back(std::move(message));
}

void Transporter::CheckExecuteForward() {
    while (TakeQueued()) {
        const TransactionData& next = _queued[_framed];
        const int32_t size = _batch.GetUsedSize();
        const bool isFull = size + SplitToContract::HEADER_SIZE + next.Payload.GetUsedSize() > _longestBatch;
        if ((isFull || size >= _minimumSizeOfTransmission) && !FrameBatch()) break;
        SplitToContract::TransferForward(next, _batch);
        ++_framed;
    }
    if (_batch.GetUsedSize() > 0) FrameBatch();
}

void Transporter::Send() {
    CheckExecuteForward();
    Socket->Send(SendBuffer);
    Socket->AwaitWrite(SendBuffer.GetUsedSize() > 0 || _framed < _queued.size());
}

bool Transporter::TakeQueued() {
    if (_framed < _queued.size()) return true;
    _queued.clear();
    _framed = 0;
    const std::lock_guard hold(_poolLock);
    _queued.swap(_messagePool);
    return !_queued.empty();
}

bool Transporter::FrameBatch() {
    if (!_packetize.TransferForward(Compressor::TransferForward(_batch), SendBuffer)) return false;
    _batch.Clear();
    return true;
}

bool Transporter::Receive(std::vector<CircularBuffer>& batches) {
    const bool isOpen = Socket->Receive(_receiveBuffer);
    CircularBuffer body(0);
    while (_packetize.TransferBackward(_receiveBuffer, body))
        batches.push_back(Compressor::TransferBackward(std::move(body)));
    return isOpen;
}

}
