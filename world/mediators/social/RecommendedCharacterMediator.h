/*
 * Declares two queries for characters recommended to the player, one answered with recommendation
 * records and one with simple profiles; each takes a delegate for failure as well.
 */
#pragma once

#include <vector>

#include "network/records/Profiles.h"
#include "world/mediators/Mediator.h"
#include "world/mediators/social/CharacterProfileMediator.h"

namespace World {

using RecommendedCharactersResponse = Delegate<void(const std::vector<Types::RecommendedCharacter>&)>;

// Players worth following, for the screens.
struct RecommendedCharacterMediator : UIMediator {
    // Nothing uses it yet.
    Query<void(RecommendedCharactersResponse, FailedResponse)> RequestRecommendedCharacters;
    Query<void(SimpleProfileResponse, FailedResponse)> RequestRecommendedSimpleProfiles;
};

}
