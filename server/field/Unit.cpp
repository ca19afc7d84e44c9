/*
 * Keeps where a unit is while it walks, without moving it step by step. The way is a list of
 * points whose first is the start of the present leg; a timer drops that point when the leg ends
 * and begins the next. Position is worked out from the clock when asked.
 */
#include "server/field/Unit.h"

#include <algorithm>
#include <cmath>

#include "network/tcp/BattleFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "platform/frame/Clock.h"
#include "server/field/Hero.h"

namespace Server {

using Platform::Clock::RealTime;

bool Unit::Has(EnchantEffect effect) const {
    return std::ranges::any_of(Enchantments,
                               [&](const Enchantment& it) { return it.Row->EnchantEffect == effect; });
}

void Unit::TellBattleStatus() const {
    if (Area) Area->Tell(Game.Battle->OnStatusUpdateNotification, Id, Status());
}

GmclPosition Unit::Position() const {
    if (!IsWalking()) return _way[0];
    const GmclPosition &from = _way[0], &to = _way[1];
    // Ten metres at speed 2 give 0.6 after three seconds. The cap holds the unit at the end if the
    // timer is late.
    const float part = std::min(1.0f, float(RealTime() - _legBegan) * _speed / Distance(from, to));
    return {std::lerp(from.X, to.X, part), std::lerp(from.Y, to.Y, part), std::lerp(from.Z, to.Z, part),
            to.Angle};
}

void Unit::Place(const GmclPosition& position) {
    _way = {position};
    _legEnd.Stop();
}

void Unit::Walk(const std::vector<GmclPosition>& points, float speed) {
    // Also stops the timer of an earlier walk.
    Place(points.at(0));
    _speed = speed;
    // Each point faces the way it is reached.
    for (GmclPosition point : points) {
        const GmclPosition last = _way.back();
        // Position divides by the leg's length, so no leg may be empty.
        if (Distance(last, point) == 0) continue;
        point.Angle = point.X == last.X ? last.Angle : point.X < last.X ? Angle::Left : Angle::Right;
        _way.push_back(point);
    }
    BeginLeg();
}

void Unit::Stand() {
    if (IsWalking()) Walk({Position()}, _speed);
}

void Unit::BeginLeg() {
    // Without a next point, start and end are the same, which tells a stop.
    Area->Tell(Game.Move->OnMoveUnitNotification, Id, _speed, _way[0], _way[IsWalking() ? 1 : 0]);
    if (!IsWalking()) return;
    _legBegan = RealTime();
    _legEnd.Start(Servers.Timers, Distance(_way[0], _way[1]) / _speed, [this] {
        _way.erase(_way.begin());
        if (IsWalking()) BeginLeg();
    });
}

void Unit::TellWalk(Hero& to) const {
    if (IsWalking()) to.Tell(Game.Move->OnMoveUnitNotification, Id, _speed, Position(), _way[1]);
}

}
