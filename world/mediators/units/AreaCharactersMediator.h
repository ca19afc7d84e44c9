#pragma once

#include <vector>

#include "world/mediators/Mediator.h"

namespace World {

struct CharacterInformationNode;

// Who stands in the area, for the lists of friends, parties and groups.
struct AreaCharactersMediator : UIMediator {
    // Nothing uses it yet.
    Event<> NotifyTeleportComplete;
    // One of them has another level or job.
    Event<> NotifyCharacterUpdated;
    Request<std::vector<CharacterInformationNode*>()> RequestCurrentAreaAllCharacterInformation;
};

}
