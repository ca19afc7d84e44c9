/*
 * Tests built on this fixture give orders as commands, run the world forward and read the outcome
 * from the nodes or from the recorded requests. Order runs one frame, and WaitUntilIdle runs as
 * many as the order takes. The accessors look their nodes up on each call, so nothing is kept from
 * one frame to the next.
 */
#pragma once

#include <gmock/gmock.h>

#include "tests/world/TestWorld.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/units/PlayerMoveMediator.h"
#include "world/mediators/units/UnitAppearMediator.h"
#include "world/player/PlayerQueries.h"

namespace World {

// The player's engines on the meadow's ground. The test is the server, and nobody has a model.
class ControlTest : public WorldTest {
  protected:
    static constexpr int64_t Meadow = 102;

    // One move request with both of its answers, which a test may call whenever it likes, even
    // twice.
    struct Walk {
        std::vector<glm::vec3> Corners;
        World::Facing Facing;
        MoveSuccessResponse Grant;
        MoveFailedResponse Refuse;
    };

    ControlTest();

    void AddCreature(int64_t id, const glm::vec3& position);
    // Reserves a command, and lets the executor take it up.
    template <class Command, class... Arguments>
    void Order(Arguments... arguments) {
        ReserveCommand(NodesDB(), std::make_shared<Command>(arguments...));
        Step();
    }
    void WalkTo(const glm::vec3& point) { Order<PlayerMoveToDestinationCommand>(point, true); }

    UnitAppearMediator& Units() const { return Get<UnitAppearMediator>(); }
    PlayerQueries Field() const { return PlayerQueries(NodesDB()); }
    IPlayerCommandComponent& Commands() const {
        return *NodesDB().TryGetSingletonNode<PlayerCommandNode>()->Command;
    }
    IPlayerStateComponent& State() const { return *NodesDB().TryGetSingletonNode<PlayerStateNode>()->State; }
    glm::vec3 Place() const { return Field().Own<MovableUnitNode>()->Transform->Position(); }
    // Height counts here. A point 0.1 aside and 0.1 higher is 0.14 away and passes.
    bool IsAt(const glm::vec3& point) const { return glm::distance(Place(), point) < 0.15f; }
    void WaitUntilIdle(double seconds = 10);

    std::vector<Walk> walks;
    bool grantsWalks = true;
    int stops = 0;
    std::vector<int32_t> notifications;
};

}
