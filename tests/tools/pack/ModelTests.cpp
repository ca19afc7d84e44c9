/*
 * Converts the human and meadow models and checks them in use: bones and vertices by inspection, a
 * running pose by picture, and a walk by simulation. ModelAssets supplies the converted parts,
 * which the tests instantiate into the scene and join with players, colliders and agents. A last
 * test feeds in shortened files and expects errors that name the model.
 */
#include <algorithm>

#include "platform/animation/ClipPlayer.h"
#include "platform/core/VectorRules.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/Mesh.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Template.h"
#include "tests/Pictures.h"
#include "tests/platform/scene/SceneFixture.h"
#include "tests/tools/pack/ModelAssets.h"
#include "tools/pack/Model.h"

using namespace Platform;

namespace {

class Models : public SceneTest {
  protected:
    // Ambient and global colours belong to no scene object, so they would otherwise reach into the
    // next test.
    ~Models() override { Graphics::ResetForTests(); }
};

}

TEST_F(Models, TheHeroHasTheBonesThatOthersAskFor) {
    ModelAssets assets("units/human.glb");
    const auto hero = assets.Get<SceneObject>("units/human.glb");
    // Stops the test here, because the loop below reads through this pointer.
    ASSERT_TRUE(hero->ChildByName("Root"));
    std::string names;
    // The spaces on both sides make the search match whole names: "Spine" would not be found
    // inside " Spine1 ".
    for (const SceneObject* bone : hero->ChildByName("Root")->Children(true, true))
        names += ' ' + bone->Name() + ' ';
    // The case of the letters counts, so L_Foot and L_foot are two separate bones and both must be
    // there.
    for (const char* name : {"Root",       "Hips",       "Spine",    "Chest",           "Head",
                             "Belt",       "L_Skirt0",   "R_Skirt0", "L_ShoulderArmor", "R_ShoulderArmor",
                             "L_LowerArm", "R_LowerArm", "L_Hand",   "R_Hand",          "L_Weapon",
                             "R_Weapon",   "L_Foot",     "R_Foot",   "L_foot",          "R_foot"})
        EXPECT_NE(names.find(std::string(" ") + name + ' '), std::string::npos) << name;
}

TEST_F(Models, PartsOfAMeshShareTheirVertices) {
    ModelAssets assets("units/human.glb");
    const auto whole = assets.Get<Mesh>("units/human.glb/Body.mesh");
    EXPECT_EQ(whole->SubMeshes.size(), 5);
    // One flag for each vertex of the shared pool. The parts hold indices into it, and a vertex
    // that no part uses would be dead weight in the mesh.
    std::vector<bool> used(whole->Vertices.size());
    for (const auto& triangles : whole->SubMeshes)
        for (const int32_t vertex : triangles) used[size_t(vertex)] = true;
    EXPECT_EQ(std::ranges::count(used, false), 0);
}

TEST_F(Models, AHeroRunsThroughTheMeadow) {
    ModelAssets human("units/human.glb"), meadow("areas/meadow.glb");
    auto* const camera = Create("Camera")->Add<Camera>();
    camera->target = std::make_shared<RenderTexture>(320, 240, 24);
    camera->background = {0.62f, 0.8f, 0.95f, 1};
    camera->fieldOfView = 30;
    camera->Object().SetLocalPosition({0, 2.2f, -5});
    camera->Object().SetLocalEuler({14, 0, 0});
    Graphics::SetAmbientColor({0.5f, 0.5f, 0.56f, 1});
    Graphics::SetGlobalColor("tovanel_SunColor", {0.62f, 0.58f, 0.5f, 1});

    Instantiate(*meadow.Get<SceneObject>("areas/meadow.glb"));
    SceneObject* const hero = Instantiate(*human.Get<SceneObject>("units/human.glb"));
    auto* const player = hero->Add<ClipPlayer>();
    player->Play(human.Get<Clip>("units/human.glb/Run.clip"));
    // Poses the hero at a fixed moment of the run, so that the picture does not depend on how long
    // the test takes.
    player->Evaluate(0.13);

    camera->RenderOnce();
    // ReadPixels reads the active target, so the camera's texture is made active first and
    // released again after the comparison.
    Graphics::SetActiveTarget(camera->target.get());
    ExpectPicture(Graphics::ReadPixels(), "hero");
    Graphics::SetActiveTarget(nullptr);
}

TEST_F(Models, AHeroWalksAcrossTheMeadowAndAroundItsRocks) {
    ModelAssets human("units/human.glb"), meadow("areas/meadow.glb");
    SceneObject* const area = Instantiate(*meadow.Get<SceneObject>("areas/meadow.glb"));
    for (const char* part : {"Ground", "Rocks"}) {
        const std::string mesh = std::string("areas/meadow.glb/") + part + ".mesh";
        area->Add<MeshCollider>()->SetMesh(meadow.Get<Mesh>(mesh));
    }
    area->Add<NavigationSurface>()->Build();

    SceneObject* const hero = Instantiate(*human.Get<SceneObject>("units/human.glb"));
    auto* const clips = hero->Add<ClipPlayer>();
    auto* const agent = hero->Add<NavigationAgent>();
    // The heights given are rough: Sample looks for walkable ground within 4 units, and the walk
    // uses the points it found.
    const auto start = Navigation::Sample({-8, 0, 0}, 4), goal = Navigation::Sample({8, 0, 2}, 4);
    ASSERT_TRUE(start && goal);
    agent->Warp(*start);
    agent->SetDestination(*goal);
    clips->Play(human.Get<Clip>("units/human.glb/Walk.clip"));
    // At most 600 steps of a thirtieth of a second, so a hero who gets stuck ends the loop after
    // 20 simulated seconds and fails the checks below.
    for (int i = 0; i < 600 && agent->RemainingDistance() > 0; ++i) {
        Step(1, 1.0 / 30);
        // Carries the agent's position over to the hero, whose own place is compared with the goal
        // at the end.
        hero->SetWorldPosition(agent->NextPosition());
    }
    EXPECT_EQ(agent->RemainingDistance(), 0);
    EXPECT_TRUE(Same(hero->WorldPosition(), *goal));
    // Above 1 the walk clip has run through once and gone on, so it was still being played during
    // the journey.
    EXPECT_GT(clips->NormalizedTime(), 1);
}

TEST_F(Models, ABrokenFileIsNamed) {
    const std::string whole = *Files::ReadAll("content/built-in/units/human.glb");
    // The lengths run from an empty file to one that lacks just its last 9 bytes, so both missing
    // headers and a cut near the end are tried.
    for (const size_t length : {size_t(0), size_t(19), size_t(5000), whole.size() - 9}) {
        const auto read = Pack::ConvertModel("units/human.glb", std::string_view(whole).substr(0, length));
        EXPECT_FALSE(read);
        EXPECT_TRUE(read.Error().starts_with("units/human.glb: ")) << read.Error();
    }
}
