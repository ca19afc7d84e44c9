/*
 * Keeps bytes in a ring of fixed size and turns numbers, texts and whole buffers into bytes and
 * back. Writing moves _bottom forward and reading moves _top; neither turns back at the end of the
 * memory, as the mask makes indexes of them. Bytes that pass the end lie in two runs, which the
 * copying methods take one after the other. A buffer that was moved from has no memory and a
 * capacity of 0.
 */
#include "network/engine/CircularBuffer.h"

#include <algorithm>
#include <bit>
#include <new>
#include <utility>

namespace ixengine::foundation {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

CircularBuffer::CircularBuffer(int32_t capacity) {
    // The clamp comes first, as the cast would turn a negative number into a huge one. A request
    // for 1000 gives 1024 bytes and the mask 1023, so position 1030 lies at index 6.
    const uint32_t size = std::bit_ceil(static_cast<uint32_t>(std::clamp(capacity, 2, 1 << 30)));
    // Large blocks from calloc take no memory before they are written to.
    _data.reset(static_cast<uint8_t*>(std::calloc(size, 1)));
    if (!_data) throw std::bad_alloc();
    _mask = size - 1;
}

CircularBuffer& CircularBuffer::operator=(CircularBuffer&& other) noexcept {
    // Going through a third buffer lets a buffer be moved onto itself and keep its bytes; the
    // memory held before is freed with that third one.
    CircularBuffer taken(std::move(other));
    Swap(taken);
    return *this;
}

int32_t CircularBuffer::Push(std::string_view text) {
    return Push(static_cast<int32_t>(text.size())) +
           Push(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

int32_t CircularBuffer::Push(const CircularBuffer& held) {
    return Push(held.GetUsedSize()) + PushNotLength(held);
}

int32_t CircularBuffer::Push(std::span<const uint8_t> bytes) {
    if (!bytes.empty()) Write(bytes.data(), bytes.size());
    return static_cast<int32_t>(bytes.size());
}

int32_t CircularBuffer::PushNotLength(const CircularBuffer& held) {
    // Checked for the whole first: the bytes may come in two runs, and the second could fail after
    // the first was written.
    if (held.GetUsedSize() > GetRemainSize()) ThrowRemainSizeTooShort();
    for (const auto run : held.Held()) Push(run);
    return held.GetUsedSize();
}

int32_t CircularBuffer::PushStreamData(std::span<const uint8_t> bytes) {
    return bytes.size() > static_cast<size_t>(GetRemainSize()) ? 0 : Push(bytes);
}

int32_t CircularBuffer::Pop(std::string& text) {
    int32_t size;
    Pop(size);
    // Before anything is allocated: the peer may claim any size.
    if (size < 0 || size > GetUsedSize()) throw BufferUsedSizeTooShortException();
    text.resize(static_cast<size_t>(size));
    return 4 + Pop(std::span(reinterpret_cast<uint8_t*>(text.data()), text.size()));
}

int32_t CircularBuffer::Pop(CircularBuffer& held) {
    int32_t size;
    Pop(size);
    return 4 + PopNotLength(held, std::max(size, 0));
}

int32_t CircularBuffer::Pop(std::span<uint8_t> bytes) {
    if (bytes.size() > static_cast<size_t>(GetUsedSize())) throw BufferUsedSizeTooShortException();
    if (!bytes.empty()) Read(bytes.data(), bytes.size());
    return static_cast<int32_t>(bytes.size());
}

int32_t CircularBuffer::PopNotLength(CircularBuffer& held, int32_t length) {
    if (length < 0 || length > GetUsedSize()) throw BufferUsedSizeTooShortException();
    if (held.GetCapacity() < length) held = CircularBuffer(length);
    held.Clear();
    // After Clear the free space starts at index 0, so its first run is the whole memory and takes
    // the length in one piece.
    Pop(held.Free()[0].first(static_cast<size_t>(length)));
    held.Add(length);
    return length;
}

int32_t CircularBuffer::NumberToStream(int32_t number) {
    constexpr int32_t longest = 5;
    // Five free bytes are asked for even where fewer are written: 300 becomes AC 02, while a
    // negative number takes all five.
    if (GetRemainSize() < longest) ThrowRemainSizeTooShort();
    int32_t count = 1;
    auto rest = static_cast<uint32_t>(number);
    for (; rest > 0x7F; rest >>= 7, ++count) Push(static_cast<uint8_t>(rest | 0x80));
    Push(static_cast<uint8_t>(rest));
    return count;
}

int32_t CircularBuffer::StreamToNumber(int32_t& number) {
    uint32_t value = 0;
    int32_t count = 0;
    uint8_t byte;
    do {
        Pop(byte);
        // AC 02 gives 0x2C + (2 << 7) = 300. Of a fifth byte only the low four bits still fit into
        // the value.
        value |= static_cast<uint32_t>(byte & 0x7F) << (7 * count);
    } while (++count < 5 && (byte & 0x80));
    number = static_cast<int32_t>(value);
    return count;
}

bool CircularBuffer::CheckCompleteStreamNumber() const {
    for (int32_t i = 0; i < std::min(GetUsedSize(), 5); ++i) {
        if (!(GetByte(i) & 0x80) || i == 4) return true;
    }
    return false;
}

void CircularBuffer::Shorten(int32_t length) {
    if (length < 1) throw BufferInvalidArgException();
    if (length >= GetUsedSize()) return Clear();
    _top += static_cast<uint32_t>(length);
}

void CircularBuffer::SetUsedSize(int32_t size) {
    _bottom = _top + static_cast<uint32_t>(std::clamp(size, 0, GetCapacity()));
}

void CircularBuffer::Resize(int32_t size) {
    // The swap comes last: if the held bytes don't fit into the new size, this throws and the
    // buffer stays as it was.
    CircularBuffer resized(size);
    resized.PushNotLength(*this);
    Swap(resized);
}

void CircularBuffer::Swap(CircularBuffer& other) noexcept {
    std::swap(_data, other._data);
    std::swap(_mask, other._mask);
    std::swap(_top, other._top);
    std::swap(_bottom, other._bottom);
}

CircularBuffer CircularBuffer::Clone() const {
    CircularBuffer copy(GetUsedSize());
    copy.PushNotLength(*this);
    return copy;
}

void CircularBuffer::CopyTo(std::span<uint8_t> bytes) const {
    if (bytes.size() > static_cast<size_t>(GetUsedSize())) throw BufferUsedSizeTooShortException();
    for (const auto run : Runs(_top, static_cast<uint32_t>(bytes.size()))) {
        std::ranges::copy(run, bytes.begin());
        bytes = bytes.subspan(run.size());
    }
}

std::span<uint8_t> CircularBuffer::HeldInOneRun() {
    // The copy begins at index 0 and so lies in one run. Spans taken earlier then point to freed
    // memory.
    if (!Held()[1].empty()) Resize(GetCapacity());
    return Held()[0];
}

void CircularBuffer::Add(int32_t length) {
    if (length < 0 || length > GetRemainSize()) ThrowRemainSizeTooShort();
    _bottom += static_cast<uint32_t>(length);
}

std::array<std::span<uint8_t>, 2> CircularBuffer::Runs(uint32_t position, uint32_t size) const {
    // With 8 bytes, position 13 and size 6, at is 5 and first is 3: indexes 5 to 7, then 0 to 2.
    const uint32_t at = position & _mask, first = std::min(size, _mask + 1 - at);
    return {std::span(_data.get() + at, first), std::span(_data.get(), size - first)};
}

void CircularBuffer::WriteAcrossTheEnd(const void* from, size_t size) {
    // Write comes here only when the bytes pass the end, so first is smaller than size.
    const size_t first = _mask + 1 - (_bottom & _mask);
    std::memcpy(&_data[_bottom & _mask], from, first);
    std::memcpy(&_data[0], static_cast<const uint8_t*>(from) + first, size - first);
    _bottom += static_cast<uint32_t>(size);
}

void CircularBuffer::ReadAcrossTheEnd(void* to, size_t size) {
    const size_t first = _mask + 1 - (_top & _mask);
    std::memcpy(to, &_data[_top & _mask], first);
    std::memcpy(static_cast<uint8_t*>(to) + first, &_data[0], size - first);
    _top += static_cast<uint32_t>(size);
}

void CircularBuffer::ThrowRemainSizeTooShort() { throw BufferRemainSizeTooShortException(); }

void CircularBuffer::ThrowUsedSizeTooShort() {
    Clear();
    throw BufferUsedSizeTooShortException();
}

}
