/*
 * Moves the player's character in stretches, setting out on each without waiting for the server. A
 * command makes a Route, or aims the one under way anew, and one routine walks it: PlanStretch
 * picks the next part and sets the agent going, RequestMove tells the server, and the routine
 * plans no further until HasResponse is set. Answers work on the shared Route, where they may
 * change the speed, ask for a new plan, offer another destination or put the character back. The
 * character's own Destination has to agree with the route's, or the walk ends.
 */
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/VectorRules.h"
#include "platform/core/Waits.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/navigation/NavigationSurface.h"
#include "platform/physics/Physics.h"
#include "platform/scene/Layers.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerMoveSequencer.h"
#include "world/mediators/units/PlayerMoveMediator.h"
#include "world/player/AwaitedAnswer.h"
#include "world/player/PlayerQueries.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

using enum PlayerMoveCondition::Value;
using Types::MoveResult;

// The corner of the whole way that a stretch aims at.
constexpr size_t PreferPathCount = 4;
// So near the end of a stretch the next one is planned.
constexpr float NextStretchDistance = 0.5f;

// One walk, shared by its routine and the answers, which may come after the routine has ended.
struct Route {
    // Gone with a teleport, and with it all right of an answer to move the character.
    Ref<UnitViewNode> Player;
    // The two differ once a path proves partial: Destination stays what was asked for,
    // ReachableDestination becomes the last corner that can be reached.
    glm::vec3 Destination{0}, ReachableDestination{0};
    NavigationPath ShortPath;
    bool IsLastStretch = false, NeedsPlan = false, HasResponse = false;

    NavigationAgent& Agent() const { return *Player->Movable->NavAgent; }
    void Aim(const glm::vec3& destination) {
        // All three are set together, since the routine takes a difference between the character's
        // and the route's as a halt.
        Player->Movable->Destination = Destination = ReachableDestination = destination;
        NeedsPlan = true;
    }
};

Facing FacingAtEnd(const std::vector<glm::vec3>& corners, Facing current) {
    // Only the last leg counts: from x 4 to x 6 gives Right. A single corner or a leg with no
    // change in x keeps the present facing.
    const float sideways = corners.size() >= 2 ? corners.back().x - corners[corners.size() - 2].x : 0;
    if (sideways == 0) return current;
    return sideways > 0 ? Facing::Right : Facing::Left;
}

std::string ToText(const glm::vec3& point) { return Format("({0}, {1}, {2})", point.x, point.y, point.z); }

std::optional<glm::vec3> GroundUnder(const glm::vec3& point) {
    constexpr float Above = 100;
    // For a point at height 3 the ray runs from 103 down to -97, so ground above the point is
    // found too.
    const auto hit = Physics::Ray({point + glm::vec3(0, Above, 0), {0, -1, 0}}, 2 * Above,
                                  Layers::Mask(Layers::TerrainCollision));
    return hit ? Navigation::Sample(hit->Point, 1) : std::nullopt;
}

