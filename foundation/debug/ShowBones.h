#pragma once

#include <string>

#include "platform/core/Color.h"
#include "platform/core/Fields.h"
#include "platform/core/Ref.h"
#include "platform/scene/SceneObject.h"

namespace Foundation {

using namespace Platform;

// Draws the skeleton below its object as debug lines. Nothing uses it yet.
class ShowBones : public Component {
  public:
    // The name of the first bone, in any letter case.
    std::string rootName = "Root";
    Color color{1, 1, 1, 1};
    FIELDS(rootName, color);

    void OnEnabled() override;
    void OnUpdate() override;

  private:
    Ref<SceneObject> _root;
};

}
