#pragma once

#include <concepts>
#include <glm/gtc/quaternion.hpp>

namespace Platform {

// The value after this part of the way, also before its start and beyond its end.
template <class T>
T Between(const T& from, const T& to, double part) {
    if constexpr (std::integral<T>) {
        return static_cast<T>(from + (static_cast<double>(to) - static_cast<double>(from)) * part);
    } else if constexpr (std::floating_point<T>) {
        return static_cast<T>(from + (to - from) * part);
    } else {
        return from + (to - from) * static_cast<float>(part);
    }
}

// The short way round.
glm::quat Between(const glm::quat& from, const glm::quat& to, double part);

}
