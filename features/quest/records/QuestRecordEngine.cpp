/*
 * Keeps the clear counts of quests and the summaries of their groups as the servers tell them, and
 * answers the map, the board and their windows. When a quest begins, its known count tells whether
 * it is a repeat. Its success queues a win and fetches the map again, and the merged answer
 * decides whether that win was a first clear. Summaries are kept by category and decide the badge
 * on the quest button. Warps and teleports switch a flag that blocks giving up and advancing.
 */
#include <algorithm>
#include <map>

#include "app/session/ReviewGuidance.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/masterdata/ScheduleUtility.h"
#include "data/savedata/QuestSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "features/quest/board/QuestBoardSchedules.h"
#include "foundation/Chronicle.h"
#include "foundation/EventBus.h"
#include "foundation/collections/OrderedMap.h"
#include "network/GameTime.h"
#include "network/ServerTime.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/sequencers/QuestBoardSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/WarpSequencer.h"
#include "world/mediators/quests/QuestGroupSummaryMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/quests/QuestRecordMediator.h"

namespace World {

namespace {

namespace QuestBoardSchedules = Tovanel::UI::QuestBoardSchedules;
using Data::QuestSaveData, Network::ResponseResult, Types::QuestGroupCategory, Types::QuestGroupSummary;
using QuestGroups = std::vector<Types::QuestGroup>;
using Summaries = std::vector<QuestGroupSummary>;

// The categories whose groups can light the badge on the quest button, in the order in which they
// are asked for.
constexpr QuestGroupCategory OnTheBoard[] = {QuestGroupCategory::Scenario, QuestGroupCategory::Hunter,
                                             QuestGroupCategory::Special};

// Null when there is no save data to be had, so callers check it before use.
QuestSaveData* Saved() { return Data::SaveDataManager::Get().TryGet<QuestSaveData>(); }

// Logs a missing row and hands the null on, so the caller still has to stop by itself.
template <class Row>
const Row* Needed(const Row* row, const char* what, int32_t id) {
    if (!row) Log::Error(Format("Error : Don't Found {0}<{1}>", what, id));
    return row;
}

// Goes from the quest's row to its group's row. Null, after a log entry, when either is missing.
const Data::ExcelQuestGroupTable::QuestGroup* GroupOfQuest(int32_t masterQuestId) {
    const auto* quest =
        Needed(Data::Master().QuestTable->Find(masterQuestId), "questData from masterQuestId", masterQuestId);
    if (!quest) return nullptr;
    return Needed(Data::Master().ExcelQuestGroupTable->Find(quest->QuestGroupId),
                  "questGroupData from questData.QuestGroupId", quest->QuestGroupId);
}

// Whether its random quest has been drawn on a later day than the player last looked at the group.
bool IsDrawnAnew(int32_t groupId, const QuestSaveData& saved) {
    // Groups without a row in RandomQuestTable drop out here, before their access time is read.
    return Data::Master().RandomQuestTable->Contains(groupId) &&
           QuestBoardSchedules::IsNextLotTime(
               Data::ScheduleUtility::TickTimeToDateTime(saved.GetBeforeAccessTime(groupId)),
               App::GameTime::Get(true)->DateTimeJst(), QuestBoardSchedules::LotteryTimes(groupId));
}

// Two things make a group new: it has no clears and its mark has not been taken away, or its
// random quest was drawn again. The second holds for groups with clears as well.
bool IsNew(const QuestGroupSummary& summary) {
    const int32_t groupId = int32_t(summary.MasterQuestGroupId);
    const QuestSaveData* const saved = Saved();
    // A mark for what is still closed could never be taken away, and would hide that something has opened.
    if (!saved || !App::TryServerNow() || !QuestBoardSchedules::CanBeEntered(summary) ||
        groupId == Data::Master().TutorialParameterTable->TutorialMasterQuestGroupId())
        return false;
    // A group with no saved mark counts as marked. With 0 clears and no mark it is new; with 0
    // clears and a mark saved as false, only a new draw can make it so.
    if (summary.QuestClearCount == 0 && saved->TryGetNewDisplay(groupId).value_or(true)) return true;
    return IsDrawnAnew(groupId, *saved);
}

// The first list in which it counts tells whether it was the first of its quest.
struct Win {
    int32_t QuestId, GroupId;
    bool IsGoal;
    // Lets std::erase in TellFirstClear find the queued win by the copy that a request carried.
    bool operator==(const Win&) const = default;
};

// What the player has done with each quest and each group, for the board, the map and their windows. The
// servers count the clears.
class QuestRecordEngine
    : public Engine,
      public Follows<QuestInProgressNode>,
      public Steps<QuestProgressInfo, QuestBoardCloseInfo, TeleportInformation, WarpRequestInformation> {
    using Self = QuestRecordEngine;

  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _information.RequestQuestRecords = Bind<&Self::OnReceiveGetQuestRecordsRequest>(this);
        _information.RequestQuestAcceptCondition = Bind<&Self::OnReceiveQuestAcceptConditionRequest>(this);
        _information.RequestQuestReleaseCondition =
            [this](int32_t questId, RequestQuestReleaseConditionResponse success, FailedResponse failed) {
                // A false return from the server mediator is turned into a failure of -1, here and
                // in the other requests that are passed on, so that the asker still gets an
                // answer.
                if (!_server.RequestReleaseQuestCondition(questId, success, failed)) failed(-1);
            };
        _information.RequestRandomQuestLot = [this](int64_t groupId, SuccessResponse success,
                                                    FailedResponse failed) {
            if (!_server.RequestRandomQuestLot(groupId, success, failed)) failed(-1);
        };
        // Answers at once with the present state. Later changes are raised by SetBlocked.
        _information.RequestBlockQuestRetireAndAdvance =
            [this](RequestQuestBlockQuestRetireAndAdvanceResponse success) { success(_isTeleporting); };
        _information.TryGetLastClearedMasterQuestId = &Self::TryGetLastClearedMasterQuestIdRequest;
        _information.TryGetFirstClearedMasterQuestIds = [this](int32_t mapId) {
            // The ids stay until RequestQuestIdsRemove is called for the map, so asking twice
            // gives the same list.
            const auto found = _firstQuestClearedIds.find(mapId);
            return found == _firstQuestClearedIds.end() ? std::nullopt : std::optional(found->second);
        };
        _information.RequestQuestIdsRemove = [this](int32_t mapId) { _firstQuestClearedIds.erase(mapId); };
        _information.GetClearCount = Bind<&Self::ClearCountOf>(this);
        _information.TryGetQuestGroupSummary = Bind<&Self::TryGetQuestGroupSummaryRequest>(this);

        _board.RequestQuestGroupSummaries = Bind<&Self::OnReceiveGetQuestGroupSummariesRequest>(this);
        _board.RequestUpdateQuestButtonBadge = [this] { StartTask(UpdateQuestButtonNewBadge()); };
    }

