#pragma once

#include <array>

#include "world/views/ViewTypes.h"

namespace Platform {
class Material;
class Mesh;
class Texture;
}

namespace World {

class CharacterComponent;

// The eyes and the mouth are decals, which the face animator paints.
ENUM(BodySlot, (Hair, 0), (Face, 1), (Eyes, 2), (Mouth, 3), (Arms, 4), (Chest, 5), (Pants, 6), (Boots, 7));

// Makes one mesh and one picture of the parts of a body, so that a character is drawn in five calls: hair,
// face, eyes, mouth, and all the rest.
class CharacterMesh {
  public:
    static constexpr int TextureWidth = 512, TextureHeight = 256;
    static constexpr size_t MostBones = 48, MostIndicesOfPart = 8192;

    // The part must live until the mesh is built. Throws when the slot is full.
    void AddMesh(BodySlot slot, const CharacterComponent& part);
    void SetTexture(BodySlot slot, std::shared_ptr<Texture> texture);

    // Throws for parts beyond the limits.
    std::shared_ptr<Mesh> BuildMesh() const;
    // Each part's picture in the cell to which the mesh points.
    std::shared_ptr<Texture> BuildTexture() const;
    // Copies of the race's five, with that picture.
    std::vector<Asset<Material>> BuildMaterials(std::vector<Asset<Material>> materials) const;

  private:
    std::shared_ptr<Mesh> MergeParts() const;
    std::shared_ptr<Texture> PaintParts() const;

    std::array<std::vector<const CharacterComponent*>, Count<BodySlot>()> _parts;
    std::array<std::shared_ptr<Texture>, Count<BodySlot>()> _textures;
};

}
