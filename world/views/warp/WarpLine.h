#pragma once

#include "world/views/ViewTypes.h"

namespace Platform {
class Camera;
class Material;
class Mesh;
}

namespace World {

// A row of lights along the edge where one area ends. They are drawn directly, and are no objects.
class WarpLine : public Component {
  public:
    // Between two lights of a line along x, and along z.
    float spacingX = 0.1f, spacingY = 0.1f;
    // The edge of one light.
    float scale = 1;
    Asset<Material> material;
    Ref<SceneObject> noEntryMark;
    FIELDS(spacingX, spacingY, scale, material, noEntryMark);

    // It runs along the longer side of the size, which lies in x and z.
    void SetPositionAndSize(const glm::vec3& position, const glm::vec2& size);
    const std::vector<glm::vec3>& Places() const { return _places; }
    void DisplayNoEntry(bool display) { noEntryMark->SetActive(display); }

    void OnStart() override;
    void OnLateUpdate() override;

  private:
    std::shared_ptr<Mesh> _mesh;
    std::vector<glm::vec3> _places;
    Ref<Camera> _targetCamera;
};

}
