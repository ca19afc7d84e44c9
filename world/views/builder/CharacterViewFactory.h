#pragma once

#include <map>

#include "assets/operations/OwnedHandle.h"
#include "world/views/ViewTypes.h"

namespace World {

// Bare models of the races, without the parts of a body. Nothing uses it yet.
class CharacterViewFactory : public Alive {
  public:
    // Loads them one after another; nothing before the master data is there.
    Routine<> Initialize();
    // None for a race that has not loaded.
    SceneObject* Create(Types::Race race) const;

  private:
    std::map<Types::Race, Foundation::OwnedHandle<Asset<SceneObject>>> _raceSpecificFactories;
};

}
