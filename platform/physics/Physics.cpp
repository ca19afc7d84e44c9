/*
 * Casts rays and spheres against the enabled colliders, on the layers a mask allows. Each filters
 * the colliders and normalizes the direction, then the three queries gather all hits or keep the
 * nearest.
 */
#include "platform/physics/Physics.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "platform/physics/Collider.h"

namespace Platform::Physics {

namespace {

// Calls take(collider, ray, length) for all that the mask allows; the ray's direction is then one long.
template <class Take>
void Each(const Platform::Ray& ray, float length, uint32_t mask, const Take& take) {
    // Length is measured in world units whatever the direction's own length: (0, 0, 2) becomes (0,
    // 0, 1), and 10 stays 10. Written as negations, the tests also turn away NaN.
    const float along = glm::length(ray.Direction);
    if (!(along > 0) || !(length > 0)) return;
    const Platform::Ray unit{ray.Origin, ray.Direction / along};
    // Bit n of the mask stands for layer n: a mask of 8 lets only layer 3 through.
    for (Collider* collider : Colliders())
        if (mask >> collider->Object().Layer() & 1 && !collider->Object().IsDying()) take(*collider, unit);
}

std::optional<RayHit> HitOf(Collider& collider, const Platform::Ray& ray, float length) {
    const std::optional<float> distance = collider.HitBy(ray, length);
    if (!distance) return std::nullopt;
    return RayHit{ray.At(*distance), *distance, &collider, &collider.Object()};
}

}

std::vector<RayHit> RayAll(const Platform::Ray& ray, float length, uint32_t mask) {
    std::vector<RayHit> hits;
    Each(ray, length, mask, [&](Collider& collider, const Platform::Ray& unit) {
        if (const std::optional<RayHit> hit = HitOf(collider, unit, length)) hits.push_back(*hit);
    });
    // Stable, so hits at equal distance keep the order of the colliders.
    std::ranges::stable_sort(hits, {}, &RayHit::Distance);
    return hits;
}

std::optional<RayHit> Ray(const Platform::Ray& ray, float length, uint32_t mask) {
    std::optional<RayHit> nearest;
    Each(ray, length, mask, [&](Collider& collider, const Platform::Ray& unit) {
        // The nearest hit so far shortens the search: after one at 4 of 10, later colliders are
        // asked only up to 4. A tie keeps the earlier one.
        const std::optional<RayHit> hit = HitOf(collider, unit, nearest ? nearest->Distance : length);
        if (hit && (!nearest || hit->Distance < nearest->Distance)) nearest = hit;
    });
    return nearest;
}

std::optional<RayHit> Sphere(float radius, const Platform::Ray& ray, float length, uint32_t mask) {
    std::optional<RayHit> nearest;
    Each(ray, length, mask, [&](Collider& collider, const Platform::Ray& unit) {
        const auto touch = collider.TouchedBy(radius, unit, nearest ? nearest->Distance : length);
        if (touch && (!nearest || touch->Distance < nearest->Distance))
            nearest = RayHit{touch->Point, touch->Distance, &collider, &collider.Object()};
    });
    return nearest;
}

}
