#pragma once

#include <algorithm>
#include <memory>
#include <optional>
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

struct TcpReader {
    CircularBuffer& From;

    template <class T>
    void operator()(const char*, T& field) {
        Read(field);
    }

    void Read(ixengine::foundation::Primitive auto& value) { From.Pop(value); }
    void Read(std::string& text) { From.Pop(text); }

    // Numbers that are no member stay as they came.
    template <class T>
        requires std::is_enum_v<T>
    void Read(T& value) {
        int32_t number;
        From.Pop(number);
        value = T(number);
    }

    template <::Platform::HasFields T>
    void Read(T& record) {
        ::Platform::EachField(record, *this);
    }

    template <class T>
    void Read(std::optional<T>& value) {
        bool present;
        From.Pop(present);
        value.reset();
        if (present) Read(value.emplace());
    }

    template <class T>
    void Read(std::vector<T>& list) {
        int32_t count;
        From.Pop(count);
        if (count < 0) throw ::Platform::ArgumentOutOfRange("count");
        // An element takes a byte or more. Beyond some room at the start, only what has come takes memory.
        if (count > From.GetUsedSize()) throw CircularBuffer::BufferUsedSizeTooShortException();
        list.clear();
        list.reserve(size_t(std::min(count, 1024)));
        while (count-- > 0) Read(list.emplace_back());
    }

    // These can be absent in a record, but not on the way.
    template <class T>
    void Read(std::optional<std::vector<T>>& list) {
        Read(list.emplace());
    }
    template <class T>
    void Read(std::shared_ptr<T>& record) {
        Read(*(record = std::make_shared<T>()));
    }
};

struct TcpWriter {
    CircularBuffer& To;

    template <class T>
    void operator()(const char*, const T& field) {
        Write(field);
    }

    void Write(ixengine::foundation::Primitive auto value) { To.Push(value); }
    void Write(const std::string& text) { To.Push(std::string_view(text)); }

    template <class T>
        requires std::is_enum_v<T>
    void Write(T value) {
        To.Push(int32_t(value));
    }

    template <::Platform::HasFields T>
    void Write(const T& record) {
        ::Platform::EachField(record, *this);
    }

    template <class T>
    void Write(const std::optional<T>& value) {
        To.Push(value.has_value());
        if (value) Write(*value);
    }

    template <class T>
    void Write(const std::vector<T>& list) {
        To.Push(int32_t(list.size()));
        for (const T& element : list) Write(element);
    }

    template <class T>
    void Write(const std::optional<std::vector<T>>& list) {
        Write(::Platform::Need(list ? &*list : nullptr));
    }
    template <class T>
    void Write(const std::shared_ptr<T>& record) {
        Write(::Platform::Need(record));
    }
};

struct TcpSize {
    int32_t Size = 0;

    template <class T>
    void operator()(const char*, const T& field) {
        Add(field);
    }

    void Add(ixengine::foundation::Primitive auto value) { Size += sizeof value; }
    void Add(const std::string& text) { Size += 4 + int32_t(text.size()); }

    template <class T>
        requires std::is_enum_v<T>
    void Add(T) {
        Size += 4;
    }

    template <::Platform::HasFields T>
    void Add(const T& record) {
        ::Platform::EachField(record, *this);
    }

    template <class T>
    void Add(const std::optional<T>& value) {
        Size += 1;
        if (value) Add(*value);
    }

    template <class T>
    void Add(const std::vector<T>& list) {
        Size += 4;
        for (const T& element : list) Add(element);
    }

    template <class T>
    void Add(const std::optional<std::vector<T>>& list) {
        Add(::Platform::Need(list ? &*list : nullptr));
    }
    template <class T>
    void Add(const std::shared_ptr<T>& record) {
        Add(::Platform::Need(record));
    }
};

template <class T>
int32_t Pop(T& to, CircularBuffer& from) {
    const int32_t before = from.GetUsedSize();
    TcpReader{from}.Read(to);
    return before - from.GetUsedSize();
}

template <class T>
int32_t Push(CircularBuffer& to, const T& value) {
    const int32_t before = to.GetUsedSize();
    TcpWriter{to}.Write(value);
    return to.GetUsedSize() - before;
}

template <class T>
int32_t GetActualSize(const T& value) {
    TcpSize size;
    size.Add(value);
    return size.Size;
}

}
