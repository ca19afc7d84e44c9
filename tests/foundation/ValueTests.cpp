/*
 * Checks values drawn from a range or a curve, colour conversions, a smooth step and shared
 * materials. The tests share nothing, so each builds the values it asks about. Much of what they
 * pin down is clamping at the ends of a range.
 */
#include <gtest/gtest.h>

#include "foundation/MaterialFactory.h"
#include "foundation/numbers/ColorExtensions.h"
#include "foundation/numbers/MinMaxDistribution.h"
#include "foundation/numbers/XMathf.h"
#include "platform/drawing/materials/Material.h"

using namespace Foundation;

TEST(MinMaxDistribution, GivesAValueOfItsKind) {
    EXPECT_EQ(MinMaxDistribution(5).Evaluate(3), 5);
    const MinMaxDistribution range(2, 4);
    EXPECT_EQ(range.Evaluate(0, 0.5f), 3);
    // A factor beyond 1 counts as 1, so the upper end is not passed.
    EXPECT_EQ(range.Evaluate(0, 2), 4);
    EXPECT_GE(range.Evaluate(0), 2);
    EXPECT_LE(range.Evaluate(0), 4);
    const Curve rising{{{0, 0, 1, 1}, {2, 2, 1, 1}}, false}, flat{{{0, 3, 0, 0}}, false};
    EXPECT_FLOAT_EQ(MinMaxDistribution(rising).Evaluate(1.5f), 1.5f);
    EXPECT_FLOAT_EQ(MinMaxDistribution(rising).Evaluate(1.5f, 0), 1);
    // At time 1 the two curves give 1 and 3, and half way between them is 2.
    EXPECT_FLOAT_EQ(MinMaxDistribution(rising, flat).Evaluate(1, 0.5f), 2);
}

TEST(Colors, TurnIntoHueAndLightnessAndBack) {
    const HSL red = RGBToHSL({1, 0, 0, 1}), blue = RGBToHSL({0, 0, 1, 1});
    EXPECT_FLOAT_EQ(red.H, 0);
    EXPECT_FLOAT_EQ(red.S, 1);
    EXPECT_FLOAT_EQ(red.L, 0.5f);
    // Hue runs from 0 to 1, so blue at 240 of 360 degrees is 2/3.
    EXPECT_FLOAT_EQ(blue.H, 2 / 3.f);
    EXPECT_EQ(HSLToRGB(red), Color(1, 0, 0, 1));
    EXPECT_EQ(HSLToRGB({0, 0, 1.5f}), Color(1));
    EXPECT_EQ(HSLToRGB({0, 0, 1.5f}, true), Color(1.5f, 1.5f, 1.5f, 1));
    // Dark red has lightness 0.25 and pure red 0.5, and alpha stays as it was. The negative amount
    // below changes nothing.
    EXPECT_EQ(Lighten({0.5f, 0, 0, 0.3f}, 1), Color(1, 0, 0, 0.3f));
    EXPECT_EQ(Lighten({0.5f, 0, 0, 1}, -1), Color(0.5f, 0, 0, 1));
    EXPECT_EQ(Alpha(Color(0), 1.7f), Color(0, 0, 0, 1));
}

TEST(XMathf, SmootherStepStaysBetweenItsEnds) {
    EXPECT_EQ(XMathf::SmootherStep(0, 1, 0.5f), 0.5f);
    EXPECT_EQ(XMathf::SmootherStep(2, 4, 1), 0);
    EXPECT_EQ(XMathf::SmootherStep(2, 4, 5), 1);
}

TEST(MaterialFactory, SharesOneMaterialForEachShader) {
    MaterialFactory factory;
    const auto material = factory.CreateShared("Hidden/Copy");
    ASSERT_TRUE(material);
    EXPECT_EQ(material->Name(), "Copy");
    EXPECT_EQ(factory.CreateShared("Hidden/Copy"), material);
    EXPECT_FALSE(factory.CreateShared("no/such"));
}
