#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "platform/animation/Animated.h"
#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/core/Ref.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/motion/Curve.h"
#include "platform/scene/Asset.h"

namespace Platform {

class CanvasParticles;
class Material;

// Local: all particles follow the object. World: what has left it stays behind.
ENUM(ParticleSpace, (Local, 0), (World, 1));

struct Particle {
    glm::vec3 Place{0}, Speed{0};
    // In seconds: all of its life, and what is left of it.
    float Life = 1, Rest = 1;
    float Size = 1;
};

struct ParticleBurst {
    float time = 0;
    int32_t count = 10;
    FIELDS(time, count);
};

// Small pictures that are thrown out, move and fade: sparks, smoke, falling leaves. Under a canvas they are
// drawn among its graphics, otherwise by the cameras. Pairs of numbers are a range, of which each particle
// gets a part.
class ParticleSystem : public Animated {
  public:
    float duration = 1;
    // Begins again after its duration, until it is stopped.
    bool loop = true;
    // Whenever the object appears.
    bool playOnStart = true;
    float simulationSpeed = 1;
    int32_t maximum = 1000;

    float emission = 10;  // particles a second
    std::vector<ParticleBurst> bursts;
    // They come from within this ellipsoid and fly off at most so many degrees from the object's own up.
    glm::vec3 area{0};
    float spread = 180;
    glm::vec2 life{1, 1}, speed{1, 1}, size{0.2f, 0.2f};
    float gravity = 0;  // units a second, gained each second
    ParticleSpace space = ParticleSpace::Local;

    Color color{1, 1, 1, 1};
    Gradient colorOverLife;
    // Times the size; without keys it stays.
    Curve sizeOverLife;
    Asset<Sprite> sprite;
    Asset<Material> material;
    int32_t sortingLayer = 0, sortingOrder = 0;

    FIELDS(duration, loop, playOnStart, simulationSpeed, maximum, emission, bursts, area, spread, life, speed,
           size, gravity, space, color, colorOverLife, sizeOverLife, sprite, material, sortingLayer,
           sortingOrder);

    // Those below do the same. One that is playing goes on, unless it was stopped.
    void Play();
    // The particles that are there live on.
    void Stop();
    // Until the last particle of a system that has finished or was stopped is gone.
    bool IsPlaying() const { return _playing; }
    bool Loops() const { return loop; }
    Event<> Stopped;

    // At most up to the maximum; also when it is not playing.
    void Emit(int count);
    // Goes on by this, from the beginning if wanted, and plays from there.
    void Simulate(double seconds, bool restart, bool fixedSteps = false, bool withBelow = true);

    // How long the present round has run, in seconds.
    float Time() const;

    const std::vector<Particle>& Particles() const { return _particles; }
    // One without any life left is gone at once.
    void SetParticles(std::vector<Particle> particles);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override { ChoosePainter(); }
    void Advance(double seconds) override;

    // For what draws it: four corners for each particle, in the object's own places or in the world.
    void AddCorners(std::vector<DrawList::Vertex>& corners, bool inWorld, const glm::vec3& right,
                    const glm::vec3& up) const;

  private:
    template <class F>
    void ForAllBelow(const F& f);
    void Step(float seconds);
    void EmitDue(double before);
    void ChoosePainter();

    std::vector<Particle> _particles;
    double _time = 0;  // since Play
    bool _playing = false, _emitting = false, _stopped = false;
    Ref<CanvasParticles> _onCanvas;
};

}