    void AddNode(QuestInProgressNode& quest) override {
        const int32_t questId = int32_t(quest.ID);
        const std::optional<int32_t> clears = ClearCountOf(questId);
        // An unknown count passes for a first try until the fetch below answers. Should that
        // answer not come, TellFirstClear still sorts out a repeat by its count.
        _isRepeated = clears.value_or(0) > 0;
        // A login and a friend's quest lead past the map, which would have asked.
        const auto* const group = clears ? nullptr : GroupOfQuest(questId);
        if (!group) return;
        FetchGroup(group->QuestMapId, [=, this](const std::vector<QuestRecord>&) {
            // The answer may come after this quest has ended, when the flag may already belong to
            // another one.
            if (nodesDB.TryQueryNode<QuestInProgressNode>(questId))
                _isRepeated = ClearCountOf(questId).value_or(0) > 0;
        });
    }

    void Step(QuestProgressInfo& info, int condition) override {
        const auto* const group = GroupOfQuest(info.MasterQuestId);
        if (!group) return;
        if (condition == QuestProgressStep::Success) OnQuestSuccess(info.MasterQuestId, *group);
    }

    // The board has just listed the chapters, and he may have entered the last new one.
    void Step(QuestBoardCloseInfo&, int) override {
        const auto mayHaveNew = [this](QuestGroupCategory category) {
            const Summaries* const listed = _questGroupSummaries.Find(category);
            // A category that has not been listed yet counts as possibly new. The badge is
            // therefore taken away only when all three are listed and none holds a new group; this
            // step never lights it.
            return !listed || std::ranges::any_of(*listed, IsNew);
        };
        if (std::ranges::none_of(OnTheBoard, mayHaveNew))
            Foundation::EventBus::Post(Tovanel::Events::QuestButtonBadgeEvent{false});
    }

