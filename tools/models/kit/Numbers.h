#pragma once

#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

// Colours, turns, chance and noise. Places are the game's: x right, y up, z into the screen.
namespace Models {

using glm::mix, glm::smoothstep;
using glm::quat, glm::vec2, glm::vec3, glm::vec4;

inline float mix(float from, float to, float part) { return from + (to - from) * part; }

constexpr float Tau = 6.2831853f;
const vec3 Up(0, 1, 0), ToViewer(0, 0, -1);

inline vec3 Rgb(int hex) { return vec3(hex >> 16, hex >> 8 & 255, hex & 255) / 255.f; }

// A colour, given as 0x4cc6f2 or as numbers.
struct Tone {
    Tone(int hex, float alpha = 1) : Value(Rgb(hex), alpha) {}
    Tone(vec3 color, float alpha = 1) : Value(color, alpha) {}
    Tone(vec4 color) : Value(color) {}
    vec4 Value;
};

// Degrees about z, then x, then y, as in the game's templates.
quat Turn(vec3 degrees);
// A point on the circle of radius 1, after this part of a round.
inline vec2 Round(float part) { return {std::cos(part * Tau), std::sin(part * Tau)}; }
inline vec3 OnGround(vec2 place, float height = 0) { return {place.x, height, place.y}; }
inline float Wave(float part) { return std::sin(part * Tau); }
// All its colours, once in a round.
inline vec3 Rainbow(float part) { return .7f + .3f * vec3(Wave(part), Wave(part + .33f), Wave(part + .67f)); }
// Rises from 0 to 1 and falls again.
inline float Swell(float t, float from, float full, float until, float to) {
    return smoothstep(from, full, t) - smoothstep(until, to, t);
}

// Whatever uses chance begins with a seed, so that every build makes the same things.
void Seed(uint32_t seed);
float Among(float low, float high);
vec3 AnyDirection();

// Soft hills between 0 and 1, about one unit wide.
float Noise(vec2 at);
// Of points scattered over a tile that repeats: the distances to the nearest two, and a number for the
// nearest.
vec3 Cells(vec2 at, int count, float loose);

}
