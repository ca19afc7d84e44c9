/*
 * Keeps the record of the player's missions in step with the server and passes it on to the
 * mission screens. Lists come by request or by notice, are written to the store through _news, and
 * are then read back from it for the views. Clears reach it as notices or through searches by
 * trigger; a new clear is announced, its list is loaded again, and a further search looks for
 * missions that count clears. Rewards arrive in two halves, which are paired and sent to the
 * reveal. The store is built in OnFrameworkInitialized and has to exist before the handlers use
 * it.
 */
#include <algorithm>
#include <deque>
#include <map>
#include <set>

#include "data/events/GameEvents.h"
#include "data/masterdata/EventScheduleExtensions.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "features/quest/records/MissionRules.h"
#include "foundation/Chronicle.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "world/area/AreaQueries.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/MissionRecords.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/RewardInvokeSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/mediators/Asking.h"
#include "world/mediators/quests/MissionRecordMediator.h"
#include "world/mediators/quests/MissionViewMediator.h"
#include "world/player/AwaitedAnswer.h"

namespace World {

namespace {

using Foundation::EventBus::Post, Types::MissionKind, Types::MissionState;
using Trigger = Types::QuestEventTriggerKind;
using Store = IMissionRecordComponent;
using Server = MissionRecordMediator;
using View = MissionViewMediator;
using MissionGroups = std::vector<Types::MissionGroup>;
using Released = Store::Released;
using Passives = std::vector<Types::DisplayAvatarPassive>;
// Called with whether it has come.
using Loaded = Delegate<void(bool)>;

constexpr double PauseBetweenNewMissions = 1;

// Missions of fields and of events stand in groups and are kept alike. This is one of the two.
struct Grouped {
    // The references bind the requests and notices of one kind, so that the code below is written
    // once for both. GroupsIn, GroupIn and MissionsIn make the same choice for the store.
    const MissionKind Kind;
    decltype(Server::RequestFieldMissionGroupList)& RequestGroupList;
    decltype(Server::RequestFieldMissionList)& RequestList;
    decltype(View::NotifyRefreshFieldMissionGroupView)& NotifyRefreshGroupView;
    decltype(View::NotifyRefreshFieldMissionItemView)& NotifyRefreshItemView;
    decltype(View::NotifyUpdateFieldMissionItemView)& NotifyUpdateItemView;
    decltype(View::NotifyShowFieldMissionView)& NotifyShowView;

    // -1 stands for no group chosen yet; ShowCurrent and ShowChange test for it.
    int32_t CurrentGroupId = -1;
    bool AreGroupsCached = false;
    // The groups whose lists have been loaded. A failed load takes its group out again, so that
    // the next request asks the server.
    std::set<int32_t> CachedLists{};
    // Who waits for a list that has been asked for, by its group.
    std::map<int32_t, std::vector<Loaded>> Waiting{};

