/*
 * Gives tests of the running game short ways to look at the player and to steer him by touch. The
 * static helpers find the field, its nodes and the character's id again on every call, so they
 * stay right when a teleport changes the area. ExpectToWalk turns a sideways distance into a goal,
 * ExpectToWalkTo taps it, and the wait ends when he is there with no command left.
 */
#pragma once

#include <gmock/gmock.h>

#include "app/session/AccountAgent.h"
#include "platform/scene/Search.h"
#include "tests/TestGame.h"
#include "tests/data/LogLines.h"
#include "tools/fingers/Fingers.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/contexts/FieldContext.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/player/PlayerQueries.h"

namespace World {

// The whole game, and what a test of the player's control wants to know of its field.
class PlayerTest : public TestGame {
  protected:
    static constexpr int32_t Town = 1, Meadow = 2;

    static int64_t Player() { return App::AccountAgent::CurrentCharacterId(); }
    static Composition& TheWorld() { return Need(Platform::Find<FieldContext>()).GetComposition(); }
    static Entities& NodesDB() { return TheWorld().NodesDB(); }
    static PlayerQueries Field() { return PlayerQueries(NodesDB()); }
    static IPlayerCommandComponent& Commands() {
        return *NodesDB().TryGetSingletonNode<PlayerCommandNode>()->Command;
    }
    static PlayerState State() {
        return NodesDB().TryGetSingletonNode<PlayerStateNode>()->State->CurrentState;
    }
    static SceneObject& Unit(int64_t id) {
        return Need(NodesDB().TryQueryNode<VisibleUnitNode>(id)).Transform->Transform();
    }
    static glm::vec3 Place() { return Unit(Player()).WorldPosition(); }
    static bool IsAt(const glm::vec3& point) {
        // The factor drops the height. Someone on a terrace at 0.8 is also at the point on the
        // ground below it.
        return glm::length((Place() - point) * glm::vec3(1, 0, 1)) < 0.1f;
    }

    static void TapGround(const glm::vec3& point) {
        Fingers::Tap(glm::vec2(Camera::Main()->ToScreen(point)));
    }
    static void TapUnit(int64_t id) { Fingers::Tap(Fingers::PlaceOf(Unit(id), 0.4f)); }

    // Another than the present one.
    void WaitForArea(int32_t area) {
        HurryUntil(
            [&] {
                return App::AccountAgent::CurrentMasterAreaId() == area &&
                       State() != PlayerState::Teleporting;
            },
            "the teleport");
    }

    // A tap takes the character there.
    void ExpectToWalkTo(const glm::vec3& goal) {
        TapGround(goal);
        HurryUntil([&] { return IsAt(goal) && !Commands().IsBusy(); }, "the end of the walk");
    }
    // Only x changes: from x 2 a distance of -1 makes the goal 1, at the same height and depth.
    void ExpectToWalk(float sideways) { ExpectToWalkTo(Place() + glm::vec3(sideways, 0, 0)); }
};

}
