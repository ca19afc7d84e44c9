#pragma once

#include "platform/scene/Component.h"
#include "ui/cards/sorting/ItemUpdateLog.h"

namespace Tovanel::UI {

using namespace Platform;

// NEW on what has come since the player last looked, UP on what has grown.
class UpdateMark final : public Component {
  public:
    void Show(ItemUpdate update);

    FIELDS(_caption, _grown);

  private:
    Ref<SceneObject> _caption, _grown;
};

}
