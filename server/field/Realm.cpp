/*
 * Holds the heroes in play and hands out the areas they go to. Shared areas are kept by master id
 * and channel, but only weakly, so they last as long as someone else holds them. A hero whose
 * quest has areas gets copies from that quest's own map. Channels are limited by how many heroes
 * their field holds.
 */
#include "server/field/Realm.h"

#include <algorithm>

#include "server/field/Teleport.h"

namespace Server {

Hero& Realm::Add(Account& account, Character& character) {
    Hero& hero = *_heroes.emplace_back(std::make_unique<Hero>(_servers, account, character));
    const auto former = _channels.find(hero.Id);
    const auto& town = *RowOf(Rows().ExcelAreaTable, Parameters().DefaultMasterAreaId());
    // Back to the channel it left last, if the town's field has room there; otherwise it stays on
    // the default one.
    if (former != _channels.end() && HasRoom(hero, town.FieldId, former->second))
        hero.Channel = former->second;
    return hero;
}

void Realm::Remove(Hero& hero) {
    _channels[hero.Id] = hero.Channel;
    LeaveArea(hero);
    for (Player* link : {hero.GameLink, hero.ChatLink}) {
        if (link) link->Hero = nullptr;
    }
    // Destroys the hero, so this comes last: leaving the area and unhooking the links still need
    // it.
    std::erase_if(_heroes, [&](const auto& other) { return other.get() == &hero; });
}

Hero* Realm::Find(int64_t characterId) const {
    auto* const found = FirstWith(_heroes, &Hero::Id, characterId);
    return found ? found->get() : nullptr;
}

std::shared_ptr<Area> Realm::SharedArea(int64_t masterAreaId, int32_t channel) {
    const WorldPlan::Area* plan = FirstWith(Plan().Areas, &WorldPlan::Area::Id, masterAreaId);
    if (!plan) return nullptr;
    // A reference into the map: the new area is noted through it, in place of an entry that is
    // empty or whose area is gone.
    std::weak_ptr<Area>& known = _shared[{masterAreaId, channel}];
    std::shared_ptr<Area> area = known.lock();
    if (!area) known = area = std::make_shared<Area>(_servers, *plan, channel);
    return area;
}

std::shared_ptr<Area> Realm::AreaOfOnesOwn(int64_t masterAreaId, int32_t channel) {
    const auto& plan = Platform::Need(FirstWith(Plan().Areas, &WorldPlan::Area::Id, masterAreaId));
    const auto area = std::make_shared<Area>(_servers, plan, channel);
    // An id other than the plan's is what makes IsShared false; Plan.Id still names the master
    // row.
    area->Id = NewId();
    return area;
}

std::shared_ptr<Area> Realm::AreaFor(Hero& hero, int64_t masterAreaId) {
    const WorldPlan::Area* plan = FirstWith(Plan().Areas, &WorldPlan::Area::Id, masterAreaId);
    if (!plan || !hero.Quest || !hero.Quest->Areas) return SharedArea(masterAreaId, hero.Channel);
    // Makes an empty place in the map if there is none and fills it below, so that all who share
    // the map come to the same copy.
    std::shared_ptr<Area>& area = (*hero.Quest->Areas)[masterAreaId];
    if (area) return area;
    area = AreaOfOnesOwn(masterAreaId, hero.Channel);
    const WorldPlan::Quest* quest = FirstWith(Plan().Quests, &WorldPlan::Quest::Id, hero.Quest->Row->ID);
    if (quest && masterAreaId == hero.Quest->Row->StartAreaId) area->Spawns = &quest->Spawns;
    return area;
}

int64_t Realm::Population(int64_t masterFieldId, int32_t channel) const {
    return std::ranges::count_if(_heroes, [&](const auto& hero) {
        // Whereabouts also covers heroes on the way, so places are taken before they arrive.
        return hero->Channel == channel && hero->Whereabouts &&
               hero->Whereabouts->Row().FieldId == masterFieldId;
    });
}

bool Realm::HasRoom(const Hero& hero, int64_t masterFieldId, int32_t channel) const {
    // A hero's present channel has room for it even when full.
    return hero.Channel == channel ||
           Population(masterFieldId, channel) <
               Rows().ExcelFieldTable->FindOrDefault(int32_t(masterFieldId)).SystemCapacity;
}

}
