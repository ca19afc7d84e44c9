#pragma once

#include "platform/core/Fields.h"
#include "platform/drawing/LineRenderer.h"

namespace World {

// Keeps the line beside it stretched between two things that move. Nothing uses it yet.
class LinkRenderer final : public Platform::Component {
  public:
    Platform::Ref<Platform::SceneObject> head, tail;
    FIELDS(head, tail);

    void OnCreated() override;
    void OnUpdate() override;

  private:
    Platform::Ref<Platform::LineRenderer> _line;
};

}
