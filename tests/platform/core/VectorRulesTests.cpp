/*
 * Checks the small numeric and vector helpers at the points where plain arithmetic would give NaN,
 * overshoot or depend on rounding. The limits are pinned from both sides, with one value just
 * within a tolerance and one just outside. Exact comparison is used where a function must return
 * the goal itself, and a tolerance where it computes.
 */
#include <cmath>
#include <glm/geometric.hpp>
#include <gtest/gtest.h>
#include <limits>

#include "platform/core/Bounds.h"
#include "platform/core/VectorRules.h"

using namespace Platform;

namespace {

constexpr glm::vec3 Zero(0), Right(1, 0, 0), Up(0, 1, 0);

}

TEST(VectorRules, EqualityNormalizingAndAngles) {
    EXPECT_TRUE(Same(Zero, glm::vec3(0.000009f, 0, 0)));
    EXPECT_FALSE(Same(Zero, glm::vec3(0.00002f, 0, 0)));
    // Below the same tolerance a vector has no usable direction, so the result is zero instead of
    // enlarged noise.
    EXPECT_EQ(Normalize(glm::vec3(0, 0.000009f, 0)), Zero);
    EXPECT_EQ(Normalize(glm::vec3(0, 0.00002f, 0)), Up);
    EXPECT_FLOAT_EQ(Angle(Right, Up * 7.0f), 90);
    // Rounding can push the cosine of opposite vectors slightly below -1, where acos gives NaN.
    // The expected 180 requires it to be held in range.
    EXPECT_FLOAT_EQ(Angle(glm::vec2(0.1f, 0.3f), glm::vec2(-0.1f, -0.3f)), 180);
    EXPECT_EQ(Angle(Right, Zero), 0);
}

TEST(VectorRules, NumbersAreHeldWithinTheirLimits) {
    // The limits are the wrong way round here. The lower one is tested first and wins for 5, while
    // 11 passes it and is cut to 3.
    EXPECT_EQ(Clamp(5, 10, 3), 10);
    EXPECT_EQ(Clamp(11, 10, 3), 3);
    // NaN fails both comparisons and so comes through unchanged.
    EXPECT_TRUE(std::isnan(Clamp(NAN, 0, 1)));
    EXPECT_EQ(Lerp(2.0f, 4, 0.25f), 2.5f);
    EXPECT_EQ(Lerp(Right, Up, 7), Up);
    EXPECT_EQ(Lerp(Right, Up, -1), Right);
    // The tolerance grows with the numbers, to about one part in a million, and has a fixed floor
    // near zero.
    EXPECT_TRUE(IsNearly(1000000, 1000000.9f) && !IsNearly(1000000, 1000002));
    EXPECT_TRUE(IsNearly(0, 0.0000009f) && !IsNearly(0, 0.000002f));
}

TEST(VectorRules, RealNumbersBecomeWholeOnes) {
    EXPECT_EQ(RoundEven(2.5), 2);
    EXPECT_EQ(RoundEven(3.5), 4);
    EXPECT_EQ(ToInt(-2.9), -2);
    // Casting a number that does not fit is undefined in C++, so ToInt stops at the limits of its
    // type and turns NaN into 0.
    EXPECT_EQ(ToInt(1e20), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(ToInt<int64_t>(-INFINITY), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(ToInt<int64_t>(5e9), 5000000000);
    EXPECT_EQ(ToInt(NAN), 0);
}

TEST(VectorRules, MovingEndsExactlyAtTheGoal) {
    EXPECT_EQ(MoveTowards(1, -1, 0.5f), 0.5f);
    EXPECT_EQ(MoveTowards(1, -1, 3), -1);
    EXPECT_EQ(MoveTowards(Zero, Right * 4.0f, 3), Right * 3.0f);
    // The distance of 0.8 is less than the step, so the goal itself is returned. Adding a computed
    // offset to 3.3 could miss 4.1 by a rounding error.
    EXPECT_EQ(MoveTowards(Right * 3.3f, Right * 4.1f, 3), Right * 4.1f);
    // Start and goal are equal, so there is no direction to divide out.
    EXPECT_EQ(MoveTowards(Right, Right, 0), Right);
}

TEST(VectorRules, SlerpTurnsAndStretches) {
    const auto near = [](glm::vec3 a, glm::vec3 b) { return glm::distance(a, b) < 1e-5f; };
    const float half = std::sqrt(0.5f);
    // The direction turns by 45 degrees while the length goes from 1 to 3, so halfway it is 2.
    EXPECT_TRUE(near(Slerp(Right, Up * 3.0f, 0.5f), glm::vec3(half, half, 0) * 2.0f));
    EXPECT_TRUE(near(Slerp(Right, Right * 3.0f, 0.5f), Right * 2.0f));
    EXPECT_TRUE(near(Slerp(Zero, Up, 0.5f), Up * 0.5f));
    // Between opposite vectors there are many ways round, so just the length and the right angle
    // are checked. Several directions are tried because a fixed helper axis could be parallel to
    // one of them.
    for (const glm::vec3& v : {Right, Up, glm::vec3(0.6f, 0, 0.8f)}) {
        const glm::vec3 middle = Slerp(v, -v, 0.5f);
        EXPECT_NEAR(glm::length(middle), 1, 1e-5f);
        EXPECT_NEAR(Angle(middle, v), 90, 0.1f);
    }
}

TEST(VectorRules, SmoothDampComesToRestOnTheGoal) {
    float velocity = 0;
    // One step worked out by hand: omega 2, x 0.2, decay 1 / 1.22108.
    EXPECT_NEAR(SmoothDamp(0, 10, velocity, 1, 0.1f), 0.17264f, 1e-4f);
    // The speed is written back through the reference for the next step: 2 * 20 * 0.1 / 1.22108 =
    // 3.27579.
    EXPECT_NEAR(velocity, 3.27579f, 1e-4f);
    // The starting speed points across the way to the goal, so it has to die down while the place
    // moves along x. 400 steps of 0.02 are 8 seconds.
    glm::vec3 place(0), speed(0, 0, 50);
    for (int i = 0; i < 400; ++i) place = SmoothDamp(place, Right, speed, 0.3f, 0.02f);
    EXPECT_TRUE(Same(place, Right));
    // Thrown at the goal, it stops there instead of passing it.
    velocity = 1000;
    EXPECT_EQ(SmoothDamp(0, 1, velocity, 0.5f, 0.1f), 1);
    EXPECT_EQ(velocity, 0);
}

TEST(Bounds, HoldTheirEdge) {
    const Bounds2 bounds({0, 0}, {2, 4});
    EXPECT_EQ(bounds.Min(), glm::vec2(-1, -2));
    EXPECT_TRUE(bounds.Contains({1, 2}) && bounds.Contains({-1, 0}) && !bounds.Contains({1.0001f, 0}));
    // A negative size puts the lower edge above the upper one, so not even the centre is inside.
    EXPECT_FALSE(Bounds3(Zero, {1, -1, 1}).Contains(Zero));
}
