#include "platform/core/VectorRules.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;

TEST_F(SceneTest, WhatStandsOnACanvasFadesMovesAndGrows) {
    SceneObject* const object = Create("panel");
    auto* const group = object->Add<CanvasGroup>();
    auto* const image = object->Add<Image>();
    auto* const rectangle = object->Get<Rectangle>();
    AnimateAlpha(*group, 0, 0.2).Ease(Ease::Linear);
    AnimateColor(*image, Color(1, 0, 0, 1), 0.2);
    AnimateSize(*rectangle, {300, 50}, 0.2);
    AnimateAnchoredPosition(*rectangle, {10, 20}, 0.2);
    Step(2);
    EXPECT_FLOAT_EQ(group->Alpha(), 0.5f);
    Step(2);
    EXPECT_EQ(group->Alpha(), 0);
    EXPECT_EQ(image->GetColor(), Color(1, 0, 0, 1));
    EXPECT_TRUE(Same(rectangle->Size(), {300, 50}));
    EXPECT_TRUE(Same(rectangle->AnchoredPosition(), {10, 20}));
}
