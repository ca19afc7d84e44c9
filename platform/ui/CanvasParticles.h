#pragma once

#include "platform/ui/Graphic.h"

namespace Platform {

class ParticleSystem;

// Draws the particle system beside it, which brings it along, at its place among the graphics of the canvas.
class CanvasParticles final : public Graphic {
  public:
    CanvasParticles() { SetTakesHits(false); }

    void OnCreated() override;
    void Moved() { Repaint(); }
    void Paint(CanvasPainter& painter) override;

  private:
    Ref<ParticleSystem> _system;
};

}
