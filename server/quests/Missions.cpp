/*
 * Works out how a character's missions stand from the saved list, the deeds just done and what can
 * be read off the character, and answers the game's requests about them. MissionsOf is the core:
 * it advances a copy of the saved list, then releases new missions and advances again until
 * nothing more is achieved. Lists, group counts and rewards are all built from such a copy, so
 * that they include what has not been saved yet. For deeds, MissionsAfter proposes the new list,
 * the caller saves it, and TellMissions then compares it with the former one. Resets and new days
 * go through Restart, which takes missions out so that they are released afresh.
 */
#include "server/quests/Missions.h"

#include <algorithm>

#include "network/http/MissionsEndpoints.h"
#include "network/tcp/QuestsFamilies.h"
#include "server/Subjects.h"
#include "server/belongings/Grants.h"
#include "server/belongings/Status.h"
#include "server/content/Menus.h"
#include "server/field/Realm.h"

// A mission's Id is its master id.
namespace Server {

using namespace Network;

namespace {

using Missions = std::vector<ReleasedMission>;

const Data::MissionTable::Mission& RowOfMission(const ReleasedMission& mission) {
    return Rows().MissionTable->FindOrDefault(int32_t(mission.MasterMissionId));
}

Goal GoalOf(const ReleasedMission& mission) {
    return Goal(
        Rows().ExcelMissionEventTable->FindOrDefault(int32_t(mission.EventProgress.MasterMissionEventId)));
}

// Without a schedule for a group that is no event.
Menus::MissionEvent TermsOf(const Menus& menus, int64_t groupId) {
    const Menus::MissionEvent* terms = FirstWith(menus.MissionEvents, &Menus::MissionEvent::Id, groupId);
    return terms ? *terms : Menus::MissionEvent();
}

int64_t ProgressOf(const ReleasedMission& mission) { return mission.EventProgress.Progress; }
// This goes by the order of the states, so each state placed after Achieved counts as cleared too.
bool IsCleared(const ReleasedMission& mission) { return mission.State >= MissionState::Achieved; }

// The game hears of these as they happen, and asks after all others.
bool IsTold(const ReleasedMission& mission) {
    return GoalOf(mission).Kind < QuestEventTriggerKind::GameServerTriggerMax;
}

// Of the goals that are not counted but read off the character; none for the others.
std::optional<int64_t> Standing(const Character& character, const Missions& missions, const Goal& goal) {
    // Goals read this way need no deeds: the figure is taken anew at each call, so what was done
    // before the mission was released counts as well.
    int64_t standing = 0;
    switch (goal.Kind) {
        using enum QuestEventTriggerKind;
        case JobLevel:
            for (const Job& job : character.Jobs) {
                // The highest level among the jobs that count, not their sum: with levels 12 and
                // 30 and no targets it is 30.
                if (goal.IsTarget(job.MasterJobId)) standing = std::max(standing, job.Level);
            }
            return standing;
        case QuestClear:
        case QuestFirstClear:
        case ReachScenarioProgress:
            for (const auto& [id, clears] : character.Clears.Entries) {
                // One without a group is played in the place of another, which counts too.
                const auto& quest = Rows().QuestTable->FindOrDefault(int32_t(id));
                if (goal.Targets.empty() && quest.QuestGroupId == 0) continue;
                // QuestClear adds up all the clears, while the other two kinds count each quest
                // once: for two quests cleared 3 times and once, that is 4 against 2.
                if (goal.IsTarget(id)) standing += goal.Kind == QuestClear ? clears : clears > 0;
            }
            return standing;
        case MissionClear:
            // The list is the one that Advance is working on, so a mission achieved earlier in the
            // same pass counts already. One achieved further down the list is noticed in the next
            // pass.
            return std::ranges::count_if(
                missions, [&](const auto& it) { return IsCleared(it) && goal.IsTarget(it.Id); });
        case OverallPower:
            return StatusOf(character).OverallPower;
        case TotalLoginDays:
            return character.LoginDays;
        default:
            return std::nullopt;
    }
}

// Appends the missions whose conditions are met, and leaves the order of the others alone, since
// TellMissions relies on their positions. One that depends on a mission added in this same pass
// has to wait for the next, as that one is still progressing.
void Release(const Character& character, Missions& missions) {
    for (const auto& row : Rows().MissionTable->items) {
        // This points into the list, which may move when something is appended, so it is looked up
        // for each row and not used after the append.
        const ReleasedMission* former = FirstWith(missions, &ReleasedMission::Id, row.ReleaseMissionId);
        if (FirstWith(missions, &ReleasedMission::Id, row.ID) ||
            (row.ReleaseQuestId > 0 && character.Clears.Of(row.ReleaseQuestId) == 0) ||
            (row.ReleaseMissionId > 0 && !(former && IsCleared(*former))))
            continue;
        // It starts as progressing even where its goal is already met; the Advance that follows in
        // MissionsOf marks it as achieved.
        missions.push_back({row.ID,
                            row.ID,
                            {row.SuccessMissionEventId, row.DefaultProgressCount},
                            MissionState::Progressing});
    }
}

// What was done, and the groups for which it comes too early or too late.
struct Doings {
    std::vector<Deed> Deeds;
    Ids ClosedGroups;
};

// Answers whether one of them was achieved.
bool Advance(const Character& character, Missions& missions, const Doings& doings) {
    bool hasAchieved = false;
    for (ReleasedMission& mission : missions) {
        // Passing over the cleared ones also keeps a mission whose reward was taken from becoming
        // achieved, and so receivable, once more.
        if (IsCleared(mission) || Contains(doings.ClosedGroups, RowOfMission(mission).MissionGroupId))
            continue;
        const Goal goal = GoalOf(mission);
        int64_t& progress = mission.EventProgress.Progress;
        const std::optional<int64_t> standing = Standing(character, missions, goal);
        // A goal that is read off the character ignores the deeds and doesn't fall back: from a
        // progress of 3, a standing of 5 brings it to 5, and a standing of 2 leaves it at 3. After
        // is called without deeds there just to keep it within what is necessary.
        progress =
            standing ? goal.After({}, std::max(progress, *standing)) : goal.After(doings.Deeds, progress);
        if (progress < goal.Necessary) continue;
        mission.State = MissionState::Achieved;
        hasAchieved = true;
    }
    return hasAchieved;
}

// The character's missions as they stand after these deeds; new ones last.
Missions MissionsOf(const Character& character, const Doings& doings = {}) {
    // This is a copy; the character changes when a caller assigns the result within a change.
    Missions missions = character.Missions;
    Advance(character, missions, doings);
    // Each achievement may release further missions or count for a MissionClear goal, hence the
    // loop. The deeds are left out here, so that none is counted twice and new missions don't
    // profit from them. It ends because a further round needs a newly achieved mission, and
    // cleared ones are passed over.
    do {
        Release(character, missions);
    } while (Advance(character, missions, {}));
    return missions;
}

// Those whose reward was taken are in no list.
Missions Listed(const Character& character, auto isWanted) {
    Missions missions = MissionsOf(character);
    std::erase_if(missions, [&](const ReleasedMission& it) {
        return it.State == MissionState::RewardReceived || !isWanted(it);
    });
    return missions;
}

// ClearCount includes the missions whose reward was taken, AchievedCount just those whose reward
// is waiting: with two taken and one waiting they are 3 and 1. All missions are worked out anew
// for each call, thus once per group in GroupsOf.
MissionGroup GroupOf(const Menus& menus, const Character& character, int64_t groupId) {
    const Menus::MissionEvent terms = TermsOf(menus, groupId);
    MissionGroup group{.MasterMissionGroupId = groupId,
                       .EventSchedule = terms.ScheduleRecord(),
                       .RewardReceivableEndAt = terms.ReceiptEnd()};
    for (const ReleasedMission& mission : MissionsOf(character)) {
        if (RowOfMission(mission).MissionGroupId != groupId) continue;
        group.ClearCount += IsCleared(mission);
        group.AchievedCount += mission.State == MissionState::Achieved;
    }
    return group;
}

std::vector<MissionGroup> GroupsOf(const Menus& menus, const Character& character, MissionKind kind) {
    std::vector<MissionGroup> groups;
    for (const auto& row : Rows().MissionGroupTable->items) {
        if (row.MissionKind == kind && !row.CloseFlag) groups.push_back(GroupOf(menus, character, row.ID));
    }
    return groups;
}

// 0 where none has come.
int64_t LastResetDate(int64_t groupId) {
    int64_t last = 0;
    for (const auto& row : Rows().MissionResetScheduleTable->items) {
        if (row.MissionGroupId == groupId && HasCome(row.ResetDate)) last = std::max(last, row.ResetDate);
    }
    return last;
}

// They begin anew, but for those whose reward is still to be taken.
void Restart(Character& character, const Ids& groupIds) {
    // Those taken out are released again by UpdateMissions, with their default progress and at the
    // end of the list. One that depends on another mission of its group comes back when that one
    // is cleared again. Goals that are read off the character may be achieved again at once.
    std::erase_if(character.Missions, [&](const ReleasedMission& it) {
        return it.State != MissionState::Achieved && Contains(groupIds, RowOfMission(it).MissionGroupId);
    });
    UpdateMissions(character);
}

// The game asks for this again and again.
void Reset(Hero& hero, const Ids& groupIds, MissionResetResultCode& result) {
    Character& character = hero.Character;
    Ids due = groupIds;
    // A group is due when a reset has come since the one noted for the character. With 100 noted
    // and resets at 100 and 200, it is due from 200 on, and after that not until the next date.
    std::erase_if(due, [&](int64_t id) { return LastResetDate(id) <= character.MissionResets.Of(id); });
    const auto reset = [&] {
        // The date is noted in the same change as the restart; otherwise the next request would
        // throw away the progress made since.
        for (const int64_t id : due) character.MissionResets[id] = LastResetDate(id);
        Restart(character, due);
    };
    // With nothing due there is no write, and the result stays as it was handed in.
    if (!due.empty() && !hero.Change(reset)) result = MissionResetResultCode::Failure;
}

// The game takes any set for a success, and shows the first only.
void ReceiveRewards(Hero& hero, const Ids& asked, MissionRewardReceiveResultCode& result,
                    std::vector<ObtainedItemSet>& sets, CharacterStatus& before, CharacterStatus& after) {
    // It is all or nothing: the states are changed in a copy, and a single mission that can't be
    // received ends the request before anything is saved.
    Character& character = hero.Character;
    Missions missions = MissionsOf(character);
    std::vector<Item> rewards;
    // This is the answer for each early return below.
    result = MissionRewardReceiveResultCode::NotReceivable;
    if (asked.empty()) return;
    for (const int64_t id : asked) {
        ReleasedMission* mission = FirstWith(missions, &ReleasedMission::Id, id);
        if (!mission || mission->State != MissionState::Achieved) return;
        const auto end = TermsOf(hero.Servers.Menus, RowOfMission(*mission).MissionGroupId).ReceiptEnd();
        if (end && Now() >= *end) return;
        // Marking it at once also refuses a request that names the same mission twice, since the
        // second time it is no longer achieved.
        mission->State = MissionState::RewardReceived;
        for (const auto& row : Rows().ExcelMissionRewardTable->items) {
            if (row.MissionId == id) rewards.push_back(ItemOfReward(row));
        }
    }
    // It has to be read before the change, as the rewards may alter the status that the game
    // compares.
    before = StatusOf(character);
    Grants grants(hero);
    const bool isSaved = hero.Change([&] {
        character.Missions = missions;
        grants.Grant(ObtainedReason::MissionReward, rewards);
    });
    result = isSaved ? MissionRewardReceiveResultCode::Success : MissionRewardReceiveResultCode::Failure;
    if (!isSaved) return;
    after = StatusOf(character);
    sets = {grants.SetOf(ObtainedReason::MissionReward)};
    // The grants are copied into the callback, because the local ones are gone by the time the
    // answer has been sent.
    AfterAnswer([&hero, grants] { grants.Tell(hero); });
}

// Of all that is not told this alone is never asked after.
void TellLoginDays(Hero& hero, const Missions& before) {
    auto& family = *hero.Game.Mission;
    for (const ReleasedMission& mission : hero.Character.Missions) {
        // They are matched by Id and not by position, since Restart may have taken missions out of
        // the list.
        const ReleasedMission* former = FirstWith(before, &ReleasedMission::Id, mission.Id);
        if (GoalOf(mission).Kind != QuestEventTriggerKind::TotalLoginDays || !former ||
            ProgressOf(mission) == ProgressOf(*former))
            continue;
        hero.Tell(family.OnMissionEventProgressUpdateNotification, mission.Id, mission.EventProgress);
        if (IsCleared(mission)) hero.Tell(family.OnMissionSucceedNotification, mission.Id);
    }
}

void AnswerLists(Servers& servers) {
    Api& api = servers.Api;
    const Menus& menus = servers.Menus;
    // The game asks for lists when an event has ended, and at each arrival: who plays on past midnight has a
    // new day too.
    const auto renew = [&servers](const Character& character) {
        // The day has to begin before the list is put together, so that the answer shows the new
        // login day and the restarted events.
        if (Hero* hero = servers.Realm.Find(character.Id)) BeginDay(*hero);
    };
    const auto groups = [&menus, renew](MissionKind kind) {
        return [&menus, renew, kind](Character& character, const auto&, auto& answer) {
            renew(character);
            answer.MissionGroups = GroupsOf(menus, character, kind);
        };
    };
    api.Answer<FieldMissionGroupList>(groups(MissionKind::Field));
    api.Answer<EventMissionGroupList>(groups(MissionKind::Event));
    const auto ofGroup = [&menus, renew](Character& character, const auto& asked, auto& answer) {
        renew(character);
        const int64_t id = asked.MissionGroupId;
        answer = {Present(GroupOf(menus, character, id)),
                  Listed(character, [&](const auto& it) { return RowOfMission(it).MissionGroupId == id; })};
    };
    api.Answer<FieldMissionList>(ofGroup);
    api.Answer<EventMissionList>(ofGroup);
    api.Answer<PlayerMissionList>([&menus](Character& character, const auto&, auto& answer) {
        answer.PlayerMissions = Listed(
            character, [](const auto& it) { return RowOfMission(it).MissionKind == MissionKind::Player; });
        // This total includes missions whose reward was taken, which the list above leaves out.
        for (const MissionGroup& group : GroupsOf(menus, character, MissionKind::Player))
            answer.ClearCount += group.ClearCount;
    });
    api.Answer<MissionSearch>([](Character& character, const auto& asked, auto& answer) {
        answer.Missions =
            Listed(character, [&](const auto& it) { return GoalOf(it).Kind == asked.EventTriggerKind; });
    });
}

}

void BeginMissions(Character& character) {
    // Without these dates the first reset request would find past resets still due and restart the
    // missions of a character who has just begun.
    for (const auto& group : Rows().MissionGroupTable->items)
        character.MissionResets[group.ID] = LastResetDate(group.ID);
    UpdateMissions(character);
}

void UpdateMissions(Character& character) { character.Missions = MissionsOf(character); }

void BeginDay(Hero& hero) {
    Character& character = hero.Character;
    // A later one was counted while the clock was wrong.
    if (character.LastLoginDay == Today()) return;
    // A copy, since the change below replaces the list that TellLoginDays compares it with.
    const Missions before = character.Missions;
    // A day that can't be saved keeps nobody out.
    const bool isSaved = hero.Change([&] {
        Ids due;
        for (const Menus::MissionEvent& event : hero.Servers.Menus.MissionEvents) {
            // This reads the last day before it is overwritten below. With day 10 as the last and
            // a round that starts on day 12, the event is due; once day 12 is noted it is no
            // longer.
            if (character.LastLoginDay < DayOf(event.RoundStart())) due.push_back(event.Id);
        }
        character.LastLoginDay = Today();
        ++character.LoginDays;
        // It comes after the day was counted, because it works the missions out again and
        // TotalLoginDays reads that count.
        Restart(character, due);
    });
    // Who is only arriving gets all lists.
    if (isSaved && hero.Area) TellLoginDays(hero, before);
}

std::optional<Missions> MissionsAfter(const Hero& hero, const std::vector<Deed>& deeds) {
    // The servers' own have none.
    if (!hero.GameLink) return std::nullopt;
    Doings doings{deeds, {}};
    for (const Menus::MissionEvent& event : hero.Servers.Menus.MissionEvents) {
        if (!event.IsInSchedule()) doings.ClosedGroups.push_back(event.Id);
    }
    Missions after = MissionsOf(hero.Character, doings);
    // The lists are compared by progress alone. Newly released missions make the second one
    // longer, which counts as a difference too.
    if (std::ranges::equal(hero.Character.Missions, after, {}, ProgressOf, ProgressOf)) return std::nullopt;
    return after;
}

// Compares by position, so the list before must be the start of the one after, as MissionsOf
// leaves it. After a Restart the positions no longer match.
void TellMissions(Hero& hero, const Missions& before) {
    const Missions& after = hero.Character.Missions;
    auto& family = *hero.Game.Mission;
    std::vector<Mission> released;
    Missions releasedAndTold;
    for (size_t i = 0; i < after.size(); ++i) {
        const ReleasedMission& mission = after[i];
        if (i >= before.size()) {
            released.push_back({mission.Id, mission.MasterMissionId});
            if (IsTold(mission)) releasedAndTold.push_back(mission);
        } else if (IsTold(mission) && ProgressOf(mission) != ProgressOf(before[i])) {
            hero.Tell(family.OnMissionEventProgressUpdateNotification, mission.Id, mission.EventProgress);
            // Cleared missions don't advance any further, so one that is cleared and whose
            // progress has just changed was achieved right now.
            if (IsCleared(mission)) hero.Tell(family.OnMissionSucceedNotification, mission.Id);
        }
    }
    // New missions that the game is told about go out with their whole record here, and then all
    // new ones with their ids alone.
    if (!releasedAndTold.empty())
        hero.Tell(family.OnReleasedNewGameServerMissionsNotification, releasedAndTold);
    if (!released.empty()) hero.Tell(family.OnReleasedNewMissionsNotification, released);
}

void TellMissionGroups(Hero& hero) {
    if (!hero.GameLink) return;
    // The character must be in an area already, since the field is taken from it.
    const int32_t ofField = Rows().ExcelFieldTable->FindOrDefault(hero.Area->Row().FieldId).MissionGroupId;
    const Menus& menus = hero.Servers.Menus;
    std::vector<MissionGroup> groups = GroupsOf(menus, hero.Character, MissionKind::Field);
    std::erase_if(groups, [&](const MissionGroup& group) { return group.MasterMissionGroupId != ofField; });
    hero.Tell(hero.Game.Mission->OnMissionGroupListNotification, groups,
              GroupsOf(menus, hero.Character, MissionKind::Event));
}

void AnswerMissions(Servers& servers) {
    AnswerLists(servers);
    servers.Game.Mission->SendMissionRewardReceiveRequest.Serve(ReceiveRewards);
    servers.Game.Mission->SendMissionResetRequest.Serve(Reset);
}

}
