/*
 * Packs values into bytes and unpacks them again, with one position for both reading and writing.
 * Every read goes through Read, which checks the range and moves the position, and every write
 * through Write, which grows the storage where needed. After writing to a fresh buffer the
 * position stands at the end, so the bytes are taken out with ToArray or ToBase64 and read through
 * a new buffer. Reads have to follow the order and kinds of the writes, as the bytes carry no
 * types.
 */
#include "foundation/bytes/ByteBuffer.h"

#include <algorithm>
#include <openssl/evp.h>

#include "foundation/Throw.h"

namespace Foundation::inline Utils {

using namespace Platform;

ByteBuffer::ByteBuffer(int length) : ByteBuffer(std::vector<uint8_t>()) {
    _buffer->reserve(size_t(std::max(length, 0)));
}

// The length is taken from the storage, as the parameter is empty after the move; _buffer has to
// stay declared before _length.
ByteBuffer::ByteBuffer(std::vector<uint8_t> buffer)
    : _buffer(std::make_shared<std::vector<uint8_t>>(std::move(buffer))), _length(_buffer->size()) {}

ByteBuffer ByteBuffer::FromBase64(std::string_view s) {
    const size_t padding = s.ends_with("==") ? 2 : s.ends_with('=') ? 1 : 0;
    std::vector<uint8_t> bytes(s.size() / 4 * 3);
    // The decoder takes padding anywhere for zeros.
    const bool sound =
        s.size() % 4 == 0 && s.size() <= size_t(INT32_MAX) && s.find('=') >= s.size() - padding &&
        EVP_DecodeBlock(bytes.data(), reinterpret_cast<const uint8_t*>(s.data()), int(s.size())) ==
            int(bytes.size());
    if (!sound) throw ArgumentError("This is no Base64 text", "s");
    // The decoder counts padding as bytes: TQ== gives three, and cutting two leaves the single
    // byte 0x4D.
    bytes.resize(bytes.size() - padding);
    return ByteBuffer(std::move(bytes));
}

std::string ByteBuffer::ToBase64() const {
    // EVP_EncodeBlock ends the text with a zero byte; the extra place holds it and the resize cuts
    // it off.
    std::string text((_length + 2) / 3 * 4 + 1, '\0');
    text.resize(
        size_t(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), _buffer->data(), int(_length))));
    return text;
}

// The span points into the shared storage and holds until a write makes that grow.
std::span<const uint8_t> ByteBuffer::Read(size_t count) {
    if (count > Remaining()) Throw::ArgumentOutOfRangeException_Index();
    const std::span<const uint8_t> read(_buffer->data() + _position, count);
    _position += count;
    return read;
}

uint64_t ByteBuffer::ReadFixed(size_t count) {
    uint64_t value = 0;
    const auto bytes = Read(count);
    // From the last byte to the first: 0x34 0x12 gives 0x1234.
    for (size_t i = count; i-- > 0;) value = value << 8 | bytes[i];
    return value;
}

uint8_t ByteBuffer::ReadByte() { return Read(1)[0]; }

uint32_t ByteBuffer::ReadCompressedUInt32() {
    const uint8_t first = ReadByte();
    // The top two bits count the bytes that follow: 0x41 0x2C is 1 with one more byte, so 1 << 8 |
    // 0x2C = 300.
    uint32_t value = first & 0x3F;
    for (const uint8_t byte : Read(first >> 6)) value = value << 8 | byte;
    return value;
}

int32_t ByteBuffer::ReadCompressedInt32() {
    const uint32_t folded = ReadCompressedUInt32();
    // An odd number has all bits flipped: 3 gives 1 ^ 0xFFFFFFFF, which is -2.
    return int32_t(folded >> 1 ^ (0 - (folded & 1)));
}

bool ByteBuffer::ReadBool() {
    if (_boolsLeft == 0) {
        _bools = ReadByte();
        _boolsLeft = 8;
    }
    const bool value = _bools & 1;
    _bools >>= 1;
    --_boolsLeft;
    return value;
}

std::optional<std::string> ByteBuffer::ReadUtf8String() {
    const int32_t count = ReadCompressedInt32();
    if (count < 0) return std::nullopt;
    const auto bytes = Read(size_t(count));
    return std::string(bytes.begin(), bytes.end());
}

void ByteBuffer::Write(std::span<const uint8_t> bytes) {
    if (_position + bytes.size() > _buffer->size()) _buffer->resize(_position + bytes.size());
    std::ranges::copy(bytes, _buffer->begin() + ptrdiff_t(_position));
    _position += bytes.size();
    // Writing over earlier bytes doesn't cut off those behind them.
    _length = std::max(_length, _position);
}

void ByteBuffer::WriteCompressedUInt32(uint32_t value) {
    if (value >= 1u << 30) Throw::ArgumentOutOfRangeException(ExceptionArgument::value);
    const uint32_t more = value < 1u << 6 ? 0 : value < 1u << 14 ? 1 : value < 1u << 22 ? 2 : 3;
    uint8_t bytes[4];
    for (uint32_t i = 0; i <= more; ++i) bytes[i] = uint8_t(value >> 8 * (more - i));
    bytes[0] |= uint8_t(more << 6);
    Write({bytes, more + 1});
}

void ByteBuffer::WriteCompressedInt32(int32_t value) {
    // The shift gives all ones for a negative value: -2 becomes 0xFFFFFFFC ^ 0xFFFFFFFF = 3. The
    // folded number must stay below 2^30, so values run from -2^29 to 2^29 - 1.
    WriteCompressedUInt32(uint32_t(value) << 1 ^ uint32_t(value >> 31));
}

void ByteBuffer::WriteUInt32(uint32_t value) {
    const uint8_t bytes[] = {uint8_t(value), uint8_t(value >> 8), uint8_t(value >> 16), uint8_t(value >> 24)};
    Write(bytes);
}

void ByteBuffer::WriteBytes(std::span<const uint8_t> bytes) {
    // Folding doubles the length, which must then fit 30 bits. The check comes before the cast,
    // which could cut a larger size.
    if (bytes.size() >= 1u << 29) Throw::ArgumentOutOfRangeException(ExceptionArgument::value);
    WriteCompressedInt32(int32_t(bytes.size()));
    Write(bytes);
}

void ByteBuffer::WriteUtf8String(const std::optional<std::string>& s) {
    if (!s) return WriteCompressedInt32(-1);
    WriteBytes({reinterpret_cast<const uint8_t*>(s->data()), s->size()});
}

void ByteBuffer::Reset() {
    _length = 0;
    _position = 0;
}

}
