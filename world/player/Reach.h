#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <optional>
#include <span>

namespace World {

// From where a skill hits a target: from its left or its right, not from within it. Heights play no part.
struct Reach {
    // The nearest ground within this distance of a point.
    using Ground = std::function<std::optional<glm::vec3>(const glm::vec3& point, float radius)>;

    glm::vec3 Target;
    glm::vec3 TargetSize;
    glm::vec3 Range;

    bool Holds(const glm::vec3& caster) const;
    // Whether none of the others stands there.
    static bool IsOpen(const glm::vec3& point, std::span<const glm::vec3> others);
    // Whether he and the others don't hide each other there.
    static bool IsInSight(const glm::vec3& point, std::span<const glm::vec3> others);
    // Where to walk to: on the caster's own side if possible, and there where none of the others stands. The
    // target itself if no ground is in reach.
    glm::vec3 FindPoint(const glm::vec3& caster, std::span<const glm::vec3> others,
                        const Ground& ground) const;
    // The nearest that is in sight: beside the others or across from them if possible, else before or behind
    // them.
    std::optional<glm::vec3> FindPointInSight(const glm::vec3& caster, std::span<const glm::vec3> others,
                                              const Ground& ground) const;
};

}