// Walks the player's character at once, tells the server of each stretch, and takes its corrections.
class PlayerMoveEngine : public Engine,
                         public Follows<TeleportNode>,
                         public Steps<PlayerMoveToDestinationCommand, PlayerForceMoveToDestinationCommand,
                                      PlayerStopMoveCommand> {
  public:
    using Engine::Engine;

    void AddNode(TeleportNode&) override { StopMoveTask(); }

    void Step(PlayerMoveToDestinationCommand& command, int) override {
        RequestMovePlayer(command.Destination);
    }
    void Step(PlayerForceMoveToDestinationCommand& command, int) override {
        RequestMovePlayer(command.Destination);
    }
    void Step(PlayerStopMoveCommand& command, int) override { RequestStopMovePlayer(command.Position); }

  private:
    bool IsLeavingArea() const {
        const auto* const player = nodesDB.TryGetSingletonNode<PlayerStateNode>();
        return IsTeleporting(nodesDB) || (player && player->State->IsWarpRequesting);
    }

    bool MayWalk() const {
        const auto* const player = nodesDB.TryGetSingletonNode<PlayerStateNode>();
        return !IsLeavingArea() && !_field.IsShowingMenu() &&
               !(player && player->State->CurrentState == PlayerState::Dead);
    }

    void RequestMovePlayer(glm::vec3 destination) {
        UnitViewNode* const player = _field.Own<UnitViewNode>();
        if (!player || IsLeavingArea()) return;
        // The task is asked first, because _route is null before the first walk.
        if (_moveTask.IsCompleted() || !_route->Player) {
            StopMoveTask();
            _route = std::make_shared<Route>(Route{.Player = player});
            _moveTask = StartTask(DoMoveToDestination(_route)).OnTaskCompleted([](Task task) {
                if (task.IsFaulted()) Log::Exception(task.Exception(), "walking");
            });
        } else if (Same(destination, _route->Destination) && _route->Agent().RemainingDistance() > 0) {
            // The walk goes on as planned. Writing the destination again keeps the routine from
            // ending if something else has changed it.
            player->Movable->Destination = destination;
            return;
        }
        // Serves a new route and a walk under way alike; the running routine sees NeedsPlan and
        // plans anew without a restart.
        _route->Aim(destination);
    }

    void StopMoveTask() {
        if (const Task task = std::exchange(_moveTask, {})) task.Cancel();
    }

    Routine<> DoMoveToDestination(std::shared_ptr<Route> route) {
        while (route->Player && MayWalk()) {
            // Taken anew in each pass, because the node behind these references may go during a
            // wait.
            IMovableUnitComponent& movable = *route->Player->Movable;
            NavigationAgent& agent = route->Agent();
            const glm::vec3 position = route->Player->Transform->Position();
            if (agent.OnLink() || movable.IsJump) {
                co_await NextFrame();
                continue;
            }
            // Another engine has halted the character.
            if (!Same(movable.Destination, route->Destination)) co_return;
            if (_field.HasStunEffect(PlayerId()) || _field.IsHandlingWeapon()) {
                movable.Destination = position;
                co_return;
            }

            if (agent.RemainingDistance() > 0 &&
                Angle(agent.Velocity(), agent.SteeringTarget() - position) >= 180) {
                // The character moves exactly away from where it should steer. The stretch is set
                // again, and a frame later a new plan follows.
                agent.SetPath(route->ShortPath);
                agent.SetStopped(false);
                route->NeedsPlan = true;
                co_await NextFrame();
                if (!route->Player) co_return;
            }
            if (route->NeedsPlan ||
                (!route->IsLastStretch && agent.RemainingDistance() <= NextStretchDistance)) {
                if (!PlanStretch(*route)) co_return Raise(MoveFailed, PlayerMoveToDestinationCommand());
                RequestMove(route);
            }
            // Also after an answer that came inside the call, or refusals would follow each other within a
            // frame.
            co_await NextFrame();
            // No stretch is planned before the last is answered. With nothing open this passes at
            // once, so after the last stretch the routine idles on until a new aim, a halt or a
            // cancel.
            co_await Until([&] { return route->HasResponse; });
        }
    }

    // False where no way leads on.
    bool PlanStretch(Route& route) {
        NavigationAgent& agent = route.Agent();
        const NavigationPath fullPath = agent.PathTo(route.ReachableDestination);
        const std::vector<glm::vec3>& corners = fullPath.Corners;
        if (fullPath.Status == NavigationPath::Invalid || corners.size() < 2) return false;
        if (fullPath.Status == NavigationPath::Partial) {
            route.ReachableDestination = corners.back();
            Raise(PathPartial, PlayerMoveToDestinationCommand(corners.back(), true));
        }
        // With 9 corners it tries number 4, counted from 0, then 5 and on up to 8, until a path is
        // found; with 3 corners only number 2, which is the last stretch.
        for (size_t i = std::min(corners.size() - 1, PreferPathCount); i < corners.size(); ++i) {
            NavigationPath stretch = agent.PathTo(corners[i]);
            if (stretch.Status == NavigationPath::Invalid || stretch.Corners.empty()) continue;
            route.ShortPath = std::move(stretch);
            route.IsLastStretch = i == corners.size() - 1;
            route.NeedsPlan = false;
            // The stretch's own end is used, not the corner aimed at, since its path may be
            // partial.
            agent.SetDestination(route.ShortPath.Corners.back());
            agent.SetStopped(false);
            return true;
        }
        return false;
    }

    void RequestMove(const std::shared_ptr<Route>& route) {
        const glm::vec3 start = route->Player->Transform->Position();
        const MoveSuccessResponse success = [route](float moveSpeed) {
            route->HasResponse = true;
            if (route->Player) route->Agent().speed = moveSpeed;
        };
        const MoveFailedResponse failed =
            [this, route, start](float, const std::optional<glm::vec3>& serverPosition,
                                 const std::optional<glm::vec3>& newDestination, MoveResult result) {
                // Set before any return below, since the routine waits for it whatever the answer
                // says.
                route->HasResponse = true;
                if (!route->Player) return;
                // The order ranks the answers: a stun puts the character back to the start of the
                // stretch, then an offered destination goes before a given position, and with
                // neither a new plan is made.
                if (_field.HasStunEffect(PlayerId())) return route->Agent().Warp(start);
                if (newDestination) return TakeNewDestination(*route, *newDestination, result);
                if (serverPosition) return JumpBack(*route, *serverPosition);
                route->NeedsPlan = true;
            };
        // Must come before the call, as an answer given inside it would otherwise be wiped out.
        route->HasResponse = false;
        // The fallback carries neither a position nor a destination, so unless the player is
        // stunned it ends in a new plan.
        const AwaitedAnswer answer(*this, bool(_server.RequestMove),
                                   [failed] { failed(0, {}, {}, MoveResult::MovePathFailed); });
        const std::vector<glm::vec3>& corners = route->ShortPath.Corners;
        _server.RequestMove(start, corners, FacingAtEnd(corners, route->Player->View->UnitView->GetFacing()),
                            answer.Once(success), answer.Once(failed));
    }

    void TakeNewDestination(Route& route, const glm::vec3& offered, MoveResult result) {
        const std::optional<glm::vec3> ground = GroundUnder(offered);
        // The player may want to go elsewhere by now, or nowhere.
        if (!ground || route.NeedsPlan || &route != _route.get() || _moveTask.IsCompleted()) return;
        Log::Info(Format("Change Destination {0} -> {1}, Result:{2}", ToText(route.Destination),
                         ToText(*ground), result));
        // Midway the offer is not taken up: the agent keeps to its stretch and Destination stays
        // as it was.
        if (!route.IsLastStretch) return route.Agent().SetDestination(route.ShortPath.Corners.back());
        route.Aim(*ground);
        Raise(ChangeDestination, PlayerMoveToDestinationCommand(*ground, true));
    }

    void JumpBack(Route& route, const glm::vec3& position) {
        // The server's position replaces the one reached meanwhile, and the walk ends instead of
        // being planned anew from there.
        route.Agent().Warp(position);
        Raise(MoveFailed, PlayerMoveToDestinationCommand());
        StopMoveTask();
    }

    void RequestStopMovePlayer(glm::vec3 stopPosition) {
        const Ref player = _field.Own<UnitViewNode>();
        if (!player || IsLeavingArea() || !player->Movable->IsMoving) return;
        NavigationAgent& agent = *player->Movable->NavAgent;
        // Kept for resume, should the server refuse the stop.
        const glm::vec3 former = std::exchange(player->Movable->Destination, stopPosition);
        // The flag is a frame behind: the character may just have been put back, or stopped.
        const bool wasUnderWay = agent.RemainingDistance() > 0;
        agent.SetDestination(stopPosition);
        StopMoveTask();
        if (!wasUnderWay) return;

        const FailedResponse resume = [this, player, former](int64_t) {
            // A walk begun since then, or an open menu, is not overridden by the old destination.
            if (player && !_field.IsShowingMenu() && _moveTask.IsCompleted()) RequestMovePlayer(former);
        };
        _server.RequestStopMove(player->Transform->Position(), stopPosition,
                                player->View->UnitView->GetFacing(), {}, WhileAlive(*this, resume));
    }

    void Raise(int condition, PlayerMoveToDestinationCommand command) {
        _playerMoveSequencer.Next(this, command, condition);
    }

    const PlayerQueries _field{nodesDB};
    PlayerMoveMediator& _server = Get<PlayerMoveMediator>();
    PlayerMoveSequencer& _playerMoveSequencer = Get<PlayerMoveSequencer>();
    // Kept after its walk, so that a late answer can tell by address whether its route is still
    // the current one.
    std::shared_ptr<Route> _route;
    Task _moveTask;
};
ENGINE(PlayerMoveEngine);

}

}
