#pragma once

#include "platform/core/Bounds.h"
#include "world/views/ViewTypes.h"

namespace Platform {
class Texture;
}

namespace World {

// What the settings of an area say of its ground.
class IFootStepGround {
  public:
    // Each pixel's colour names one of eight effects; none for an area without foot steps.
    virtual Texture* FootStepMap() const = 0;
    // Where the map lies, in x and z.
    virtual Bounds2 FootStepBounds() const = 0;
    virtual std::vector<Asset<Skill>> FootStepEffects() const = 0;

  protected:
    ~IFootStepGround() = default;
};

// Knows which dust or splash a step raises at each place of its scene.
class FootStepsManager : public Component {
  public:
    // The one made last.
    static FootStepsManager* Get();

    // None outside the map.
    Asset<Skill> GetFootStepSkill(const glm::vec2& position) const;
    // 4 for red, 2 for green, 1 for blue.
    static uint8_t ColorToInt(const Color& color);

    void OnCreated() override;
    void OnStart() override;

  private:
    glm::ivec2 _size{};
    Bounds2 _bounds;
    std::vector<uint8_t> _effectsIds;
    std::vector<Asset<Skill>> _footStepEffects;
};

}
