/*
 * Draws every value from one shared Mersenne Twister, seeded from the random device at the start;
 * after Seed with the same number, the same calls give the same values again.
 */
#include "platform/frame/Random.h"

#include <glm/geometric.hpp>
#include <random>

namespace Platform::Random {

namespace {

std::mt19937_64 s_source{std::random_device{}()};

}

void Seed(uint64_t seed) { s_source.seed(seed); }

double Uniform() {
    constexpr uint64_t steps = uint64_t(1) << 53;
    // One more value than steps, so that 1 can come too.
    return double(std::uniform_int_distribution<uint64_t>(0, steps)(s_source)) / double(steps);
}

double Range(double from, double to) { return from + (to - from) * Uniform(); }
float Range(float from, float to) { return float(Range(double(from), double(to))); }

int64_t Range(int64_t from, int64_t below) {
    if (from == below) return from;
    // Swapped bounds still include the first and leave out the second: Range(5, 2) becomes
    // Range(3, 6) and gives 3, 4 or 5.
    if (from > below) return Range(below + 1, from + 1);
    return std::uniform_int_distribution<int64_t>(from, below - 1)(s_source);
}
int32_t Range(int32_t from, int32_t below) { return int32_t(Range(int64_t(from), int64_t(below))); }

// Draws points in the enclosing cube until one lies within the sphere, which keeps them evenly
// spread. About half of them do, so two rounds are usual.
glm::vec3 InUnitSphere() {
    for (;;) {
        const glm::vec3 point(Range(-1.f, 1.f), Range(-1.f, 1.f), Range(-1.f, 1.f));
        if (glm::dot(point, point) <= 1) return point;
    }
}

}
