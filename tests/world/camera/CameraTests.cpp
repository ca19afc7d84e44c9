/*
 * Checks the camera's rails, the third person camera that moves on them, and the fading and
 * drifting of what surrounds it. Rails turn a wanted place into one inside a band, and the camera
 * takes its place there from its target plus an offset, or from raised gestures. The camera
 * fixture lets one step pass, so its tests begin with a settled camera.
 */
#include "foundation/ServiceRegistry.h"
#include "platform/core/Id.h"
#include "platform/core/VectorRules.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/physics/Collider.h"
#include "platform/scene/ComponentType.h"
#include "platform/scene/Layers.h"
#include "platform/system/Device.h"
#include "tests/platform/scene/SceneFixture.h"
#include "ui/framework/GestureRecognizer.h"
#include "world/area/Backgrounds.h"
#include "world/camera/CameraRails.h"
#include "world/camera/ThirdPersonCamera.h"

namespace World {

namespace {

using Gestures = Tovanel::UI::GestureRecognizer;

CameraRails& MakeRails(std::vector<RailNode> nodes) {
    SceneObject* const object = Create("rails");
    // The object is inactive while it is filled, so the rails wake with their nodes in place.
    object->SetActive(false);
    auto* const rails = object->Add<CameraRails>();
    rails->nodeContainer.nodes = std::move(nodes);
    object->SetActive(true);
    return *rails;
}

// A main path along x whose far edge is higher, and from its middle a branch into the depth.
std::vector<RailNode> Forked() {
    // Each node has a place, the depth of its band, the rise at the far edge, and the indices of
    // its neighbours, with links given from both ends.
    return {{{0, 4, 0}, 2, 1, 0, false, {1}},
            {{10, 4, 0}, 2, 1, 0, false, {0, 3, 2}},
            {{20, 6, 0}, 4, 0, 0, false, {1}},
            {{20, 4, 10}, 2, 0, 3, false, {1}}};
}

using RailsTest = SceneTest;

TEST_F(RailsTest, APlaceLandsInTheNearestBand) {
    const CameraRails& rails = MakeRails(Forked());
    // Height comes from the rails, not from the place asked for: {5, 0, 1} lies halfway into a
    // band 2 deep that rises by 1, which gives 4 + 0.5. Outside places are clamped. roam is added
    // first: x = 5 - 9 becomes 0, and z = 1 - 0.5 gives height 4.25.
    const struct {
        glm::vec3 place, roam, onRail;
        glm::vec2 range;
    } cases[] = {
        {{5, 0, 1}, {}, {5, 4.5, 1}, {0, 2}}, {{5, 9, -7}, {}, {5, 4, 0}, {0, 2}},
        {{-3, 0, 9}, {}, {0, 5, 2}, {0, 2}},  {{5, 0, 1}, {-9, 0, -0.5}, {0, 4.25, 0.5}, {0, 2}},
        {{15, 4, 0}, {}, {15, 5, 0}, {0, 3}}, {{15, 4, 5}, {}, {15, 4, 5}, {5, 7}},
        {{20, 6, 1}, {}, {20, 6, 1}, {0, 4}},
    };
    for (const auto& c : cases) {
        const PositionOnRail found = rails.CalculatePositionOnRail(c.place, c.roam);
        EXPECT_TRUE(Same(found.Position, c.onRail)) << c.place.x << ", " << c.place.z;
        EXPECT_TRUE(Same(found.ZAxisRange, c.range)) << c.place.x << ", " << c.place.z;
    }
}

TEST_F(RailsTest, ADragKeepsToTheMainPathUnlessTheTargetIsBoundForTheBranch) {
    CameraRails& rails = MakeRails(Forked());
    const glm::vec3 start{5, 4, 0}, inBranch{19, 4, 10}, farRight{30, 4, 0};
    // The path is worked out first and then holds for later questions. Without a target, x = 30
    // stops at the main path's end; with one in the branch it stops at the branch's end.
    rails.CalculateMovablePath(start);
    EXPECT_EQ(rails.CalculatePositionOnMovableRail(farRight), glm::vec3(20, 6, 0));
    EXPECT_FALSE(rails.IsMovablePathContainPosition(inBranch));
    rails.CalculateMovablePath(start, inBranch);
    EXPECT_EQ(rails.CalculatePositionOnMovableRail(farRight), glm::vec3(20, 4, 10));
    EXPECT_TRUE(rails.IsMovablePathContainPosition(inBranch));
}

TEST_F(RailsTest, BrokenRailsLeaveThePlaceAndTheServiceAlone) {
    // Index 7 does not exist, so there is no stretch to land on: the place comes back as it was,
    // with a range of no width at its own z.
    CameraRails& first = MakeRails({{{0, 0, 0}, 1, 0, 0, false, {7}}, {.position = {9, 0, 0}}});
    const PositionOnRail between = first.CalculatePositionOnRail({4, 5, 6});
    EXPECT_EQ(between.Position, glm::vec3(4, 5, 6));
    EXPECT_EQ(between.ZAxisRange, glm::vec2(6, 6));
    MakeRails({}).Object().SetActive(false);
    MakeRails(Forked()).Object().SetActive(false);
    EXPECT_EQ(Foundation::ServiceRegistry::GetService<ICameraRails>(), &first);
}

struct FieldCameraTest : SceneTest {
    FieldCameraTest() {
        // The band runs from z = -12 to -6 at height 4, so the offset place {3, 4, -10} lies
        // inside it and needs no clamping.
        rails = &MakeRails({{{-40, 4, -12}, 6, 0, 0, false, {1}}, {{40, 4, -12}, 6, 0, 0, false, {0}}});
        SceneObject* const object = Create("camera");
        object->SetLocalEuler({13, 0, 0});
        object->Add<Camera>();
        camera = object->Add<ThirdPersonCamera>();
        camera->lookAtOffset = {0, 4, -10};
        camera->homingInset = {0.7f, 0.8f};
        hero->SetWorldPosition({3, 0, 0});
        camera->SetTargetAgent(hero->Add<NavigationAgent>());
        Step();
    }
    float X() const { return camera->Object().WorldPosition().x; }
    void Drag(float pixels) {
        Gestures::OnBeginDrag.Raise();
        Gestures::OnDrag.Raise({pixels, 0});
        Step();
        Gestures::OnEndDrag.Raise();
    }

