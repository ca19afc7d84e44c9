/*
 * Turns records into bytes and back, and works out how many bytes a value takes. Pop, Push and
 * GetActualSize are the entry points; they hand the value to the Read, Write or SizeOf overload
 * that fits its type, and these call one another down to primitives and strings. The three sets
 * must agree byte for byte: what Write puts out, Read has to take back and SizeOf has to count.
 * Neither names nor types travel, so both ends need the same fields in the same order.
 */
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "network/engine/CircularBuffer.h"
#include "platform/core/Fields.h"

// How records, and all that stands in them, travel over TCP: the fields in their order with nothing between
// them, a flag before what is optional, a count before a list.
namespace Types {

using ixengine::foundation::CircularBuffer;

// All three answer with a number of bytes.
template <class T>
int32_t Pop(T& to, CircularBuffer& from);
template <class T>
int32_t Push(CircularBuffer& to, const T& value);
template <class T>
int32_t GetActualSize(const T& value);

// Being members of one struct lets each overload see all the others wherever they stand. The
// nested calls need that, for instance with a list of optional records.
struct TcpCodec {
    static void Read(CircularBuffer& from, ixengine::foundation::Primitive auto& value) { from.Pop(value); }
    static void Read(CircularBuffer& from, std::string& text) { from.Pop(text); }

    // Numbers that are no member stay as they came.
    template <class T>
        requires std::is_enum_v<T>
    static void Read(CircularBuffer& from, T& value) {
        // Enums travel as 32 bits, whatever their type is in memory.
        int32_t number;
        from.Pop(number);
        value = T(number);
    }

    // A member left out of FIELDS is neither read, written nor counted.
    template <::Platform::HasFields T>
    static void Read(CircularBuffer& from, T& record) {
        ::Platform::EachField(record, [&](const char*, auto& field) { Read(from, field); });
    }

    template <class T>
    static void Read(CircularBuffer& from, std::optional<T>& value) {
        bool present;
        from.Pop(present);
        // Drops any earlier value first, so a record that is read into twice keeps nothing old
        // when the flag says absent.
        value.reset();
        if (present) Read(from, value.emplace());
    }

    template <class T>
    static void Read(CircularBuffer& from, std::vector<T>& list) {
        int32_t count;
        from.Pop(count);
        // A negative count would pass the next check and become a huge size_t in the reserve
        // below.
        if (count < 0) throw ::Platform::ArgumentOutOfRange("count");
        // An element takes a byte or more. Beyond some room at the start, only what has come takes memory.
        if (count > from.GetUsedSize()) throw CircularBuffer::BufferUsedSizeTooShortException();
        list.clear();
        // A count of 5000 reserves room for 1024; beyond that the list grows as its elements are
        // really read.
        list.reserve(size_t(std::min(count, 1024)));
        while (count-- > 0) Read(from, list.emplace_back());
    }

    // These can be absent in a record, but not on the way.
    template <class T>
    static void Read(CircularBuffer& from, std::optional<std::vector<T>>& list) {
        // This overload is more specialised than the one for a plain optional and so is chosen
        // over it. That is why no flag is read.
        Read(from, list.emplace());
    }
    template <class T>
    static void Read(CircularBuffer& from, std::shared_ptr<T>& record) {
        // Makes a new record on each read, so whoever still holds the old pointer keeps the old
        // content.
        Read(from, *(record = std::make_shared<T>()));
    }

    static void Write(CircularBuffer& to, ixengine::foundation::Primitive auto value) { to.Push(value); }
    static void Write(CircularBuffer& to, const std::string& text) { to.Push(std::string_view(text)); }

    template <class T>
        requires std::is_enum_v<T>
    static void Write(CircularBuffer& to, T value) {
        to.Push(int32_t(value));
    }

    template <::Platform::HasFields T>
    static void Write(CircularBuffer& to, const T& record) {
        ::Platform::EachField(record, [&](const char*, const auto& field) { Write(to, field); });
    }

    template <class T>
    static void Write(CircularBuffer& to, const std::optional<T>& value) {
        to.Push(value.has_value());
        if (value) Write(to, *value);
    }

    template <class T>
    static void Write(CircularBuffer& to, const std::vector<T>& list) {
        to.Push(int32_t(list.size()));
        // This branch must give the same bytes as the loop, for Read has no such shortcut and
        // takes ids one by one.
        if constexpr (std::is_same_v<T, int64_t>) {
            // Lists of ids are many, and lie in memory as they travel.
            to.Push(std::span(reinterpret_cast<const uint8_t*>(list.data()), list.size() * sizeof(T)));
        } else {
            for (const T& element : list) Write(to, element);
        }
    }

    template <class T>
    static void Write(CircularBuffer& to, const std::optional<std::vector<T>>& list) {
        // With no flag written, the reader could not be told that the list is absent. To send
        // nothing, set an empty list.
        Write(to, ::Platform::Need(list));
    }
    template <class T>
    static void Write(CircularBuffer& to, const std::shared_ptr<T>& record) {
        Write(to, ::Platform::Need(record));
    }

    static int32_t SizeOf(ixengine::foundation::Primitive auto value) { return sizeof value; }
    // Four bytes for the length, then the text: "abc" takes 7. The size is in bytes, not
    // characters.
    static int32_t SizeOf(const std::string& text) { return 4 + int32_t(text.size()); }

    template <class T>
        requires std::is_enum_v<T>
    static int32_t SizeOf(T) {
        return 4;
    }

    template <::Platform::HasFields T>
    static int32_t SizeOf(const T& record) {
        // The fields are simply added up, with nothing for the record itself. A Shop without a
        // schedule takes 13 bytes: 8 for the id, 1 for the absent flag and 4 for the enum in
        // ContentStop.
        int32_t size = 0;
        ::Platform::EachField(record, [&](const char*, const auto& field) { size += SizeOf(field); });
        return size;
    }

    template <class T>
    static int32_t SizeOf(const std::optional<T>& value) {
        return 1 + (value ? SizeOf(*value) : 0);
    }

    template <class T>
    static int32_t SizeOf(const std::vector<T>& list) {
        // Starts with the count's four bytes, so three ids make 4 + 3 * 8 = 28.
        int32_t size = 4;
        for (const T& element : list) size += SizeOf(element);
        return size;
    }

    template <class T>
    static int32_t SizeOf(const std::optional<std::vector<T>>& list) {
        return SizeOf(::Platform::Need(list));
    }
    template <class T>
    static int32_t SizeOf(const std::shared_ptr<T>& record) {
        return SizeOf(::Platform::Need(record));
    }
};

template <class T>
int32_t Pop(T& to, CircularBuffer& from) {
    // Measured by how far the used size falls, say from 100 to 72 for 28 bytes, so nothing else
    // may fill or drain the buffer meanwhile. If Read throws, the bytes already taken are not put
    // back here.
    const int32_t before = from.GetUsedSize();
    TcpCodec::Read(from, to);
    return before - from.GetUsedSize();
}

template <class T>
int32_t Push(CircularBuffer& to, const T& value) {
    const int32_t before = to.GetUsedSize();
    TcpCodec::Write(to, value);
    return to.GetUsedSize() - before;
}

template <class T>
int32_t GetActualSize(const T& value) {
    // Needs no buffer, so a caller can learn the size before pushing.
    return TcpCodec::SizeOf(value);
}

}
