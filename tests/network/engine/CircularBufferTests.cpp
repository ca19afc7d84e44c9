/*
 * Pins down the ring buffer that the network code reads from and writes to: its sizes, its byte
 * layout and its behaviour when room or bytes run out. Holding fills a buffer with raw bytes and
 * Bytes looks at the contents without taking them out, so a test can compare exact layouts. Push
 * and Pop return the number of bytes they moved, and many checks add these up.
 */
#include <gmock/gmock.h>
#include <limits>
#include <vector>

#include "network/engine/CircularBuffer.h"

using ixengine::foundation::CircularBuffer;
using testing::ElementsAre;
using Full = CircularBuffer::BufferRemainSizeTooShortException;
using Short = CircularBuffer::BufferUsedSizeTooShortException;

namespace {

std::vector<uint8_t> Bytes(const CircularBuffer& buffer) {
    std::vector<uint8_t> bytes(static_cast<size_t>(buffer.GetUsedSize()));
    buffer.CopyTo(bytes);
    return bytes;
}

CircularBuffer Holding(const std::vector<uint8_t>& bytes) {
    CircularBuffer buffer(static_cast<int32_t>(bytes.size()));
    buffer.Push(bytes);
    return buffer;
}

}

// Capacities run from 2 to 2^30. Asking for 33 gives 64, and asking for more than 2^30 still gives
// 2^30, because the next power does not fit into an int32_t.
TEST(CircularBuffer, HasTheFirstPowerOfTwoThatHoldsWhatWasAskedFor) {
    for (const auto [asked, capacity] : {std::pair{-1, 2},
                                         {0, 2},
                                         {2, 2},
                                         {20, 32},
                                         {32, 32},
                                         {33, 64},
                                         {1048576, 1048576},
                                         {(1 << 30) + 1, 1 << 30}})
        EXPECT_EQ(CircularBuffer(asked).GetCapacity(), capacity) << asked;
}

TEST(CircularBuffer, WritesNumbersLittleEndianAndTextsBehindTheirByteCount) {
    CircularBuffer buffer(64);
    EXPECT_EQ(buffer.Push(uint8_t{7}) + buffer.Push(true), 2);
    EXPECT_EQ(buffer.Push(int32_t{-2}), 4);
    EXPECT_EQ(buffer.Push(uint32_t{0x04030201}), 4);
    EXPECT_EQ(buffer.Push(int64_t{1} << 40), 8);
    EXPECT_EQ(buffer.Push(1.0f), 4);
    EXPECT_EQ(buffer.Push("竜"), 7);
    EXPECT_EQ(buffer.Push(""), 4);
    // Numbers have the low byte first, so -2 is FE FF FF FF. The sign takes three bytes in UTF-8,
    // behind a count of four bytes, which makes 7.
    EXPECT_THAT(Bytes(buffer), ElementsAre(7, 1, 0xFE, 0xFF, 0xFF, 0xFF, 1, 2, 3, 4, 0, 0, 0, 0, 0, 1, 0, 0,
                                           0, 0, 0x80, 0x3F, 3, 0, 0, 0, 0xE7, 0xAB, 0x9C, 0, 0, 0, 0));
}

TEST(CircularBuffer, GivesBackWhatWasWrittenAtEveryPlaceInTheRing) {
    CircularBuffer buffer(64);
    CircularBuffer inner = Holding({1, 2, 3});
    for (int start = 0; start < 64; ++start) {
        buffer.Push(std::numeric_limits<int64_t>::min());
        buffer.Push(-0.5f);
        buffer.Push("ドラヴィク");
        buffer.Push(inner);
        int64_t number;
        float fraction;
        std::string text;
        CircularBuffer taken(0);
        const CircularBuffer copy = buffer.Clone();
        EXPECT_EQ(Bytes(copy), Bytes(buffer));
        // 8 for the number, 4 for the fraction, 4 + 15 for the text and 4 + 3 for the inner buffer
        // make 38.
        EXPECT_EQ(buffer.Pop(number) + buffer.Pop(fraction) + buffer.Pop(text) + buffer.Pop(taken), 38);
        EXPECT_EQ(number, std::numeric_limits<int64_t>::min());
        EXPECT_EQ(fraction, -0.5f);
        EXPECT_EQ(text, "ドラヴィク");
        EXPECT_THAT(Bytes(taken), ElementsAre(1, 2, 3));
        EXPECT_EQ(buffer.GetUsedSize(), 0);
        // With this byte a round moves 39 places through a ring of 64. As 39 is odd, 64 rounds
        // start at every place once, while 38 alone would reach only half of them.
        uint8_t step = 0;
        buffer.Push(step);
        buffer.Pop(step);
    }
}

