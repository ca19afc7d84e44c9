/*
 * Keeps who stands in which area and tells the games there what the others do. Send takes a player
 * out of his old area and announces a teleport under a new number; once his game reports that
 * number as loaded, Appear puts him among the others. Walking is a chain of timed legs driven by
 * BeginLeg, and PositionOf works out where a walker is in between. Around finds nobody while
 * IsThere is false, so that is set before an arrival is told and cleared after a departure is.
 */
#include "server/Field.h"

#include <algorithm>
#include <cmath>

#include "network/tcp/FieldFamilies.h"
#include "platform/frame/Clock.h"
#include "server/Accounts.h"
#include "server/Areas.h"
#include "server/Family.h"

namespace Server {

using namespace Types;
using Platform::Clock::RealTime;

namespace {

constexpr float WalkingSpeed = 4;  // metres a second
constexpr int64_t FirstArea = 1;
constexpr int32_t OnlyChannel = 1;

float Distance(const GmclPosition& a, const GmclPosition& b) {
    return std::hypot(b.X - a.X, b.Y - a.Y, b.Z - a.Z);
}

bool IsFinite(const GmclPosition& p) {
    return std::isfinite(p.X) && std::isfinite(p.Y) && std::isfinite(p.Z);
}

// The points of a way, without those that lead nowhere; each faces the way it was reached.
std::vector<GmclPosition> WayOf(const GmclPosition& from, const std::vector<GmclPosition>& corners) {
    // Starting with the present position means the way is never empty, so its back and its first
    // point can be read even without corners.
    std::vector<GmclPosition> way{from};
    for (GmclPosition corner : corners) {
        const GmclPosition& last = way.back();
        // A leg without length would make PositionOf divide by zero.
        if (Distance(last, corner) == 0) continue;
        // A step in depth or height alone keeps the facing: going from X 3 to X 5 faces right, and
        // a further corner at X 5 with another Z still does.
        corner.Angle = corner.X == last.X ? last.Angle : corner.X < last.X ? Angle::Left : Angle::Right;
        way.push_back(corner);
    }
    return way;
}

GmclPosition PositionOf(const Player& player) {
    // Between two points the position follows from the time spent on the leg: 2 seconds into a leg
    // of 10 metres at 4 metres a second is 8 / 10, so 0.8 of the way. The cap at 1 keeps a walker
    // at the corner when the timer is late. The next point exists because BeginLeg drops the walk
    // at the last one.
    if (!player.Walk) return player.Character->Position;
    const Walk& walk = *player.Walk;
    const GmclPosition &from = walk.Way[walk.Leg], &to = walk.Way[walk.Leg + 1];
    const float part = std::min(1.0f, float(RealTime() - walk.Since) * WalkingSpeed / Distance(from, to));
    return {std::lerp(from.X, to.X, part), std::lerp(from.Y, to.Y, part), std::lerp(from.Z, to.Z, part),
            to.Angle};
}

GmclAppearPlayer LookOf(const Player& player) {
    const Character& character = *player.Character;
    return {.Unit = {.Id = character.Id,
                     .Name = character.Name,
                     .Level = int32_t(character.Job.Level),
                     .Position = PositionOf(player)},
            .MasterJobId = character.Job.MasterJobId,
            .Avatar = character.Avatar};
}

}

Field::Field(GameGate& game, Accounts& accounts, Timers& timers)
    : _game(game), _accounts(accounts), _timers(timers) {
    auto& teleport = *game.Teleport;

    teleport.SendLoadEndRequest.Handler = [this](Player& player, int64_t teleportId,
                                                 TeleportResultCode& result) {
        // Only the latest teleport counts: after numbers 7 and 8, a late report for 7 fails.
        // IsThere stops a second report from making him appear twice. The character is checked
        // here because a Handler set directly, unlike one given to Serve, also runs without one.
        const bool isAwaited = player.TeleportId == teleportId && !player.IsThere && player.Character;
        result = isAwaited ? TeleportResultCode::SUCCESS : TeleportResultCode::FAILURE;
        if (isAwaited) Appear(player);
    };

    teleport.SendTeleportToAreaRequest.Handler = [this](Player& player, int64_t masterAreaId,
                                                        std::optional<int64_t>,
                                                        TeleportToAreaResultCode& result) {
        if (!player.IsThere) {
            result = TeleportToAreaResultCode::Busy;
        } else if (!Send(player, masterAreaId)) {
            result = TeleportToAreaResultCode::NotFound;
        }
    };

    teleport.SendSwitchChannelRequest.Handler =
        [this](Player& player, int64_t masterAreaId, int32_t channelNumber, SwitchChannelResultCode& result) {
            // Send is asked last because it already sets the player off; the other checks must
            // have passed by then. An untouched result stays zero, which is success.
            if (!player.IsThere || channelNumber != OnlyChannel || !Send(player, masterAreaId))
                result = SwitchChannelResultCode::BadRequest;
        };

    teleport.SendTeleportByWarpPointRequest.Handler = [this](Player& player, int64_t id,
                                                             TeleportByWarpPointResultCode& result) {
        result = TeleportByWarpPointResultCode::Failure;
        if (!player.IsThere) return;
        // The area is not checked for null: Send lets a player into known areas only.
        const auto& points = FindArea(player.Character->MasterAreaId)->WarpPoints;
        const auto point = std::ranges::find(points, id, &GmclAreaWarpPoint::Id);
        if (point != points.end() && Send(player, point->DestinationMasterAreaId))
            result = TeleportByWarpPointResultCode::Success;
    };

    game.Move->SendBeginMoveUnitRequest.Handler =
        [this](Player& player, const GmclPosition& now, const std::vector<GmclPosition>& corners,
               MoveResult& result, float& speed, std::vector<GmclPosition>& way) {
            speed = WalkingSpeed;
            if (!player.IsThere) {
                result = MoveResult::NotMoveState;
            } else if (!IsFinite(now) || !std::ranges::all_of(corners, IsFinite)) {
                // A coordinate that is not a number or is infinite would spread into leg lengths,
                // timers and the saved position.
                result = MoveResult::MovePathFailed;
            } else {
                way = WayOf(now, corners);
                player.Character->Position = now;
                player.Walk = std::make_shared<Walk>(way);
                BeginLeg(player);
            }
        };

    game.OnGone = [this](Player& player) { Leave(player); };
}

Field::~Field() {
    for (const auto& player : _game.Players()) Leave(*player);
}

// Needs a character. Where its area is no longer known it goes to the first one, and since that is
// a different area, to the arrival point there.
void Field::Enter(Player& player) {
    if (!Send(player, player.Character->MasterAreaId)) Send(player, FirstArea);
}

bool Field::Send(Player& player, int64_t masterAreaId) {
    const Area* area = FindArea(masterAreaId);
    if (!area) return false;
    // Comes before the area changes, because Leave tells those around him in the old one and keeps
    // his position there.
    Leave(player);
    // Within the same area the kept position stands, which is how Enter brings him back to where
    // he was.
    if (player.Character->MasterAreaId != masterAreaId) {
        player.Character->MasterAreaId = masterAreaId;
        player.Character->Position = area->Arrival;
    }
    player.TeleportId = ++_lastTeleport;
    auto& teleport = *_game.Teleport;
    player.Tell(teleport.OnTeleportNotification, player.TeleportId, masterAreaId);
    player.Tell(teleport.OnBeginTeleportNotification, player.TeleportId, masterAreaId, masterAreaId,
                OnlyChannel);
    player.Tell(teleport.OnEndTeleportNotification, player.TeleportId);
    return true;
}

std::vector<Player*> Field::Around(const Player& player) const {
    std::vector<Player*> around;
    for (const auto& other : _game.Players()) {
        if (player.IsThere && other->IsThere &&
            other->Character->MasterAreaId == player.Character->MasterAreaId)
            around.push_back(other.get());
    }
    return around;
}

void Field::Appear(Player& player) {
    auto& teleport = *_game.Teleport;
    const Area& area = *FindArea(player.Character->MasterAreaId);
    const int64_t areaId = area.MasterAreaId;
    // Has to come before Around, which would otherwise find nobody to tell.
    player.IsThere = true;
    player.Tell(teleport.OnBeginAppearNotification, player.TeleportId, LookOf(player));
    for (Player* other : Around(player)) {
        if (other == &player) continue;
        player.Tell(teleport.OnAppearPlayerNotification, areaId, LookOf(*other));
        other->Tell(teleport.OnAppearPlayerNotification, areaId, LookOf(player));
    }
    for (const auto& creature : area.Creatures)
        player.Tell(teleport.OnAppearCreatureNotification, areaId, creature, std::nullopt);
    for (const auto& object : area.CollectObjects)
        player.Tell(teleport.OnAppearCollectObjectNotification, areaId, object);
    for (const auto& point : area.WarpPoints)
        player.Tell(teleport.OnAppearAreaWarpPointNotification, areaId, point);
    for (const auto& npc : area.Npcs) player.Tell(teleport.OnAppearNpcNotification, areaId, npc);
    player.Tell(teleport.OnEndAppearNotification, player.TeleportId);
    // Who walks goes on doing so.
    for (const Player* other : Around(player)) {
        // Newcomers get the walker's present position and the end of the leg he is on; the later
        // legs reach them through BeginLeg.
        if (other->Walk)
            player.Tell(_game.Move->OnMoveUnitNotification, other->Character->Id, WalkingSpeed,
                        PositionOf(*other), other->Walk->Way[other->Walk->Leg + 1]);
    }
}

// The order matters: the position is taken while the walk still exists, and the others are told
// while IsThere still lets Around find them. A second call does nothing, so a player who is
// already on his way can disconnect without being announced again.
void Field::Leave(Player& player) {
    if (!player.IsThere) return;
    player.Character->Position = PositionOf(player);
    player.Walk = nullptr;
    for (Player* other : Around(player)) {
        if (other != &player)
            other->Tell(_game.Teleport->OnDisappearNotification, player.Character->MasterAreaId,
                        player.Character->Id);
    }
    player.IsThere = false;
    _accounts.Save(*player.Account);
}

// Starts the leg the walk has reached and calls itself again when that is done. With three points
// it runs for legs 0 and 1, then once more at point 2, where it only stores the position and drops
// the walk.
void Field::BeginLeg(Player& player) {
    Walk& walk = *player.Walk;
    const GmclPosition from = walk.Way[walk.Leg];
    const bool isOver = walk.Leg + 1 == walk.Way.size();
    // At the last point the target is the point itself, so nothing is read past the end of the
    // way.
    const GmclPosition to = walk.Way[walk.Leg + (isOver ? 0 : 1)];
    player.Character->Position = from;
    // One that stands at once is told as well: it may have been walking.
    if (!isOver || walk.Leg == 0) {
        for (Player* other : Around(player))
            other->Tell(_game.Move->OnMoveUnitNotification, player.Character->Id, WalkingSpeed, from, to);
    }
    if (isOver) {
        // This may free what the reference above points to, so nothing may touch it afterwards.
        player.Walk = nullptr;
        return;
    }
    walk.Since = RealTime();
    // A leg of 10 metres takes 2.5 seconds. The callback moves on whatever walk the player has by
    // then, without a check for null, so it counts on this walk still being the current one.
    _timers.After(Distance(from, to) / WalkingSpeed, player.Walk, [this, &player] {
        ++player.Walk->Leg;
        BeginLeg(player);
    });
}

}