    void Step(TeleportInformation&, int condition) override {
        // Only a completed teleport asks for the badge anew, but any condition that arrives here
        // lifts the block.
        if (condition == TeleportStep::TeleportCompleted) StartTask(UpdateQuestButtonNewBadge());
        SetBlocked(false);
    }

    // After a warp that was granted, the teleport ends the block.
    void Step(WarpRequestInformation& warp, int) override {
        using enum WarpRequestInformation::RequestStep;
        // A request blocks and the other steps lift the block, except Responce, which leaves it as
        // it is.
        if (warp.Step != Responce) SetBlocked(warp.Step == Request);
    }

  private:
    void SetBlocked(bool blocked) {
        // Raises only on a change: two warp requests in a row notify once, and a teleport that had
        // no block before it notifies nobody.
        if (std::exchange(_isTeleporting, blocked) != blocked)
            _information.NotifyBlockQuestRetireAndAdvance.Raise(blocked);
    }

    // None while the servers have not told.
    std::optional<int32_t> ClearCountOf(int32_t masterQuestId) const {
        const auto* const node = nodesDB.TryQueryNode<QuestRecordNode>(masterQuestId);
        return node ? std::optional(node->QuestRecord->ClearCount) : std::nullopt;
    }

    // Finds the record or builds its node. A node is filed under its group only when it is built,
    // so repeated answers do not list it twice. Without a row in QuestTable it is kept but belongs
    // to no group, and KnownOf leaves it out.
    QuestRecord& RecordOf(int32_t masterQuestId) {
        if (auto* known = nodesDB.TryQueryNode<QuestRecordNode>(masterQuestId)) return *known->QuestRecord;
        QuestRecordNode& node = _questRecordFactory.Build(masterQuestId);
        if (auto* row = Needed(Data::Master().QuestTable->Find(masterQuestId), "questData from node.ID",
                               masterQuestId))
            _questGroups[row->QuestGroupId].push_back(node);
        return *node.QuestRecord;
    }

    void AddOrUpdateQuestRecords(const QuestGroups& groups) {
        const auto store = [this](const Types::Quest& quest, bool isRelease) {
            const int32_t id = int32_t(quest.MasterQuestId);
            const int32_t lottedId = int32_t(quest.LottedMasterQuestId.value_or(-1));
            // Replaces the whole record. A released quest with EntryWanted set and no drawn quest
            // gets true as its third value; with 501 as LottedMasterQuestId it gets false. An
            // absent drawn id is stored as -1.
            RecordOf(id) = {id, int32_t(quest.ClearCount), isRelease && lottedId <= 0 && quest.EntryWanted,
                            lottedId, isRelease};
        };
        for (const Types::QuestGroup& group : groups) {
            for (const Types::Quest& quest : group.Quests) store(quest, true);
            for (const Types::Quest& quest : group.UnreleasedQuests) store(quest, false);
        }
    }

    // Takes only the group ids from the answer and reads the records from the nodes, so the asker
    // sees what is held now, including quests of those groups that earlier answers brought.
    std::vector<QuestRecord> KnownOf(const QuestGroups& groups) const {
        std::vector<QuestRecord> records;
        for (const Types::QuestGroup& group : groups) {
            const auto known = _questGroups.find(int32_t(group.MasterQuestGroupId));
            if (known == _questGroups.end()) continue;
            for (const Ref<QuestRecordNode>& node : known->second) records.push_back(*node->QuestRecord);
        }
        return records;
    }

