#pragma once

#include <glm/vec3.hpp>
#include <memory>

#include "platform/core/Color.h"
#include "platform/core/Fields.h"
#include "platform/core/Ref.h"
#include "platform/scene/Component.h"

namespace Platform {
class Camera;
class Material;
}

namespace Data {

using namespace Platform;

// Tints the whole picture of the camera beside it. Nothing uses it yet.
class ColorShiftEffect final : public Component {
  public:
    Color colorShiftColor{1, 0, 0, 1};
    glm::vec3 colorShiftControl{0};  // how far to tint, how far to grey, how much lighter
    FIELDS(colorShiftColor, colorShiftControl);

    void OnEnabled() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

  private:
    Ref<Camera> _camera;
    std::shared_ptr<Material> _look;
};

}
