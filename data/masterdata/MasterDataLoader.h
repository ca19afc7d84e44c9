#pragma once

#include "platform/scene/Component.h"

namespace Data {

// Loads the master data for a scene that is opened by itself. Nothing uses it yet.
class MasterDataLoader final : public Platform::Component {
  public:
    void OnStart() override { Start(Load()); }

  private:
    Platform::Routine<> Load();
};

}
