#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <type_traits>

// The rules of equality, zero vectors and limits that movement relies on. Angles are degrees.
namespace Platform {

// Closer than a hundred-thousandth.
bool Same(const glm::vec2& a, const glm::vec2& b);
bool Same(const glm::vec3& a, const glm::vec3& b);

// Zero for a vector too short to have a direction.
glm::vec2 Normalize(const glm::vec2& v);
glm::vec3 Normalize(const glm::vec3& v);

// From 0 to 180, and 0 with a zero vector.
float Angle(const glm::vec2& a, const glm::vec2& b);
float Angle(const glm::vec3& a, const glm::vec3& b);

// Where `low` is above `high`, `low` wins below it. NaN stays NaN.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
    if (value < low) return low;
    return value > high ? high : value;
}

// For numbers, vectors and colours; never leaves the way from `a` to `b`.
template <class T>
constexpr T Lerp(const T& a, const std::type_identity_t<T>& b, float t) {
    if (t >= 1) return b;
    return t > 0 ? T(a + (b - a) * t) : a;
}

// At most `step` nearer to `goal`, and exactly there in the end.
float MoveTowards(float from, float goal, float step);
glm::vec2 MoveTowards(const glm::vec2& from, const glm::vec2& goal, float step);
glm::vec3 MoveTowards(const glm::vec3& from, const glm::vec3& goal, float step);

// Turns the direction and changes the length evenly. Opposite vectors turn about a fixed axis.
glm::vec3 Slerp(const glm::vec3& a, const glm::vec3& b, float t);

// A critically damped spring: about `smoothTime` seconds to the goal. `velocity` is kept between calls.
float SmoothDamp(float from, float goal, float& velocity, float smoothTime, float seconds);
glm::vec3 SmoothDamp(const glm::vec3& from, const glm::vec3& goal, glm::vec3& velocity, float smoothTime,
                     float seconds);

// Equal but for a millionth of the larger amount, or a millionth.
bool IsNearly(float a, float b);

// Halves go to the even neighbour.
double RoundEven(double x);

// Cuts towards zero, holds at the ends of the range, and makes 0 of NaN.
template <class Int = int32_t>
constexpr Int ToInt(double x) {
    static_assert(std::is_signed_v<Int>);
    constexpr double limit = double(uint64_t(1) << (sizeof(Int) * 8 - 1));
    constexpr auto highest = Int((uint64_t(1) << (sizeof(Int) * 8 - 1)) - 1);
    if (x != x) return 0;
    if (x >= limit) return highest;
    return x < -limit ? Int(-highest - 1) : Int(x);
}

}
