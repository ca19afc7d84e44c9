/*
 * Shows the particles of the ParticleSystem on the same object to cameras, as one part made of
 * loose quads. OnEnabled takes over the system's sorting, and its material if none is set; Draw
 * has the system build the corners and hands them to the pass.
 */
#include "platform/animation/ParticleRenderer.h"

#include "platform/animation/ParticleSystem.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/CameraPass.h"
#include "platform/drawing/materials/Material.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

void ParticleRenderer::OnEnabled() {
    Renderer::OnEnabled();
    _system = Object().Get<ParticleSystem>();
    if (!_system) return;
    if (SharedMaterials.empty()) SharedMaterials = {_system->material};
    sortingLayer = _system->sortingLayer;
    sortingOrder = _system->sortingOrder;
}

Bounds3 ParticleRenderer::WorldBounds() const {
    const SceneObject& object = Object();
    // Without particles this is an empty box at the object, instead of one made from the reversed
    // start values below.
    if (!_system || _system->Particles().empty()) return {object.WorldPosition(), {}};
    glm::vec3 min(1e9f), max(-1e9f);
    for (const Particle& particle : _system->Particles()) {
        const glm::vec3 place =
            _system->space == ParticleSpace::World ? particle.Place : object.ToWorld(particle.Place);
        min = glm::min(min, place - particle.Size);
        max = glm::max(max, place + particle.Size);
    }
    return {(min + max) * 0.5f, max - min};
}

// Draw uses _system unchecked and relies on no part being counted without one.
int ParticleRenderer::PartCount() const { return _system && !_system->Particles().empty() ? 1 : 0; }

void ParticleRenderer::Draw(int, CameraPass& pass) {
    static std::vector<DrawList::Vertex> corners;
    corners.clear();
    const SceneObject& eye = pass.From().Object();
    _system->AddCorners(corners, true, eye.Right(), eye.Up());
    // What was collected before is drawn first, so that the block applies to these quads alone.
    if (Block()) pass.DrawLoose();
    pass.Loose().AddQuads(corners, {.Picture = _system->sprite ? _system->sprite->Texture() : nullptr,
                                    .Look = FirstMaterial().Shared()});
    if (Block()) pass.DrawLoose(Block());
}

}
