/*
 * Collects 32-bit words four at a time and mixes each full group into the accumulators; ToHashCode
 * then joins these with the words left over. It changes nothing, so more can be added afterwards.
 */
#include "foundation/bytes/HashCode.h"

#include <chrono>

namespace Foundation::inline Utils {

namespace {

constexpr uint32_t Prime1 = 0x9E3779B1, Prime2 = 0x85EBCA77, Prime3 = 0xC2B2AE3D, Prime4 = 0x27D4EB2F,
                   Prime5 = 0x165667B1;

uint32_t SeedOfThisRun() {
    using namespace std::chrono;
    // Taken once, so that equal values hash alike throughout the run.
    static const auto seed =
        uint32_t(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
    return seed;
}

}

HashCode::HashCode() : HashCode(SeedOfThisRun()) {}

void HashCode::AddWord(uint32_t word) {
    _queue[_length++ % 4] = word;
    if (_length % 4 != 0) return;
    const uint32_t first[] = {_seed + Prime1 + Prime2, _seed + Prime2, _seed, _seed - Prime1};
    for (int i = 0; i < 4; ++i) {
        // The first full group starts from the seed, as the accumulators are still zero.
        const uint32_t before = _length == 4 ? first[i] : _accumulators[i];
        _accumulators[i] = std::rotl(before + _queue[i] * Prime2, 13) * Prime1;
    }
}

int32_t HashCode::ToHashCode() const {
    const uint32_t* const mixed = _accumulators;
    uint32_t hash = _length < 4 ? _seed + Prime5
                                : std::rotl(mixed[0], 1) + std::rotl(mixed[1], 7) + std::rotl(mixed[2], 12) +
                                      std::rotl(mixed[3], 18);
    hash += _length * 4;
    // After six words two are left, in slots 0 and 1.
    for (uint32_t i = 0; i < _length % 4; ++i) hash = std::rotl(hash + _queue[i] * Prime3, 17) * Prime4;
    hash = (hash ^ hash >> 15) * Prime2;
    hash = (hash ^ hash >> 13) * Prime3;
    return int32_t(hash ^ hash >> 16);
}

}
