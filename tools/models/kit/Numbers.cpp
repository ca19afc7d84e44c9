/*
 * Makes rotations and repeatable chance by scrambling whole numbers. Among scrambles a counter
 * that Seed sets and each draw advances, while Noise and Cells scramble grid cells, so their
 * results depend on the arguments alone.
 */
#include "tools/models/kit/Numbers.h"

#include <algorithm>

namespace Models {

namespace {

// Each thread counts for itself, so work running beside it cannot disturb a sequence.
thread_local uint32_t s_chance = 0;

float Scrambled(uint32_t number) {
    number = (number ^ number >> 16) * 0x7feb352d;
    number = (number ^ number >> 15) * 0x846ca68b;
    return float((number ^ number >> 16) >> 8) / float(1 << 24);
}

float ValueOf(vec2 cell, uint32_t kind = 0) {
    return Scrambled(uint32_t(int(cell.x)) * 374761393 + uint32_t(int(cell.y)) * 668265263 +
                     kind * 2246822519 + 77);
}

}

quat Turn(vec3 degrees) {
    const vec3 angle = radians(degrees);
    return angleAxis(angle.y, Up) * angleAxis(angle.x, vec3(1, 0, 0)) * angleAxis(angle.z, vec3(0, 0, 1));
}

// Neighbouring seeds start 1048576 draws apart. Only the lowest 12 bits of a seed count.
void Seed(uint32_t seed) { s_chance = seed << 20; }

float Among(float low, float high) { return mix(low, high, Scrambled(++s_chance)); }

vec3 AnyDirection() {
    const float up = Among(-1, 1);
    return OnGround(Round(Among(0, 1)) * std::sqrt(1 - up * up), up);
}

float Noise(vec2 at) {
    const vec2 cell = floor(at), part = smoothstep(0.f, 1.f, at - cell);
    return mix(mix(ValueOf(cell), ValueOf(cell + vec2(1, 0)), part.x),
               mix(ValueOf(cell + vec2(0, 1)), ValueOf(cell + 1.f), part.x), part.y);
}

vec3 Cells(vec2 at, int count, float loose) {
    vec3 best(9, 9, 0);
    at *= float(count);
    for (int i = 0; i < 9; ++i) {
        // Wrapping the cell makes the tile repeat: with a count of 4, cell -1 gets the point of
        // cell 3.
        const vec2 cell = floor(at) + vec2(i % 3 - 1, i / 3 - 1), inTile = mod(cell, float(count));
        const float away =
            distance(at, cell + .5f + loose * (vec2(ValueOf(inTile, 1), ValueOf(inTile, 2)) - .5f));
        best = away < best.x ? vec3(away, best.x, ValueOf(inTile, 3))
                             : vec3(best.x, std::min(best.y, away), best.z);
    }
    return best;
}

}
