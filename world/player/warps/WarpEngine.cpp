/*
 * Checks each change of the player's position against the warp points' ranges. Inside an open one
 * it sends a request to the server and blocks further ones until a refusal or a teleport; inside a
 * closed one it reserves a forced move back. Whether ways out are closed follows from the player's
 * state and the quest, and a change in either also updates the no-entry display of the warp views.
 */
#include "data/events/DialogEvents.h"
#include "platform/core/Log.h"
#include "platform/core/VectorRules.h"
#include "platform/navigation/NavigationSurface.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/WarpSequencer.h"
#include "world/mediators/units/WarpMediator.h"
#include "world/player/AwaitedAnswer.h"
#include "world/player/commands/MoveTasks.h"
#include "world/units/building/WarpViewFactory.h"
#include "world/views/warp/Warp.h"

namespace World {

namespace {

using RequestStep = WarpRequestInformation::RequestStep;

constexpr int32_t NotAdmittedNotification = 110090002;
constexpr float PushBackDistance = 1.5f, GroundSearchRadius = 128;

// Asks for the next area when the player steps into a way out, and turns the player back at a closed one.
class WarpEngine : public Engine,
                   public Follows<MovableUnitNode, PlayerStateNode, QuestInProgressNode>,
                   public Steps<TeleportInformation, QuestProgressInfo> {
  public:
    using Engine::Engine;

    void AddNode(MovableUnitNode& node) override {
        if (node.ID != PlayerId()) return;
        node.Keep(node.Transform->OnTransformChanged.Add(
            [this, transform = node.Transform] { OnPlayableUnitTransformChanged(transform->Position()); }));
    }

    void AddNode(PlayerStateNode& node) override {
        _state = node.State;
        node.Keep(node.State->OnPlayerStateChanged.Add([this](PlayerState) { UpdateWarpEntry(); }));
    }

    void AddNode(QuestInProgressNode& node) override {
        _quest = node;
        node.Keep(node.QuestState->OnStateChanged.Add([this](Types::QuestState) { UpdateWarpEntry(); }));
        node.Keep(node.QuestPerformance->OnPerformanceStateChanged.Add(
            [this](QuestPerformanceState) { UpdateWarpEntry(); }));
    }

    // What a quest has closed opens again with its end: no other need follow it.
    void RemoveNode(QuestInProgressNode& node) override {
        // The end of a quest that is no longer the followed one must not open the ways out.
        if (_quest.Get() != &node) return;
        _quest = nullptr;
        _disallowWarpRequest = false;
        UpdateWarpEntry();
    }

    void Step(TeleportInformation&, int) override {
        // A granted request keeps its flag until this point, so no second request goes out between
        // the server's answer and the teleport.
        if (_state) _state->IsWarpRequesting = false;
    }

    void Step(QuestProgressInfo&, int step) override {
        // Each progress step other than Start closes the ways out; a new Start opens them again as
        // far as this flag goes.
        _disallowWarpRequest = step != QuestProgressStep::Start;
        UpdateWarpEntry();
    }

  private:
    bool IsQuestInPlay() const {
        // A running performance counts as not in play, even while the quest's state is Play.
        return _quest && _quest->QuestState->CurrentState == Types::QuestState::Play &&
               _quest->QuestPerformance->QuestPerformanceState == QuestPerformanceState::None;
    }

    bool DisallowWarpRequest() const {
        using enum PlayerState;
        const PlayerState state = _state ? _state->CurrentState : Idle;
        // Without a quest only the flag and the player's state decide. With one, the ways out are
        // also closed whenever it is not in play.
        return _disallowWarpRequest || state == SystemInvincible || state == Dead || state == Teleporting ||
               (_quest && !IsQuestInPlay());
    }

    void UpdateWarpEntry() {
        const bool noEntry = DisallowWarpRequest();
        // The exchange stores the new value and gives back the old one, so the views are touched
        // only on a change. This matters because several events lead here without changing the
        // result.
        if (std::exchange(_warpViewFactory.DisplayNoEntry, noEntry) == noEntry) return;
        for (const WarpViewNode& point : nodesDB.QueryNodes<WarpViewNode>())
            point.WarpViewComponent->WarpView->DisplayNoEntry(noEntry);
    }

    void OnPlayableUnitTransformChanged(const glm::vec3& position) {
        if (IsTeleporting(nodesDB) || !_state || _state->IsWarpRequesting) return;
        const auto* const commands = nodesDB.TryGetSingletonNode<PlayerCommandNode>();
        if (!commands) return Log::Error("PlayerCommandNodeが見つかりませんでした");
        // During a forced move, such as the one from PushBack, nothing is checked and the earlier
        // position is not overwritten. Otherwise the player would be stopped again on the way out
        // of the range.
        if (dynamic_cast<ForceMoveToDestinationTask*>(commands->Command->InprogressMainTask.get())) return;

        // Ranges lie on the ground plane, so height is left out and z becomes the second
        // coordinate.
        const glm::vec2 current{position.x, position.z};
        bool isTurnedBack = false;
        for (const WarpViewNode& point : nodesDB.QueryNodes<WarpViewNode>()) {
            if (!point.WarpViewComponent->Range.Contains(current)) continue;
            const Warp& warp = *point.WarpViewComponent->WarpView;
            if (warp.IsAvailable() && !DisallowWarpRequest()) {
                RequestEntryWarpPoint(point.ID);
                break;
            }
            // The player is pushed once per entry. If the last check already turned the player
            // back and the position is still inside, the first operand is true and PushBack is not
            // called again.
            isTurnedBack |= _moveBeforePoint || PushBack(warp, current);
        }
        // Becomes false at the first check outside all closed ranges, which arms the push for the
        // next entry.
        _moveBeforePoint = isTurnedBack;
        _beforePlayerPosition = current;
    }

    bool PushBack(const Warp& warp, const glm::vec2& current) const {
        // The goal lies behind the previous position, against the last step. From (0, 0) to (1, 0)
        // the direction is (1, 0), so the goal is (-1.5, 0).
        const glm::vec2 back =
            _beforePlayerPosition - Normalize(current - _beforePlayerPosition) * PushBackDistance;
        const auto ground = Navigation::Sample({back.x, 0, back.y}, GroundSearchRadius);
        // With no ground near the goal no move is reserved. The result keeps _moveBeforePoint
        // false, so the next change of position tries again.
        if (!ground) return false;
        ReserveCommand(nodesDB, std::make_shared<PlayerForceMoveToDestinationCommand>(*ground));
        // The dialog is for a way out that is itself unavailable during play. When the quest or
        // the player's state closes it, the player is turned back without one.
        if (!warp.IsAvailable() && IsQuestInPlay()) warp.WarpProhibitionDialog();
        return true;
    }

    void RequestEntryWarpPoint(int64_t warpPointId) {
        // Set before anything is sent, because position changes go on while the answer is awaited
        // and each would send another request.
        _state->IsWarpRequesting = true;
        Tell(RequestStep::Request);
        const SuccessResponse granted = [this] {
            Log::Info("エリアワープ成功");
            Tell(RequestStep::Responce);
        };
        const FailedResponse refused = [this](int64_t) {
            Log::Error(
                "クライアント側でワープ範囲に入ったので、リクエストを送りましたがサーバー側で問題が出ました"
                " ");
            // Lets the player try again. One who is still inside an open range sends a new request
            // with the next change of position.
            _state->IsWarpRequesting = false;
            Tell(RequestStep::FailedResponce);
            Tovanel::Events::SimpleNotificationEvent::Post(NotAdmittedNotification);
        };
        // The fallback takes the same path as a refusal by the server. The -1 only fills the
        // parameter, which the handler ignores.
        const AwaitedAnswer answer(
            *this, bool(_server.RequestEntryWarpPoint), [refused] { refused(-1); }, LinkPatience);
        _server.RequestEntryWarpPoint(warpPointId, answer.Once(granted), answer.Once(refused));
    }

    void Tell(RequestStep step) { _warpSequencer.Next(this, WarpRequestInformation{step}); }

    WarpMediator& _server = Get<WarpMediator>();
    WarpViewFactory& _warpViewFactory = Get<WarpViewFactory>();
    WarpSequencer& _warpSequencer = Get<WarpSequencer>();
    Ref<IPlayerStateComponent> _state;
    Ref<QuestInProgressNode> _quest;
    glm::vec2 _beforePlayerPosition{0};
    // The player has been turned back, and is still within that way out.
    bool _moveBeforePoint = false;
    // From a quest's success or failure on.
    bool _disallowWarpRequest = false;
};
ENGINE(WarpEngine);

}

}
