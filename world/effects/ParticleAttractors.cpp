/*
 * Each update copies the system's particles, lets the attractor at hand change the copy, and hands
 * it back. The point and line attractors pick a target for each particle and leave the movement to
 * Pull, while the spline attractor sets speed and place itself. Targets are first brought into the
 * system's simulation space, since particle places are compared with them directly.
 */
#include "world/effects/ParticleAttractors.h"

#include "platform/core/VectorRules.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(ParticlePointAttractor);
COMPONENT(ParticleLineAttractor);
COMPONENT(ParticleSplineAttractor);

namespace {

// The part of its life that is over: a Life of 4 with a Rest of 1 gives 0.75.
float AgeOf(const Particle& particle) { return (particle.Life - particle.Rest) / particle.Life; }

}

void ParticleAttractor::OnEnabled() { _owner = Object().Get<ParticleSystem>(); }

void ParticleAttractor::OnUpdate() {
    if (!_owner || _owner->Particles().empty()) return;
    std::vector<Particle> particles = _owner->Particles();
    UpdateAttractor(EmitterTime(), float(Clock::GameDelta()), particles);
    _owner->SetParticles(std::move(particles));
}

glm::vec3 ParticleAttractor::PositionToSimulationSpace(bool isLocal, const glm::vec3& position) const {
    // Nothing to convert when the position and the system are both local or both not.
    if (isLocal == (_owner->space == ParticleSpace::Local)) return position;
    return isLocal ? Object().ToWorld(position) : Object().ToLocal(position);
}

bool ParticleShapeAttractor::Pull(Particle& particle, const glm::vec3& to, float reach, float time,
                                  float deltaTime) const {
    const float distance = glm::distance(particle.Place, to);
    // Arrival takes away the rest of its life, even where the range is smaller than the size.
    if (distance <= size) particle.Rest = 0;
    if (distance <= size || distance > reach) return false;
    // At a distance of 2 with a reach of 5 the curve is read at 0.6.
    const float pull = strength.Evaluate(strengthByDistance ? (reach - distance) / reach : time) * deltaTime;
    if (gravity) {
        particle.Speed += Normalize(to - particle.Place) * pull;
    } else {
        // The last step lands on the target instead of passing it: a pull of 0.5 over a distance
        // of 0.3 moves only 0.3.
        particle.Place = distance <= pull ? to : particle.Place + Normalize(to - particle.Place) * pull;
    }
    return true;
}

void ParticlePointAttractor::UpdateAttractor(float time, float deltaTime, std::span<Particle> particles) {
    const glm::vec3 to = PositionToSimulationSpace(true, point), rotationAxis = Normalize(point);
    const float reach = range.Evaluate(time);
    for (Particle& particle : particles) {
        if (!Pull(particle, to, reach, time, deltaTime) || !rotationEnabled) continue;
        const float degrees = rotationRate.Evaluate(AgeOf(particle)) * 360 * deltaTime;
        particle.Place = glm::angleAxis(glm::radians(degrees), rotationAxis) * particle.Place;
    }
}

void ParticleLineAttractor::UpdateAttractor(float time, float deltaTime, std::span<Particle> particles) {
    const glm::vec3 start = PositionToSimulationSpace(true, startPoint);
    const glm::vec3 end = PositionToSimulationSpace(true, endPoint), line = end - start;
    const float reach = range.Evaluate(time), lengthSquared = glm::dot(line, line);
    for (Particle& particle : particles) {
        // A line without length would divide by zero; its start is then the target.
        const float along = lengthSquared > 0 ? glm::dot(particle.Place - start, line) / lengthSquared : 0;
        Pull(particle, Lerp(start, end, along), reach, time, deltaTime);
    }
}

void ParticleSplineAttractor::UpdateAttractor(float, float deltaTime, std::span<Particle> particles) {
    const auto* const spline = Object().Get<Foundation::Spline>();
    if (!spline) return;
    for (Particle& particle : particles) {
        // The delay shifts the whole course: at 0.25, a particle of age 0.75 heads for 0.5 on the
        // spline, and younger ones than 0.25 are left alone.
        const float along = AgeOf(particle) - delay;
        if (along < 0) continue;
        const glm::vec3 to = PositionToSimulationSpace(true, spline->GetPoint(along));
        // Replaces the speed, so nothing of the former one is carried along.
        particle.Speed = strength.Evaluate(along) * Normalize(to - particle.Place);
        particle.Place += particle.Speed * deltaTime;
        if (jitter.Mode != Foundation::MinMaxDistributionMode::Constant || jitter.ConstantMax > 0)
            particle.Place += jitter.Evaluate(along) * Random::InUnitSphere();
    }
}

}
