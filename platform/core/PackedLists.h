#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Platform {

// Plain records as bundles hold them. A list is how many, then that many.
class PackedWriter {
  public:
    explicit PackedWriter(std::string_view mark) : _bytes(mark) {}

    template <class T>
    void Put(const T& value) {
        static_assert(std::is_standard_layout_v<T>);
        _bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    template <class T>
    void Put(const std::vector<T>& list) {
        static_assert(std::is_standard_layout_v<T>);
        Put(uint32_t(list.size()));
        _bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
    }
    void Put(const std::string& text) {
        Put(uint32_t(text.size()));
        _bytes += text;
    }

    std::string Take() { return std::move(_bytes); }

  private:
    std::string _bytes;
};

// Reads the same. Of what is cut short the rest is zero and empty.
class PackedReader {
  public:
    // What does not begin with the mark is not whole.
    PackedReader(std::string_view bytes, std::string_view mark) : _rest(bytes) {
        if (bytes.starts_with(mark)) {
            _rest.remove_prefix(mark.size());
        } else {
            Fail();
        }
    }

    template <class T>
    void Read(T& value) {
        if (_rest.size() < sizeof value) return Fail();
        Take(&value, sizeof value);
    }
    template <class T>
    void Read(std::vector<T>& list) {
        list.resize(Count(sizeof(T)));
        Take(list.data(), list.size() * sizeof(T));
    }
    void Read(std::string& text) {
        text.resize(Count(1));
        Take(text.data(), text.size());
    }
    // How many are to come, each of at least this size.
    uint32_t Count(size_t smallest) {
        uint32_t count = 0;
        Read(count);
        if (count <= _rest.size() / smallest) return count;
        Fail();
        return 0;
    }

    bool IsWhole() const { return !_failed && _rest.empty(); }

  private:
    void Take(void* to, size_t size) {
        if (size == 0) return;
        std::memcpy(to, _rest.data(), size);
        _rest.remove_prefix(size);
    }
    void Fail() {
        _failed = true;
        _rest = {};
    }

    std::string_view _rest;
    bool _failed = false;
};

}
