#pragma once

#include <span>

#include "foundation/numbers/MinMaxDistribution.h"
#include "foundation/numbers/Spline.h"
#include "platform/animation/ParticleSystem.h"

namespace World {

using namespace Platform;
using Foundation::MinMaxDistribution;

// Pulls the particles of the system beside it, once a frame. Its places are those of its object.
class ParticleAttractor : public Component {
  public:
    // From 0 to 1 over one round of the system.
    float EmitterTime() const { return _owner->Time() / _owner->duration; }
    bool IsPlaying() const { return _owner && _owner->IsPlaying(); }

    void OnEnabled() override;
    void OnUpdate() override;

  protected:
    virtual void UpdateAttractor(float time, float deltaTime, std::span<Particle> particles) = 0;
    glm::vec3 PositionToSimulationSpace(bool isLocal, const glm::vec3& position) const;

  private:
    Ref<ParticleSystem> _owner;
};

// Pulls what is within its range towards a shape, and ends what has arrived.
class ParticleShapeAttractor : public ParticleAttractor {
  public:
    // Units a second, or with `gravity` what the speed gains in one.
    MinMaxDistribution strength = 1.f;
    // Takes the strength from 0 at the range's edge to 1 at the shape, and not by time.
    bool strengthByDistance = false;
    MinMaxDistribution range = 5.f;
    float size = 0;
    bool gravity = false;
    FIELDS(strength, strengthByDistance, range, size, gravity);

  protected:
    // False where it has arrived or is out of range.
    bool Pull(Particle& particle, const glm::vec3& to, float reach, float time, float deltaTime) const;
};

// Nothing uses it yet.
class ParticlePointAttractor final : public ParticleShapeAttractor {
  public:
    glm::vec3 point{1, 1, 1};
    // Turns a second around the line to the point, by a particle's age.
    MinMaxDistribution rotationRate;
    bool rotationEnabled = false;
    FIELDS_AFTER(ParticleShapeAttractor, point, rotationRate, rotationEnabled);

  private:
    void UpdateAttractor(float time, float deltaTime, std::span<Particle> particles) override;
};

// Nothing uses it yet.
class ParticleLineAttractor final : public ParticleShapeAttractor {
  public:
    glm::vec3 startPoint{-1, -1, -1}, endPoint{1, 1, 1};
    FIELDS_AFTER(ParticleShapeAttractor, startPoint, endPoint);

  private:
    void UpdateAttractor(float time, float deltaTime, std::span<Particle> particles) override;
};

// Leads each particle along the spline beside it, from its start at birth to its end at death.
// Nothing uses it yet.
class ParticleSplineAttractor final : public ParticleAttractor {
  public:
    MinMaxDistribution strength, jitter;
    float delay = 0;  // as a part of its life
    FIELDS(strength, jitter, delay);

  private:
    void UpdateAttractor(float time, float deltaTime, std::span<Particle> particles) override;
};

}
