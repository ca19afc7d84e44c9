/*
 * Checks how renderers are collected from a tree of objects and how a property block is handed to
 * a list of them. The objects are built with one named material each, which lets a filter tell
 * them apart.
 */
#include "foundation/RendererExtensions.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Foundation;

namespace {

using RendererExtensionsTest = SceneTest;

MeshRenderer* Drawn(const char* name, SceneObject* parent, const char* material) {
    auto* const renderer = Create(name, parent)->Add<MeshRenderer>();
    renderer->SharedMaterials = {Asset<Material>(std::make_shared<Material>(nullptr, material))};
    return renderer;
}

}

TEST_F(RendererExtensionsTest, TakesThoseBelowOnlyWhereTheObjectHasNone) {
    SceneObject* const unit = Create("unit");
    Renderer* const body = Drawn("body", unit, "skin");
    Renderer* const sword = Drawn("sword", &body->Object(), "steel");
    EXPECT_EQ(GetRenderers(*unit), (std::vector{body, sword}));
    // The sword hangs below the body but is left out, because the body has a renderer of its own.
    // The unit has none, so its search goes down through all levels.
    EXPECT_EQ(GetRenderers(body->Object()), (std::vector{body}));
    const auto steel = [](const Material& material) { return material.Name() == "steel"; };
    EXPECT_EQ(GetRenderers(*unit, steel), (std::vector{sword}));
}

TEST_F(RendererExtensionsTest, GivesValuesToThoseThatAreStillThere) {
    Renderer* const seen = Drawn("seen", nullptr, "skin");
    Renderer* const gone = Drawn("gone", nullptr, "skin");
    Destroy(&gone->Object());
    PropertyBlock block;
    block.SetFloat(Id("_DissolveTime"), 0.5f);
    // With true as the last argument a renderer that has no block yet gets none; without it the
    // block is set. The destroyed renderer and the null in the list are passed over both times.
    SetMaterialProperties({seen, gone, nullptr}, block, true);
    EXPECT_FALSE(seen->Block());
    SetMaterialProperties({seen, gone, nullptr}, block);
    ASSERT_TRUE(seen->Block());
    EXPECT_EQ(seen->Block()->FindVector(Id("_DissolveTime"))->x, 0.5f);
}
