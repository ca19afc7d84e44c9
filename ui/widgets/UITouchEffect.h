#pragma once

#include "platform/animation/ParticleSystem.h"
#include "platform/ui/Rectangle.h"
#include "platform/window/Input.h"

namespace Tovanel::UI {

using namespace Platform;

// Sparks wherever a finger comes down. It stands on a canvas of its own, above all others.
class UITouchEffect final : public Component {
  public:
    void OnStart() override;

    FIELDS(AS(_templateTouchEffect, "effect"), _simulationSpeed);

  private:
    void OnPressed(std::span<const PointerRecord> fingers);

    Asset<SceneObject> _templateTouchEffect;
    float _simulationSpeed = 1;

    Ref<SceneObject> _effect;
};

}
