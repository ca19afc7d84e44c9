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
    // Where to walk to: on the caster's own side if possible, and there where none of the others stands. The
    // target itself if no ground is in reach.
    glm::vec3 FindPoint(const glm::vec3& caster, std::span<const glm::vec3> others,
                        const Ground& ground) const;
    // Where to fight among the others: that point if all are seen there, else where they are seen best. That
    // is across the target from them, or beside them.
    glm::vec3 FindPlace(const glm::vec3& caster, std::span<const glm::vec3> others,
                        const Ground& ground) const;
    // The like for who stands or is going there already: none unless it is clearly better for him and those
    // who stay.
    std::optional<glm::vec3> FindRoom(const glm::vec3& place, std::span<const glm::vec3> staying,
                                      std::span<const glm::vec3> others, const Ground& ground) const;
};

}
