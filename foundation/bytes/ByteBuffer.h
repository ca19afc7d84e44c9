#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Foundation::inline Utils {

// Reads and writes the packed blobs of content catalogs. A copy reads on from the same place, over the same
// bytes, with a position and a length of its own.
//
// Numbers of fixed width are little-endian. A compressed number has its length in the two top bits of its
// first byte and is big-endian; a signed one is folded first (0, -1, 1, -2 become 0, 1, 2, 3). Booleans share
// a byte, eight at a time, that lies where the first of them was read. A text is its compressed length in
// bytes and the bytes; a length below zero stands for none.
class ByteBuffer {
  public:
    // For writing, with room for so many bytes.
    explicit ByteBuffer(int length);
    // For reading.
    explicit ByteBuffer(std::vector<uint8_t> buffer);
    static ByteBuffer FromBase64(std::string_view s);

    uint8_t ReadByte();
    int16_t ReadInt16() { return int16_t(ReadUInt16()); }
    uint16_t ReadUInt16() { return uint16_t(ReadFixed(2)); }
    int32_t ReadInt32() { return int32_t(ReadUInt32()); }
    uint32_t ReadUInt32() { return uint32_t(ReadFixed(4)); }
    int64_t ReadInt64() { return int64_t(ReadUInt64()); }
    uint64_t ReadUInt64() { return ReadFixed(8); }
    uint32_t ReadCompressedUInt32();
    int32_t ReadCompressedInt32();
    bool ReadBool();
    std::optional<std::string> ReadAsciiString() { return ReadUtf8String(); }
    std::optional<std::string> ReadUtf8String();

    void WriteByte(uint8_t value) { Write({&value, 1}); }
    void WriteCompressedUInt32(uint32_t value);
    void WriteCompressedInt32(int32_t value);
    void WriteInt32(int32_t value) { WriteUInt32(uint32_t(value)); }
    void WriteUInt32(uint32_t value);
    // The number of bytes, compressed, and the bytes.
    void WriteBytes(std::span<const uint8_t> bytes);
    void WriteUtf8String(const std::optional<std::string>& s);

    // Empties a buffer that was written.
    void Reset();
    std::vector<uint8_t> ToArray() const { return {_buffer->begin(), _buffer->begin() + ptrdiff_t(_length)}; }
    std::string ToBase64() const;

    // How many bytes are left to read.
    size_t Remaining() const { return _length - _position; }

  private:
    std::span<const uint8_t> Read(size_t count);
    uint64_t ReadFixed(size_t count);
    void Write(std::span<const uint8_t> bytes);

    std::shared_ptr<std::vector<uint8_t>> _buffer;
    size_t _length;  // the storage may be longer, and never shrinks
    size_t _position = 0;
    uint8_t _bools = 0;
    int _boolsLeft = 0;
};

}
