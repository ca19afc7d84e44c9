/*
 * Puts a mark where the player has tapped to walk and takes it away when the character comes near.
 * Move commands show, shift or hide it according to their condition, while the character's
 * transform events drive the distance check. Selecting a target, a unit's death or the removal of
 * the player's unit hides it as well. The view arrives through AddNode after the factory has built
 * it, so each use checks that it is there.
 */
#include "platform/core/VectorRules.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerMoveSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/player/cursors/CursorViews.h"

namespace World {

namespace {

constexpr glm::vec3 CursorPositionOffset{0, 0.1f, 0};
constexpr float HideTriggerDistance = 1.5f;

// Marks the point that the player has tapped, until the character is nearly there.
class DestinationCursorEngine
    : public Engine,
      public Follows<DestinationCursorNode, MovableUnitNode>,
      public Steps<PlayerMoveToDestinationCommand, PlayerSelectTargetCommand, UnitDeadInfo> {
  public:
    using Engine::Engine;

    void OnFrameworkInitialized() override { _factory.Build(); }

    void AddNode(DestinationCursorNode& node) override { _cursor = node.View(); }

    void AddNode(MovableUnitNode& node) override {
        if (node.ID != PlayerId()) return;
        // The subscription is handed to the node to keep, and only the player's own unit gets one.
        node.Keep(node.Transform->OnTransformChanged.Add(
            [this, player = node.Transform] { HideIfNear(player->Position()); }));
    }

    void RemoveNode(MovableUnitNode& node) override {
        if (node.ID == PlayerId()) Hide();
    }

    void Step(PlayerMoveToDestinationCommand& move, int condition) override {
        using enum PlayerMoveCondition::Value;
        if (!_cursor) return;
        // A way that ends short moves the mark, and makes none for a walk that nobody tapped.
        const bool shows =
            condition == ReserveMoveDestination || (condition == PathPartial && _cursor->IsShow());
        // Any other condition, or a move that is not the player's input, removes a mark left from
        // before.
        if (!shows || !move.IsPlayerInput) return Hide();
        _cursor->Show();
        _cursor->SetPosition(move.Destination + CursorPositionOffset);
    }
    void Step(PlayerSelectTargetCommand&, int) override { Hide(); }
    void Step(UnitDeadInfo&, int) override { Hide(); }

  private:
    void HideIfNear(const glm::vec3& player) {
        // A transform event that leaves the position unchanged, such as a turn, is ignored. A mark
        // set close to a standing character therefore stays until the character moves.
        if (Same(std::exchange(_lastPlayableUnitPosition, player), player)) return;
        // The mark's lift of 0.1 counts in the distance: 1.4 away on level ground gives about
        // 1.404 and hides it, while exactly 1.5 gives about 1.503 and does not.
        if (_cursor && glm::distance(_cursor->Object().WorldPosition(), player) < HideTriggerDistance) Hide();
    }

    void Hide() const {
        if (_cursor) _cursor->Hide();
    }

    DestinationCursorFactory& _factory = Get<DestinationCursorFactory>();
    Ref<DestinationCursorView> _cursor;
    glm::vec3 _lastPlayableUnitPosition{0};
};
ENGINE(DestinationCursorEngine);

}

}
