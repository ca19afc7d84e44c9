/*
 * Checks where a ray enters a box, and that Meets agrees with EntryOf in each case.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "platform/core/Bounds.h"

using namespace Platform;

TEST(Bounds, ARayMeetsABoxAheadOfItEdgesIncluded) {
    // The box spans 7 to 13 in z. Entry counts in lengths of the direction, so a doubled direction
    // halves 7 to 3.5. From inside it is 0, and a direction of zero meets nothing.
    const Bounds3 box({0, 0, 10}, {2, 4, 6});
    const struct {
        Ray ray;
        std::optional<float> entry;
    } cases[] = {
        {{{0, 0, 0}, {0, 0, 1}}, 7},
        {{{0, 0, 0}, {0, 0, 2}}, 3.5f},
        {{{1, 2, 0}, {0, 0, 1}}, 7},
        {{{1.001f, 0, 0}, {0, 0, 1}}, std::nullopt},
        {{{-9, 0, 0}, {1, 0, 1}}, 8},
        {{{0, 0, 10}, {0, 1, 0}}, 0},
        {{{0, 0, 20}, {0, 0, 1}}, std::nullopt},
        {{{0, 0, 20}, {0, 0, -1}}, 7},
        {{{0, 0, 10}, {0, 0, 0}}, std::nullopt},
        {{{0, NAN, 0}, {0, 1, 1}}, std::nullopt},
        {{{0, 0, 0}, {NAN, 0, 1}}, std::nullopt},
    };
    for (const auto& [ray, entry] : cases) {
        EXPECT_EQ(box.EntryOf(ray), entry) << ray.Origin.x << " " << ray.Direction.x;
        EXPECT_EQ(box.Meets(ray), entry.has_value());
    }
}
