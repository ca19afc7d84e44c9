/*
 * Checks how the parts of a body are merged into one mesh with five sub-meshes, one baked texture
 * and a list of materials. Each test makes small one-triangle parts, gives them to a CharacterMesh
 * by slot, then builds and looks at indices, texture coordinates, bind poses or the pixels
 * themselves.
 */
#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/drawing/pictures/RenderTexture.h"
#include "tests/world/views/ViewFixture.h"
#include "world/views/builder/CharacterMesh.h"
#include "world/views/skeleton/CharacterComponent.h"

namespace World {

namespace {

class CharacterMeshTest : public ViewTest {
  protected:
    // One triangle, whose one bind pose is all of this number.
    static CharacterComponent& Part(float mark, int32_t bone) {
        auto& part = *Create("Part")->Add<CharacterComponent>();
        part.mesh = std::make_shared<Mesh>();
        // The mark is also the first vertex's place, so parts with different marks differ in their
        // vertices too.
        part.mesh->Vertices = part.mesh->Normals = {{mark, 0, 0}, {0, 1, 0}, {0, 0, 1}};
        part.mesh->TexCoords = {{0, 0}, {1, 1}, {0.5f, 0.5f}};
        part.mesh->BoneWeights.resize(3);
        part.mesh->BindPoses = {glm::mat4(mark)};
        part.mesh->SubMeshes = {{0, 2, 1}};
        // Leads the part's only bone to this bone of the whole skeleton, where its bind pose must
        // end up.
        part.boneIndices = {bone};
        return part;
    }

    CharacterMesh merged;
};

TEST_F(CharacterMeshTest, PartsLandInTheirSubMeshesAndCells) {
    merged.AddMesh(BodySlot::Eyes, Part(4, 1));
    merged.AddMesh(BodySlot::Chest, Part(3, 7));
    merged.AddMesh(BodySlot::Face, Part(2, 7));
    const std::shared_ptr<Mesh> mesh = merged.BuildMesh();

    // Vertices of the three parts follow one another, so the indices {0, 2, 1} become {3, 5, 4}
    // and {6, 8, 7}. Sub-meshes without a part stay in the list, empty.
    EXPECT_EQ(mesh->SubMeshes, (std::vector<std::vector<int32_t>>{{}, {0, 2, 1}, {6, 8, 7}, {}, {3, 5, 4}}));
    EXPECT_EQ(mesh->TexCoords[0], glm::vec2(0.75f, 0.75f));
    EXPECT_EQ(mesh->TexCoords[4], glm::vec2(0.25f, 0.5f));
    EXPECT_EQ(mesh->TexCoords[7], glm::vec2(1, 1));
    EXPECT_EQ(mesh->TexCoords2.size(), 9u);
    // Chest and Face both use bone 7, with poses 3 and 2; the one that stays is Face's.
    EXPECT_EQ(mesh->BindPoses[7], glm::mat4(2));
    EXPECT_EQ(mesh->BindPoses[1], glm::mat4(4));
}

// Two separate merges of the same parts must return the very same objects, hence the comparison of
// pointers. One added part is enough to give both a new mesh and a new texture.
TEST_F(CharacterMeshTest, WhoWearsTheSameSharesMeshAndPicture) {
    CharacterComponent& shirt = Part(1, 0);
    const auto cloth = std::make_shared<Texture>(1, 1);
    merged.AddMesh(BodySlot::Chest, shirt);
    merged.SetTexture(BodySlot::Chest, cloth);
    CharacterMesh other;
    other.AddMesh(BodySlot::Chest, shirt);
    other.SetTexture(BodySlot::Chest, cloth);
    const auto mesh = merged.BuildMesh();
    const auto picture = merged.BuildTexture();
    EXPECT_EQ(other.BuildMesh(), mesh);
    EXPECT_EQ(other.BuildTexture(), picture);

    other.AddMesh(BodySlot::Hair, shirt);
    other.SetTexture(BodySlot::Hair, cloth);
    EXPECT_NE(other.BuildMesh(), mesh);
    EXPECT_NE(other.BuildTexture(), picture);
}

TEST_F(CharacterMeshTest, WhatIsBeyondTheLimitsIsRefused) {
    // AddMesh takes bone 48 and BuildMesh refuses it. The slot is filled by then, so a second
    // chest is refused at once, and so is an empty list of materials.
    merged.AddMesh(BodySlot::Chest, Part(1, 48));
    EXPECT_THROW(merged.AddMesh(BodySlot::Chest, Part(1, 0)), ArgumentError);
    EXPECT_THROW(merged.BuildMesh(), ArgumentError);
    EXPECT_THROW(merged.BuildMaterials({}), ArgumentError);
}

TEST_F(CharacterMeshTest, EveryPartFindsItsOwnPictureInTheBakedOne) {
    const BodySlot slots[] = {BodySlot::Hair,  BodySlot::Face,  BodySlot::Arms,
                              BodySlot::Chest, BodySlot::Pants, BodySlot::Boots};
    for (uint8_t i = 0; i < 6; ++i) {
        merged.AddMesh(slots[i], Part(1, 0));
        // The first byte of each one-pixel texture is its mark, 10 to 15, and tells below which
        // picture was found.
        merged.SetTexture(slots[i],
                          std::make_shared<Texture>(1, 1, std::vector<uint8_t>{uint8_t(10 + i), 0, 0, 0}));
    }
    const auto mesh = merged.BuildMesh();
    const auto materials = merged.BuildMaterials(
        std::vector<Asset<Material>>(5, std::make_shared<Material>(Shader::Find("Tovanel/Unit"))));
    EXPECT_EQ(materials[1], materials[4]);

    const Graphics::UseTarget target(dynamic_cast<RenderTexture*>(materials[0]->MainTexture().get()));
    for (uint8_t i = 0; i < 6; ++i) {
        // Each part has three vertices, the last at the middle of its picture. For i = 2 that is
        // vertex 8, whose coordinate, scaled to the 512 by 256 target, must hit a pixel with the
        // mark 12.
        const glm::vec2 middle = mesh->TexCoords[3u * i + 2] * glm::vec2(512, 256);
        EXPECT_EQ(Graphics::ReadPixels({middle.x, middle.y, 1, 1}).Bytes,
                  (std::vector<uint8_t>{uint8_t(10 + i), 0, 0, 0}));
    }
}

}

}
