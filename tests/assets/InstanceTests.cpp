/*
 * Makes instances of a packed object and loads packed scenes, and checks that objects and their
 * handles end together whichever of them goes first. The fixture packs one row and two scenes and
 * starts the system, and Make waits for a finished instance. An instance may end through its
 * handle, through its object, with its scene or with the release of all assets. With a pool,
 * released objects are kept for a while and handed out again.
 */
#include "assets/manager/ResourceManager.h"
#include "assets/operations/AssetErrors.h"
#include "platform/scene/Search.h"
#include "tests/assets/AssetFixture.h"

using namespace Foundation;

namespace {

struct InstanceTest : AssetTest {
    InstanceTest() {
        Author("built-in/row.json", R"({"name": "Row", "position": [1, 2, 3]})");
        Author("built-in/Field.scene.json", R"({"children": [{"name": "Ground"}]})");
        Author("built-in/Cave.scene.json", R"({"children": [{"name": "Lake"}]})");
        Begin();
    }
    using Instance = AsyncOperationHandle<Ref<SceneObject>>;
    Instance Make(SceneObject* parent = nullptr) {
        return Wait(AssetSystem::InstantiateAsync("row", parent));
    }
};

}

TEST_F(InstanceTest, AnInstanceGoesWithItsHandleOrByItself) {
    SceneObject* const list = Create("List");
    list->SetLocalPosition({10, 0, 0});
    Instance first = Make(list);
    // The row keeps its own position (1, 2, 3) below the parent at (10, 0, 0), which gives (11, 2,
    // 3). With true as the last argument that position is taken as one in the world.
    EXPECT_EQ(first.Result()->Parent(), list);
    EXPECT_EQ(first.Result()->WorldPosition(), glm::vec3(11, 2, 3));
    const Instance inWorld = Wait(AssetSystem::InstantiateAsync("row", list, true));
    EXPECT_EQ(inWorld.Result()->WorldPosition(), glm::vec3(1, 2, 3));

    // Releasing by the object ends the handle as well. An object that was not made by the asset
    // system is refused with false.
    EXPECT_TRUE(AssetSystem::ReleaseInstance(inWorld.Result()));
    EXPECT_FALSE(inWorld.IsValid());
    EXPECT_FALSE(AssetSystem::ReleaseInstance(list));
    // Others may have destroyed it.
    Destroy(first.Result());
    Step();
    // The object is long gone, and its handle must still be released without trouble.
    first.Release();
    EXPECT_EQ(list->ChildCount(), 0);
    EXPECT_EQ(AsyncOperation::Count(), 1u);
    EXPECT_TRUE(ErrorAs<InvalidKeyException>(AssetSystem::InstantiateAsync("none").Exception()));
}

TEST_F(InstanceTest, APoolUsesObjectsAgainAndDropsIdleOnes) {
    AssetSystem::SetInstanceProvider(std::make_shared<PooledInstanceProvider>(3.f));
    std::vector<Instance> rows{Make(), Make(), Make(), Make()};
    const int32_t id = rows[3].Result().Id();
    rows[3].Release();
    EXPECT_FALSE(FindByName("Row") == nullptr);
    rows[3] = Make();
    // The same id shows that the released object itself came back and not a new one.
    EXPECT_EQ(rows[3].Result().Id(), id);
    EXPECT_TRUE(rows[3].Result()->IsActiveInHierarchy());

    // The handles cannot be asked once they are released, so the objects are remembered here; a
    // reference turns false when its object is destroyed.
    const std::vector<Ref<SceneObject>> objects{rows[0].Result(), rows[1].Result(), rows[2].Result(),
                                                rows[3].Result()};
    const auto left = [&] {
        return std::ranges::count_if(objects, [](const auto& object) { return bool(object); });
    };
    for (Instance& row : rows) row.Release();
    // The sooner, the more there are: after 0.75, 1, 1.5 and 3 seconds.
    std::vector<int> frames(5);
    for (int i = 0; i < 100; ++i) {
        Step();
        ++frames[size_t(left())];
    }
    // The wait is 3 seconds divided by the number of idle objects, and a step takes 0.1 seconds.
    // Together that is about 66 frames, so 100 steps see the pool run empty.
    EXPECT_NEAR(frames[4], 8, 1);
    EXPECT_NEAR(frames[3], 11, 1);
    EXPECT_NEAR(frames[2], 16, 1);
    EXPECT_NEAR(frames[1], 31, 1);
    EXPECT_EQ(AsyncOperation::Count(), 1u);
    EXPECT_THROW(PooledInstanceProvider(0), ArgumentOutOfRange);
}

TEST_F(InstanceTest, ScenesAndWhatWasMadeInThemGoTogether) {
    const auto scenes = Wait(AssetSystem::LoadScenesAsync({"Field", "Cave"}));
    ASSERT_EQ(scenes.Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(ActiveScene()->Name(), "Field");
    EXPECT_EQ(LoadedScenes().size(), 2u);
    const Instance lost = Make(), saved = Make();
    KeepAcrossScenes(*saved.Result());

    // This replaces both scenes. The instance made in them loses its handle, while the one kept
    // across scenes stays alive until all assets are released.
    const auto next = Wait(AssetSystem::LoadSceneAsync("Cave"));
    EXPECT_FALSE(FindByName("Ground"));
    EXPECT_TRUE(FindByName("Lake"));
    EXPECT_FALSE(lost.IsValid());
    EXPECT_TRUE(saved.Result());

    // The last scene stays, which is no failure.
    EXPECT_EQ(Wait(AssetSystem::UnloadSceneAsync(next.Result(), false)).Status(),
              AsyncOperationStatus::Succeeded);
    EXPECT_TRUE(FindByName("Lake"));
    EXPECT_EQ(AssetSystem::LoadSceneAsync("None").Status(), AsyncOperationStatus::Failed);

    AssetSystem::ReleaseAllAssets();
    EXPECT_FALSE(saved.IsValid());
}

TEST_F(InstanceTest, WhatOthersHaveDestroyedCanBeCleanedUp) {
    const Instance kept = Make(), destroyed = Make();
    Destroy(destroyed.Result());
    // Nobody released the second handle, so it is this call that finds its object destroyed and
    // ends it.
    ResourceManager::Get().CleanupTrackedObjects();
    EXPECT_TRUE(kept.IsValid());
    EXPECT_FALSE(destroyed.IsValid());
}

TEST_F(InstanceTest, ScenesAreUnloadedByTheirHandlesAlsoWhileTheyLoad) {
    // Neither load is waited for, so the unloading is asked for while both are under way. Only the
    // scene from before remains.
    const std::vector scenes{AssetSystem::LoadSceneAsync("Field", LoadMode::Add),
                             AssetSystem::LoadSceneAsync("Cave", LoadMode::Add)};
    EXPECT_EQ(Wait(AssetSystem::UnloadScenesAsync(scenes, false)).Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(LoadedScenes().size(), 1u);
}
