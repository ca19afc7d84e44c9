#pragma once

#include "platform/scene/Component.h"

namespace Tovanel::UI {

using namespace Platform;

// NEW on what has come since the player last looked, UP on what is past its first level.
class UpdateMark final : public Component {
  public:
    void Show(bool isUpdated, int64_t level);

    FIELDS(_caption, _grown);

  private:
    Ref<SceneObject> _caption, _grown;
};

}
