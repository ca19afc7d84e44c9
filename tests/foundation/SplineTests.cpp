/*
 * Checks points along a spline of evenly spaced points on a line, where x is 6 times the age.
 */
#include <gtest/gtest.h>

#include "foundation/numbers/Spline.h"

using namespace Foundation;

TEST(Spline, LeadsFromItsFirstPointToItsLast) {
    Spline spline;
    for (int i = 0; i < 7; ++i) spline.points.emplace_back(i, 0, 0);
    EXPECT_FLOAT_EQ(spline.GetPoint(0).x, 0);
    EXPECT_FLOAT_EQ(spline.GetPoint(0.25f).x, 1.5f);
    EXPECT_FLOAT_EQ(spline.GetPoint(1).x, 6);
    spline.timeOffset = 0.5f;
    // 0.75 + 0.5 wraps round to 0.25, hence 1.5; reversed it is 6 - 1.5 = 4.5.
    EXPECT_FLOAT_EQ(spline.GetPoint(0.75f).x, 1.5f);
    spline.reversed = true;
    EXPECT_FLOAT_EQ(spline.GetPoint(0.75f).x, 4.5f);
    EXPECT_EQ(spline.GetPoint(NAN), spline.points[0]) << "an age of 0 in a life of 0";
    EXPECT_EQ(Spline().GetPoint(1), glm::vec3(0));
}
