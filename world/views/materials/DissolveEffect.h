#pragma once

#include "world/views/ViewTypes.h"

namespace Platform {
class Renderer;
class Texture;
}

namespace World {

// Lets a model that is no unit crumble away, on copies of its materials. Nothing uses it yet.
class DissolveEffect : public Component {
  public:
    Asset<Texture> texture;
    float scale = 1;
    Color color{1};
    float cutoff = 0, speed = 1;
    FIELDS(texture, scale, color, cutoff, speed);

    void EnableDissolve();
    void DisableDissolve() { SetDissolving(false); }

    void OnCreated() override;
    void OnDisabled() override { DisableDissolve(); }

  private:
    void SetDissolving(bool on);

    std::vector<Ref<Renderer>> _renderers;
    bool _isDissolving = false;
};

}
