#pragma once

#include "platform/core/Color.h"
#include "platform/core/Fields.h"
#include "platform/scene/Component.h"

namespace World {

// Gives the camera beside it a second one, which draws the hidden parts of units in one colour.
class XRayCamera final : public Platform::Component {
  public:
    static constexpr const char* ShaderName = "Hidden/Tovanel/Internal-XRay";

    Platform::Color color{0, 1, 0, 1};
    FIELDS(color);

    void SetColor() const;

    void OnStart() override;
    void OnDestroyed() override;
};

}
