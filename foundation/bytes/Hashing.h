#pragma once

#include <cstdint>
#include <functional>
#include <iterator>
#include <span>
#include <string>
#include <string_view>

namespace Foundation::inline Utils {

struct CRC32 {
    static uint32_t GetCrc32(std::span<const uint8_t> buffer);
    // For names known when the program is built.
    static constexpr uint32_t GetCrc32(std::string_view text) {
        uint32_t crc = ~0u;
        for (const char c : text) {
            crc ^= uint8_t(c);
            for (int bit = 0; bit < 8; ++bit) crc = (crc >> 1) ^ (crc & 1 ? 0xEDB88320u : 0u);
        }
        return ~crc;
    }
};

// Joins hash codes, in 32 bits.
struct HashUtil {
    template <class T>
    static int32_t GetHashCode(const T& value) {
        return int32_t(std::hash<T>()(value));
    }
    template <class A, class B, class C>
    static int32_t GetHashCode(const A& value0, const B& value1, const C& value2) {
        return Next(Combine(GetHashCode(value0), GetHashCode(value1)), GetHashCode(value2));
    }
    // 0 for an empty list.
    template <class List>
    static int32_t GetHashCodeOfList(const List& values) {
        int32_t hash = std::empty(values) ? 0 : Seed;
        for (const auto& value : values) hash = Next(hash, GetHashCode(value));
        return hash;
    }
    static int32_t Combine(int32_t h0, int32_t h1) { return Next(Next(Seed, h0), h1); }

  private:
    static constexpr int32_t Seed = 1009;
    static int32_t Next(int32_t hash, int32_t next) {
        return int32_t(uint32_t(hash) * 9176 + uint32_t(next));
    }
};

// A digest as hexadecimal text in lower case.
std::string ToHashString(std::span<const uint8_t> digest);

// As such a text. It tells damaged files, and keeps no secret.
std::string Md5(std::string_view bytes);

}
