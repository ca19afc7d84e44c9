/*
 * Tests rays and balls against a bare set of triangles, with no scene or collider around it. A ray
 * counts when it comes from the front and within its length; a ball also touches an edge that its
 * middle passes by. Most cases use one large square of ground, so distances follow from heights.
 */
#include <cmath>
#include <glm/geometric.hpp>
#include <gtest/gtest.h>

#include "platform/physics/TriangleShape.h"

using namespace Platform;
using glm::vec3;

namespace {

// Ground at y = 2, clockwise as seen from above.
TriangleShape Ground() {
    const vec3 a{-100, 2, -100}, b{-100, 2, 100}, c{100, 2, 100}, d{100, 2, -100};
    return TriangleShape({a, b, c, a, c, d});
}

}

TEST(TriangleShape, IsMetByARayFromItsFront) {
    const TriangleShape ground = Ground();
    // Scaled to length 1 this is (0.6, -0.8, 0), so 4 units down from y = 6 take 4 / 0.8 = 5 along
    // the ray.
    const vec3 slope = glm::normalize(vec3(3, -4, 0));
    const struct {
        Ray ray;
        float length;
        std::optional<float> distance;
    } cases[] = {
        {{{0.1f, 102, 0.2f}, {0, -1, 0}}, 200, 100},   {{{0.1f, 102, 0.2f}, {0, -1, 0}}, 99, std::nullopt},
        {{{0.1f, 6, 0.2f}, slope}, INFINITY, 5},       {{{0, 2, 0}, {0, -1, 0}}, 10, std::nullopt},
        {{{0, 1, 0}, {0, 1, 0}}, 10, std::nullopt},    {{{0, 3, 0}, {1, 0, 0}}, 500, std::nullopt},
        {{{0, 3, 0}, {0, -1, 0}}, 0, std::nullopt},    {{{0, 3, 0}, {0, -1, 0}}, NAN, std::nullopt},
        {{{NAN, 3, 0}, {0, -1, 0}}, 10, std::nullopt},
    };
    for (const auto& [ray, length, distance] : cases) {
        // The cases without a distance start on the ground or behind it, run level with it, or
        // have a length or origin that is zero or not a number.
        const std::optional<float> hit = ground.HitBy(ray, length);
        ASSERT_EQ(hit.has_value(), distance.has_value()) << ray.Origin.y << " " << length;
        if (distance) EXPECT_NEAR(*hit, *distance, 1e-4f);
    }
}

TEST(TriangleShape, WithoutTrianglesMeetsNothing) {
    const TriangleShape nothing({});
    const Ray slope{{-3, 3, -3}, glm::normalize(vec3(1, -1, 1))};
    EXPECT_FALSE(nothing.HitBy(slope, 10));
    EXPECT_FALSE(nothing.TouchedBy(2, slope, 10));
}

TEST(TriangleShape, IsTouchedByABallThatPassesBesideIt) {
    const TriangleShape ground = Ground();
    const Ray past{{0, 5, 100.5f}, {0, -1, 0}};
    EXPECT_FALSE(ground.HitBy(past, 10));
    const auto touch = ground.TouchedBy(0.75f, past, 10);
    ASSERT_TRUE(touch);
    EXPECT_NEAR(glm::distance(touch->Point, vec3(0, 2, 100)), 0, 0.01f);
    // The ball's middle passes 0.5 beside the edge, so it touches while still sqrt(0.75^2 - 0.5^2)
    // = 0.559 above it, after 2.441 of the 3 units.
    EXPECT_NEAR(touch->Distance, 3 - std::sqrt(0.75f * 0.75f - 0.25f), 0.01f);
    // A radius of 0.4 does not bridge the 0.5 to the edge.
    EXPECT_FALSE(ground.TouchedBy(0.4f, past, 10));
    EXPECT_FALSE(ground.TouchedBy(4, past, 10)) << "it touches the ground from the start";
}
