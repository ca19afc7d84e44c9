/*
 * Throws out particles, moves them, lets them die, and builds the corners that a ParticleRenderer
 * or CanvasParticles draws. Advance cuts a frame into short steps; Step ages and moves what is
 * there, then has EmitDue work out from the time before and after how many are new. _playing
 * outlasts _emitting until the last particle is gone, and _stopped marks a system that was told to
 * stop. ChoosePainter picks the painter by whether there is a canvas above.
 */
#include "platform/animation/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "platform/animation/ParticleRenderer.h"
#include "platform/core/VectorRules.h"
#include "platform/drawing/materials/Material.h"
#include "platform/frame/Random.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasParticles.h"

namespace Platform {

COMPONENT(ParticleSystem);

namespace {

// Particles of one long frame would otherwise all start at one moment.
constexpr float LongestStep = 0.05f, FixedStep = 0.02f;
// Times are sums of rounded steps.
constexpr double Nearly = 1e-4;

float Among(const glm::vec2& range) { return Random::Range(range.x, range.y); }

// At most so many degrees from straight up.
glm::vec3 Direction(float spread) {
    const float lowest = std::cos(glm::radians(std::clamp(spread, 0.0f, 180.0f)));
    // An even choice of the height, not of the angle, spreads directions evenly over the sphere. A
    // spread of 180 makes lowest -1 and takes in all of it; 0 leaves straight up.
    const float up = Random::Range(lowest, 1.0f), around = Random::Range(0.0f, glm::two_pi<float>());
    const float out = std::sqrt(std::max(0.0f, 1 - up * up));
    return {out * std::cos(around), up, out * std::sin(around)};
}

}

template <class F>
void ParticleSystem::ForAllBelow(const F& f) {
    // Most are alone on their object, and are played at every hit.
    if (Object().ChildCount() == 0 && Object().IsActiveInHierarchy()) return f(*this);
    // Held as Refs, so that one destroyed by the work on another is skipped.
    std::vector<Ref<ParticleSystem>> all;
    for (ParticleSystem* system : Object().GetAllBelow<ParticleSystem>()) all.emplace_back(system);
    for (const Ref<ParticleSystem>& system : all)
        if (system) f(*system);
}

void ParticleSystem::Play() {
    ForAllBelow([](ParticleSystem& system) {
        // One that has run out by itself but still has particles counts as playing and is left
        // alone. A stopped one begins again at 0 and keeps its old particles.
        if ((system._playing && !system._stopped) || !system.IsActiveAndEnabled()) return;
        system._playing = system._emitting = true;
        system._stopped = false;
        system._time = 0;
    });
}

void ParticleSystem::Stop() {
    ForAllBelow([](ParticleSystem& system) {
        system._emitting = false;
        system._stopped = true;
    });
}

float ParticleSystem::Time() const {
    return float(loop && duration > 0 ? std::fmod(_time, duration) : std::min(_time, double(duration)));
}

void ParticleSystem::Emit(int count) {
    // With the maximum already reached this is 0 or less, and nothing is added.
    count = std::min(count, maximum - int(_particles.size()));
    const SceneObject& object = Object();
    for (int i = 0; i < count; ++i) {
        Particle particle{.Place = Random::InUnitSphere() * area, .Speed = Direction(spread) * Among(speed)};
        particle.Life = particle.Rest = Among(life);
        particle.Size = Among(size);
        if (space == ParticleSpace::World) {
            particle.Place = object.ToWorld(particle.Place);
            particle.Speed = object.WorldRotation() * particle.Speed;
        }
        _particles.push_back(particle);
    }
}

void ParticleSystem::EmitDue(double before) {
    // The difference of two totals loses no fraction between steps: at 10 a second, the step from
    // 0.05 to 0.1 goes from 0 to 1 and gives one particle.
    const auto countUntil = [&](double time) { return ToInt<int64_t>(std::floor(time * emission + Nearly)); };
    int64_t count = countUntil(_time) - countUntil(before);
    for (const ParticleBurst& burst : bursts) {
        // How many times the burst has come by then: one at 0.5 in a loop of 1 second has come
        // twice by 1.5.
        const auto roundsUntil = [&](double time) {
            if (time + Nearly < burst.time) return int64_t(0);
            return loop && duration > 0 ? int64_t((time + Nearly - burst.time) / duration) + 1 : int64_t(1);
        };
        // One at the very start is due as well.
        count += (roundsUntil(_time) - (before > 0 ? roundsUntil(before) : 0)) * burst.count;
    }
    Emit(int(std::min<int64_t>(count, maximum)));
}

void ParticleSystem::Step(float seconds) {
    for (Particle& particle : _particles) {
        particle.Rest -= seconds;
        particle.Speed.y -= gravity * seconds;
        particle.Place += particle.Speed * seconds;
    }
    // Done before new ones come, so that the dead free their places under the maximum.
    std::erase_if(_particles, [](const Particle& particle) { return particle.Rest <= Nearly; });
    if (!_emitting) return;
    const double before = _time;
    _time += seconds;
    if (!loop && _time > duration - Nearly) {
        // Put exactly at the end, so that EmitDue below still gives what is due up to there,
        // though _emitting is off already.
        _time = duration;
        _emitting = false;
    }
    EmitDue(before);
}

void ParticleSystem::Advance(double seconds) {
    if (!_playing && _particles.empty()) return;
    // At normal speed a frame of 0.12 becomes steps of 0.05, 0.05 and 0.02.
    for (float rest = float(seconds) * simulationSpeed; rest > 0; rest -= LongestStep)
        Step(std::min(rest, LongestStep));
    if (_onCanvas) _onCanvas->Moved();
    if (!_playing || _emitting || !_particles.empty()) return;
    _playing = false;
    // Raised last, with _playing off, so that a listener can play the system again.
    Stopped.RaiseSafely();
}

void ParticleSystem::Simulate(double seconds, bool restart, bool fixedSteps, bool withBelow) {
    const auto simulate = [&](ParticleSystem& system) {
        if (restart) {
            system._particles.clear();
            system._time = 0;
            system._playing = system._emitting = true;
            system._stopped = false;
        }
        const double step = fixedSteps ? FixedStep : LongestStep;
        // Unlike in Advance, simulationSpeed has no part here and Stopped is not raised.
        for (double rest = seconds; rest > Nearly; rest -= step) system.Step(float(std::min(rest, step)));
        if (system._onCanvas) system._onCanvas->Moved();
    };
    if (withBelow) {
        ForAllBelow(simulate);
    } else {
        simulate(*this);
    }
}

void ParticleSystem::SetParticles(std::vector<Particle> particles) {
    _particles = std::move(particles);
    std::erase_if(_particles, [](const Particle& particle) { return !(particle.Rest > 0); });
}

void ParticleSystem::ChoosePainter() {
    SceneObject& object = Object();
    auto* const byCameras = object.Get<ParticleRenderer>();
    auto* onCanvas = object.Get<CanvasParticles>();
    if (object.GetAbove<Canvas>(Inactive::Include)) {
        Destroy(byCameras);
        // The rectangle that comes along must not move the object.
        const glm::vec3 place = object.LocalPosition();
        if (!onCanvas) onCanvas = object.Add<CanvasParticles>();
        object.SetLocalPosition(place);
    } else {
        // The exchange empties onCanvas, so that _onCanvas does not keep what is destroyed.
        Destroy(std::exchange(onCanvas, nullptr));
        if (!byCameras) object.Add<ParticleRenderer>();
    }
    _onCanvas = onCanvas;
}

void ParticleSystem::OnEnabled() {
    Animated::OnEnabled();
    ChoosePainter();
    if (playOnStart) Play();
}

void ParticleSystem::OnDisabled() {
    Animated::OnDisabled();
    // Switched off alone, the system keeps its particles and its state; hidden with its object, it
    // loses them and Play can begin afresh.
    if (Object().IsActiveInHierarchy()) return;
    _particles.clear();
    _playing = _emitting = false;
}

void ParticleSystem::AddCorners(std::vector<DrawList::Vertex>& corners, bool inWorld, const glm::vec3& right,
                                const glm::vec3& up) const {
    const SceneObject& object = Object();
    const bool areInWorld = space == ParticleSpace::World;
    const Rect texCoords = sprite ? sprite->TexCoords() : Rect{0, 0, 1, 1};
    // A picture keeps its shape.
    const float wide = sprite ? sprite->Rectangle().Width / sprite->Rectangle().Height : 1;
    const float scale = inWorld ? std::abs(object.WorldScale().y) : 1;
    for (const Particle& particle : _particles) {
        // Runs from 0 at birth to 1 at the end: Life 2 with Rest 0.5 gives 0.75.
        const float age = particle.Life > 0 ? 1 - particle.Rest / particle.Life : 1;
        // Half the height, as the corners lie this far to both sides of the place.
        const float grown =
            particle.Size * scale * 0.5f * (sizeOverLife.Keys.empty() ? 1 : sizeOverLife.At(age));
        const uint32_t packed = DrawList::Pack(color * colorOverLife.At(age));
        glm::vec3 place = particle.Place;
        if (areInWorld != inWorld) place = inWorld ? object.ToWorld(place) : object.ToLocal(place);
        const glm::vec3 x = right * (grown * wide), y = up * grown;
        corners.push_back({place - x - y, texCoords.Min(), packed});
        corners.push_back({place - x + y, {texCoords.XMin(), texCoords.YMax()}, packed});
        corners.push_back({place + x + y, texCoords.Max(), packed});
        corners.push_back({place + x - y, {texCoords.XMax(), texCoords.YMin()}, packed});
    }
}

}
