#include "platform/core/VectorRules.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <numbers>

namespace Platform {

namespace {

constexpr float Shortest = 1e-5f;

template <class V>
V NormalizeVector(const V& v) {
    const float length = glm::length(v);
    return length > Shortest ? v / length : V(0);
}

template <class V>
float AngleBetween(const V& a, const V& b) {
    const double lengths = double(glm::length(a)) * double(glm::length(b));
    if (lengths < 1e-15) return 0;
    return float(std::acos(std::clamp(double(glm::dot(a, b)) / lengths, -1.0, 1.0)) * 180 / std::numbers::pi);
}

template <class V>
V MoveVector(const V& from, const V& goal, float step) {
    const V way = goal - from;
    const float distance = glm::length(way);
    return distance <= step || distance == 0 ? goal : from + way / distance * step;
}

template <class V>
V Spring(const V& from, const V& goal, V& velocity, float smoothTime, float seconds) {
    const float omega = 2 / std::max(smoothTime, 1e-4f);
    const float x = omega * seconds;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const V away = from - goal;
    const V drift = (velocity + away * omega) * seconds;
    const V left = (away + drift) * decay;
    float passed;
    if constexpr (std::is_same_v<V, float>) {
        passed = -away * left;
    } else {
        passed = -glm::dot(away, left);
    }
    if (passed > 0) {
        velocity = V(0);
        return goal;
    }
    velocity = (velocity - drift * omega) * decay;
    return goal + left;
}

}

bool Same(const glm::vec2& a, const glm::vec2& b) { return glm::dot(a - b, a - b) < 1e-10f; }
bool Same(const glm::vec3& a, const glm::vec3& b) { return glm::dot(a - b, a - b) < 1e-10f; }

glm::vec2 Normalize(const glm::vec2& v) { return NormalizeVector(v); }
glm::vec3 Normalize(const glm::vec3& v) { return NormalizeVector(v); }

float Angle(const glm::vec2& a, const glm::vec2& b) { return AngleBetween(a, b); }
float Angle(const glm::vec3& a, const glm::vec3& b) { return AngleBetween(a, b); }

float MoveTowards(float from, float goal, float step) {
    return std::abs(goal - from) <= step ? goal : from + (goal > from ? step : -step);
}
glm::vec2 MoveTowards(const glm::vec2& from, const glm::vec2& goal, float step) {
    return MoveVector(from, goal, step);
}
glm::vec3 MoveTowards(const glm::vec3& from, const glm::vec3& goal, float step) {
    return MoveVector(from, goal, step);
}

glm::vec3 Slerp(const glm::vec3& a, const glm::vec3& b, float t) {
    const float lengthA = glm::length(a), lengthB = glm::length(b);
    if (t <= 0) return a;
    if (t >= 1) return b;
    if (lengthA < Shortest || lengthB < Shortest) return Lerp(a, b, t);
    const glm::vec3 from = a / lengthA, to = b / lengthB;
    const float cosine = glm::dot(from, to);
    if (cosine > 1 - 1e-6f) return Lerp(a, b, t);
    // What is at right angles to `from` in the plane of the turn.
    glm::vec3 side = to - from * cosine;
    if (cosine < -1 + 1e-6f) {
        side = glm::cross(from, std::abs(from.y) < 0.9f ? glm::vec3(0, 1, 0) : glm::vec3(1, 0, 0));
    }
    const float angle = std::acos(std::clamp(cosine, -1.0f, 1.0f)) * t;
    return (from * std::cos(angle) + glm::normalize(side) * std::sin(angle)) * Lerp(lengthA, lengthB, t);
}

float SmoothDamp(float from, float goal, float& velocity, float smoothTime, float seconds) {
    return Spring(from, goal, velocity, smoothTime, seconds);
}
glm::vec3 SmoothDamp(const glm::vec3& from, const glm::vec3& goal, glm::vec3& velocity, float smoothTime,
                     float seconds) {
    return Spring(from, goal, velocity, smoothTime, seconds);
}

bool IsNearly(float a, float b) {
    return a == b || std::abs(a - b) <= 1e-6f * std::max({1.0f, std::abs(a), std::abs(b)});
}

double RoundEven(double x) { return std::nearbyint(x); }

}
