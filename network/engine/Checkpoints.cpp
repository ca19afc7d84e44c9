#include "network/engine/Checkpoints.h"

#include <algorithm>
#include <array>
#include <snappy.h>
#include <string>

namespace ixengine::network::channel::checkpoint {

using foundation::CircularBuffer;

namespace {

std::span<char> Chars(std::span<uint8_t> bytes) {
    return {reinterpret_cast<char*>(bytes.data()), bytes.size()};
}

}

void SplitToContract::TransferForward(const TransactionData& record, std::vector<uint8_t>& records) {
    const uint32_t header[] = {record.ContractId, static_cast<uint32_t>(record.Payload.GetUsedSize())};
    const auto* bytes = reinterpret_cast<const uint8_t*>(header);
    records.insert(records.end(), bytes, bytes + HEADER_SIZE);
    for (const auto run : record.Payload.Held()) records.insert(records.end(), run.begin(), run.end());
}

size_t SplitToContract::NextBatch(std::span<const uint8_t> records, size_t enough, size_t longest) {
    size_t batch = 0;
    while (batch < records.size() && batch < enough) {
        uint32_t payload;
        std::memcpy(&payload, &records[batch + 4], sizeof payload);
        const size_t next = batch + HEADER_SIZE + payload;
        if (batch > 0 && next > longest) break;
        batch = next;
    }
    return batch;
}

bool SplitToContract::TransferBackward(CircularBuffer& batch, TransactionData& record) {
    // Up to four bytes behind the last record mean nothing.
    if (batch.GetUsedSize() <= 4) return false;
    int32_t size;
    batch.Pop(record.ContractId);
    batch.Pop(size);
    if (size < 0 || size > batch.GetUsedSize())
        throw Platform::Error("A message for contract " + std::to_string(record.ContractId) + " claims " +
                              std::to_string(size) + " bytes, " + std::to_string(batch.GetUsedSize()) +
                              " are there");
    batch.PopNotLength(record.Payload, size);
    return true;
}

size_t Compressor::LongestBatch(size_t bodySize) {
    // Snappy may need 32 bytes and a sixth more than it is given.
    return (bodySize - 33) * 6 / 7;
}

bool Compressor::TransferForward(TransactionData& data) {
    const std::span<const uint8_t> batch = data.Payload.HeldInOneRun();
    CircularBuffer& body = _spare;
    const size_t longest = 1 + snappy::MaxCompressedLength(batch.size());
    if (static_cast<size_t>(body.GetCapacity()) < longest)
        body = CircularBuffer(static_cast<int32_t>(longest));
    body.Clear();
    if (batch.size() <= COMPRESS_TARGET_SIZE) {
        body.Push(uint8_t{0});
        body.Push(batch);
    } else {
        body.Push(uint8_t{1});
        size_t length;
        snappy::RawCompress(reinterpret_cast<const char*>(batch.data()), batch.size(),
                            Chars(body.Free()[0]).data(), &length);
        body.Add(static_cast<int32_t>(length));
    }
    data.Payload.Swap(body);
    return true;
}

bool Compressor::TransferBackward(TransactionData& data) {
    CircularBuffer& body = data.Payload;
    uint8_t isCompressed = 0;
    if (body.GetUsedSize() > 0) body.Pop(isCompressed);
    if (!isCompressed) return true;
    // The densest block gives 64 bytes for 3. What claims more is not worth the memory.
    constexpr size_t densest = 22;
    const std::span<const char> block = Chars(body.HeldInOneRun());
    size_t length;
    if (snappy::GetUncompressedLength(block.data(), block.size(), &length) &&
        length <= densest * block.size()) {
        CircularBuffer batch(static_cast<int32_t>(length));
        if (snappy::RawUncompress(block.data(), block.size(), Chars(batch.Free()[0]).data())) {
            batch.Add(static_cast<int32_t>(length));
            body.Swap(batch);
            return true;
        }
    }
    throw Platform::Error("A compressed block of " + std::to_string(block.size()) + " bytes is damaged");
}

bool Packetize::TransferForward(const CircularBuffer& body, CircularBuffer& to) {
    if (to.GetRemainSize() < LONGEST_HEADER_SIZE + body.GetUsedSize()) return false;
    to.Push(uint8_t{1});
    to.Push(++_packetNo);
    to.NumberToStream(body.GetUsedSize());
    to.PushNotLength(body);
    return true;
}

bool Packetize::TransferBackward(CircularBuffer& from, CircularBuffer& body) {
    if (from.GetUsedSize() < HEADER_SIZE) return false;
    std::array<uint8_t, LONGEST_HEADER_SIZE> bytes;
    const auto held = std::span(bytes).first(std::min<size_t>(bytes.size(), from.GetUsedSize()));
    from.CopyTo(held);
    CircularBuffer header(LONGEST_HEADER_SIZE);
    header.Push(held);
    uint8_t marker;
    uint32_t number;
    header.Pop(marker);
    header.Pop(number);
    if (number <= _prevReceivePacketNo)
        throw PacketizeHeaderParseException("Frame " + std::to_string(number) + " came after frame " +
                                            std::to_string(_prevReceivePacketNo));
    if (!header.CheckCompleteStreamNumber()) return false;
    int32_t length;
    const int32_t headerSize = 5 + header.StreamToNumber(length);
    if (length < 0 || length > from.GetCapacity() - headerSize)
        throw PacketizePayloadSizeTooLongException("Frame " + std::to_string(number) + " claims " +
                                                   std::to_string(static_cast<uint32_t>(length)) + " bytes");
    if (from.GetUsedSize() < headerSize + length) return false;
    _prevReceivePacketNo = number;
    from.Shorten(headerSize);
    from.PopNotLength(body, length);
    return true;
}

}
