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
      _minimumSizeOfTransmission(static_cast<size_t>(sizes.MinimumSizeOfTransmission)),
      _longestBatch(Compressor::LongestBatch(sizes.SendBufferSize - Packetize::LONGEST_HEADER_SIZE)),
      _receiveBuffer(sizes.RecvBufferSize) {}

void Transporter::PushMessagePool(const TransactionData& message) {
    const auto size = static_cast<size_t>(message.Payload.GetUsedSize());
    if (size + SplitToContract::HEADER_SIZE > _longestBatch)
        throw Platform::ArgumentError("A message of " + std::to_string(size) +
                                      " bytes is too long to be sent");
    if (size == 0) return;
    const std::lock_guard hold(_poolLock);
    SplitToContract::TransferForward(message, _messagePool);
}

void Transporter::CheckExecuteForward() {
    while (TakeQueued()) {
        const auto rest = std::span<const uint8_t>(_queued).subspan(_framed);
        const size_t size = SplitToContract::NextBatch(rest, _minimumSizeOfTransmission, _longestBatch);
        Compressor::TransferForward(rest.first(size), _body);
        if (!_packetize.TransferForward(_body, SendBuffer)) return;
        _framed += size;
    }
}

bool Transporter::TakeQueued() {
    if (_framed < _queued.size()) return true;
    _queued.clear();
    _framed = 0;
    // A rush leaves no memory behind.
    if (_queued.capacity() > static_cast<size_t>(SendBuffer.GetCapacity())) _queued = {};
    const std::lock_guard hold(_poolLock);
    _queued.swap(_messagePool);
    return !_queued.empty();
}

void Transporter::Send() {
    CheckExecuteForward();
    Socket->Send(SendBuffer);
    Socket->AwaitWrite(SendBuffer.GetUsedSize() > 0 || _framed < _queued.size());
}

bool Transporter::Receive(std::vector<CircularBuffer>& batches) {
    const bool isOpen = Socket->Receive(_receiveBuffer);
    CircularBuffer body(0);
    while (_packetize.TransferBackward(_receiveBuffer, body))
        batches.push_back(Compressor::TransferBackward(std::move(body)));
    return isOpen;
}

}
