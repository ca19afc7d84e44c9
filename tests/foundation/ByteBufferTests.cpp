/*
 * Holds the byte formats to fixed examples: numbers, strings and booleans in a ByteBuffer, tagged
 * values read on top of it, and the hashes. Expected bytes and hashes are written out as literals,
 * because a round trip alone would not notice a change made to writer and reader alike. Broken
 * input has to end in an exception, not in a read beyond the data.
 */
#include <cstring>
#include <gtest/gtest.h>

#include "foundation/bytes/ByteBuffer.h"
#include "foundation/bytes/HashCode.h"
#include "foundation/bytes/Hashing.h"
#include "foundation/bytes/ObjectSerialization.h"
#include "platform/core/Error.h"

using namespace Foundation;
using Bytes = std::vector<uint8_t>;

// The top two bits of the first byte tell the length, one to four bytes, and the rest holds the
// number, highest byte first. 300 is 0x012C, needs two bytes and becomes 0x41 0x2C. Thirty bits
// are the most that fit.
TEST(ByteBuffer, WritesCompressedNumbersInTheirShortestForm) {
    const std::pair<uint32_t, Bytes> plain[] = {{0, {0x00}},
                                                {63, {0x3F}},
                                                {64, {0x40, 0x40}},
                                                {300, {0x41, 0x2C}},
                                                {16383, {0x7F, 0xFF}},
                                                {16384, {0x80, 0x40, 0x00}},
                                                {4194304, {0xC0, 0x40, 0x00, 0x00}},
                                                {1073741823, {0xFF, 0xFF, 0xFF, 0xFF}}};
    for (const auto& [value, bytes] : plain) {
        ByteBuffer buffer(0);
        buffer.WriteCompressedUInt32(value);
        EXPECT_EQ(buffer.ToArray(), bytes) << value;
        EXPECT_EQ(ByteBuffer(bytes).ReadCompressedUInt32(), value);
    }
    // Signed numbers are folded first, so that small negative ones stay short: 0, -1, 1, -2 become
    // 0, 1, 2, 3. Thus -64 becomes 127 and 64 becomes 128, both too large for one byte.
    const std::pair<int32_t, Bytes> folded[] = {{-1, {0x01}},
                                                {1, {0x02}},
                                                {-64, {0x40, 0x7F}},
                                                {64, {0x40, 0x80}},
                                                {-536870912, {0xFF, 0xFF, 0xFF, 0xFF}}};
    for (const auto& [value, bytes] : folded) {
        ByteBuffer buffer(0);
        buffer.WriteCompressedInt32(value);
        EXPECT_EQ(buffer.ToArray(), bytes) << value;
        EXPECT_EQ(ByteBuffer(bytes).ReadCompressedInt32(), value);
    }
    // Folded, this would be 2 to the power of 30, one more than four bytes can hold.
    EXPECT_THROW(ByteBuffer(0).WriteCompressedInt32(536870912), Platform::ArgumentOutOfRange);
    // A longer form than needed is still read.
    EXPECT_EQ(ByteBuffer(Bytes{0x40, 0x05}).ReadCompressedUInt32(), 5u);
}

TEST(ByteBuffer, ReadsBackWhatWasWritten) {
    // Room for four bytes, while ten are written, so the buffer has to grow.
    ByteBuffer written(4);
    written.WriteInt32(-2);
    written.WriteUtf8String("剣");
    written.WriteUtf8String("");
    written.WriteUtf8String(std::nullopt);
    // Fixed-width numbers have their lowest byte first. A string starts with its folded length: 3
    // bytes give 0x06, an empty one 0x00, and a missing one counts as -1, hence 0x01.
    EXPECT_EQ(written.ToArray(), (Bytes{0xFE, 0xFF, 0xFF, 0xFF, 0x06, 0xE5, 0x89, 0xA3, 0x00, 0x01}));
    ByteBuffer read(written.ToArray());
    EXPECT_EQ(read.ReadInt32(), -2);
    EXPECT_EQ(read.ReadUtf8String(), "剣");
    EXPECT_EQ(read.ReadUtf8String(), "");
    EXPECT_EQ(read.ReadUtf8String(), std::nullopt);
}

// The first ReadBool takes a whole byte and the next seven use up its bits from the lowest, even
// with a ReadByte in between. 0x03 gives two true and six false; the ninth call takes the 0x01.
TEST(ByteBuffer, PacksEightBooleansIntoAByteAcrossOtherValues) {
    ByteBuffer buffer(Bytes{0x03, 0x7F, 0x01});
    EXPECT_TRUE(buffer.ReadBool());
    EXPECT_EQ(buffer.ReadByte(), 0x7F);
    EXPECT_TRUE(buffer.ReadBool());
    for (int i = 2; i < 8; ++i) EXPECT_FALSE(buffer.ReadBool());
    EXPECT_TRUE(buffer.ReadBool());
}

TEST(ByteBuffer, ACopyGoesOnByItself) {
    ByteBuffer buffer(Bytes{1, 2});
    ByteBuffer copy = buffer;
    EXPECT_EQ(copy.ReadUInt16(), 0x0201);
    EXPECT_EQ(buffer.ReadByte(), 1);
}

// 0xC0 announces four bytes where two are left, and 0x06 a string of three where one is left.
TEST(ByteBuffer, RefusesWhatIsCutShort) {
    EXPECT_THROW(ByteBuffer(Bytes{0xC0, 1}).ReadCompressedUInt32(), Platform::ArgumentOutOfRange);
    EXPECT_THROW(ByteBuffer(Bytes{0x06, 1}).ReadUtf8String(), Platform::ArgumentOutOfRange);
    EXPECT_THROW(ByteBuffer(Bytes{1, 2, 3}).ReadInt64(), Platform::ArgumentOutOfRange);
}

