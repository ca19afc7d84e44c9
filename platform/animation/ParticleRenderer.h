#pragma once

#include "platform/drawing/Renderer.h"

namespace Platform {

class ParticleSystem;

// Draws the particle system beside it, which brings it along.
class ParticleRenderer : public Renderer {
  public:
    void OnEnabled() override;

    Bounds3 WorldBounds() const override;
    int PartCount() const override;
    const Material* PartLook(int) const override { return FirstMaterial().Get(); }
    void Draw(int part, CameraPass& pass) override;

  private:
    Ref<ParticleSystem> _system;
};

}
