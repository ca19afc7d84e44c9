#pragma once

#include <vector>

#include "world/mediators/Mediator.h"

namespace World {

struct CharacterInformationNode;

// Who stands in the area, for the lists of friends, parties and groups.
struct AreaCharactersMediator : UIMediator {
    // The player has come to another place, and all who are there are known.
    Event<> NotifyTeleportComplete;
    // One of them has come, or has another level, job or look.
    Event<> NotifyCharacterUpdated;
    Request<std::vector<CharacterInformationNode*>()> RequestCurrentAreaAllCharacterInformation;
};

}
