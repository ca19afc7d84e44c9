#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <vector>

#include "data/records/Facing.h"
#include "network/records/Areas.h"
#include "world/mediators/Mediator.h"

namespace World {

using MoveSuccessResponse = Delegate<void(float moveSpeed)>;
// Where the server has the character, and where it would let it go instead.
using MoveFailedResponse = Delegate<void(float moveSpeed, const std::optional<glm::vec3>& currentPosition,
                                         const std::optional<glm::vec3>& newDestination, Types::MoveResult)>;

// The player's walks, stretch by stretch.
struct PlayerMoveMediator : NetworkMediator {
    Request<void(glm::vec3 startPosition, const std::vector<glm::vec3>& path, Facing, MoveSuccessResponse,
                 MoveFailedResponse)>
        RequestMove;
    Request<void(glm::vec3 currentPosition, glm::vec3 stopPosition, Facing, SuccessResponse, FailedResponse)>
        RequestStopMove;
};

}