    QuestGroupListResponse Merged(int32_t mapId, QuestRecordsResponse then) {
        // The token and the copy of the wins are taken before the request goes out. A win that is
        // queued while the request is under way is not judged by this answer, but by that of a
        // later fetch.
        const auto merge = [=, this, asked = _news.Ask(), wins = _wins[mapId]](const QuestGroups& groups,
                                                                               std::optional<int32_t>) {
            _news.Answer(asked, [=, this] { AddOrUpdateQuestRecords(groups); });
            // Comes after the merge, because TellFirstClear reads the clear counts from the
            // records.
            for (const Win& win : wins) TellFirstClear(mapId, win);
            then(KnownOf(groups));
        };
        // The lambda holds a bare this and runs when the answer comes, hence the wrapper.
        return WhileAlive(*this, merge);
    }

    // The id given here is used as that of a map: it goes to RequestQuestMap and selects the
    // queued wins.
    void OnReceiveGetQuestRecordsRequest(int32_t groupId, QuestRecordsResponse success,
                                         FailedResponse failed) {
        const auto refused = [=](ResponseResult result, Network::QuestGroupList::Error error) {
            Log::Error(
                Format("クエストグループ<{0}>取得失敗 Result : {1}, Error : {2}", groupId, result, error));
            failed(-1);
        };
        if (!_server.RequestQuestMap(PlayerId(), groupId, Merged(groupId, success), refused)) failed(-1);
    }

    // Nobody is told of a failure, it is only logged. Wins that were queued for the map stay there
    // for the next fetch.
    void FetchGroup(int32_t mapId, QuestRecordsResponse then = {}) {
        _server.RequestQuestMap(
            PlayerId(), mapId, Merged(mapId, then),
            [](ResponseResult result, Network::QuestGroupList::Error error) {
                Log::Error(Format("クエストグループ取得失敗 Result : {0}, Error : {1}", result, error));
            });
    }

    void OnQuestSuccess(int32_t questId, const Data::ExcelQuestGroupTable::QuestGroup& group) {
        const int32_t mapId = group.QuestMapId;
        const auto* const layout = Needed(Data::Master().QuestMapLayoutTable->Find(mapId),
                                          "QuestMapLayoutTable from questGroupData.QuestMapId", mapId);
        if (!layout) return;
        const auto* const place = Needed(
            layout->FindNode(questId), "QuestMapLayoutTable.QuestMapLayoutNode from masterQuestId", questId);
        if (!place) return;
        const bool isGoal = place->NodeKind == Data::QuestMapLayoutTable::NodeKind::Goal;
        // Has to come before the fetch, which copies the wins queued so far. The other way round,
        // this win would wait for another fetch of the map.
        if (!_isRepeated) _wins[mapId].push_back({questId, group.ID, isGoal});
        FetchGroup(mapId);
    }

    void TellFirstClear(int32_t mapId, const Win& win) {
        // The servers may count it only after they have told of it.
        const int32_t clears = ClearCountOf(win.QuestId).value_or(0);
        // The order of the tests matters. At 0 clears the win stays queued for a later answer.
        // Otherwise it is removed, and if nothing was there, another answer has already dealt with
        // it. At 2 or more it is removed without being told, so only a count of exactly 1 goes on.
        if (clears == 0 || !std::erase(_wins[mapId], win) || clears > 1) return;
        // Must be tested before the id is added below, which creates the map's entry. If ids of
        // this map are still waiting to be shown, reaching the goal posts no event.
        if (win.IsGoal && !_firstQuestClearedIds.contains(mapId)) {
            Foundation::EventBus::Post(Tovanel::Events::QuestGroupFirstClearEvent{win.GroupId, win.QuestId});
            if (win.QuestId == Data::Master().CommonParametersTable->ReviewGuidanceQuestId())
                Need(App::ReviewGuidance::Get(true)).SetupReviewGuidance();
        }
        _firstQuestClearedIds[mapId].push_back(win.QuestId);
    }

    // The map opens on the quest that was last asked about.
    void OnReceiveQuestAcceptConditionRequest(int32_t questId, RequestQuestAcceptConditionResponse success,
                                              FailedResponse failed) {
        // A failure does not end the method: the quest is remembered for its map all the same.
        if (!_server.RequestAcceptQuestCondition(questId, success, failed)) failed(-1);
        // Without a group it is one that was drawn, which the map knows by another id.
        if (Data::Master().QuestTable->FindOrDefault(questId).QuestGroupId == 0) return;
        const auto* const group = GroupOfQuest(questId);
        QuestSaveData* const saved = Saved();
        if (!group || !saved) return;
        saved->SetLastPlayQuestId(group->QuestMapId, questId);
        saved->SaveLastPlayQuestData();
    }