TEST(ByteBuffer, ReadsBase64) {
    EXPECT_EQ(ByteBuffer::FromBase64("AQID").ToArray(), (Bytes{1, 2, 3}));
    EXPECT_EQ(ByteBuffer::FromBase64("AQ==").ToArray(), (Bytes{1}));
    EXPECT_EQ(ByteBuffer::FromBase64("").ToArray(), Bytes());
    // In turn: a length that is no multiple of four, a foreign character, padding in the middle,
    // and nothing but padding.
    for (const char* broken : {"AQI", "A?ID", "A=ID", "===="}) {
        EXPECT_THROW(ByteBuffer::FromBase64(broken), Platform::ArgumentError) << broken;
    }
}

TEST(Hashing, GivesTheValuesThatFilesAndServersKnow) {
    const auto crc = [](std::string_view text) { return CRC32::GetCrc32(Bytes(text.begin(), text.end())); };
    EXPECT_EQ(crc("System"), 0xCEE114BD);
    // The usual check value of CRC-32.
    EXPECT_EQ(crc("123456789"), 0xCBF43926);
    EXPECT_EQ(crc(""), 0u);
    EXPECT_EQ(HashUtil::Combine(0, 0), -942579136);
    EXPECT_EQ(HashUtil::GetHashCodeOfList(std::vector<int>()), 0);
    EXPECT_EQ(HashUtil::GetHashCodeOfList(std::vector{0}), 9258584);
    EXPECT_EQ(ToHashString(Bytes{0x00, 0xAB, 0x0F}), "00ab0f");
}

namespace {

struct RequestOptions {
    int32_t Timeout = 0;
    FIELDS(Timeout);
};

}

TEST(ObjectSerialization, ReadsValuesWithTheirType) {
    const auto read = [](Bytes bytes) {
        ByteBuffer buffer(std::move(bytes));
        return ObjectSerializationUtil::ReadObject(buffer);
    };
    // Tag 21 opens a list and 0x0A is its folded length, 5. Each item brings its own tag: 0 is
    // empty, 1 a string, 6 an int32, 8 a bool and 2 a uint16.
    const auto list = read({21, 0x0A, 0, 1, 0x02, 'a', 6, 0xFE, 0xFF, 0xFF, 0xFF, 8, 0x01, 2, 0x01, 0x02});
    const TaggedValue::List expected = {{}, {std::string("a")}, {int32_t(-2)}, {true}, {uint16_t(0x0201)}};
    ASSERT_TRUE(list.As<TaggedValue::List>());
    EXPECT_EQ(*list.As<TaggedValue::List>(), expected);
    EXPECT_FALSE(list.As<std::string>());

    // Both lengths are folded: the type's name has 21 characters, and 0x1A stands for the 13 of
    // the JSON text.
    Bytes record = {22, 0x02, 'x', 2 * 21};
    for (const char c : std::string("Assets.RequestOptions\x1A{\"Timeout\":5}")) record.push_back(uint8_t(c));
    EXPECT_EQ(read(record).Read<RequestOptions>().Timeout, 5);
    EXPECT_THROW(list.Read<RequestOptions>(), Platform::InvalidOperation);
}

TEST(ObjectSerialization, RefusesWhatNobodyCanHaveWritten) {
    // Among them are a list of length -1, one that claims 536870911 items with no data behind it,
    // and a string whose two-byte length breaks off after the first.
    for (const Bytes& broken :
         {Bytes{10}, Bytes{21, 0x01}, Bytes{21, 0xFF, 0xFF, 0xFF, 0xFE}, Bytes{1, 0x7F}}) {
        ByteBuffer buffer(broken);
        EXPECT_THROW(ObjectSerializationUtil::ReadObject(buffer), Platform::Error);
    }
    Bytes nested;
    // Each pair opens a list whose one item is the next list. The reader must give up by itself
    // before the nesting exhausts the stack.
    for (int i = 0; i < 100000; ++i) nested.insert(nested.end(), {21, 0x02});
    ByteBuffer buffer(nested);
    EXPECT_THROW(ObjectSerializationUtil::ReadObject(buffer), Platform::Error);
}

TEST(ByteBuffer, ACopyKeepsItsLengthWhenTheFirstIsEmptied) {
    ByteBuffer first(0);
    first.WriteUInt32(0x04030201);
    ByteBuffer copy = first;
    first.Reset();
    copy.WriteByte(5);
    EXPECT_EQ(copy.ToArray(), (Bytes{1, 2, 3, 4, 5}));
    EXPECT_EQ(first.ToArray(), Bytes());
    EXPECT_EQ(first.Remaining(), 0u);
}

TEST(HashCode, AgreesWithXxHash32) {
    // Reads four bytes at a time, so the text's length must be a multiple of four.
    const auto hash = [](std::string_view text) {
        HashCode code(0);
        for (size_t i = 0; i < text.size(); i += 4) {
            uint32_t word;
            std::memcpy(&word, &text[i], 4);
            code.Add(word);
        }
        return uint32_t(code.ToHashCode());
    };
    EXPECT_EQ(hash(""), 0x02CC5D05u);
    EXPECT_EQ(hash("abcd"), 0xA3643705u);
    EXPECT_EQ(hash("abcdefghijklmnopqrstuvwxyz0123456789"), 0x42AE804Du);
    // A 64-bit value counts as its low half followed by its high half.
    EXPECT_EQ(HashCode().Add(int64_t(2) << 32 | 1).ToHashCode(), HashCode().Add(1).Add(2).ToHashCode());
}
