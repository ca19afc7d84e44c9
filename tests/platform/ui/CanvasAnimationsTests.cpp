/*
 * Runs two fades and a move at the same time on one object and checks the group halfway and all
 * three at their end.
 */
#include "platform/core/VectorRules.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;

TEST_F(SceneTest, WhatStandsOnACanvasFadesAndMoves) {
    SceneObject* const object = Create("panel");
    auto* const group = object->Add<CanvasGroup>();
    auto* const image = object->Add<Image>();
    auto* const rectangle = object->Get<Rectangle>();
    AnimateAlpha(*group, 0, 0.2).Ease(Ease::Linear);
    AnimateAlpha(*image, 0, 0.2);
    AnimateAnchoredPosition(*rectangle, {10, 20}, 0.2);
    // Halfway through the 0.2 seconds only the group has a value that is easy to tell, as its ease
    // is linear.
    Step(2);
    EXPECT_FLOAT_EQ(group->Alpha(), 0.5f);
    Step(2);
    EXPECT_EQ(group->Alpha(), 0);
    EXPECT_EQ(image->GetColor(), Color(1, 1, 1, 0));
    EXPECT_TRUE(Same(rectangle->AnchoredPosition(), {10, 20}));
}