    SceneObject* hero = Create("hero");
    CameraRails* rails;
    ThirdPersonCamera* camera;
};

TEST_F(FieldCameraTest, CutsToItsTargetAndFollowsItToTheEndOfTheRails) {
    EXPECT_EQ(camera->Object().WorldPosition(), glm::vec3(3, 4, -10));
    // The hero ends at 3 + 38 = 41, one past the rails, so the last steps check the stop at 40.
    for (int i = 1; i <= 190; ++i) {
        hero->SetWorldPosition({3 + 0.2f * float(i), 0, 0});
        Step(1, 1.0 / 60);
        ASSERT_NEAR(X(), std::min(hero->WorldPosition().x, 40.f), 0.01);
    }
}

TEST_F(FieldCameraTest, StaysWhereItWasDraggedWhileTheTargetIsOutOfSight) {
    // Dragging left moves the camera right: 400 pixels give 20 units, from 3 to 23. At that rate
    // 380 back gives 19 and leads to 4, near enough to the hero for following to resume after some
    // steps.
    Drag(-400);
    Step(50);
    EXPECT_NEAR(X(), 23, 0.01);
    Gestures::OnSingleTap.Raise({});
    EXPECT_EQ(camera->Motion(), MotionType::Free);

    Drag(380);
    Step(8);
    EXPECT_EQ(camera->Motion(), MotionType::Free);
    Step(5);
    EXPECT_EQ(camera->Motion(), MotionType::Follow);
}

TEST_F(FieldCameraTest, AFlickRunsOutAndTheCameraCanBeCalledBack) {
    Gestures::OnBeginDrag.Raise();
    Gestures::OnFlick.Raise({200, 0});
    Step(300, 1.0 / 60);
    EXPECT_NEAR(X(), 3 - 19, 0.5);
    camera->ForceBackToTargetObject();
    Step(60, 1.0 / 60);
    EXPECT_EQ(camera->Motion(), MotionType::Follow);
    EXPECT_NEAR(X(), 3, 0.01);
}

TEST_F(FieldCameraTest, APinchZoomsWithinItsLimitsAndTellsOnlyOfChanges) {
    int told = 0;
    camera->OnUpdateFieldOfView += [&] { ++told; };
    EXPECT_EQ(camera->FieldOfView(), 65.5f);
    // The first pinch reaches the limit of 43; the second changes nothing and is not told.
    for (int i = 0; i < 2; ++i) {
        Gestures::OnPinch.Raise(9);
        Step();
    }
    EXPECT_EQ(camera->FieldOfView(), 43);
    EXPECT_EQ(told, 1);
}

TEST_F(FieldCameraTest, AWindowThatIsMadeTallerSeesAsFarToTheSides) {
    const glm::vec3 foe = camera->Object().WorldPosition() + glm::vec3(2, 0, 10);
    const float before = camera->WorldToUIPosition(foe).x;
    Device::SetScreen({.Height = 2400});
    Step();
    EXPECT_NEAR(camera->WorldToUIPosition(foe).x, before, 1e-4);
}

TEST_F(FieldCameraTest, WaitsForTheNextAreasRails) {
    Destroy(&rails->Object());
    // Even a forced focus leaves the camera at 3 while no rails exist. With the new ones it is at
    // 100 after one step.
    hero->SetWorldPosition({100, 0, 0});
    camera->ForceFocusTargetObject();
    Step(2);
    EXPECT_EQ(X(), 3);
    MakeRails({{{90, 4, -10}, 0, 0, 0, false, {1}}, {{110, 4, -10}, 0, 0, 0, false, {0}}});
    Step();
    EXPECT_EQ(X(), 100);
}

TEST_F(FieldCameraTest, WhatStandsInTheWayFadesAndComesBack) {
    camera->Object().Add(Need(ComponentType::ByName("OcclusionHandler")));
    SceneObject* const wall = Create("wall");
    wall->SetWorldPosition({3, 2, -5});
    wall->SetLayer(Layers::TerrainObstacle);
    wall->Add<BoxCollider>();
    const auto shared = std::make_shared<Material>(Shader::Find("Tovanel/Scenery"));
    shared->SetFloat(Id("_BlendMode"), 2);
    auto* const renderer = wall->Add<MeshRenderer>();
    renderer->SharedMaterials = {Asset<Material>(shared)};
    // The material is read anew each time, because the renderer shows a faded one while the shared
    // one keeps alpha 1.
    const auto alpha = [&] { return renderer->SharedMaterials[0]->GetColor(Id("_Color")).a; };
    Step(8);
    EXPECT_FLOAT_EQ(alpha(), 0.3f);
    EXPECT_EQ(shared->GetColor(Id("_Color")).a, 1);
    hero->SetWorldPosition({4.5f, 0, 0});
    Step(8);
    EXPECT_EQ(alpha(), 1);
}

TEST_F(FieldCameraTest, BackgroundsDriftRoundSinkAndReturn) {
    SceneObject* const layer = Create("clouds");
    SceneObject* const cloud = Create("cloud", layer);
    cloud->SetWorldPosition({63.5f, 0, 50});
    auto* const manager = layer->Add<BackgroundManager>();
    manager->ScrollSpeed = 2;
    manager->Curvature = 10;
    manager->Horizon = 50;
    // This step passes no time, so the move is 2 x 0.5 = 1 in the next: 64.5, which wraps by 128
    // to -63.5. Disabling puts the cloud back exactly.
    Step(1, 0);
    Step(1, 0.5);
    EXPECT_TRUE(Same(cloud->WorldPosition(), {-63.5f, -1, 50}));
    manager->SetEnabled(false);
    EXPECT_EQ(cloud->WorldPosition(), glm::vec3(63.5f, 0, 50));
}

}

}
