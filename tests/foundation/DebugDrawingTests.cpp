/*
 * Checks drawing aids and debugging behaviours against a small scene. Shapes and bones are judged
 * by the lines that DebugLines::OfThisFrame() holds, the other behaviours by what they change on
 * meshes and renderers. Step() moves the scene on by a frame, which gives behaviours their turn
 * and clears the lines of the frame before. What outlives a test is reset by the fixture's
 * destructor.
 */
#include "foundation/RendererSortingLayer.h"
#include "foundation/Reset.h"
#include "foundation/debug/DebugLines.h"
#include "foundation/debug/MeshDensityBehaviour.h"
#include "foundation/debug/ShowBones.h"
#include "foundation/debug/XGizmos.h"
#include "platform/drawing/SpriteRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Foundation;
using glm::vec3;

namespace {

struct DebugDrawing : SceneTest {
    ~DebugDrawing() override { Foundation::ResetForTests(); }
};

}

TEST_F(DebugDrawing, EachShapeHasItsLinesForOneFrame) {
    using namespace XGizmos;
    struct Case {
        void (*Draw)();
        size_t Lines;
        vec3 LastPoint;
    };
    // The line counts are written as sums of a shape's parts: a filled triangle is 3 edges + 4
    // lines inside. LastPoint is where the last line ends, so the table also pins the order of
    // drawing.
    const Case cases[] = {
        {[] { DrawTriangle({}, {4, 0, 0}, {0, 0, 9}, false); }, 3, {}},
        {[] { DrawTriangle({}, {4, 0, 0}, {0, 0, 9}, true); }, 3 + 4, {0, 0, 9}},
        {[] {
             // The space size holds for the next shape alone; the loop below expects it to be 1
             // again after the rectangle.
             SetSpaceSize(2);
             DrawRectangle({}, {6, 2}, true);
         },
         4 + 3,
         {3, 0, -1}},
        {[] { DrawRing({}, 3, 1, 8); }, 3 * 8, {3, 0, 0}},
        {[] { DrawAngleRange({}, 0, glm::radians(90.f), 2); }, 16, {0, 0, 2}},
        {[] { DrawWireCapsule({}, {0, 0, 5}, 1, 8); }, 2 * 8 + 4 * 4 + 4, {-1, 0, 5}},
        {[] { DrawWireArrow({}, {0, 0, 5}, 1); }, 1 + 2 * 3, {0, 0, 5}},
        {[] { DrawCone({}, 4, 2, {0, 1, 0}, 8, 4); }, 4 * 4, {0.5f, 3, 0}},
        {[] { DrawPortal({}, 0.5f, 8, 2, 2, 4); }, 2 * 4, {1, 2, 0}},
        {[] { DrawCylinder({}, 8, 2, 4, 4); }, 4 * 4, {2, 6, 0}},
    };
    for (const Case& shape : cases) {
        shape.Draw();
        // This has to be an ASSERT: back() below must not be called on an empty list. The index
        // printed on failure names the row of the table.
        ASSERT_EQ(DebugLines::OfThisFrame().size(), shape.Lines) << &shape - cases;
        EXPECT_LT(glm::distance(DebugLines::OfThisFrame().back().To, shape.LastPoint), 1e-4f)
            << &shape - cases;
        EXPECT_EQ(SpaceSize(), 1);
        // Without a new frame the lines would add up, and the second row would find 3 + 7 instead
        // of 7.
        Step();
    }
}

TEST_F(DebugDrawing, BonesAreDrawnFromTheRootDown) {
    SceneObject* const unit = Create("unit");
    // The innermost call runs first, so the chain is unit, model, ROOT, hip. Two lines are
    // expected for it once the knee is added, which means that nothing above ROOT gets a line.
    SceneObject* const hip = Create("hip", Create("ROOT", Create("model", unit)));
    hip->SetLocalPosition({0, 1, 0});
    Create("knee", hip)->SetLocalPosition({1, 0, 0});
    unit->Add<ShowBones>();
    Step();
    ASSERT_EQ(DebugLines::OfThisFrame().size(), 2u);
    // The ends are in world space: the knee's own (1, 0, 0) on top of the hip's (0, 1, 0) gives
    // (1, 1, 0).
    EXPECT_EQ(DebugLines::OfThisFrame()[1].From, vec3(0, 1, 0));
    EXPECT_EQ(DebugLines::OfThisFrame()[1].To, vec3(1, 1, 0));
}

TEST_F(DebugDrawing, MeshesShowTheirDensityAndAreAsBeforeAfterwards) {
    const auto mesh = std::make_shared<Mesh>();
    mesh->Vertices = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {4, 0, 0}, {9, 9, 9}};
    // Two triangles with areas 0.5 and 2 share the vertices 0 and 2; vertex 4 belongs to neither.
    mesh->SubMeshes = {{0, 1, 2, 0, 3, 2}};
    const Asset<Material> skin(std::make_shared<Material>(nullptr, "skin"));
    SceneObject* const unit = Create("unit");
    auto* const renderer = Create("body", unit)->Add<MeshRenderer>();
    renderer->mesh = Asset<Mesh>(mesh);
    renderer->SharedMaterials = {skin};

    auto* const density = unit->Add<MeshDensityBehaviour>();
    std::vector<float> reds;
    for (const Color& color : mesh->Colors) reds.push_back(color.r);
    // The reds fit each triangle's area divided by the largest one, averaged per vertex: 0.5 / 2 =
    // 0.25 for vertex 1, 2 / 2 = 1 for vertex 3, (0.25 + 1) / 2 = 0.625 for the shared ones and 0
    // for the unused one. They are there without a Step(), so adding the behaviour is enough.
    EXPECT_EQ(reds, (std::vector{0.625f, 0.25f, 0.625f, 1.f, 0.f}));
    EXPECT_NE(renderer->SharedMaterials[0], skin);
    Destroy(density);
    Step();
    EXPECT_TRUE(mesh->Colors.empty());
    EXPECT_EQ(renderer->SharedMaterials[0], skin);
}

TEST_F(DebugDrawing, ASortingOrderIsPinnedOnAllButSprites) {
    const auto pinned = [](Renderer* renderer) {
        auto* const pin = renderer->Object().Add<RendererSortingLayer>();
        pin->sortingOrder = 5;
        pin->Apply();
        return renderer->sortingOrder;
    };
    EXPECT_EQ(pinned(Create("mesh")->Add<MeshRenderer>()), 5);
    EXPECT_EQ(pinned(Create("sprite")->Add<SpriteRenderer>()), 0);
}
