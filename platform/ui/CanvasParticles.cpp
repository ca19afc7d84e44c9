/*
 * Paints the corners of the particle system beside it as quads of a canvas graphic, with the
 * system's material if it has one.
 */
#include "platform/ui/CanvasParticles.h"

#include "platform/animation/ParticleSystem.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasPainter.h"

namespace Platform {

void CanvasParticles::OnCreated() {
    Graphic::OnCreated();
    _system = Object().Get<ParticleSystem>();
    if (_system && _system->material) SetMaterial(_system->material.Shared());
}

void CanvasParticles::Paint(CanvasPainter& painter) {
    if (!_system) return;
    // Kept between calls to reuse its memory, so it must be cleared first.
    static std::vector<DrawList::Vertex> corners;
    corners.clear();
    _system->AddCorners(corners, false, {1, 0, 0}, {0, 1, 0});
    painter.AddQuads(corners, _system->sprite ? _system->sprite->Texture() : nullptr);
}

}
