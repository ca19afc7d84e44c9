#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <vector>

#include "platform/core/Fields.h"
#include "platform/core/Ref.h"
#include "platform/scene/Component.h"
#include "platform/scene/OptionalRef.h"

namespace Platform {
class TextElement;
}

// The scene in which materials are looked at.
namespace MaterialsDemo {

using namespace Platform;

// Lays out its targets in rows and circles around one after the other. Nothing uses it yet.
class MaterialDemoCamera final : public Component {
  public:
    float speed = 0.0625f;  // turns a second
    float interval = 8;     // seconds for each target
    float distance = 20;
    float inclination = 0.5f;
    float height = 3;
    float spacing = 20;
    int32_t size = 3;  // targets in a row
    std::vector<Ref<SceneObject>> targets;
    OptionalRef<TextElement> objectNameLabel;
    FIELDS(speed, interval, distance, inclination, height, spacing, size, targets, objectNameLabel);

    void OnCreated() override;
    void OnUpdate() override;

  private:
    SceneObject* Target() const;

    float _elapsedTime = 0;
    size_t _current = 0;
    glm::vec3 _direction{0, 0, 1};
};

// Nothing uses it yet.
class TurnTable final : public Component {
  public:
    glm::vec3 speed{0};  // degrees a second about its own axes
    FIELDS(speed);

    void OnUpdate() override;
};

}
