#pragma once

#include <memory>
#include <vector>

#include "server/Family.h"
#include "server/Servers.h"
#include "server/content/World.h"

namespace Server {

struct Creature;
struct Hero;
struct Unit;

// One copy of an area: a channel's, or a quest's own. It lives as long as somebody is in it or on the way.
struct Area {
    Area(Server::Servers& servers, const WorldPlan::Area& plan, int32_t channel);
    Area(const Area&) = delete;

    Server::Servers& Servers;
    const WorldPlan::Area& Plan;
    const int32_t Channel;
    int64_t Id;  // the master id, unless it is a quest's
    const std::vector<WorldPlan::Spawn>* Spawns;

    std::vector<Hero*> Heroes;     // who have arrived
    std::vector<Hero*> Returning;  // who are on the way from here to here
    std::vector<std::shared_ptr<Creature>> Creatures;
    std::vector<GmclAppearCollectObject> Points;
    std::vector<GmclAreaWarpPoint> Warps;  // in the order of the plan
    std::vector<GmclAppearNpc> Npcs;
    bool IsPopulated = false;
    // Owns what is to happen here later.
    const std::shared_ptr<char> Life = std::make_shared<char>();

    bool IsShared() const { return Id == Plan.Id; }
    bool IsTown() const { return Parameters().IsTownAreaId(int32_t(Plan.Id)); }
    const Data::ExcelAreaTable::Area& Row() const { return *RowOf(Rows().ExcelAreaTable, Plan.Id); }

    // Null for who is not here.
    Hero* FindHero(int64_t id) const;
    Creature* FindCreature(int64_t id) const;
    Unit* FindUnit(int64_t id) const;
    std::vector<Unit*> Units() const;
    // Whose games show it, also on the way back to it: they keep what they aren't told the end of.
    std::vector<Hero*> Watchers() const;

    template <class Notification, class... Fields>
    void Tell(const Notification& notification, const Fields&... fields) const {
        Send(notification.FamilyId, notification.Encode(fields...));
    }

  private:
    void Send(uint32_t familyId, CircularBuffer message) const;
};

inline GmclPosition PositionAt(const glm::vec3& at, Angle angle = Angle::Right) {
    return {at.x, at.y, at.z, angle};
}
inline glm::vec3 VectorOf(const GmclPosition& position) { return {position.X, position.Y, position.Z}; }
float Distance(const GmclPosition& a, const GmclPosition& b);

}
