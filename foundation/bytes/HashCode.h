#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <functional>

namespace Foundation::inline Utils {

// Mixes any number of values into one hash, as xxHash32 does. The result differs from run to run: store none.
class HashCode {
  public:
    HashCode();
    explicit HashCode(uint32_t seed) : _seed(seed) {}

    template <class T>
    HashCode& Add(const T& value) {
        if constexpr (std::same_as<T, float>) {
            AddWord(std::bit_cast<uint32_t>(value));
        } else if constexpr (std::integral<T>) {
            AddWord(uint32_t(value));
            if constexpr (sizeof(T) == 8) AddWord(uint32_t(uint64_t(value) >> 32));
        } else if constexpr (requires { value.GetHashCode(); }) {
            AddWord(uint32_t(value.GetHashCode()));
        } else {
            AddWord(uint32_t(std::hash<T>()(value)));
        }
        return *this;
    }

    int32_t ToHashCode() const;

  private:
    void AddWord(uint32_t word);

    uint32_t _seed;
    uint32_t _length = 0;
    uint32_t _queue[4] = {};  // until there is one for each accumulator
    uint32_t _accumulators[4] = {};
};

}
