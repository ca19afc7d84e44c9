#pragma once

#include "world/views/ViewTypes.h"

namespace Platform {
class Camera;
class Renderer;
}

namespace World {

// Hides what is below it while the camera of the field is near. Nothing uses it yet.
class DistanceToggle : public Component {
  public:
    float toggleDistance = 0;
    FIELDS(toggleDistance);

    void OnCreated() override;
    void OnUpdate() override;

  private:
    Ref<Camera> _targetCamera;
    std::vector<Ref<Renderer>> _renderers;
    bool _visible = true;
};

}
