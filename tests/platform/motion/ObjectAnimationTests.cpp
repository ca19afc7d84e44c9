/*
 * Runs the ready-made animations of scene objects in a stepped scene and checks where the object
 * ends and, for swings and jumps, how far it gets on the way. The fixture's one box is the object
 * that the tests animate.
 */
#include "platform/motion/ObjectAnimations.h"
#include "tests/platform/scene/SceneFixture.h"

namespace Platform {

namespace {

class ObjectAnimationTest : public SceneTest {
  protected:
    // Runs before the base fixture's destructor, so no animation is left when that one cleans up.
    ~ObjectAnimationTest() override { Animation::ResetForTests(); }
    // The farthest that the object is from its place on the way, and where it ends.
    std::pair<float, glm::vec3> Follow(double seconds) {
        const glm::vec3 start = object->LocalPosition();
        float farthest = 0;
        // One step more than the time needs, because the first one only shows the start.
        for (int i = 0; i <= std::lround(seconds * 100); ++i) {
            Step(1, 0.01);
            farthest = std::max(farthest, glm::distance(start, object->LocalPosition()));
        }
        return {farthest, object->LocalPosition()};
    }

    SceneObject* object = Create("Box");
};

}

TEST_F(ObjectAnimationTest, MovesInTheWorldInTheParentOrAlongOneAxis) {
    SceneObject* const parent = Create("Parent");
    parent->SetLocalPosition({10, 0, 0});
    object->SetParent(parent, Keep::Local);
    AnimatePosition(*object, Axis::X, 5, 0.1);
    Step(2);
    // World x 5 under a parent at x 10 is local x -5.
    EXPECT_EQ(object->LocalPosition(), glm::vec3(-5, 0, 0));
    AnimateLocalPosition(*object, Axis::X, 1, 0.1);
    AnimateLocalPosition(*object, Axis::Z, 3, 0.1);
    AnimateScale(*object, {2, 2, 2}, 0.1);
    // The two position animations run together, and each leaves the other's axis alone; otherwise
    // one goal would be lost.
    Step(2);
    EXPECT_EQ(object->LocalPosition(), glm::vec3(1, 0, 3));
    EXPECT_EQ(object->LocalScale(), glm::vec3(2));

    const Animation animation = AnimateLocalPosition(*object, {0, 0, 0}, 10);
    Destroy(object);
    Step(2);
    EXPECT_FALSE(animation.IsActive());
}

TEST_F(ObjectAnimationTest, TurnsTheShortWay) {
    object->SetLocalEuler({0, 0, 350});
    AnimateLocalRotation(*object, {0, 0, 10}, 0.2).Ease(Ease::Linear);
    Step(2);
    // Halfway from 350 to 10 the angle may read as 0 or as nearly 360; the remainder brings both
    // close to 0.
    EXPECT_LT(std::abs(std::remainder(object->LocalEuler().z, 360.0f)), 0.01);
    Step(1);
    EXPECT_NEAR(object->LocalEuler().z, 10, 0.01);
}

TEST_F(ObjectAnimationTest, PunchesAndShakesEndWhereTheyBegan) {
    object->SetLocalPosition({1, 2, 3});
    PunchLocalPosition(*object, {.Vector = {0, 25, 0}, .Seconds = 0.25, .Vibrations = 1});
    auto [farthest, end] = Follow(0.3);
    EXPECT_NEAR(farthest, 25, 1);
    EXPECT_EQ(end, glm::vec3(1, 2, 3));
    ShakeLocalPosition(*object, {.Strength = 4, .Seconds = 0.5});
    std::tie(farthest, end) = Follow(0.6);
    EXPECT_NEAR(farthest, 4, 0.5);
    EXPECT_EQ(end, glm::vec3(1, 2, 3));
}

TEST_F(ObjectAnimationTest, JumpsToItsGoal) {
    JumpLocalPosition(*object, {0.1, 0, 0.3}, 2, 2, 1);
    // After the showing step, three steps of 0.0833 reach 0.25 seconds, the top of the first of
    // two jumps. Three more reach 0.5, where it lands.
    Step(4, 0.0833);
    EXPECT_NEAR(object->LocalPosition().y, 2, 0.1);
    Step(3, 0.0833);
    EXPECT_NEAR(object->LocalPosition().y, 0, 0.1);
    Step(10);
    EXPECT_EQ(object->LocalPosition(), glm::vec3(0.1, 0, 0.3));
}

}
