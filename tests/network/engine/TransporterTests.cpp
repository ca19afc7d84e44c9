/*
 * Follows messages from the queue of a transporter to bytes and back. PushMessagePool queues,
 * CheckExecuteForward packs the queue into frames in SendBuffer, and Packetize and SplitToContract
 * undo the two layers on the other side. Most expected sizes come from one sum: each message takes
 * 8 bytes for contract and length before its payload.
 */
#include <array>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <vector>

#include "network/engine/SystemContract.h"
#include "network/engine/Transporter.h"

using namespace ixengine::network::channel;
using ixengine::foundation::CircularBuffer;
using ixengine::foundation::TcpSocket;
using ixengine::foundation::TcpSocketObserver;
using testing::ElementsAre;

namespace {

CircularBuffer Payload(int32_t size, uint8_t fill = 0) {
    CircularBuffer payload(size);
    payload.Push(std::vector<uint8_t>(static_cast<size_t>(size), fill));
    return payload;
}

std::vector<uint8_t> Bytes(const CircularBuffer& buffer) {
    std::vector<uint8_t> bytes(static_cast<size_t>(buffer.GetUsedSize()));
    buffer.CopyTo(bytes);
    return bytes;
}

}

TEST(NetworkFrames, LookLikeThis) {
    Transporter sender({});
    CircularBuffer ping(16);
    ping.Push(uint32_t{0x9A0A9F38});
    ping.Push(int64_t{-1});
    ping.Push(uint32_t{1000});
    sender.PushMessagePool({0xCEE114BD, std::move(ping)});
    sender.CheckExecuteForward();
    // The 25 counts all that follows it: one byte for the compression, 8 for contract and length,
    // and 16 of message. Numbers go lowest byte first.
    EXPECT_THAT(Bytes(sender.SendBuffer),
                ElementsAre(1, 1, 0, 0, 0,                        // the first frame
                            25, 0,                                // its length, not compressed
                            0xBD, 0x14, 0xE1, 0xCE, 16, 0, 0, 0,  // contract, length
                            0x38, 0x9F, 0x0A, 0x9A, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF,  // the message
                            0xFF, 0xFF, 0xFF, 0xE8, 3, 0, 0));
}

TEST(NetworkFrames, HoldWhatIsQueuedTogetherUpToTheSizeFromWhichTheyAreCompressed) {
    struct {
        std::vector<int32_t> messages;
        std::vector<int32_t> frames;  // how long each body is, 0 where that is up to the compression
    } const cases[] = {
        {{50, 50}, {1 + 116}}, {{0}, {}}, {{1016, 50}, {1 + 1024, 1 + 58}}, {{1017}, {0}}, {{900, 900}, {0}},
    };
    // A batch takes messages until it holds 1024 bytes and is compressed above that. 1016 makes
    // 1024 with its head, full but still plain, so the 50 gets its own frame. 900 makes only 908,
    // so the second joins it, and the 1816 bytes are compressed. An empty message alone makes no
    // frame.
    for (const auto& [messages, frames] : cases) {
        Transporter sender({});
        for (const int32_t length : messages) sender.PushMessagePool({0, Payload(length)});
        sender.CheckExecuteForward();
        checkpoint::Packetize reader;
        CircularBuffer body(0);
        for (const int32_t length : frames) {
            ASSERT_TRUE(reader.TransferBackward(sender.SendBuffer, body));
            EXPECT_EQ(body.GetByte(0), length ? 0 : 1);
            if (length) EXPECT_EQ(body.GetUsedSize(), length);
        }
        // Shows that no further frame was written; for the empty message this is the only check.
        EXPECT_EQ(sender.SendBuffer.GetUsedSize(), 0);
    }
}

TEST(Transporter, KeepsWhatHasNoRoomAndRefusesWhatNeverHas) {
    std::array<int, 2> ends;
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends.data()), 0);
    TcpSocketObserver observer;
    Transporter sender({.SendBufferSize = 4096}), receiver({.RecvBufferSize = 4096});
    sender.Socket = std::make_unique<TcpSocket>(observer, ends[0]);
    receiver.Socket = std::make_unique<TcpSocket>(observer, ends[1]);
    // A message too large for the send buffer is refused when it is queued, not when it is sent.
    EXPECT_THROW(sender.PushMessagePool({0, Payload(4000)}), Platform::ArgumentError);

    constexpr uint32_t count = 300;
    // The payloads add up to 448,800 bytes, far more than the buffers hold, so most must wait in
    // the queue. The contract id serves as a running number that reveals a lost or swapped
    // message.
    for (uint32_t i = 0; i < count; ++i)
        sender.PushMessagePool({i, Payload(static_cast<int32_t>(1 + i * 10))});
    uint32_t received = 0;
    std::vector<CircularBuffer> batches;
    TransactionData message(0, CircularBuffer(0));
    // Both ends share this thread, so neither Send nor Receive may block. The limit on passes
    // turns a standstill into a failure instead of a hang.
    for (int pass = 0; pass < 10'000 && received < count; ++pass) {
        sender.Send();
        ASSERT_TRUE(receiver.Receive(batches));
        for (CircularBuffer& batch : batches) {
            while (checkpoint::SplitToContract::TransferBackward(batch, message)) {
                ASSERT_EQ(message.ContractId, received);
                ASSERT_EQ(message.Payload.GetUsedSize(), static_cast<int32_t>(1 + received * 10));
                ++received;
            }
        }
        batches.clear();
    }
    EXPECT_EQ(received, count);
}

TEST(Transporter, AForcedMessageEndsItsBatch) {
    // With an empty channel there is no compression stage, and the body lacks the byte for it.
    Transporter sender({}, Channel());
    TransactionData urgent(0, Payload(10));
    urgent.ForceSend = true;
    sender.PushMessagePool({0, Payload(20)});
    sender.PushMessagePool(urgent);
    sender.PushMessagePool({0, Payload(30)});
    sender.CheckExecuteForward();
    checkpoint::Packetize reader;
    std::vector<int32_t> lengths;
    for (CircularBuffer body(0); reader.TransferBackward(sender.SendBuffer, body);)
        lengths.push_back(body.GetUsedSize());
    // The forced message travels with the one before it, 20 + 8 and 10 + 8 bytes, and the next one
    // starts a new batch of 30 + 8.
    EXPECT_THAT(lengths, ElementsAre(28 + 18, 38));
}
