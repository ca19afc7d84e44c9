#pragma once

#include <array>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "platform/core/Error.h"

namespace ixengine::foundation {

// The numbers that travel: one, four or eight bytes, little-endian.
template <class T>
concept Primitive = std::is_same_v<T, uint8_t> || std::is_same_v<T, bool> || std::is_same_v<T, int32_t> ||
                    std::is_same_v<T, uint32_t> || std::is_same_v<T, int64_t> ||
                    std::is_same_v<T, uint64_t> || std::is_same_v<T, float>;

// The ring of bytes that every message is written to and read from. It never grows: what does not fit throws.
// Its capacity is the first power of two, from 2 to 2^30, that holds what was asked for.
// Every Push and Pop answers how many bytes it wrote or read.
class CircularBuffer {
  public:
    struct BufferRemainSizeTooShortException : Platform::Error {
        BufferRemainSizeTooShortException() : Error("") {}
    };
    struct BufferUsedSizeTooShortException : Platform::Error {
        BufferUsedSizeTooShortException() : Error("") {}
    };
    struct BufferInvalidArgException : Platform::Error {
        BufferInvalidArgException() : Error("") {}
    };

    explicit CircularBuffer(int32_t capacity);
    CircularBuffer(CircularBuffer&& other) noexcept { Swap(other); }
    CircularBuffer& operator=(CircularBuffer&& other) noexcept;

    int32_t Push(Primitive auto value);
    // The count of bytes as an int32, then the bytes.
    int32_t Push(std::string_view text);
    int32_t Push(const CircularBuffer& held);
    // The bytes alone.
    int32_t Push(std::span<const uint8_t> bytes);
    int32_t PushNotLength(const CircularBuffer& held);
    // Answers 0 where the bytes don't fit.
    int32_t PushStreamData(std::span<const uint8_t> bytes);

    // Too few bytes for a number: those that are there are gone when this throws.
    int32_t Pop(Primitive auto& value);
    int32_t Pop(std::string& text);
    int32_t Pop(CircularBuffer& held);
    int32_t Pop(std::span<uint8_t> bytes);
    // In place of what the other holds; its memory serves again where it is long enough.
    int32_t PopNotLength(CircularBuffer& held, int32_t length);

    // A length in one to five bytes, seven bits in each, the lowest first; the high bit says that more
    // follow.
    int32_t NumberToStream(int32_t number);
    int32_t StreamToNumber(int32_t& number);
    bool CheckCompleteStreamNumber() const;

    int32_t GetCapacity() const { return static_cast<int32_t>(_mask + 1); }
    int32_t GetUsedSize() const { return static_cast<int32_t>(_bottom - _top); }
    int32_t GetRemainSize() const { return GetCapacity() - GetUsedSize(); }
    uint8_t GetByte(int32_t index) const { return _data[(_top + static_cast<uint32_t>(index)) & _mask]; }

    void Clear() { _top = _bottom = 0; }
    // Drops bytes from the front.
    void Shorten(int32_t length);
    // Keeps only the first bytes.
    void SetUsedSize(int32_t size);
    void Resize(int32_t size);
    void Swap(CircularBuffer& other) noexcept;
    CircularBuffer Clone() const;
    // The first bytes, as many as asked for.
    void CopyTo(std::span<uint8_t> bytes) const;

    // What is held and what is free, in one run or two. What was written into the free ones is then added.
    std::array<std::span<uint8_t>, 2> Held() const { return Runs(_top, _bottom - _top); }
    std::span<uint8_t> HeldInOneRun();
    std::array<std::span<uint8_t>, 2> Free() { return Runs(_bottom, _mask + 1 - (_bottom - _top)); }
    void Add(int32_t length);

  private:
    struct Release {
        void operator()(uint8_t* data) const { std::free(data); }
    };

    void Write(const void* from, size_t size);
    void Read(void* to, size_t size);
    void WriteAcrossTheEnd(const void* from, size_t size);
    void ReadAcrossTheEnd(void* to, size_t size);
    std::array<std::span<uint8_t>, 2> Runs(uint32_t position, uint32_t size) const;
    [[noreturn]] static void ThrowRemainSizeTooShort();
    [[noreturn]] void ThrowUsedSizeTooShort();

    std::unique_ptr<uint8_t[], Release> _data;
    uint32_t _mask = UINT32_MAX;
    // Both only rise, so that their difference is what is held; the mask makes indexes of them.
    uint32_t _top = 0;
    uint32_t _bottom = 0;
};

inline void CircularBuffer::Write(const void* from, size_t size) {
    const size_t at = _bottom & _mask, capacity = size_t(_mask) + 1;
    if (size > capacity - (_bottom - _top)) ThrowRemainSizeTooShort();
    if (at + size > capacity) return WriteAcrossTheEnd(from, size);
    std::memcpy(&_data[at], from, size);
    _bottom += static_cast<uint32_t>(size);
}

inline void CircularBuffer::Read(void* to, size_t size) {
    const size_t at = _top & _mask, capacity = size_t(_mask) + 1;
    if (size > _bottom - _top) ThrowUsedSizeTooShort();
    if (at + size > capacity) return ReadAcrossTheEnd(to, size);
    std::memcpy(to, &_data[at], size);
    _top += static_cast<uint32_t>(size);
}

int32_t CircularBuffer::Push(Primitive auto value) {
    Write(&value, sizeof value);
    return sizeof value;
}

int32_t CircularBuffer::Pop(Primitive auto& value) {
    if constexpr (std::is_same_v<decltype(value), bool&>) {
        uint8_t byte;
        Read(&byte, 1);
        value = byte != 0;
    } else {
        Read(&value, sizeof value);
    }
    return sizeof value;
}

}
