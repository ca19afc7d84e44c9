#pragma once

#include <array>

#include "platform/motion/Curve.h"
#include "platform/scene/SceneObject.h"

namespace World {

using namespace Platform;

// Values that are drawn once and then used in turn.
template <class Information>
class RandomAnimationInformationCache {
  public:
    static constexpr size_t MaxInformationNum = 64;

    std::array<Information, MaxInformationNum> Entries{};

    const Information& Get() {
        return Entries[std::exchange(_currentIndex, (_currentIndex + 1) % MaxInformationNum)];
    }

  private:
    size_t _currentIndex = 0;
};

// What pops out of a creature and flies to its owner. It moves its own object and scales `body`: the scale of
// its own object belongs to its depth.
class DropView : public Component {
  public:
    Curve consumeAnimation;
    Ref<SceneObject> body;
    FIELDS(consumeAnimation, body);

  protected:
    void SetBodyScale(float scale) { body->SetLocalScale(glm::vec3(scale)); }
    // Shrinks on its way to that far from the target, which may move. It ends early once the owner is gone.
    Routine<> FlyTo(Ref<SceneObject> target, glm::vec3 offset);

    Ref<SceneObject> _owner;
    glm::vec3 _dropPosition{0};
};

}
