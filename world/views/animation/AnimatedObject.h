#pragma once

#include "platform/drawing/Drawable.h"
#include "platform/motion/Animation.h"
#include "world/views/ViewTypes.h"

namespace World {

// Swings its object in the wind. Nothing uses it yet.
class AnimatedObject : public Component, public TakesWillRender {
  public:
    ENUM(AnimationKind, (WeatherVane, 0));

    struct Wind {
        glm::vec2 WindStrength{0.5f, 1};
        float Turbolence = 0.5f;
        FIELDS(WindStrength, Turbolence);
    };

    AnimationKind Animation{};
    Wind WeatherVaneConfig;
    FIELDS(Animation, WeatherVaneConfig);

    void OnEnabled() override;
    void OnLateUpdate() override;
    // What nobody sees does not turn.
    void OnWillRender() override;

  private:
    void DrawGust();

    float _elapsedTime = 0, _period = 0, _duration = 0;
    glm::vec3 _targetDirection{};
    Platform::Animation _rotation;
};

}
