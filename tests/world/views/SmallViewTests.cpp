/*
 * Checks small view components one at a time: material overrides, moving textures, warp lights,
 * footsteps and motion along curves. Most tests build a bare object, set the component's fields
 * directly and compare the result with numbers that can be worked out by hand. Only those that
 * depend on frames call Step; the others ask the component for a given time or size.
 */
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/Search.h"
#include "tests/world/views/ViewFixture.h"
#include "world/area/SceneSettings.h"
#include "world/views/FootStepsManager.h"
#include "world/views/MotionControl.h"
#include "world/views/materials/MaterialAnimation.h"
#include "world/views/materials/MaterialPropertyOverrides.h"
#include "world/views/materials/Uniforms.h"
#include "world/views/warp/WarpLine.h"

namespace World {

namespace {

using SmallViews = ViewTest;

TEST_F(SmallViews, OverridesOfOneFrameCombineAndReplaceEarlierOnes) {
    SceneObject& model = *Create("Model");
    auto& renderer = *model.Add<MeshRenderer>();
    renderer.SharedMaterials = {std::make_shared<Material>(Shader::Find("Tovanel/Unit"))};
    // The hit colour and the overlay come from different controllers but are set in the same
    // frame, so both must be found in the one property block.
    model.Add<HitColorController>()->SetColor(Color(1));
    auto& overlay = *model.Add<MaterialOverlayController>();
    overlay.EnableOverlay({.Animated = true});
    // The second call replaces the first instead of adding to it. Animated is left out here, so
    // its keyword has to be off again afterwards.
    overlay.EnableOverlay({.Modulate = true});
    Step();
    EXPECT_TRUE(renderer.Block()->FindVector(Uniforms::HitColor) &&
                renderer.Block()->FindVector(Uniforms::OverlayScale));
    EXPECT_TRUE(renderer.SharedMaterials[0]->HasKeyword("_OVERLAYMOD_ON"));
    EXPECT_FALSE(renderer.SharedMaterials[0]->HasKeyword("_ANIMATEDOVERLAY_ON"));

    // This comes one frame later, so it does not join the earlier overrides but takes their place,
    // and the hit colour is gone.
    model.Add<OutlineController>()->SetOutline(Color(1), 2);
    Step();
    EXPECT_TRUE(!renderer.Block()->FindVector(Uniforms::HitColor) &&
                renderer.Block()->FindVector(Uniforms::OutlineColor));
}

TEST_F(SmallViews, TexturesScrollScaleAndTurnAboutTheirPivot) {
    const auto model = Author("water", R"({
        "MaterialAnimation": {"timeScale": 2, "operations": [
            {"operation": "Translate", "speedX": {"ConstantMax": 1}},
            {"operation": "Scale", "scaleX": {"ConstantMax": 3}, "scaleY": {"ConstantMax": 1}}]},
        "LegacyMaterialAnimation": {"animations": [{"type": "Rotation", "uvSet": "UV1", "speed": [90, 0], "offset": [0.5, 0.5]}]}})");
    const glm::vec4 place(1, 0.5f, 0, 1);
    // The time 10 is divided by the timeScale 2, which gives a shift of 5. The operations apply in
    // the order they are written, so x becomes (1 + 5) * 3 = 18, while the scale of 1 leaves y
    // alone.
    EXPECT_EQ(model->Get<MaterialAnimation>()->At(10).Matrices()[0] * place, glm::vec4(18, 0.5f, 0, 1));
    const glm::vec2 turned = model->Get<LegacyMaterialAnimation>()->At(1).Matrices()[1] * place;
    // Seen from the pivot (0.5, 0.5) the point lies at (0.5, 0). A turn of 90 degrees brings it to
    // (0, 0.5), which is (0.5, 1) after adding the pivot again.
    EXPECT_NEAR(glm::distance(turned, {0.5f, 1}), 0, 1e-5);
}

TEST_F(SmallViews, AWarpLineHasALightAtEverySpacing) {
    const struct {
        glm::vec2 Size;
        float Spacing;
        size_t Lights;
        // The lights run along the longer side. 3 / 0.1 gives 30 gaps and so 31 lights. 2.25 / 0.5
        // leaves 4 whole gaps, which are widened so that the fifth light still stands at the far
        // end. A side shorter than the spacing, or a spacing of zero, gives one light at the
        // start.
        glm::vec3 First, Last;
    } cases[] = {{{3, 0.5f}, 0.1f, 31, {-1.5f, 0, 0}, {1.5f, 0, 0}},
                 {{0.5f, 2.25f}, 0.5f, 5, {0, 0, 1.125f}, {0, 0, -1.125f}},
                 {{0.2f, 0}, 0.5f, 1, {-0.1f, 0, 0}, {-0.1f, 0, 0}},
                 {{2, 0}, 0, 1, {-1, 0, 0}, {-1, 0, 0}}};
    auto& line = *Create("Line")->Add<WarpLine>();
    for (const auto& one : cases) {
        line.spacingX = line.spacingY = one.Spacing;
        line.SetPositionAndSize({}, one.Size);
        EXPECT_EQ(line.Places().size(), one.Lights);
        EXPECT_EQ(line.Places().front(), one.First);
        EXPECT_EQ(line.Places().back(), one.Last);
    }
}

TEST_F(SmallViews, AStepRaisesWhatTheMapSaysAndNothingOutsideIt) {
    auto& settings = *Create("Area")->Add<SceneSettings>();
    // The bounds are a centre and a size, so they reach from 8 to 12 in x. Each of the two pixels
    // covers 2 units: 9 falls on the first, 11 on the second, while 7.5 and 12.5 lie outside.
    settings.SetBounds({{10, 0}, {4, 2}});
    settings.footStepMap =
        std::make_shared<Texture>(2, 1, std::vector<uint8_t>{0, 0, 0, 255, 127, 0, 128, 0});
    settings.footStepEffects = {
        {},
        Author("splash",
               R"({"name": "Splash", "Skill": {}, "children": [{"SkillState": {"Type": "Action"}}]})")};
    settings.Object().Add<FootStepsManager>();
    LegacyUnit& unit = AddUnit();
    Step();
    for (const auto [x, splashes] : {std::pair(7.5f, false), {9.f, false}, {11.f, true}, {12.5f, false}}) {
        unit.Object().SetLocalPosition({x, 0, 0});
        unit.OnAnimationEvent(EventName::FootStep);
        EXPECT_EQ(FindByName("Splash") != nullptr, splashes) << x;
        // The splash ends within this step. Without it the one raised at 11 would still be found
        // at 12.5.
        Step();
    }
}

TEST_F(SmallViews, MotionControlMovesAlongItsAxesAndPutsItsObjectBack) {
    SceneObject& wheel = *Create("Wheel");
    wheel.SetLocalPosition({1, 2, 3});
    auto& motion = *wheel.Add<MotionControl>();
    motion.rotationMask = motion.translationMask = MotionControl::AxisFlags::Y;
    // The X curve is set as well but is not in the mask, so x has to stay 1. The value 0.25 moves
    // y from 2 to 2.25 and, read as a share of a full turn, rotates by 90 degrees.
    motion.rotationY = motion.translationX = motion.translationY = {{{0, 0.25f}}};
    motion.OnControlTimeStart();
    motion.SetTime(1);
    EXPECT_EQ(wheel.LocalPosition(), glm::vec3(1, 2.25f, 3));
    EXPECT_NEAR(wheel.LocalEuler().y, 90, 0.01);
    motion.OnControlTimeStop();
    EXPECT_EQ(wheel.WorldMatrix(), glm::mat4({1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {1, 2, 3, 1}));
}

}

}
