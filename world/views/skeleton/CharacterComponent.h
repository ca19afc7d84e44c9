#pragma once

#include "platform/drawing/Mesh.h"
#include "world/views/ViewTypes.h"

namespace World {

// One part of a character's body, to be merged with the others.
class CharacterComponent : public Component {
  public:
    // Its weights name the bones in the order of the race's skeleton.
    Asset<Mesh> mesh;
    // The bone of each bind pose; none where those are in the skeleton's order too.
    std::vector<int32_t> boneIndices;
    FIELDS(mesh, boneIndices);

    const std::vector<glm::mat4>& BindPoses() const { return mesh->BindPoses; }
    int32_t GetBoneIndex(size_t slot) const {
        return boneIndices.empty() ? int32_t(slot) : boneIndices.at(slot);
    }
};

}
