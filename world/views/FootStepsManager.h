#pragma once

#include "platform/core/Bounds.h"
#include "world/views/ViewTypes.h"

namespace World {

// Knows which dust or splash a step raises at each place of its scene.
class FootStepsManager : public Component {
  public:
    // The one made last.
    static FootStepsManager* Get();

    // The template of a skill; none outside the map.
    Asset<SceneObject> GetFootStepSkill(const glm::vec2& position) const;
    // 4 for red, 2 for green, 1 for blue.
    static uint8_t ColorToInt(const Color& color);

    void OnCreated() override;
    void OnStart() override;

  private:
    glm::ivec2 _size{};
    Bounds2 _bounds;
    std::vector<uint8_t> _effectsIds;
    std::vector<Asset<SceneObject>> _footStepEffects;
};

}
