#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "network/engine/Channel.h"
#include "network/engine/CircularBuffer.h"
#include "network/engine/TransactionData.h"
#include "platform/core/Error.h"

// What messages go through on the way out, and the other way round on the way in. The same at both ends of a
// connection:
//
//   batch   any number of records: u32 contract id, i32 size, that many bytes
//   body    u8 0 and the batch, or u8 1 and the batch as a raw Snappy block
//   frame   u8 1, u32 number, the body's length in one to five bytes, the body
namespace ixengine::network::channel::checkpoint {

struct SplitToContract {
    static constexpr size_t HEADER_SIZE = 8;

    static void TransferForward(const TransactionData& record, std::vector<uint8_t>& records);
    // How many bytes of the records make the next batch: whole ones until there is enough, or as many as fit.
    static size_t NextBatch(std::span<const uint8_t> records, size_t enough, size_t longest);
    // Takes the next record off the batch. False at the end; throws where the rest is no record.
    static bool TransferBackward(foundation::CircularBuffer& batch, TransactionData& record);
};

// Makes a body of a batch.
class Compressor final : public ICheckpoint {
  public:
    // Longer batches than this are compressed.
    static constexpr size_t COMPRESS_TARGET_SIZE = 1024;

    // The longest batch whose body is certain to fit into so many bytes.
    static size_t LongestBatch(size_t bodySize);
    bool TransferForward(TransactionData& data) override;
    // Throws for a damaged block.
    bool TransferBackward(TransactionData& data) override;

  private:
    foundation::CircularBuffer _spare{0};  // takes turns with the payload, so that both keep their memory
};

// Counts the frames of one connection, each way.
class Packetize {
  public:
    static constexpr int32_t HEADER_SIZE = 6;
    static constexpr int32_t LONGEST_HEADER_SIZE = 10;

    struct PacketizeHeaderParseException : Platform::Error {
        using Error::Error;
    };
    struct PacketizePayloadSizeTooLongException : Platform::Error {
        using Error::Error;
    };

    // False, with nothing written, where the frame does not fit.
    bool TransferForward(const foundation::CircularBuffer& body, foundation::CircularBuffer& to);
    // Takes the next body out of what has arrived. False where it isn't there yet; throws where it can't be
    // read.
    bool TransferBackward(foundation::CircularBuffer& from, foundation::CircularBuffer& body);

  private:
    uint32_t _packetNo = 0;
    uint32_t _prevReceivePacketNo = 0;
};

}
