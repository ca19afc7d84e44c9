/*
 * Alters stored characters, heroes in play and scripted players on behalf of a test. What concerns
 * a stored character goes through Change, which saves first and then finds its hero, if there is
 * one, so that the game can be told; what concerns a hero in play starts from InPlay or UnitOf,
 * which throw when they find nothing. Expect turns a refusal into an exception. Scripted players
 * act through the same functions, and KeepFighting and KeepWalking carry them on by starting the
 * hero's NextWhim timer anew.
 */
#include "server/Stage.h"

#include <cmath>

#include "network/tcp/QuestsFamilies.h"
#include "platform/core/Format.h"
#include "platform/frame/Random.h"
#include "server/battle/Creature.h"
#include "server/battle/Death.h"
#include "server/battle/Enchantments.h"
#include "server/battle/Hand.h"
#include "server/belongings/Decks.h"
#include "server/belongings/Grants.h"
#include "server/field/Emotes.h"
#include "server/field/Movement.h"
#include "server/field/Realm.h"
#include "server/field/Teleport.h"
#include "server/people/Chat.h"
#include "server/people/Circles.h"
#include "server/people/Residents.h"
#include "server/quests/Missions.h"
#include "server/quests/Quests.h"

namespace Server {

using Platform::Need;
namespace Random = Platform::Random;

namespace {

void Expect(bool isDone, const char* what) {
    if (!isDone) throw Platform::InvalidOperation(std::string("The stage can't be set: ") + what);
}

// Answers with who plays it, if anybody does.
Hero* Change(Servers& servers, int64_t characterId, const std::function<void(Character&)>& change) {
    Account& account = Need(servers.Accounts.OfCharacter(characterId));
    Expect(servers.Accounts.Change(account, [&] { change(*account.Find(characterId)); }),
           "nothing can be saved");
    // Null for a character that is kept but not in play; callers then skip the telling.
    return servers.Realm.Find(characterId);
}

// Searches the areas of the heroes in play, so a creature in an area without a hero is not found.
Unit& UnitOf(Servers& servers, int64_t unitId) {
    for (const auto& hero : servers.Realm.Heroes()) {
        if (Unit* unit = hero->Area ? hero->Area->FindUnit(unitId) : nullptr) return *unit;
    }
    throw Platform::InvalidOperation(Platform::Format("Unit {0} is in no area", unitId));
}

// One turn of a fight, repeated every 0.25 seconds. The creature is looked up by id at each turn,
// because it may be gone since the last.
void KeepFighting(Hero& hero, int64_t creatureId) {
    const Creature* creature = hero.Area ? hero.Area->FindCreature(creatureId) : nullptr;
    if (!creature || !creature->IsAlive() || !hero.IsAlive()) return;
    // Started before the early return below, or the hero would walk up and then do nothing.
    hero.NextWhim.Start(hero.Servers.Timers, 0.25, [&hero, creatureId] { KeepFighting(hero, creatureId); });
    GmclPosition beside = creature->Position();
    // The goal is 1.5 to the hero's side of the creature: with the hero at X 10 and the creature
    // at 4 it is 5.5, with the hero at 0 it is 2.5. At equal X copysign still gives 1.5.
    beside.X += std::copysign(1.5f, hero.Position().X - beside.X);
    if (Distance(hero.Position(), beside) > 1) return SetOff(hero, {hero.Position(), beside});
    hero.Stand();
    UseSkill(hero, NormalSkillId, creatureId);
}

GmclPosition Anywhere() {
    const glm::vec3 min = Plan().Ground.Min(), max = Plan().Ground.Max();
    return {Random::Range(min.x, max.x), Plan().Ground.Center.y, Random::Range(min.z, max.z)};
}

void KeepWalking(Hero& hero) {
    const GmclPosition to = Anywhere();
    SetOff(hero, {hero.Position(), to});
    // The next leg waits for this one to end: 12 away at speed 4 takes 3, so it starts after 3.1.
    hero.NextWhim.Start(hero.Servers.Timers,
                        0.1 + Distance(hero.Position(), to) / Parameters().DefaultCharacterMoveSpeed(),
                        [&hero] { KeepWalking(hero); });
}

}

const Character& Stage::Of(int64_t characterId) const {
    return Need(_servers.Accounts.FindCharacter(characterId));
}

Hero& Stage::InPlay(int64_t characterId) const {
    Hero* hero = _servers.Realm.Find(characterId);
    Expect(hero, "the character is not in play");
    return *hero;
}

void Stage::Give(int64_t characterId, ItemCategory category, int64_t masterId, int64_t amount) {
    Account& account = Need(_servers.Accounts.OfCharacter(characterId));
    // Lives outside the change, so that what was granted inside can be told after the saving.
    Grants grants(account, *account.Find(characterId), _servers.Menus);
    Hero* hero = Change(_servers, characterId, [&](Character&) {
        grants.Grant(ObtainedReason::Debug, {{category, masterId, amount}});
    });
    if (hero) grants.Tell(*hero);
}

void Stage::GiveAllJobs(int64_t characterId) {
    for (const auto& job : Rows().JobTable->items) Give(characterId, ItemCategory::Job, job.ID);
}

void Stage::SetJob(int64_t characterId, int64_t masterJobId) {
    Hero* hero = Change(_servers, characterId, [&](Character& character) {
        if (!character.FindJob(masterJobId)) AddJob(character, masterJobId);
        character.JobId = masterJobId;
    });
    if (hero) TellJobChange(*hero);
}

void Stage::RaiseToLevel(int64_t characterId, int64_t level) {
    const Job& job = Of(characterId).CurrentJob();
    const auto& levels = RowOf(Rows().JobTable, job.MasterJobId)->jobLevelInformation;
    // Counts from the start of the current level. At level 3 with 40 points and a goal of 5, where
    // entries 3 and 4 require 100 and 150, it gives -40 + 100 + 150 = 210.
    int64_t experience = -job.ExperiencePoint;
    for (int64_t passed = job.Level; passed < level; ++passed)
        experience += levels.at(size_t(passed)).RequiredExperiencePoint;
    // At or above the goal the loop adds nothing and the sum is not positive, so nothing is given.
    if (experience > 0) Give(characterId, ItemCategory::Exp, 0, experience);
}

void Stage::MarkCleared(int64_t characterId, const std::vector<int64_t>& questIds) {
    Ids fresh = questIds;
    // A quest cleared before is left out, or its count would fall back to 1.
    std::erase_if(fresh, [&](int64_t id) { return Of(characterId).Clears.Of(id) > 0; });
    Hero* hero = Change(_servers, characterId, [&](Character& character) {
        for (const int64_t id : fresh) character.Clears[Need(RowOf(Rows().QuestTable, id)).ID] = 1;
        // Inside the same change, so missions are saved together with the clears they depend on.
        UpdateMissions(character);
    });
    if (!hero) return;
    TellSeals(*hero);
    hero->Tell(_servers.Game.Quest->OnQuestGroupUpdateNotification, QuestGroupUpdateReason::DebugCommand);
    hero->Tell(_servers.Game.Mission->OnMissionInfoUpdateNotification, MissionInfoUpdateReason::DebugCommand);
}

void Stage::MarkAllCleared(int64_t characterId) {
    Ids all;
    // Those without a group are played in the place of others.
    for (const QuestRow& quest : Rows().QuestTable->items)
        if (quest.QuestGroupId > 0) all.push_back(quest.ID);
    MarkCleared(characterId, all);
}

void Stage::SetTutorial(int64_t characterId, TutorialProgress progress) {
    Change(_servers, characterId, [&](Character& character) { character.Tutorial = progress; });
}

void Stage::SendTo(int64_t characterId, int64_t masterAreaId, std::optional<GmclPosition> position) {
    Hero& hero = InPlay(characterId);
    const std::shared_ptr<Area> area = _servers.Realm.AreaFor(hero, masterAreaId);
    Expect(area != nullptr, "the world has no such area");
    Teleport(hero, {area, position.value_or(PositionAt(area->Plan.Arrival))});
}

void Stage::StartQuest(int64_t characterId, int64_t questId) {
    Hero& hero = InPlay(characterId);
    const QuestRow& quest = Need(RowOf(Rows().QuestTable, questId));
    Change(_servers, characterId, [&](Character& character) { DrawLot(character, quest); });
    // Take provides hero.Quest, which is told next. The game hears of the quest before Start, as
    // it does at login.
    Expect(Take(hero, quest), "the quest can't be taken");
    hero.Tell(_servers.Game.Quest->OnAcceptingQuestNotification, hero.Quest->Record);
    Start(hero);
}

void Stage::WinQuest(int64_t characterId) {
    Hero& hero = InPlay(characterId);
    Expect(hero.Quest && hero.Quest->IsInPlay(), "no quest is in play");
    Succeed(hero);
}

void Stage::LoseQuest(int64_t characterId, ReasonToFailQuest reason) {
    Hero& hero = InPlay(characterId);
    Expect(hero.Quest && hero.Quest->IsInPlay(), "no quest is in play");
    Fail(hero, reason);
}

void Stage::SetMp(int64_t characterId, int32_t mp) {
    Hero& hero = InPlay(characterId);
    hero.Mp = std::clamp(mp, 0, hero.MaxMp);
    hero.TellBattleStatus();
}

std::vector<int64_t> Stage::CreaturesAround(int64_t characterId, int64_t masterCreatureId) const {
    Ids ids;
    for (const auto& creature : InPlay(characterId).Whereabouts->Creatures) {
        if (creature->IsAlive() && (masterCreatureId == 0 || creature->Row.ID == masterCreatureId))
            ids.push_back(creature->Id);
    }
    return ids;
}

int64_t Stage::SpawnNear(int64_t characterId, int64_t masterCreatureId, const GmclPosition& position) {
    return Spawn(*InPlay(characterId).Whereabouts, {.Id = masterCreatureId}, position).Id;
}

void Stage::SetHp(int64_t unitId, int64_t hp) {
    Unit& unit = UnitOf(_servers, unitId);
    Expect(unit.IsAlive(), "the unit is dead");
    unit.Hp = std::clamp<int64_t>(hp, 0, unit.MaxHp);
    unit.TellBattleStatus();
    if (!unit.IsAlive()) Die(unit, nullptr, 0);
}

void Stage::Enchant(int64_t unitId, int64_t masterEnchantId) {
    // The member hides the free function of the same name, hence Server::; Emote and
    // BringResidents need it too.
    Server::Enchant(UnitOf(_servers, unitId), Need(Rows().EnchantTable->TryFind(int32_t(masterEnchantId))),
                    _servers.Realm.NewId(), unitId);
}

GmclPosition Stage::PositionOf(int64_t unitId) const { return UnitOf(_servers, unitId).Position(); }

int64_t Stage::AddPlayer(const std::string& name, int64_t masterAreaId, const GmclPosition& position) {
    const int64_t id = ++_lastPlayerId;
    // Asked before the puppet is added; SendTo would notice an unknown area when the puppet was
    // already there.
    Expect(FirstWith(Plan().Areas, &WorldPlan::Area::Id, masterAreaId), "the world has no such area");
    // Ids count up from 90000001, so races go round as 2, 3, 4, 1.
    AddPuppet(_servers, id, name, Race(1 + id % 4));
    SendTo(id, masterAreaId, position);
    return id;
}

void Stage::RemovePlayer(int64_t playerId) { _servers.Realm.Remove(InPlay(playerId)); }

void Stage::Walk(int64_t playerId, const GmclPosition& to) {
    Hero& hero = InPlay(playerId);
    Expect(hero.CanAct(), "the player can't walk");
    // Otherwise the next turn of a fight or a stroll would lead the hero elsewhere.
    hero.NextWhim.Stop();
    SetOff(hero, {hero.Position(), to});
}

// The first turn comes at once. A creature that is dead or not found ends it without an exception.
void Stage::Fight(int64_t playerId, int64_t creatureId) { KeepFighting(InPlay(playerId), creatureId); }

void Stage::Emote(int64_t playerId, int64_t masterEmotionId) {
    Expect(Server::Emote(InPlay(playerId), masterEmotionId) == UseEmotionRequestResult::Success,
           "the emote is refused");
}

void Stage::Say(int64_t playerId, const std::string& text) {
    Expect(PostInArea(InPlay(playerId), Post::Saying(text)) == ChatResult::Success, "the post is refused");
}

void Stage::WriteTo(int64_t playerId, int64_t characterId, const std::string& text) {
    Hero& hero = InPlay(playerId);
    const std::optional<int64_t> roomId = OpenDirectRoom(hero, characterId);
    // An empty roomId counts as a refusal and is not dereferenced.
    Expect(
        roomId && PostInRoom(hero, ChatCategory::Direct, *roomId, Post::Saying(text)) == ChatResult::Success,
        "the post is refused");
}

void Stage::AddWalkers(int64_t masterAreaId, int count) {
    // Names count from 1; a count of 0 or less adds nobody.
    for (int i = 1; i <= count; ++i)
        KeepWalking(InPlay(AddPlayer(Platform::Format("旅人{0}", i), masterAreaId, Anywhere())));
}

void Stage::BringResidents() { Server::BringResidents(_servers); }

}
