#pragma once

#include <vector>

#include "platform/navigation/NavigationMesh.h"
#include "platform/scene/DataAsset.h"

namespace Platform {

// The sizes of body that walk in this game: the built-in resource "AgentTypes". It holds once it has loaded.
// Nothing uses it yet.
class AgentTypeList : public DataAsset {
  public:
    std::vector<AgentType> types;
    FIELDS(types);

    void OnLoaded() override;
};

}
