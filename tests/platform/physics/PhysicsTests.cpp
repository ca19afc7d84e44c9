/*
 * Casts rays and balls at colliders in a scene and checks what is met, in which order and how far
 * away. The colliders are moved, resized, switched off or destroyed between queries without a
 * step, so a query has to see their present state. Odd input such as NaN must give no hit and must
 * not disturb other colliders.
 */
#include <cmath>

#include "platform/drawing/Mesh.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;
using glm::vec3;

namespace {

constexpr uint32_t Everything = ~0u;

class PhysicsTest : public SceneTest {
  protected:
    BoxCollider& Box(const char* name, const vec3& at, SceneObject* parent = nullptr) {
        SceneObject* const object = Create(name, parent);
        object->SetLocalPosition(at);
        return *object->Add<BoxCollider>();
    }
    // Joins the names in the order of the hits, so that one string checks both which objects are
    // met and that nearer ones come first.
    std::string Hits(const Ray& ray, uint32_t mask = Everything) {
        std::string names;
        for (const RayHit& hit : Physics::RayAll(ray, 500, mask)) names += hit.Object->Name();
        return names;
    }
    // The direction has length 2 on purpose for the distances: from -5 to the front of a box at
    // 2.5 it is still 7.5.
    const Ray ahead{{0, 0, -5}, {0, 0, 2}};
};

}

TEST_F(PhysicsTest, ARayMeetsWhatIsThereNowTheNearestFirst) {
    BoxCollider& b = Box("b", {0, 0, 10});
    BoxCollider& a = Box("a", {0, 0, 3});
    Box("around", {0, 0, -5});
    EXPECT_EQ(Hits(ahead), "ab");

    const std::optional<RayHit> first = Physics::Ray(ahead, 500, Everything);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->Collider, &a);
    EXPECT_NEAR(first->Distance, 7.5f, 1e-4f);
    EXPECT_NEAR(first->Point.z, 2.5f, 1e-4f);
    EXPECT_FALSE(Physics::Ray(ahead, 7.4f, Everything));

    a.Object().SetLocalPosition({4, 0, 3});
    EXPECT_EQ(Hits(ahead), "b");
    // Now 9 wide around x = 4, the box reaches from -0.5 to 8.5 and is back in the ray's way.
    a.SetSize({9, 1, 1});
    EXPECT_EQ(Hits(ahead), "ab");
    a.SetCenter({9, 0, 0});
    b.Object().SetLayer(13);
    EXPECT_EQ(Hits(ahead, 1 << 13), "b");
    EXPECT_EQ(Hits(ahead, 1 << 12), "");
    b.SetEnabled(false);
    EXPECT_EQ(Hits(ahead), "");
    b.SetEnabled(true);
    Destroy(&b.Object());
    EXPECT_EQ(Hits(ahead), "");
}

TEST_F(PhysicsTest, NothingIsHitWithoutALengthOrADirection) {
    Box("a", {0, 0, 3});
    for (const float length : {0.0f, -1.0f, NAN}) EXPECT_FALSE(Physics::Ray(ahead, length, Everything));
    EXPECT_EQ(Hits({{0, 0, -5}, {0, 0, 0}}), "");
    EXPECT_EQ(Hits({{0, NAN, -5}, {0, 0, 1}}), "");
    // A collider without a valid place has no triangles and is left out until it gets one.
    BoxCollider& lost = Box("lost", {NAN, 0, 4});
    EXPECT_EQ(Hits(ahead), "a");
    EXPECT_TRUE(lost.Triangles().empty());
    lost.Object().SetLocalPosition({0, 0, 4});
    EXPECT_EQ(Hits(ahead), "alost");
}

TEST_F(PhysicsTest, ATurnedAndMirroredColliderKeepsItsOutside) {
    SceneObject* const unit = Create("unit");
    unit->SetLocalPosition({5, 0, 0});
    unit->SetLocalScale({-2, 1, 1});
    BoxCollider& box = Box("box", {1, 0, 0}, unit);
    box.SetSize({1, 1, 4});
    // The parent's scale of -2 puts the middle at 5 - 2 * 1 = 3 and doubles the width. Mirroring
    // also reverses the order of a triangle's corners, so the rays below check that the outside is
    // still the side that is hit.
    EXPECT_EQ(box.Bounds(), Bounds3({3, 0, 0}, {2, 1, 4}));
    EXPECT_EQ(Hits({{3, 9, 0}, {0, -1, 0}}), "box");
    EXPECT_EQ(Hits({{3, 0, 0}, {0, -1, 0}}), "") << "it starts inside";

    box.Object().SetLocalEuler({0, 90, 0});
    EXPECT_NEAR(box.Bounds().Size().x, 8, 1e-4f);
    EXPECT_NEAR(box.Bounds().Size().z, 1, 1e-4f);
}

TEST_F(PhysicsTest, ABallFindsTheGroundThatTheRayMisses) {
    SceneObject* const ground = Create("ground");
    ground->SetLocalPosition({0, 2, 0});
    const auto mesh = std::make_shared<Mesh>();
    mesh->Vertices = {{-9, 0, -9}, {-9, 0, 9}, {9, 0, 9}};
    // The second triangle names vertex 3, but there are only 0 to 2; the first one must be found
    // all the same.
    mesh->SubMeshes = {{0, 1, 2, 0, 1, 3}};
    ground->Add<MeshCollider>()->SetMesh(mesh);
    const Ray past{{-9.5f, 5, 0}, {0, -3, 0}};
    EXPECT_FALSE(Physics::Ray(past, 500, Everything));
    // The ray passes 0.5 beside the edge at x = -9, which a radius of 0.75 reaches.
    const std::optional<RayHit> touch = Physics::Sphere(0.75f, past, 500, Everything);
    ASSERT_TRUE(touch);
    EXPECT_EQ(touch->Object, ground);
    EXPECT_NEAR(touch->Point.x, -9, 0.01f);
    EXPECT_NEAR(touch->Point.y, 2, 0.01f);
}
