#pragma once

#include <algorithm>
#include <bitset>
#include <cstdint>
#include <string>

#include "foundation/Throw.h"
#include "foundation/bytes/HashCode.h"

// The bits of a float are std::bit_cast<int32_t>(value).
namespace Foundation::inline Utils::BitUtil {

// The lowest n bits, the highest of them first.
inline std::string ToString(uint64_t bits, int n = 64) {
    return std::bitset<64>(bits).to_string().substr(size_t(64 - std::clamp(n, 0, 64)));
}

}

namespace Foundation::inline Collections::inline Specialized {

// Flags in one word. An index outside 0 to 63 throws. Nothing uses it yet.
class BitVector64 {
  public:
    bool operator[](int index) const { return _bits[Checked(index)]; }
    std::bitset<64>::reference operator[](int index) { return _bits[Checked(index)]; }

    bool operator==(const BitVector64&) const = default;
    int32_t GetHashCode() const { return HashCode().Add(_bits.to_ullong()).ToHashCode(); }
    std::string ToString() const { return "BitVector64[bits=" + BitUtil::ToString(_bits.to_ullong()) + "]"; }

  private:
    static size_t Checked(int index) {
        if (index < 0 || index > 63) Throw::ArgumentOutOfRangeException_Index();
        return size_t(index);
    }

    std::bitset<64> _bits;
};

}
