#pragma once

#include "platform/navigation/NavigationSurface.h"

namespace Platform {

// Walks over the ground to where it is sent. It moves in thought only: the game reads NextPosition and moves
// the object. It does not avoid others, and crosses a link when told to.
class NavigationAgent : public Component {
  public:
    std::string agentType = Navigation::Player;
    float radius = 0.5f, height = 2;
    float baseOffset = 0;
    // Units a second, from the first moment on.
    float speed = 3.5f;
    // How far from its destination it may end.
    float stoppingDistance = 0;
    FIELDS(agentType, radius, height, baseOffset, speed, stoppingDistance);

    // Plans the way at once, also while stopped. Reads back exactly as set.
    void SetDestination(const glm::vec3& destination);
    glm::vec3 Destination() const;

    // The way to a point, worked out in the call; invalid while there is no ground under the agent.
    NavigationPath PathTo(const glm::vec3& point) const;
    // Goes this way; its end is the destination.
    void SetPath(NavigationPath path);

    // A stopped agent keeps its way and does not walk.
    void SetStopped(bool stopped) { _stopped = stopped; }
    bool IsStopped() const { return _stopped; }

    // Along its way; exactly 0 once it has arrived.
    float RemainingDistance() const;
    // The next corner of its way.
    glm::vec3 SteeringTarget() const;
    glm::vec3 Velocity() const;

    // Where its object is, and where the agent has got to. Writing puts the agent there, and it plans anew.
    glm::vec3 Position() const { return Object().WorldPosition(); }
    glm::vec3 NextPosition() const;
    void SetNextPosition(const glm::vec3& position);

    // To the nearest place, with its object and without its way.
    void Warp(const glm::vec3& point);

    // It waits at the start of a link until CompleteLink puts it at the end.
    bool OnLink() const { return _onLink; }
    glm::vec3 LinkEnd() const { return SteeringTarget(); }
    void CompleteLink();

    void OnEnabled() override;
    void OnDisabled() override;

    // For the frame.
    void Advance(float seconds);

  private:
    // Null while there is no ground for it.
    const NavigationMesh* Mesh() const;
    void StandNear(const glm::vec3& point);
    void Drop();
    void Arrive();
    bool HasWay() const { return _next < _path.Corners.size() && _surface; }

    Ref<NavigationSurface> _surface;
    int64_t _version = 0;
    glm::vec3 _place{0};
    std::optional<glm::vec3> _destination;
    NavigationPath _path;
    // The corner that it walks to; no way is left when there is none.
    size_t _next = 0;
    bool _stopped = false, _onLink = false;
};

}
