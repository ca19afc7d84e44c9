/*
 * Tests a pool that hands out copies of an original and takes them back. Acquire prefers a parked
 * copy to a new one, and Release must be given the same original, which decides where a copy is
 * parked or whether it is destroyed as a stranger.
 */
#include "platform/scene/InstancePool.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;

namespace {

struct Spark : Component {};

struct InstancePoolTest : SceneTest {
    InstancePoolTest() { pool = Create("pool")->Add<InstancePool>(); }

    std::shared_ptr<SceneObject> original = MakeTemplate("spark");
    InstancePool* pool;
};

}

TEST_F(InstancePoolTest, GivesTheLastCopyBackAndParksItSwitchedOff) {
    const Spark* const spark = original->Add<Spark>();
    EXPECT_EQ(InstancePool::Get(), pool);
    Spark* const copy = pool->Acquire(*spark);
    copy->Object().SetLocalPosition({1, 2, 3});
    pool->Release(spark, copy);
    EXPECT_FALSE(copy->Object().IsActive());
    EXPECT_EQ(copy->Object().Parent(), &pool->Object());
    EXPECT_EQ(copy->Object().LocalPosition(), glm::vec3(0));
    // Releasing a parked copy again changes nothing: the next two calls of Acquire give this copy
    // and then a different one.
    pool->Release(spark, copy);
    EXPECT_EQ(pool->Acquire(*spark), copy);
    EXPECT_TRUE(copy->Object().IsActive());
    EXPECT_NE(pool->Acquire(*spark), copy);
}

TEST_F(InstancePoolTest, MakesANewCopyWhenTheParkedOneIsGone) {
    SceneObject* const copy = pool->Acquire(*original);
    pool->Release(original.get(), copy);
    // Ids are compared, not pointers, since a new copy could be put at the address of the freed
    // one.
    const int32_t id = copy->InstanceId();
    pool->Clear();
    Step();
    EXPECT_NE(pool->Acquire(*original)->InstanceId(), id);
}

TEST_F(InstancePoolTest, DestroysWhatItDidNotMake) {
    const Ref<SceneObject> stranger = Create("stranger");
    pool->Release(original.get(), stranger.Get());
    EXPECT_FALSE(stranger);
}

TEST_F(InstancePoolTest, MayBeClearedByTheCopyThatComesBackAndEndsWithWhatItHasParked) {
    struct Clearing : Component {
        // Runs while Release switches the copy off, so the pool is emptied in the middle of taking
        // that copy back.
        void OnDisabled() override { InstancePool::Get()->Clear(); }
    };
    const Ref<SceneObject> clearing = pool->Acquire(*original), parked = pool->Acquire(*original);
    clearing->Add<Clearing>();
    pool->Release(original.get(), parked.Get());
    pool->Release(original.get(), clearing.Get());
    EXPECT_FALSE(clearing || parked);

    const Ref<SceneObject> last = pool->Acquire(*original);
    pool->Release(original.get(), last.Get());
    Destroy(pool);
    Step();
    EXPECT_FALSE(last);
}
