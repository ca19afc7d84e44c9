/*
 * Builds a copy of an area from its plan and finds or addresses who is in it. The constructor
 * turns planned points, warps and residents into the records that games are shown, with ids new
 * from the realm, so two copies of one area share none. Lookups go through plain lists and give
 * null for a stranger. Messages go to the arrived and the returning alike.
 */
#include "server/field/Area.h"

#include <cmath>

#include "server/battle/Creature.h"
#include "server/content/Places.h"
#include "server/field/Realm.h"

namespace Server {

namespace {

constexpr float HarvestReach = 3;  // the side of the square around a point

}

Area::Area(Server::Servers& servers, const WorldPlan::Area& plan, int32_t channel)
    : Servers(servers), Plan(plan), Channel(channel), Id(plan.Id), Spawns(&plan.Spawns) {
    Realm& realm = servers.Realm;
    for (const WorldPlan::Placed& point : plan.Points) {
        Points.push_back({.Id = realm.NewId(),
                          .Position = PositionAt(point.At),
                          .Rect = {point.At.x, point.At.z, HarvestReach, HarvestReach},
                          .MasterCollectObjectId = point.Id});
    }
    for (const WorldPlan::Warp& warp : plan.Warps) {
        const glm::vec3 sign = SignOf(warp);
        Warps.push_back({.Id = realm.NewId(),
                         .Position = PositionAt(warp.At),
                         .Width = warp.Size.x,
                         .Heigh = warp.Size.y,
                         .Type = warp.Type,
                         .VisualOffset = {sign.x, sign.y, sign.z},
                         .DestinationMasterAreaId = warp.To});
    }
    // Residents face the place of arrival: with an arrival at x 0, one at x 5 looks left, one at x
    // -5 or 0 looks right.
    for (const WorldPlan::Placed& npc : plan.Npcs)
        Npcs.push_back({realm.NewId(),
                        PositionAt(npc.At, npc.At.x > plan.Arrival.x ? Angle::Left : Angle::Right), npc.Id});
}

Hero* Area::FindHero(int64_t id) const {
    for (Hero* hero : Heroes) {
        if (hero->Id == id) return hero;
    }
    return nullptr;
}

Creature* Area::FindCreature(int64_t id) const {
    for (const auto& creature : Creatures) {
        if (creature->Id == id) return creature.get();
    }
    return nullptr;
}

Unit* Area::FindUnit(int64_t id) const {
    if (Creature* creature = FindCreature(id)) return creature;
    return FindHero(id);
}

std::vector<Unit*> Area::Units() const {
    // Only those who have arrived; the returning are left out, unlike in Watchers.
    std::vector<Unit*> units(Heroes.begin(), Heroes.end());
    for (const auto& creature : Creatures) units.push_back(creature.get());
    return units;
}

std::vector<Hero*> Area::Watchers() const {
    std::vector<Hero*> watchers = Heroes;
    watchers.insert(watchers.end(), Returning.begin(), Returning.end());
    return watchers;
}

void Area::Send(uint32_t familyId, CircularBuffer message) const {
    for (const Hero* hero : Watchers()) {
        // Heroes without a game link, such as those the servers play, are passed over. Each link
        // gets its own clone, as one message goes to several.
        if (hero->GameLink) hero->GameLink->Link.Send(familyId, message.Clone());
    }
}

float Distance(const GmclPosition& a, const GmclPosition& b) {
    return std::hypot(b.X - a.X, b.Y - a.Y, b.Z - a.Z);
}

}