    bool IsField() const { return Kind == MissionKind::Field; }
    MissionGroupRecordList GroupsIn(const Store& store) const {
        return IsField() ? store.GetFieldMissionGroups() : store.GetEventMissionGroups();
    }
    Store::Group GroupIn(const Store& store, int32_t id) const {
        return IsField() ? store.GetFieldMissionGroup(id) : store.GetEventMissionGroup(id);
    }
    MissionRecordList MissionsIn(const Store& store, int32_t id) const {
        return IsField() ? store.GetFieldMissions(id) : store.GetEventMissions(id);
    }
};

// The player's missions: it loads them for their list, follows their progress and receives their rewards. The
// servers count the clears: after each the list is asked for anew.
class MissionRecordEngine : public Engine,
                            public Steps<QuestProgressInfo, TeleportInformation, CharacterStatusUpdateInfo,
                                         CharacterJobLevelUpInfo> {
    using Self = MissionRecordEngine;

  public:
    using Engine::Engine;

    void RegisterMediators() override {
        // The two calls differ only in what they bind; the handlers themselves are made in Serve.
        Serve(_field, _server.NotifyFieldMissionList, _view.RequestFieldMissionGroupRecords,
              _view.RequestFieldMissionRecords, _view.NotifyFieldMissionGroupId,
              _view.GetFieldMissionGroupId);
        Serve(_event, _server.NotifyEventMissionList, _view.RequestEventMissionGroupRecords,
              _view.RequestEventMissionRecords, _view.NotifyEventMissionGroupId,
              _view.GetEventMissionGroupId);
        _view.GetMissionKind = [this] { return _currentMissionKind; };
        _view.RequestPlayerMissionRecords = Bind<&Self::OnReceivePlayerMissionRecordsRequest>(this);
        _view.RequestMissionRewardReceiveRecords =
            Bind<&Self::OnReceiveMissionRewardReceiveRecordsRequest>(this);

        _server.NotifyMissionGroupList +=
            [this](const MissionGroups& ofFields, const MissionGroups& ofEvents) {
                // The page turns as the player arrives, and not when the lists come: by then he may be
                // reading.
                Choose(_field, ofFields);
                // Events are chosen second, so if the player arrives where both lists have groups,
                // the current kind is that of events.
                Choose(_event, ofEvents);
                for (const Grouped* kind : {&_field, &_event}) ShowCurrent(*kind);
                // The lists are passed by value into the routine, as it goes on after this notice
                // has returned.
                StartTask(LoadListedGroups(ofFields, ofEvents));
            };
        _server.NotifyMissionEventProgress += Bind<&Self::OnReceiveMissionEventProgressNotify>(this);
        _server.NotifyMissionSucceed += Bind<&Self::OnReceiveMissionSucceedNotify>(this);
        _server.NotifyReleasedNewMissions += Bind<&Self::OnReceiveReleasedNewMissionsNotify>(this);
        _server.NotifyNewMissions +=
            [this](const std::vector<Types::Mission>& missions) { StartTask(CheckNewMissions(missions)); };
        _server.NotifyMissionInfoUpdate += Bind<&Self::OnReceiveMissionInfoUpdateNotify>(this);
        _server.NotifyMissionRewardObtainItem += Bind<&Self::OnReceiveMissionRewardObtainItemNotify>(this);
    }

    void OnFrameworkInitialized() override { _missionRecordNode = _factory.Build(); }

    // An event that goes on in rounds has all of its missions again.
    void Update() override {
        // The ends come from the schedules that LoadGroups has put into _nextEnd. When one has
        // passed, the groups are loaded again, and with them the event lists that were loaded
        // before; lists that nobody has opened are left alone.
        if (!_nextEnd.HasPassed()) return;
        RefreshGroups();
        // The ids are copied, because loading changes CachedLists while the routine walks through
        // them.
        StartTask(WaitRequestsMissionList({_event.CachedLists.begin(), _event.CachedLists.end()}));
    }

    void Step(TeleportInformation&, int) override {
        if (!IsInTown(nodesDB)) return;
        _currentMissionKind = MissionKind::Player;
        _view.NotifyShowPlayerMissionView.Raise();
    }

    // A quest has been won or lost.
    void Step(QuestProgressInfo&, int) override {
        // With resets due, the server is asked for these first, and the search for cleared
        // missions waits for the answer. It is made even if the reset fails; the lists are loaded
        // again only after one that went through.
        const std::vector<int64_t> due = Data::Master().MissionResetScheduleTable->TryFindMissionResetNow();
        if (due.empty()) return CheckQuestMissions();
        const auto reset = [this, due] {
            CheckQuestMissions();
            StartTask(WaitRequestsMissionList(due));
        };
        AskServer(*this, _server.RequestMissionReset, reset, [this](int64_t) { CheckQuestMissions(); }, due);
    }

    void Step(CharacterStatusUpdateInfo& status, int) override {
        // Only a new highest value can clear a mission of this kind. Powers of 500, 480 and 510 in
        // turn lead to a search at 500 and at 510.
        if (status.After.OverallPower <= _beforeOverallPower) return;
        _beforeOverallPower = status.After.OverallPower;
        CheckTriggerMissions(Trigger::OverallPower);
    }

    // The server is asked only where a mission can have been cleared.
    void Step(CharacterJobLevelUpInfo& rise, int) override {
        bool hasMissions = false;
        for (const auto& event : Data::Master().ExcelMissionEventTable->items) {
            if (event.TriggerKind != Trigger::JobLevel || event.TargetId != rise.MasterJobId) continue;
            // The old level is left out and the new one counts: a rise from 9 to 12 passes a goal
            // of 10 or 12, but not one of 9 or 15. One goal passed is enough for the search, which
            // brings the progress of the rest.
            if (rise.FromLevel < event.NecessaryProgress && event.NecessaryProgress <= rise.ToLevel)
                return CheckTriggerMissions(Trigger::JobLevel);
            hasMissions = true;
        }
        // There are missions for this job but none has reached its goal, so their progress is
        // raised in the store without asking the server. If no mission looks at this job, there is
        // nothing to do.
        if (!hasMissions) return;
        std::vector<int64_t> ids;
        for (const Store::Mission& mission : Records().GetPlayerMissions()) ids.push_back(mission->Id);
        ShowChange(ids, [this, job = rise.MasterJobId, level = rise.ToLevel] {
            _news.Tell([=, this] { Records().JobLevelUp(job, level); });
        });
    }

  private:
    Store& Records() const { return *_missionRecordNode->MissionRecord; }
    Grouped& GroupedOf(MissionKind kind) { return kind == MissionKind::Field ? _field : _event; }

    // Fits the two arguments of a failed answer to the single false that the loads report.
    static MissionListFailedResponse Failed(Loaded done) {
        return [done](Network::ResponseResult, Network::MissionSearch::Error) { done(false); };
    }

    void LoadGroups(Grouped& kind, Loaded then) {
        // The assignment both keeps the result and passes it on. A failed reload thus clears the
        // flag too, and the next request for groups goes to the server.
        const Loaded done =
            WhileAlive(*this, [&kind, then](bool isLoaded) { then(kind.AreGroupsCached = isLoaded); });
        // The mark from Ask is taken as this lambda is made, before the request goes out, and is
        // handed back with the answer. The other loads and the search do the same, so that _news
        // knows when the question was put.
        const auto loaded = [this, &kind, done, asked = _news.Ask()](const MissionGroups& groups) {
            _news.Answer(asked, [=, this, &kind] {
                if (kind.IsField()) {
                    Records().RefreshFieldMissionGroups(groups);
                } else {
                    Records().RefreshEventMissionGroups(groups);
                }
            });
            for (const Types::MissionGroup& group : groups) _nextEnd.Add(group.EventSchedule);
            // Comes after the store has been written, as the callers read the groups from there.
            done(true);
        };
        // A request that returns false is reported as failed here, so that nobody is left waiting.
        if (!kind.RequestGroupList(PlayerId(), WhileAlive(*this, loaded), Failed(done))) done(false);
    }

    void Keep(Grouped& kind, const Types::MissionGroup& group, const Released& missions) {
        if (kind.IsField()) {
            Records().RefreshFieldMissions(group, missions);
        } else {
            Records().RefreshEventMissions(group, missions);
        }
    }

    // Once a list is there; what was cleared before it first came is long past.
    void NoteListed(Grouped& kind, int32_t groupId) {
        const bool isFirst = kind.CachedLists.insert(groupId).second;
        NoteClears(kind.MissionsIn(Records(), groupId), isFirst);
    }
    // For a first list, clears are marked as known without being announced. For a later one, only
    // missions that are not cleared are passed on, which wipes their old marks; a clear not yet
    // known stays unmarked, so that ShowChange can still announce it.
    void NoteClears(const MissionRecordList& missions, bool areOld) {
        for (const Store::Mission& mission : missions)
            if (areOld || mission->State != MissionState::Achieved) IsNewClear(*mission);
    }
    // Said once for each clear. After a reset a mission can be cleared again.
    bool IsNewClear(const MissionRecord& mission) {
        if (mission.State == MissionState::Achieved) return _knownClears.insert(mission.Id).second;
        _knownClears.erase(mission.Id);
        return false;
    }

    void LoadMissions(Grouped& kind, int32_t groupId, Loaded then) {
        const Loaded done = WhileAlive(*this, [&kind, groupId, then](bool isLoaded) {
            if (!isLoaded) kind.CachedLists.erase(groupId);
            then(isLoaded);
        });
        const auto loaded = [this, &kind, groupId, done, asked = _news.Ask()](
                                const Released& missions, const std::optional<Types::MissionGroup>& group) {
            if (group) {
                _news.Answer(asked, [=, this, &kind] { Keep(kind, *group, missions); });
                NoteListed(kind, groupId);
            }
            // An answer without a group counts as failed: nothing is stored, and the group is no
            // longer held as cached.
            done(group.has_value());
        };
        if (!kind.RequestList(PlayerId(), groupId, WhileAlive(*this, loaded), Failed(done))) done(false);
    }

    // The outcome is not passed on, so in a row of loads a failed one does not keep the next from
    // being tried.
    Routine<> LoadMissionsAndWait(Grouped* kind, int32_t groupId) {
        Reply<bool> loaded;
        LoadMissions(*kind, groupId, loaded.Callback());
        co_await loaded;
    }

    void LoadPlayerMissions(Loaded then) {
        const Loaded done =
            WhileAlive(*this, [this, then](bool isLoaded) { then(_cachedPlayerMissionRecord = isLoaded); });
        const auto loaded = [this, done, asked = _news.Ask()](const Released& missions, int32_t clearCount) {
            _news.Answer(asked, [=, this] { Records().RefreshPlayerMissions(missions, clearCount); });
            // Has to come before done, which sets the flag: the flag still tells here whether this
            // is the first list.
            NoteClears(Records().GetPlayerMissions(), !_cachedPlayerMissionRecord);
            done(true);
        };
        if (!_server.RequestPlayerMissionList(PlayerId(), WhileAlive(*this, loaded), Failed(done)))
            done(false);
    }

    void RefreshGroups() {
        for (Grouped* kind : {&_field, &_event}) {
            LoadGroups(*kind, [this, kind](bool isLoaded) {
                if (isLoaded) kind->NotifyRefreshGroupView.Raise(kind->GroupsIn(Records()));
            });
        }
    }

    void RefreshPlayerMissions() {
        LoadPlayerMissions([this](bool isLoaded) {
            if (isLoaded) RefreshPlayerView();
        });
    }

    // Empties the store and drops the marks that it is filled, so that the next requests go to the
    // server. The chosen groups and the known clears stay.
    void Forget() {
        Records().Clear();
        for (Grouped* kind : {&_field, &_event}) {
            kind->AreGroupsCached = false;
            kind->CachedLists.clear();
        }
        _cachedPlayerMissionRecord = false;
    }

    Routine<> LoadListedGroups(MissionGroups ofFields, MissionGroups ofEvents) {
        const std::vector<int64_t> due = Data::Master().MissionResetScheduleTable->TryFindMissionResetNow();
        // A due reset goes first, so that the lists asked for below are those after it. Its
        // outcome is not looked at: the lists are loaded even if it failed or took too long.
        if (!due.empty()) {
            auto reset = Ask(_server.RequestMissionReset, due);
            co_await EndsInTime(reset);
        }
        for (const Types::MissionGroup& group : ofFields)
            co_await LoadMissionsAndWait(&_field, int32_t(group.MasterMissionGroupId));
        for (const Types::MissionGroup& group : ofEvents)
            co_await LoadMissionsAndWait(&_event, int32_t(group.MasterMissionGroupId));
        // The views are refreshed once, after the last list, and not between the loads.
        for (Grouped* kind : {&_field, &_event}) RefreshViews(*kind);
        RefreshPlayerMissions();
    }

    void Choose(Grouped& kind, const MissionGroups& groups) {
        // An empty list leaves the current kind as it was.
        if (!groups.empty()) _currentMissionKind = kind.Kind;
        std::vector<const Data::MissionGroupTable::MissionGroup*> rows;
        for (const Types::MissionGroup& group : groups) {
            const int32_t id = int32_t(group.MasterMissionGroupId);
            // A group that the local master data does not know is logged and passed over; the
            // others can still be chosen.
            if (const auto* row = Data::Master().MissionGroupTable->Find(id)) {
                rows.push_back(row);
            } else {
                Log::Error(Format("MissionGroupのテーブルから ID : {0} 手元のデータが古いようです", id));
            }
        }
        // If none of the rows is chosen, the group from before stays the current one.
        if (const auto* chosen = OpenMissionGroupSetting(rows)) kind.CurrentGroupId = chosen->ID;
    }

    // After these groups have begun anew. What is stored stays until then, or the search that runs beside
    // this would take every clear whose reward still waits for a new one.
    Routine<> WaitRequestsMissionList(std::vector<int64_t> missionGroupIds) {
        for (const int64_t id : missionGroupIds) {
            const auto* const row = Data::Master().MissionGroupTable->Find(int32_t(id));
            // The row tells which of the two kinds the group belongs to. Groups of player missions
            // are passed over, as those missions come in one list, loaded at the end.
            if (row && row->MissionKind != MissionKind::Player)
                co_await LoadMissionsAndWait(&GroupedOf(row->MissionKind), row->ID);
        }
        RefreshViews(_field);
        RefreshViews(_event);
        RefreshPlayerMissions();
    }

    void OnReceiveMissionInfoUpdateNotify(Types::MissionInfoUpdateReason reason) {
        // Only this reason throws everything away and loads it anew; other reasons change nothing
        // here.
        if (reason != Types::MissionInfoUpdateReason::DebugCommand) return;
        Forget();
        RefreshGroups();
        for (Grouped* kind : {&_field, &_event}) {
            LoadMissions(*kind, kind->CurrentGroupId, [this, kind](bool isLoaded) {
                if (isLoaded) RefreshViews(*kind);
            });
        }
        RefreshPlayerMissions();
    }

    void Serve(Grouped& kind, decltype(Server::NotifyFieldMissionList)& listed,
               decltype(View::RequestFieldMissionGroupRecords)& groups,
               decltype(View::RequestFieldMissionRecords)& missions, Request<void(int32_t)>& setCurrent,
               Request<int32_t()>& getCurrent) {
        // A list that the server sends unasked also makes its group the current one. The store
        // comes first, then the marks for clears, then the views, since the later steps read what
        // the earlier have written.
        listed += [this, &kind](const std::optional<Types::MissionGroup>& group, const Released& list) {
            if (!group) return;
            kind.CurrentGroupId = int32_t(group->MasterMissionGroupId);
            _currentMissionKind = kind.Kind;
            _news.Tell([=, this, &kind] { Keep(kind, *group, list); });
            NoteListed(kind, kind.CurrentGroupId);
            RefreshViews(kind);
            ShowCurrent(kind);
            if (kind.IsField()) RefreshPlayerMissions();
        };
        groups = [this, &kind](MissionGroupRecordsResponse success, FailedResponse failed) {
            const Loaded answer = [=, this, &kind](bool isLoaded) {
                if (isLoaded) {
                    success(kind.GroupsIn(Records()));
                } else {
                    failed(-1);
                }
            };
            // Groups that are there are answered before this call returns; otherwise the answer
            // comes with the load, and a failure is given as -1.
            if (kind.AreGroupsCached) {
                answer(true);
            } else {
                LoadGroups(kind, answer);
            }
        };
        missions = [this, &kind](int32_t id, MissionRecordsResponse success, FailedResponse failed) {
            const Loaded answer = [=, this, &kind](bool isLoaded) {
                if (isLoaded) {
                    success(kind.MissionsIn(Records(), id), kind.GroupIn(Records(), id));
                } else {
                    failed(-1);
                }
            };
            // An entry of a std::map keeps its place when others are added, so AllOf can hold this
            // reference until the answer comes.
            std::vector<Loaded>& waiting = kind.Waiting[id];
            // While others wait, even a cached list is not handed out: a newer one is on its way,
            // and the request joins them.
            if (waiting.empty() && kind.CachedLists.contains(id)) return answer(true);
            if (Join(waiting, answer)) LoadMissions(kind, id, AllOf(waiting));
        };
        setCurrent = [&kind](int32_t id) { kind.CurrentGroupId = id; };
        getCurrent = [&kind] { return kind.CurrentGroupId; };
    }

    // Those who want the same list share one question. True for the first, who asks it.
    static bool Join(std::vector<Loaded>& waiting, Loaded answer) {
        waiting.push_back(std::move(answer));
        return waiting.size() == 1;
    }
    static Loaded AllOf(std::vector<Loaded>& waiting) {
        return [&waiting](bool isLoaded) {
            // The list is emptied before anyone is answered. Whoever asks again from within the
            // answer is then first in a new list and starts a new question, and the loop is not
            // disturbed.
            for (const Loaded& answer : std::exchange(waiting, {})) answer(isLoaded);
        };
    }

    void OnReceivePlayerMissionRecordsRequest(bool useCache, PlayerMissionRecordsResponse success,
                                              FailedResponse failed) {
        const Loaded answer = [=, this](bool isLoaded) {
            if (!isLoaded) return failed(-1);
            success(Records().GetPlayerMissions(), Records().GetPlayerMissionAcheivementRate(),
                    Records().CanPlayerMissionRewardReceive());
        };
        // Without useCache the server is asked even if the list is there. A question already under
        // way is shared in both cases, so three requests in a row lead to one load and three
        // answers.
        if (_waitingForPlayerMissions.empty() && useCache && _cachedPlayerMissionRecord) return answer(true);
        if (Join(_waitingForPlayerMissions, answer)) LoadPlayerMissions(AllOf(_waitingForPlayerMissions));
    }

    void RefreshViews(Grouped& kind) {
        const MissionGroupRecordList groups = kind.GroupsIn(Records());
        // None that have come are not none.
        if (kind.AreGroupsCached || !groups.empty()) kind.NotifyRefreshGroupView.Raise(groups);
        kind.NotifyRefreshItemView.Raise(kind.MissionsIn(Records(), kind.CurrentGroupId),
                                         kind.GroupIn(Records(), kind.CurrentGroupId));
    }

    static void ShowCurrent(const Grouped& kind) {
        if (kind.CurrentGroupId >= 0) kind.NotifyShowView.Raise(kind.CurrentGroupId);
    }

    void RefreshPlayerView() {
        // What a search has found is not all that he has.
        if (!_cachedPlayerMissionRecord) return;
        _view.NotifyRefreshPlayerMissionItemView.Raise(Records().GetPlayerMissions(),
                                                       Records().GetPlayerMissionAcheivementRate(),
                                                       Records().CanPlayerMissionRewardReceive());
    }

    void NotificationUpdateMissionView(const Store::Mission& mission) {
        if (mission->MissionKind == MissionKind::Player) {
            return _view.NotifyUpdatePlayerMissionItemView.Raise(mission,
                                                                 Records().GetPlayerMissionAcheivementRate(),
                                                                 Records().CanPlayerMissionRewardReceive());
        }
        Grouped& kind = GroupedOf(mission->MissionKind);
        if (mission->State == MissionState::Achieved) {
            // Has to come before both notices, as the group and the item view are given what the
            // store holds after it.
            Records().SucceedMission(mission->Id);
            kind.NotifyRefreshGroupView.Raise(kind.GroupsIn(Records()));
        }
        kind.NotifyUpdateItemView.Raise(mission, kind.GroupIn(Records(), mission->MasterMissionGroupId));
    }

    static void NotificationUpdateMission(const MissionRecord& mission) {
        Post(Tovanel::Events::MissionProgressUpdateEvent{mission.MasterMissionId, mission.Progress,
                                                         mission.NecessaryProgress});
    }

    void NotificationSucceed(const Store::Mission& mission) {
        // A mission in another state brings no clear event, but its view is updated all the same.
        if (mission->State == MissionState::Achieved)
            Post(Tovanel::Events::MissionClearEvent{mission->MasterMissionId});
        NotificationUpdateMissionView(mission);
    }

    void OnReceiveMissionEventProgressNotify(int64_t missionId, const Types::MissionEventProgress& event) {
        _news.Tell([=, this, progress = int32_t(event.Progress)] {
            Records().UpdateMissionEventProgress(missionId, progress);
        });
        const auto mission = Find(missionId);
        // A mission that is not in the store has no item to update, so the groups are loaded again
        // instead.
        if (!mission) return RefreshGroups();
        NotificationUpdateMissionView(mission);
        const bool isCounted =
            mission->TriggetKind == Trigger::KillCreature || mission->TriggetKind == Trigger::ObtainedItem;
        // For counted missions the last step is left to the clear event: with a goal of 5,
        // progress 4 is posted and 5 is not. With a goal of 1 the first step is also the last, and
        // progress 1 is still posted.
        if (isCounted ? mission->Progress == 1 || mission->Progress < mission->NecessaryProgress
                      : mission->IsProgress)
            NotificationUpdateMission(*mission);
    }

    void OnReceiveMissionSucceedNotify(int64_t missionId) {
        _news.Tell([=, this] { Records().SucceedMission(missionId); });
        if (const auto mission = Find(missionId)) {
            // Only the mark matters here, not the result: a search that later finds the same clear
            // does not announce it again.
            IsNewClear(*mission);
            NotificationSucceed(mission);
            Recount(*mission);
        } else {
            RefreshGroups();
        }
        // This clear may be what another mission counts, so the search is made even if the mission
        // was not found.
        CheckTriggerMissions(Trigger::MissionClear);
    }

    void CheckQuestMissions() {
        using enum Types::QuestEventTriggerKind;
        // A finished quest can touch missions of these five kinds, and a search covers one kind,
        // so five are sent.
        for (const Trigger kind : {QuestClear, QuestFirstClear, ReachScenarioProgress,
                                   QuestFirstClearFromRelease, QuestClearFromRelease})
            CheckTriggerMissions(kind);
    }

    void CheckTriggerMissions(Trigger kind) {
        const auto found = [this, asked = _news.Ask()](const Released& missions) {
            std::vector<int64_t> ids;
            for (const Types::ReleasedMission& mission : missions) ids.push_back(mission.Id);
            // The store is changed inside ShowChange, which needs to see the missions both before
            // and after.
            ShowChange(ids, [=, this] {
                _news.Answer(asked, [=, this] { Records().AddOrUpdateMissions(missions); });
            });
        };
        _server.RequestMissionSearch(PlayerId(), kind, WhileAlive(*this, found), Failed([](bool) {
                                         Log::Error("プレイヤーミッションの取得に失敗しました。");
                                     }));
    }

    // Gives null if the store does not hold the mission; the callers take that as a sign that
    // their lists are behind.
    Store::Mission Find(int64_t missionId) const {
        const MissionRecordList found = Records().GetMissions({missionId});
        return found.empty() ? nullptr : found.front();
    }

    // Loads the list in which the mission stands, as the server keeps the count of clears. For
    // field and event missions this is the list of their own group, which need not be the one on
    // view.
    void Recount(const MissionRecord& mission) {
        if (mission.MissionKind == MissionKind::Player) return RefreshPlayerMissions();
        Grouped& kind = GroupedOf(mission.MissionKind);
        LoadMissions(kind, mission.MasterMissionGroupId, [this, &kind](bool isLoaded) {
            if (isLoaded) RefreshViews(kind);
        });
    }

    // What a search finds in a list that was never loaded may be long past.
    bool IsKnown(const MissionRecord& mission) {
        return mission.MissionKind == MissionKind::Player
                   ? _cachedPlayerMissionRecord
                   : GroupedOf(mission.MissionKind).CachedLists.contains(mission.MasterMissionGroupId);
    }

    // Tells the screens what a change has brought for these missions. Each clear counts once, so the search
    // for what it has cleared comes to an end.
    void ShowChange(const std::vector<int64_t>& missionIds, const std::function<void()>& change) {
        // Kept as numbers, so that the change cannot alter them. A mission that was not in the
        // store before has no entry and counts as 0: from 3 to 5 is progress, and so is a new one
        // that comes in at 2.
        std::map<int64_t, int32_t> progress;
        for (const Store::Mission& mission : Records().GetMissions(missionIds))
            progress[mission->Id] = mission->Progress;
        change();
        bool hasSucceeded = false;
        std::set<MissionKind> kinds;
        for (const Store::Mission& mission : Records().GetMissions(missionIds)) {
            // Noted before the test below, so the views are refreshed even for missions that are
            // not announced.
            kinds.insert(mission->MissionKind);
            if (!IsKnown(*mission)) continue;
            if (IsNewClear(*mission)) {
                NotificationSucceed(mission);
                Recount(*mission);
                hasSucceeded = true;
            } else if (mission->State == MissionState::Progressing &&
                       progress[mission->Id] < mission->Progress) {
                NotificationUpdateMission(*mission);
            }
        }
        for (const MissionKind kind : kinds) {
            if (kind == MissionKind::Player) {
                RefreshPlayerView();
            } else if (GroupedOf(kind).CurrentGroupId >= 0) {
                RefreshViews(GroupedOf(kind));
            }
        }
        // Asked once for the whole batch, however many were cleared. The answer comes back through
        // here, and a round without a new clear asks no further.
        if (hasSucceeded) CheckTriggerMissions(Trigger::MissionClear);
    }

    void OnReceiveReleasedNewMissionsNotify(const Released& missions) {
        Foundation::OrderedMap<MissionKind, MissionRecordList> added;
        std::vector<int64_t> ids;
        // Has to be looked up before the missions are added, or none would count as new. If 4 and
        // 5 arrive and 4 is in the store, only 5 is told to the views as added.
        for (const Types::ReleasedMission& mission : missions)
            if (!Find(mission.Id)) ids.push_back(mission.Id);
        _news.Tell([=, this] { Records().AddMissions(missions); });
        for (const Store::Mission& mission : Records().GetMissions(ids))
            added[mission->MissionKind].push_back(mission);
        for (const auto& [kind, list] : added) {
            if (kind == MissionKind::Field) _view.NotifyAddFieldMissionItemView.Raise(list);
            if (kind == MissionKind::Player) _view.NotifyAddPlayerMissionItemView.Raise(list);
            if (kind == MissionKind::Event) _view.NotifyAddEventMissionItemView.Raise(list);
        }
    }

    Routine<> CheckNewMissions(std::vector<Types::Mission> missions) {
        // Rewards on show come first; the count falls as their OnHide is called.
        co_await Until([this] { return _rewardsShowing == 0; });
        for (const Types::Mission& mission : missions) {
            const int32_t id = int32_t(mission.MasterMissionId);
            if (Data::Master().MissionTable->Contains(id)) {
                co_await Seconds(PauseBetweenNewMissions);
            } else {
                Log::Error(Format("ミッションデータ<{0}>が見つかりません。Mission.xlsxを確認してください。",
                                  Data::MasterIdUtility::MasterIdToString(id)));
            }
        }
    }

    void OnReceiveMissionRewardReceiveRecordsRequest(const std::vector<int64_t>& missionIds,
                                                     MissionRewardReceiveRecordsResponse success,
                                                     FailedResponse failed) {
        using Bonus = Types::CollectionBonus;
        const auto received = [=, this](const Types::ObtainedItemSet&, int64_t powerBefore,
                                        int64_t powerAfter, const Bonus& before, const Bonus& after) {
            // The missions are looked up before the store is told that their rewards were
            // received, and it is this list that the caller gets.
            const MissionRecordList missions = Records().GetMissions(missionIds);
            _news.Tell([=, this] { Records().RewardReceive(missionIds); });
            success(missions);
            // The answer brings the powers and bonuses only. The items in it are not used, as they
            // come with a notice of their own, and the reward waits here for them.
            RewardShowInfo& reward = _receivedRewards.emplace_back();
            reward.BeforeOverallPower = powerBefore;
            reward.AfterOverallPower = powerAfter;
            reward.BeforeCollectionStatus = before;
            reward.AfterCollectionStatus = after;
            ShowNextReward();
        };
        if (!_server.RequestMissionRewardReceive(missionIds, WhileAlive(*this, received), failed)) failed(-1);
    }

    void OnReceiveMissionRewardObtainItemNotify(const Types::ObtainedItemSet& items,
                                                const Passives& passives) {
        _view.NotifyReceivedObtainedItemView.Raise(items);
        _obtainedItems.emplace_back(items, passives);
        ShowNextReward();
    }

    // The items of a reward are told before or after its answer: the two are paired in their order.
    void ShowNextReward() {
        // One half alone is not shown; whichever comes second calls this again. Answers A and B
        // with items a and b become A with a and B with b, in whatever order the halves arrive
        // between them.
        if (_receivedRewards.empty() || _obtainedItems.empty()) return;
        RewardShowInfo reward = std::move(_receivedRewards.front());
        std::tie(reward.ObtainedItemSet, reward.DisplayAvatarPassiveList) = std::move(_obtainedItems.front());
        _receivedRewards.pop_front();
        _obtainedItems.pop_front();
        _view.NotifyReceivedObtainedItemView.Raise(reward.ObtainedItemSet);
        // Counted before the reward is sent on, because OnHide may be called without a reveal ever
        // being shown, and the count must not fall before it has risen.
        ++_rewardsShowing;
        reward.OnHide = WhileAlive(*this, [this] { --_rewardsShowing; });
        _rewardInvokeSequencer.Next(this, reward);
    }

    Server& _server = Get<Server>();
    View& _view = Get<View>();
    MissionRecordFactory& _factory = Get<MissionRecordFactory>();
    RewardInvokeSequencer& _rewardInvokeSequencer = Get<RewardInvokeSequencer>();

    // Changes of the store that come from the server pass through here: Tell for news that came
    // unasked, Ask and Answer for the two ends of a request.
    Foundation::Chronicle _news;
    Ref<MissionRecordNode> _missionRecordNode;
    // Binds references to members of _server and _view, so it has to be declared after them:
    // members are initialised in the order of their declaration.
    Grouped _field{MissionKind::Field,
                   _server.RequestFieldMissionGroupList,
                   _server.RequestFieldMissionList,
                   _view.NotifyRefreshFieldMissionGroupView,
                   _view.NotifyRefreshFieldMissionItemView,
                   _view.NotifyUpdateFieldMissionItemView,
                   _view.NotifyShowFieldMissionView};
    Grouped _event{MissionKind::Event,
                   _server.RequestEventMissionGroupList,
                   _server.RequestEventMissionList,
                   _view.NotifyRefreshEventMissionGroupView,
                   _view.NotifyRefreshEventMissionItemView,
                   _view.NotifyUpdateEventMissionItemView,
                   _view.NotifyShowEventMissionView};
    Data::EventScheduleExtensions::NextEnd _nextEnd;
    // Set only by a load of the full list. Missions that a search has put into the store do not
    // count, and until then RefreshPlayerView and IsKnown hold back.
    bool _cachedPlayerMissionRecord = false;
    std::vector<Loaded> _waitingForPlayerMissions;
    // That the player has been told of, or that are older than his list.
    std::set<int64_t> _knownClears;
    // The one that the list opens on.
    MissionKind _currentMissionKind = MissionKind::Player;
    // The highest so far.
    int64_t _beforeOverallPower = 0;
    // The two halves of rewards that have not met yet; ShowNextReward takes from the front of both
    // at once.
    std::deque<RewardShowInfo> _receivedRewards;
    std::deque<std::pair<Types::ObtainedItemSet, Passives>> _obtainedItems;
    int32_t _rewardsShowing = 0;
};

ENGINE(MissionRecordEngine);

}

}
