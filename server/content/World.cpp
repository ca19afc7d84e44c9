/*
 * Checks the plan of the world against the master rows and against itself, and works out where
 * signs hang and creatures stand. Read passes through ReadChecked to Check, which goes from
 * creatures and harvests to areas and quests. CheckSpawns measures with SignOf and HomeOf, which
 * Places.h offers to others too, so a change to either shifts what the check accepts. Plan keeps
 * the result for the whole process.
 */
#include "server/content/World.h"

#include <cmath>

#include "server/content/Places.h"
#include "server/content/Reading.h"

namespace Server {

using Platform::Format;

namespace {

constexpr float Spacing = 2;  // between those of one spawn

// From a way out's sign to the home of a creature; the dodging before a heavy blow takes much room.
constexpr float RoomToFight = 2, RoomToDodge = 6;

// Serves the spawns of areas and of quests. An area that isn't in the plan is passed over in
// silence here; Check reports it among the starts, and a missing kind is reported before the
// distances are skipped.
void CheckSpawns(const WorldPlan& world, const std::vector<WorldPlan::Spawn>& spawns, int64_t areaId,
                 Faults& faults) {
    const WorldPlan::Area* const area = FirstWith(world.Areas, &WorldPlan::Area::Id, areaId);
    for (const WorldPlan::Spawn& spawn : spawns) {
        const WorldPlan::Creature* const kind =
            FirstWith(world.Creatures, &WorldPlan::Creature::Id, spawn.Id);
        faults.Expect(kind, Format("creature {0} is spawned, but is none of Creatures", spawn.Id));
        if (spawn.Drops) faults.ExpectItems(*spawn.Drops);
        if (!kind || !area) continue;
        for (const WorldPlan::Warp& warp : area->Warps) {
            const float room = kind->Heavy ? RoomToDodge : RoomToFight;
            for (int32_t i = 0; i < spawn.Count && warp.Type != WarpPointType::Line; ++i) {
                // Measures along x alone, for each creature of the spawn. Three from x = 10 on
                // stand at 10, 12 and 14; with a sign at 19 the last is 5 away, enough for a
                // common creature but not for a heavy one, which needs 6.
                faults.Expect(std::abs(HomeOf(spawn, i).x - SignOf(warp).x) >= room,
                              Format("creature {0} of area {1} is fought below the sign of a way out",
                                     spawn.Id, areaId));
            }
        }
    }
}

// Called for the area's own arrival and for those of warps that lead there, so a target of a warp
// must itself be one of Areas.
void CheckArrival(const WorldPlan& world, int64_t areaId, const glm::vec3& at, Faults& faults) {
    const WorldPlan::Area* area = FirstWith(world.Areas, &WorldPlan::Area::Id, areaId);
    faults.Expect(area, Format("area {0} is needed, but is none of Areas", areaId));
    if (!area) return;
    for (const WorldPlan::Warp& warp : area->Warps) {
        // Size is flat: its y is the depth along z, and the box gets a height of 1.
        faults.Expect(!Platform::Bounds3(warp.At, {warp.Size.x, 1, warp.Size.y}).Contains(at),
                      Format("an arrival in area {0} lies within a warp", areaId));
    }
}

void CheckStarter(const WorldPlan::Beginning& starter, Faults& faults) {
    const auto& jobs = Rows().JobTable;
    faults.ExpectItems(starter.Items);
    for (const WeaponDeck& deck : starter.Decks) {
        faults.ExpectRow(jobs, "job", deck.Job);
        // Main is wrapped in a list of one, so that the same loop tests all three parts of the
        // deck.
        for (const Ids& weapons : {Ids{deck.Main}, deck.Lead, deck.Sub}) {
            for (const int64_t id : weapons)
                faults.Expect(Contains(jobs->defaultWeapons, id), Format("{0} is no default weapon", id));
        }
    }
}

void CheckCreature(const WorldPlan::Creature& creature, Faults& faults) {
    const auto& skills = Rows().SkillTable;
    faults.ExpectRow(Rows().CreatureTable, "creature", creature.Id);
    faults.ExpectRow(skills, "skill", creature.Skill);
    // A heavy blow is optional, but one that is given needs both skills and an Every above 0.
    if (creature.Heavy) {
        faults.ExpectRow(skills, "skill", creature.Heavy->Sign);
        faults.ExpectRow(skills, "skill", creature.Heavy->Skill);
        faults.Expect(creature.Heavy->Every > 0, Format("creature {0} has no heavy blow", creature.Id));
    }
    faults.ExpectItems(creature.Drops);
}

void CheckHarvest(const WorldPlan::Harvest& harvest, Faults& faults) {
    faults.ExpectRow(Rows().CollectObjectTable, "harvest point", harvest.Id);
    faults.ExpectItems(harvest.Lots);
    int32_t sum = 0;
    // Percent starts at 100, so a lone lot may leave it as it is, while two lots that both did so
    // would sum to 200 and be refused.
    for (const Item& lot : harvest.Lots) sum += lot.Percent;
    faults.Expect(sum == 100, Format("the lots of harvest point {0} sum to {1}", harvest.Id, sum));
}

void CheckArea(const WorldPlan& world, const WorldPlan::Area& area, Faults& faults) {
    faults.ExpectRow(Rows().ExcelAreaTable, "area", area.Id);
    CheckArrival(world, area.Id, area.Arrival, faults);
    // The arrival is tested in the area that the warp leads to, not in this one, and so against
    // the way back as well.
    for (const WorldPlan::Warp& warp : area.Warps) CheckArrival(world, warp.To, warp.Arrival, faults);
    for (const WorldPlan::Placed& npc : area.Npcs) faults.ExpectRow(Rows().ExcelNpcTable, "NPC", npc.Id);
    for (const WorldPlan::Placed& point : area.Points) {
        // Looked up in the plan, not in the master rows; CheckHarvest has tested the ids of
        // Harvests against those.
        faults.Expect(FirstWith(world.Harvests, &WorldPlan::Harvest::Id, point.Id),
                      Format("harvest point {0} is placed, but is none of Harvests", point.Id));
    }
    CheckSpawns(world, area.Spawns, area.Id, faults);
}

}

// Just inside the near edge of one at an area's end: seen early, and a walk to it still enters.
glm::vec3 SignOf(const WorldPlan::Warp& warp) {
    if (warp.Type == WarpPointType::ButtonUp) return warp.At;
    // Moves the sign toward x = 0, whichever end the warp is at: with a width of 10, one at 50
    // gets its sign at 46, one at -50 at -46. Four tenths stay short of the half at which the edge
    // lies.
    return warp.At - glm::vec3(std::copysign(warp.Size.x * 0.4f, warp.At.x), 0, 0);
}

// The row grows toward greater x, so the spawn's At is the home of the first, not the middle.
glm::vec3 HomeOf(const WorldPlan::Spawn& spawn, int32_t index) {
    return spawn.At + glm::vec3(Spacing * float(index), 0, 0);
}

Platform::Result<WorldPlan> WorldPlan::Read(const std::string& file) { return ReadChecked<WorldPlan>(file); }

void WorldPlan::Check(Faults& faults) const {
    const Data::MasterDataTable& rows = Rows();
    CheckStarter(Starter, faults);
    for (const Creature& creature : Creatures) CheckCreature(creature, faults);
    for (const Harvest& harvest : Harvests) CheckHarvest(harvest, faults);
    for (const Summon& summon : Summons) {
        faults.ExpectRow(rows.SkillTable, "skill", summon.Skill);
        faults.ExpectRow(rows.ExcelServantTable, "servant", summon.Servant);
    }
    for (const Flurry& flurry : Flurries) {
        faults.ExpectRow(rows.SkillTable, "skill", flurry.Skill);
        faults.Expect(flurry.Strikes > 0,
                      Format("skill {0} strikes {1} times", flurry.Skill, flurry.Strikes));
    }
    for (const Area& area : Areas) CheckArea(*this, area, faults);
    for (const Quest& quest : Quests) {
        faults.ExpectRow(rows.QuestTable, "quest", quest.Id);
        // FindOrDefault gives a row even for an unknown quest, so StartAreaId can be read; the
        // line before has reported the missing one.
        CheckSpawns(*this, quest.Spawns, rows.QuestTable->FindOrDefault(int32_t(quest.Id)).StartAreaId,
                    faults);
    }

    // Takes in the quests of the master rows, not just those of the plan. An area where several
    // begin is reported as often as it is listed.
    Ids starts{Parameters().DefaultMasterAreaId(), Parameters().DownloadWaitingMasterAreaId()};
    for (const auto& quest : rows.QuestTable->items) starts.push_back(quest.StartAreaId);
    for (const int64_t id : starts)
        faults.Expect(FirstWith(Areas, &Area::Id, id),
                      Format("players begin in area {0}, which is none of Areas", id));
}

const WorldPlan& Plan() {
    // Read and checked at the first call, which loads the master rows too; later edits to the file
    // aren't seen by a running process.
    static const WorldPlan plan = *WorldPlan::Read(DataFolder() + "/world.json");
    return plan;
}

}
