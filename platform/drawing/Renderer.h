#pragma once

#include <memory>
#include <vector>

#include "platform/drawing/Drawable.h"
#include "platform/drawing/materials/PropertyBlock.h"
#include "platform/scene/Asset.h"

namespace Platform {

// Draws triangles with materials that others may use too.
class Renderer : public Drawable {
  public:
    // One for each part. What is changed in one of them shows on all that use it.
    std::vector<Asset<Material>> SharedMaterials;

    // The materials as copies for this renderer alone, made when they are first asked for.
    const std::vector<Asset<Material>>& OwnMaterials();

    // A copy of the block, in place of all that the former one set.
    void SetBlock(const PropertyBlock& block);
    const PropertyBlock* Block() const { return _block.get(); }

    int PartCount() const override { return int(SharedMaterials.size()); }
    const Material* PartLook(int part) const override;

  protected:
    // The material of what has one part only.
    Asset<Material> FirstMaterial() const {
        return SharedMaterials.empty() ? Asset<Material>() : SharedMaterials[0];
    }

  private:
    std::vector<int32_t> _own;  // ids of the copies
    std::unique_ptr<PropertyBlock> _block;
};

}