    // Gives the quest that was last asked about on the map, whether or not it was cleared. Without
    // save data the id becomes -1, and any negative id is answered as none.
    static std::optional<int32_t> TryGetLastClearedMasterQuestIdRequest(int32_t mapId) {
        const int64_t questId = Saved() ? Saved()->GetLastPlayQuestId(mapId) : -1;
        return questId >= 0 ? std::optional(int32_t(questId)) : std::nullopt;
    }

    void OnReceiveGetQuestGroupSummariesRequest(QuestGroupCategory category,
                                                QuestGroupSummariesResponse success, FailedResponse failed) {
        const auto answered = [=, this, asked = _news.Ask()](const Summaries& summaries) {
            // The asker is served before the list is stored, so a look at TryGetQuestGroupSummary
            // from within its callback still finds the earlier one.
            success(summaries);
            _news.Answer(asked, [=, this] { _questGroupSummaries[category] = summaries; });
        };
        const auto refused = [=](ResponseResult result, Network::QuestGroupSummaryList::Error error) {
            Log::Error(Format("クエストグループサマリー<{0}>取得失敗 Result : {1}, Error : {2}", category,
                              result, error));
            failed(-1);
        };
        if (!_server.RequestQuestGroupSummary(PlayerId(), category, WhileAlive(*this, answered), refused))
            failed(-1);
    }

    // Answers with the group's clear count, not its summary, and looks only in lists that have
    // already come. None if no such list holds the group.
    std::optional<int32_t> TryGetQuestGroupSummaryRequest(int32_t groupId) {
        for (const auto& [category, summaries] : _questGroupSummaries) {
            if (const auto* found = FirstWith(summaries, &QuestGroupSummary::MasterQuestGroupId, groupId))
                return int32_t(found->QuestClearCount);
        }
        return {};
    }

    Routine<> UpdateQuestButtonNewBadge() {
        // Must come first, since IsNew calls nothing new while there is no save data.
        Data::SaveDataManager::Get().Load<QuestSaveData>();
        bool newBadge = false, isKnown = true;
        for (const QuestGroupCategory category : OnTheBoard) {
            // Goes through the handler that this engine registered, so each list is also handed on
            // to the store that the closing of the board looks at.
            const auto summaries = co_await Ask(_board.RequestQuestGroupSummaries, category);
            newBadge = summaries && std::ranges::any_of(*summaries, IsNew);
            if (newBadge) break;
            isKnown &= bool(summaries);
        }
        // A chapter that was not told of may be new.
        if (newBadge || isKnown) Foundation::EventBus::Post(Tovanel::Events::QuestButtonBadgeEvent{newBadge});
    }

    // Requests go out through this one, while the handlers of the next two are set in
    // RegisterMediators.
    QuestRecordMediator& _server = Get<QuestRecordMediator>();
    QuestInformationMediator& _information = Get<QuestInformationMediator>();
    QuestGroupSummaryMediator& _board = Get<QuestGroupSummaryMediator>();
    QuestRecordFactory& _questRecordFactory = Get<QuestRecordFactory>();

    // Shared by the quest records and the summaries: both take a token before asking and give it
    // back together with the change to be made.
    Foundation::Chronicle _news;
    // By the group of their rows, in the order in which they became known.
    std::map<int32_t, std::vector<Ref<QuestRecordNode>>> _questGroups;
    Foundation::OrderedMap<QuestGroupCategory, Summaries> _questGroupSummaries;
    // By map: what it has not shown yet, and what has been won since the servers' count came.
    std::map<int32_t, std::vector<int32_t>> _firstQuestClearedIds;
    // Filled by OnQuestSuccess and emptied by TellFirstClear once the count is above 0.
    std::map<int32_t, std::vector<Win>> _wins;
    // The quest in progress had been cleared before.
    bool _isRepeated = false;
    // A quest can neither be given up nor advanced meanwhile.
    bool _isTeleporting = false;
};

ENGINE(QuestRecordEngine);

}

}
