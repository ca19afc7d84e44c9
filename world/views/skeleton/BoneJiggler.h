#pragma once

#include "world/views/ViewTypes.h"

namespace World {

// Lets its bone sway behind the parent, as if a weight hung from it on a spring.
class BoneJiggler : public Component {
  public:
    // Where the weight hangs, seen from the bone.
    glm::vec3 axis{0, 0, 1};
    float offset = 2;
    float stiffness = 0.9f, mass = 1, damping = 0.75f, gravity = 0.75f;
    bool strechAndSquash = false;
    float squash = 0, stretch = 0;
    FIELDS(axis, offset, stiffness, mass, damping, gravity, strechAndSquash, squash, stretch);

    // Lets the spring settle, before a picture is taken.
    void Prime();

    void OnCreated() override { Rest(); }
    void OnLateUpdate() override { Simulate(); }

  private:
    glm::vec3 RestPosition() const;
    void Rest();
    void Simulate();

    glm::vec3 _dynamicPosition{}, _velocity{};
};

}
