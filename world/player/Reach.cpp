#include "world/player/Reach.h"

#include <algorithm>
#include <cmath>

#include "platform/core/VectorRules.h"

namespace World {

namespace {

using Platform::Clamp;

// The step of the search, and the gap that is kept from the target's edge.
constexpr float ReachPositionCheckAccuracy = 0.5f;
// The square of the distance within which a place is taken.
constexpr float UnitOverlapMagnitude = 0.5f;
// A point on the very edge of the range would be in or out by its rounding. A narrow range has less to spare.
constexpr float Margin = 0.01f;
// Who stands so far to the side of another is seen, and so is the head of who stands so far behind him.
constexpr float SeenAside = 0.6f, SeenBehind = 1;

struct Band {
    float From, To;
};

// To each side of the target.
Band Aside(const Reach& reach) {
    const float farthest = reach.TargetSize.x / 2 + reach.Range.x - std::min(Margin, reach.Range.x / 2);
    return {std::min(reach.TargetSize.x / 2 + ReachPositionCheckAccuracy, farthest), farthest};
}

Band Depth(const Reach& reach) {
    const float half = reach.TargetSize.z / 2 + reach.Range.z - Margin;
    return {reach.Target.z - half, reach.Target.z + half};
}

std::optional<glm::vec3> SearchSide(const Reach& reach, const glm::vec3& caster, Band side,
                                    std::span<const glm::vec3> others, const Reach::Ground& ground) {
    constexpr float step = ReachPositionCheckAccuracy;
    const Band depth = Depth(reach);
    const float startZ = Clamp(caster.z, depth.From, depth.To);

    std::optional<glm::vec3> point;
    const auto fits = [&](float x, float z) {
        point = ground({x, reach.Target.y, z}, step);
        return point && reach.Holds(*point) && Reach::IsOpen(*point, others);
    };
    float x = Clamp(caster.x, side.From, side.To);
    do {
        if (fits(x, startZ)) return point;
        for (float z = startZ - step; z > depth.From; z -= step) {
            if (fits(x, z)) return point;
        }
        for (float z = startZ + step; z < depth.To; z += step) {
            if (fits(x, z)) return point;
        }
        x -= step;
    } while (x > side.From);
    return std::nullopt;
}

}

bool Reach::IsOpen(const glm::vec3& point, std::span<const glm::vec3> others) {
    return std::ranges::none_of(others, [&](const glm::vec3& other) {
        const glm::vec3 way = other - point;
        return way.x * way.x + way.z * way.z < UnitOverlapMagnitude;
    });
}

bool Reach::IsInSight(const glm::vec3& point, std::span<const glm::vec3> others) {
    return std::ranges::none_of(others, [&](const glm::vec3& other) {
        return std::abs(other.x - point.x) < SeenAside && std::abs(other.z - point.z) < SeenBehind;
    });
}

bool Reach::Holds(const glm::vec3& caster) const {
    const glm::vec3 half = TargetSize * 0.5f;
    const float sideways = std::abs(Target.x - caster.x);
    return std::abs(Target.z - caster.z) <= Range.z + half.z && sideways <= Range.x + half.x &&
           sideways >= half.x;
}

glm::vec3 Reach::FindPoint(const glm::vec3& caster, std::span<const glm::vec3> others,
                           const Ground& ground) const {
    const auto [nearest, farthest] = Aside(*this);
    const Band right{Target.x + nearest, Target.x + farthest}, left{Target.x - farthest, Target.x - nearest};
    const bool isRight = caster.x > Target.x;
    for (const Band side : {isRight ? right : left, isRight ? left : right}) {
        if (const auto open = SearchSide(*this, caster, side, others, ground)) return *open;
        if (const auto taken = SearchSide(*this, caster, side, {}, ground)) return *taken;
    }
    return Target;
}

std::optional<glm::vec3> Reach::FindPointInSight(const glm::vec3& caster, std::span<const glm::vec3> others,
                                                 const Ground& ground) const {
    const Band aside = Aside(*this), depth = Depth(*this);
    std::optional<glm::vec3> nearest;
    for (const float z : {Clamp(caster.z, depth.From, depth.To), depth.From, depth.To}) {
        for (const float side : {-1, 1}) {
            for (float away = aside.From; away <= aside.To; away += SeenAside + Margin) {
                const auto point = ground({Target.x + side * away, Target.y, z}, ReachPositionCheckAccuracy);
                if (point && Holds(*point) && IsInSight(*point, others) &&
                    (!nearest || glm::distance(caster, *point) < glm::distance(caster, *nearest)))
                    nearest = point;
            }
        }
        // Side by side is seen best.
        if (nearest) break;
    }
    return nearest;
}

}
