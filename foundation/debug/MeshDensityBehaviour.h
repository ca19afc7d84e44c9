#pragma once

#include <vector>

#include "platform/core/Ref.h"
#include "platform/drawing/MeshRenderer.h"

namespace Foundation {

using namespace Platform;

// While it is enabled the meshes below its object show how large their triangles are: the redder, the larger.
// Nothing uses it yet.
class MeshDensityBehaviour : public Component {
  public:
    static constexpr const char* ShaderName = "Hidden/Debug/Internal-MeshDensity";

    void OnEnabled() override;
    void OnDisabled() override;

  private:
    struct CachedMesh {
        Asset<Mesh> Painted;
        std::vector<Color> InitialColors;
    };
    struct CachedRenderer {
        Ref<Renderer> Dressed;
        std::vector<Asset<Material>> InitialMaterials;
    };

    void Cache(Renderer& renderer, const Asset<Mesh>& mesh, const Asset<Material>& material);
    void Paint();

    std::vector<CachedMesh> _cachedMeshes;
    std::vector<CachedRenderer> _cachedRenderers;
};

}
