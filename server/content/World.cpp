#include "server/content/World.h"

#include "server/content/Reading.h"

namespace Server {

using Platform::Format;

namespace {

void CheckSpawns(const WorldPlan& world, const std::vector<WorldPlan::Spawn>& spawns, Faults& faults) {
    for (const WorldPlan::Spawn& spawn : spawns) {
        faults.Expect(FirstWith(world.Creatures, &WorldPlan::Creature::Id, spawn.Id),
                      Format("creature {0} is spawned, but is none of Creatures", spawn.Id));
        if (spawn.Drops) faults.ExpectItems(*spawn.Drops);
    }
}

void CheckArrival(const WorldPlan& world, int64_t areaId, const glm::vec3& at, Faults& faults) {
    const WorldPlan::Area* area = FirstWith(world.Areas, &WorldPlan::Area::Id, areaId);
    faults.Expect(area, Format("area {0} is needed, but is none of Areas", areaId));
    if (!area) return;
    for (const WorldPlan::Warp& warp : area->Warps) {
        faults.Expect(!Platform::Bounds3(warp.At, {warp.Size.x, 1, warp.Size.y}).Contains(at),
                      Format("an arrival in area {0} lies within a warp", areaId));
    }
}

}

Platform::Result<WorldPlan> WorldPlan::Read(const std::string& file) { return ReadChecked<WorldPlan>(file); }

void WorldPlan::Check(Faults& faults) const {
    const Data::MasterDataTable& rows = Rows();
    faults.ExpectItems(Starter.Items);
    for (const WeaponDeck& deck : Starter.Decks) {
        faults.ExpectRow(rows.JobTable, "job", deck.Job);
        for (const Ids& weapons : {Ids{deck.Main}, deck.Lead, deck.Sub}) {
            for (const int64_t id : weapons)
                faults.Expect(Contains(rows.JobTable->defaultWeapons, id),
                              Format("{0} is no default weapon", id));
        }
    }
    for (const Creature& creature : Creatures) {
        faults.ExpectRow(rows.CreatureTable, "creature", creature.Id);
        faults.ExpectRow(rows.SkillTable, "skill", creature.Skill);
        if (creature.Heavy) {
            faults.ExpectRow(rows.SkillTable, "skill", creature.Heavy->Sign);
            faults.ExpectRow(rows.SkillTable, "skill", creature.Heavy->Skill);
            faults.Expect(creature.Heavy->Every > 0, Format("creature {0} has no heavy blow", creature.Id));
        }
        faults.ExpectItems(creature.Drops);
    }
    for (const Harvest& harvest : Harvests) {
        faults.ExpectRow(rows.CollectObjectTable, "harvest point", harvest.Id);
        faults.ExpectItems(harvest.Lots);
        int32_t sum = 0;
        for (const Item& lot : harvest.Lots) sum += lot.Percent;
        faults.Expect(sum == 100, Format("the lots of harvest point {0} sum to {1}", harvest.Id, sum));
    }
    for (const Summon& summon : Summons) {
        faults.ExpectRow(rows.SkillTable, "skill", summon.Skill);
        faults.ExpectRow(rows.ExcelServantTable, "servant", summon.Servant);
    }
    for (const Flurry& flurry : Flurries) {
        faults.ExpectRow(rows.SkillTable, "skill", flurry.Skill);
        faults.Expect(flurry.Strikes > 0,
                      Format("skill {0} strikes {1} times", flurry.Skill, flurry.Strikes));
    }
    for (const Area& area : Areas) {
        faults.ExpectRow(rows.ExcelAreaTable, "area", area.Id);
        CheckArrival(*this, area.Id, area.Arrival, faults);
        for (const Warp& warp : area.Warps) CheckArrival(*this, warp.To, warp.Arrival, faults);
        for (const Placed& npc : area.Npcs) faults.ExpectRow(rows.ExcelNpcTable, "NPC", npc.Id);
        for (const Placed& point : area.Points) {
            faults.Expect(FirstWith(Harvests, &Harvest::Id, point.Id),
                          Format("harvest point {0} is placed, but is none of Harvests", point.Id));
        }
        CheckSpawns(*this, area.Spawns, faults);
    }
    for (const Quest& quest : Quests) {
        faults.ExpectRow(rows.QuestTable, "quest", quest.Id);
        CheckSpawns(*this, quest.Spawns, faults);
    }

    for (const auto& quest : rows.QuestRewardTable->items) {
        for (const auto& entry : quest.ClearRewards) {
            for (const auto& reward : entry.Rewards) faults.ExpectItems({ItemOfReward(reward)});
        }
    }

    Ids starts{Parameters().DefaultMasterAreaId(), Parameters().DownloadWaitingMasterAreaId()};
    for (const auto& quest : rows.QuestTable->items) starts.push_back(quest.StartAreaId);
    for (const int64_t id : starts)
        faults.Expect(FirstWith(Areas, &Area::Id, id),
                      Format("players begin in area {0}, which is none of Areas", id));
}

const WorldPlan& Plan() {
    static const WorldPlan plan = *WorldPlan::Read(DataFolder() + "/world.json");
    return plan;
}

}
