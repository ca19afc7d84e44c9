/*
 * Moves the enabled agents along planned lists of corners, once a turn of the navigation stage.
 * StandNear puts an agent on a surface; SetDestination or SetPath fills the corners, and Advance
 * walks them off, with Arrive deciding at a corner whether the way ends or a link has to be waited
 * for. The destination is kept apart from the way: Drop clears the way alone, so the destination
 * can still be read after arriving, being blocked or losing the ground.
 */
#include "platform/navigation/NavigationAgent.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <limits>

#include "platform/core/VectorRules.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(NavigationAgent);

namespace {

std::vector<NavigationAgent*> s_agents;

const Loop::Turn s_turn(Stage::Navigation, [] {
    const float seconds = static_cast<float>(Clock::GameDelta());
    // The list is walked directly, so Advance must not enable or disable an agent.
    for (NavigationAgent* agent : s_agents) agent->Advance(seconds);
});

float FlatDistance(const glm::vec3& a, const glm::vec3& b) {
    return glm::length(glm::vec2(a.x - b.x, a.z - b.z));
}

}

const NavigationMesh* NavigationAgent::Mesh() const {
    return _surface && _surface->IsActiveAndEnabled() ? &_surface->Mesh() : nullptr;
}

void NavigationAgent::StandNear(const glm::vec3& point) {
    const Navigation::Place place = Navigation::Nearest(agentType, point, Everywhere);
    _surface = place.Surface;
    if (!place.Surface) return;
    _place = place.Point;
    // Noted so that Advance does not sample this place again until the mesh changes.
    _version = place.Surface->Mesh().Version();
}

void NavigationAgent::OnEnabled() {
    s_agents.push_back(this);
    StandNear(Position());
}

void NavigationAgent::OnDisabled() {
    std::erase(s_agents, this);
    Drop();
}

void NavigationAgent::Drop() {
    _path.Corners.clear();
    _next = 0;
    _onLink = false;
}

// Stands at the corner before the next one.
void NavigationAgent::Arrive() {
    // The next corner has to be at least 1 here. With corners A, B, C, D and a link start at 1,
    // reaching B makes it 2 and the agent waits; CompleteLink then puts it on C.
    if (_next >= _path.Corners.size()) return Drop();
    _onLink = std::ranges::find(_path.LinkStarts, _next - 1) != _path.LinkStarts.end();
}

void NavigationAgent::SetDestination(const glm::vec3& destination) {
    _destination = destination;
    Drop();
    const NavigationMesh* mesh = IsActiveAndEnabled() ? Mesh() : nullptr;
    if (!mesh) return;
    mesh->FindPath(_place, destination, _path);
    if (_path.Corners.empty()) return;
    _place = _path.Corners.front();
    // A way of one corner means that the agent is there already; Arrive then drops it at once.
    _next = 1;
    Arrive();
}

glm::vec3 NavigationAgent::Destination() const { return _destination.value_or(NextPosition()); }

NavigationPath NavigationAgent::PathTo(const glm::vec3& point) const {
    NavigationPath path;
    if (const NavigationMesh* mesh = Mesh()) mesh->FindPath(_place, point, path);
    return path;
}

void NavigationAgent::SetPath(NavigationPath path) {
    Drop();
    if (path.Corners.empty()) return;
    _destination = path.Corners.back();
    if (!IsActiveAndEnabled() || !Mesh()) return;
    _path = std::move(path);
    // It may have been worked out some steps ago: the way goes on from the leg that is nearest.
    float nearest = Everywhere;
    for (size_t i = 1; i < _path.Corners.size(); ++i) {
        const glm::vec3 from = _path.Corners[i - 1], leg = _path.Corners[i] - from;
        const float length = glm::dot(leg, leg);
        // The nearest point of the leg, as a share of its length; a leg without length counts as
        // its start.
        const float along = length > 0 ? Clamp(glm::dot(_place - from, leg) / length, 0, 1) : 0;
        const float off = glm::distance(_place, from + leg * along);
        if (off >= nearest) continue;
        nearest = off;
        _next = i;
    }
    if (_next > 0 && Same(_place, _path.Corners[_next - 1])) Arrive();
}

float NavigationAgent::RemainingDistance() const {
    if (!HasWay()) return 0;
    float distance = glm::distance(_place, _path.Corners[_next]);
    for (size_t i = _next + 1; i < _path.Corners.size(); ++i)
        distance += glm::distance(_path.Corners[i - 1], _path.Corners[i]);
    return distance;
}

glm::vec3 NavigationAgent::SteeringTarget() const { return HasWay() ? _path.Corners[_next] : NextPosition(); }

glm::vec3 NavigationAgent::Velocity() const {
    if (!HasWay() || _stopped || _onLink) return glm::vec3(0);
    return Normalize(SteeringTarget() - _place) * speed;
}

glm::vec3 NavigationAgent::NextPosition() const { return _surface ? _place : Position(); }

void NavigationAgent::SetNextPosition(const glm::vec3& position) {
    StandNear(position);
    // The old way began elsewhere. The destination outlives arrival, so an agent that had arrived
    // sets out for it again.
    if (_destination) SetDestination(*_destination);
}

void NavigationAgent::Warp(const glm::vec3& point) {
    StandNear(point);
    Drop();
    _destination = _surface ? _place : point;
    Object().SetWorldPosition(*_destination);
}

void NavigationAgent::CompleteLink() {
    if (!_onLink) return;
    _place = _path.Corners[_next++];
    Arrive();
}

void NavigationAgent::Advance(float seconds) {
    const NavigationMesh* mesh = Mesh();
    // Looks for ground again each turn while there is none. The dropped way is not planned anew
    // here.
    if (!mesh) {
        Drop();
        StandNear(Position());
        return;
    }
    if (mesh->Version() != _version) {
        _version = mesh->Version();
        // Something may have been put where it stands.
        const std::optional<glm::vec3> place = mesh->Sample(_place, Everywhere);
        // Only a shift sideways counts: a changed height alone leaves the way as it is.
        if (place && FlatDistance(*place, _place) > 0) {
            const bool walks = HasWay();
            _place = *place;
            if (walks) SetDestination(*_destination);
        }
    }
    if (_stopped || _onLink || !HasWay()) return;

    float step = speed * seconds;
    if (stoppingDistance > 0) {
        const float left = RemainingDistance() - stoppingDistance;
        if (left <= 0) return Drop();
        // With 1 unit left and a stopping distance of 0.9, a step of 0.25 is cut to 0.1.
        step = std::min(step, left);
    }
    while (HasWay() && !_onLink) {
        const glm::vec3 corner = _path.Corners[_next];
        const float left = FlatDistance(corner, _place);
        // A step that reaches past a corner carries on: with 1 to go and a corner 0.4 away, 0.6
        // goes into the next leg.
        if (left > step) {
            const glm::vec3 ahead = _place + (corner - _place) * (step / left);
            // Looks from the present height, since the line between two corners may run above or
            // below the ground.
            const std::optional<glm::vec3> ground = mesh->Sample({ahead.x, _place.y, ahead.z}, step * 2 + 1);
            // What was put in its way since it planned stops it.
            constexpr float Aside = 0.1f;
            const bool blocked = !ground || FlatDistance(*ground, ahead) > Aside;
            if (ground) _place = *ground;
            if (blocked) Drop();
            return;
        }
        step -= left;
        _place = corner;
        ++_next;
        Arrive();
    }
}

}