TEST(CircularBuffer, TakesAnyByteButZeroForTrue) {
    bool value = false;
    Holding({2}).Pop(value);
    EXPECT_TRUE(value);
}

TEST(CircularBuffer, NeverGrows) {
    CircularBuffer buffer(8);
    buffer.Push(int64_t{5});
    EXPECT_EQ(buffer.GetRemainSize(), 0);
    EXPECT_THROW(buffer.Push(false), Full);
    // Stream data is taken as far as there is room, so a full buffer answers 0 instead of
    // throwing.
    EXPECT_EQ(buffer.PushStreamData(std::vector<uint8_t>{1}), 0);
    buffer.Shorten(4);
    EXPECT_THROW(buffer.Push(int64_t{5}), Full);
    EXPECT_THROW(buffer.NumberToStream(0), Full) << "five bytes have to be free for any length";
    EXPECT_EQ(buffer.GetUsedSize(), 4);
}

TEST(CircularBuffer, ThrowsWhereTooFewBytesAreLeft) {
    int32_t number;
    CircularBuffer three = Holding({1, 2, 3});
    EXPECT_THROW(three.Pop(number), Short);
    // The failed Pop has used up the three bytes, so a caller cannot wait for the fourth and try
    // again.
    EXPECT_EQ(three.GetUsedSize(), 0);

    std::string text;
    CircularBuffer nested(0);
    for (const uint8_t high : {0x00, 0x7F, 0xFF}) {  // one byte too many, two billion, a negative count
        EXPECT_THROW(Holding({3, 0, 0, high, 'a', 'b'}).Pop(text), Short);
        if (high != 0xFF) EXPECT_THROW(Holding({3, 0, 0, high, 'a', 'b'}).Pop(nested), Short);
    }
    EXPECT_THROW(Holding({0x80}).StreamToNumber(number), Short);
}

TEST(CircularBuffer, WritesLengthsInSevenBitGroups) {
    const std::pair<int32_t, std::vector<uint8_t>> lengths[] = {
        {0, {0}},
        {127, {0x7F}},
        {128, {0x80, 1}},
        {300, {0xAC, 2}},
        {16383, {0xFF, 0x7F}},
        {16384, {0x80, 0x80, 1}},
        {200, {0xC8, 1}},
        {std::numeric_limits<int32_t>::max(), {0xFF, 0xFF, 0xFF, 0xFF, 7}}};
    for (const auto& [length, bytes] : lengths) {
        // A length takes at most five bytes, and NumberToStream wants five free even for a short
        // one.
        CircularBuffer buffer(8);
        EXPECT_EQ(buffer.NumberToStream(length), static_cast<int32_t>(bytes.size()));
        EXPECT_EQ(Bytes(buffer), bytes);
        EXPECT_TRUE(buffer.CheckCompleteStreamNumber());
        int32_t read;
        EXPECT_EQ(buffer.StreamToNumber(read), static_cast<int32_t>(bytes.size()));
        EXPECT_EQ(read, length);
        EXPECT_FALSE(buffer.CheckCompleteStreamNumber());
    }
    EXPECT_FALSE(Holding({0x80, 0x80}).CheckCompleteStreamNumber());

    // A sixth byte is never looked at: five bytes count as a complete number even if the last one
    // promises more. A reader therefore does not wait for an end that may not come.
    CircularBuffer endless = Holding({0x80, 0x80, 0x80, 0x80, 0x80, 0x80});
    int32_t read;
    EXPECT_TRUE(endless.CheckCompleteStreamNumber());
    EXPECT_EQ(endless.StreamToNumber(read), 5);
}

TEST(CircularBuffer, IsShortenedFromTheFrontAndCutFromTheEnd) {
    CircularBuffer buffer = Holding({1, 2, 3, 4, 5});
    buffer.Shorten(2);
    EXPECT_EQ(buffer.GetByte(0), 3);
    buffer.SetUsedSize(2);
    EXPECT_THAT(Bytes(buffer), ElementsAre(3, 4));
    EXPECT_THROW(buffer.Shorten(0), CircularBuffer::BufferInvalidArgException);
    buffer.Resize(100);
    EXPECT_EQ(buffer.GetCapacity(), 128);
    EXPECT_THAT(Bytes(buffer), ElementsAre(3, 4));
    // Taking 3 bytes from the 2 that are held empties the buffer without an error, while 0 is
    // refused above.
    buffer.Shorten(3);
    EXPECT_EQ(buffer.GetUsedSize(), 0);
}
