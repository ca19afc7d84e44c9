#include "world/player/Reach.h"

#include <algorithm>
#include <cmath>
#include <vector>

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
// Who stands so far to the side of another is seen. Depth is of little help: the camera looks down at a flat
// angle.
constexpr float SeenAside = 0.7f, FarBehind = 4;
// Nobody changes his place to be seen so little better.
constexpr float Trifle = 0.15f;

struct Band {
    float From, To;
};

// Whether none of the others stands there.
bool IsOpen(const glm::vec3& point, std::span<const glm::vec3> others) {
    return std::ranges::none_of(others, [&](const glm::vec3& other) {
        const glm::vec3 way = other - point;
        return way.x * way.x + way.z * way.z < UnitOverlapMagnitude;
    });
}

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
        return point && reach.Holds(*point) && IsOpen(*point, others);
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

// How much is seen of him and of the others, from 0 to 1.
float SightAt(const glm::vec3& point, std::span<const glm::vec3> others) {
    float sight = 1;
    for (const glm::vec3& other : others) {
        if (std::abs(other.z - point.z) < FarBehind)
            sight = std::min(sight, std::abs(other.x - point.x) / SeenAside);
    }
    return sight;
}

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

glm::vec3 Reach::FindPlace(const glm::vec3& caster, std::span<const glm::vec3> others,
                           const Ground& ground) const {
    glm::vec3 best = FindPoint(caster, others, ground);
    float sight = SightAt(best, others);
    if (sight >= 1 - Trifle) return best;
    // From his own side to the other, so that the nearest comes first. Farther across he would leave the
    // screen of who stands here.
    constexpr float step = 0.29f, gap = 0.3f;
    const Band aside = Aside(*this), depth = Depth(*this);
    std::vector<float> columns;
    for (float away = TargetSize.x / 2 + gap; away <= aside.To; away += step) {
        const float x = caster.x > Target.x ? away : -away;
        columns.insert(columns.begin(), x);
        columns.push_back(-x);
    }
    for (const float x : columns) {
        // So close to the target he stands a little before it, or it would hide him.
        const float farthest = std::abs(x) < aside.From ? Target.z - gap - Margin : depth.To;
        const auto point = ground({Target.x + x, Target.y, Clamp(caster.z, depth.From, farthest)},
                                  ReachPositionCheckAccuracy);
        if (!point || !Holds(*point) || SightAt(*point, others) <= sight + Trifle) continue;
        best = *point;
        sight = SightAt(best, others);
    }
    return best;
}

std::optional<glm::vec3> Reach::FindRoom(const glm::vec3& place, std::span<const glm::vec3> staying,
                                         std::span<const glm::vec3> others, const Ground& ground) const {
    const float sight = SightAt(place, staying);
    if (sight >= 1 - Trifle) return std::nullopt;
    const glm::vec3 room = FindPlace(place, others, ground);
    const bool isBetter = Holds(room) && SightAt(room, staying) > sight + Trifle;
    return isBetter ? std::optional(room) : std::nullopt;
}

}
