/*
 * Runs two small scene scripts in a bare scene: a camera that arranges targets and visits them in
 * turn, and an effect that hooks itself into the camera on its own object. Both act when they are
 * switched on, so the order of setup matters.
 */
#include "data/util/ColorShiftEffect.h"
#include "data/util/MaterialDemoCamera.h"
#include "platform/drawing/Camera.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;

namespace {

using SceneScriptTest = SceneTest;

}

TEST_F(SceneScriptTest, TheShowcaseLaysOutItsTargetsAndShowsOneAfterTheOther) {
    SceneObject* const eye = Create("Eye");
    // The targets must be in place before the script wakes, since waking lays them out.
    eye->SetActive(false);
    auto* const camera = eye->Add<MaterialsDemo::MaterialDemoCamera>();
    for (int i = 0; i < 7; ++i) camera->targets.emplace_back(Create("Ball"));
    eye->SetActive(true);
    // The places fit rows of three, 20 apart: index 2 is third in the first row, index 6 first in
    // the third.
    EXPECT_EQ(camera->targets[2]->WorldPosition(), glm::vec3(0, 0, 40));
    EXPECT_EQ(camera->targets[6]->WorldPosition(), glm::vec3(40, 0, 0));

    const auto distanceTo = [&](int target) {
        const glm::vec3 way = eye->WorldPosition() - camera->targets[target]->WorldPosition();
        // Measured on the ground; the height is checked separately.
        return glm::length(glm::vec2(way.x, way.z));
    };
    Step(7, 1);
    EXPECT_NEAR(distanceTo(0), 20, 0.01);
    EXPECT_FLOAT_EQ(eye->WorldPosition().y, 10);
    Step(8, 1);
    EXPECT_NEAR(distanceTo(1), 20, 0.01);
}

TEST_F(SceneScriptTest, AColorShiftIsThereWhileItIsSwitchedOn) {
    auto* const camera = Create("Eye")->Add<Camera>();
    auto* const shift = camera->Object().Add<Data::ColorShiftEffect>();
    EXPECT_EQ(camera->imagePasses.size(), 1u);
    shift->SetEnabled(false);
    EXPECT_TRUE(camera->imagePasses.empty());
}
