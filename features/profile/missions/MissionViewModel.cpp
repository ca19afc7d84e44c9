/*
 * Drives the missions tab: it asks the mediator for mission lists, hears its notifications, and
 * passes both on to one page per mission kind and to the shared header. OnStart registers first,
 * then hooks up the handlers and starts the first requests. Lists that arrive end in the pages
 * through the Show methods, and the header is then drawn again from the page in view. The id in a
 * page's Shown tells which group its rows belong to, and a refreshed list of another group is not
 * drawn. Claiming rewards ends by reloading the kinds that were touched.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/profile/missions/MissionHeaderView.h"
#include "platform/core/Log.h"
#include "ui/cards/ItemModel.h"
#include "ui/framework/UIBehaviour.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/ContentsUIMediator.h"
#include "world/mediators/quests/QuestBoardMediator.h"

namespace Tovanel::UI {

namespace {

using namespace World;
using Types::MissionKind;
using Missions = MissionViewMediator;

constexpr int32_t NotReceivableDialogId = 120000000, CloseButtonId = 20010000,
                  NotReceivedNotificationId = 110090002;

// Missions of fields and of events stand in groups and are shown alike. This is one of the two.
struct Grouped {
    MissionKind Kind;
    const char* Name;  // for the log
    // The member pointer types are taken from the field members, so each event member must have
    // exactly the type of its field counterpart or EventMissions will not compile.
    decltype(&Missions::RequestFieldMissionGroupRecords) RequestGroups;
    decltype(&Missions::RequestFieldMissionRecords) RequestMissions;
    decltype(&Missions::NotifyFieldMissionGroupId) NotifyGroupId;
    decltype(&Missions::GetFieldMissionGroupId) GetGroupId;
    decltype(&Missions::NotifyRefreshFieldMissionGroupView) OnRefreshGroups;
    decltype(&Missions::NotifyRefreshFieldMissionItemView) OnRefreshMissions;
    decltype(&Missions::NotifyUpdateFieldMissionItemView) OnUpdateMission;
    decltype(&Missions::NotifyAddFieldMissionItemView) OnAddMissions;
    decltype(&Missions::NotifyShowFieldMissionView) OnShow;
};

constexpr Grouped FieldMissions{MissionKind::Field,
                                "フィールド",
                                &Missions::RequestFieldMissionGroupRecords,
                                &Missions::RequestFieldMissionRecords,
                                &Missions::NotifyFieldMissionGroupId,
                                &Missions::GetFieldMissionGroupId,
                                &Missions::NotifyRefreshFieldMissionGroupView,
                                &Missions::NotifyRefreshFieldMissionItemView,
                                &Missions::NotifyUpdateFieldMissionItemView,
                                &Missions::NotifyAddFieldMissionItemView,
                                &Missions::NotifyShowFieldMissionView};
constexpr Grouped EventMissions{MissionKind::Event,
                                "イベント",
                                &Missions::RequestEventMissionGroupRecords,
                                &Missions::RequestEventMissionRecords,
                                &Missions::NotifyEventMissionGroupId,
                                &Missions::GetEventMissionGroupId,
                                &Missions::NotifyRefreshEventMissionGroupView,
                                &Missions::NotifyRefreshEventMissionItemView,
                                &Missions::NotifyUpdateEventMissionItemView,
                                &Missions::NotifyAddEventMissionItemView,
                                &Missions::NotifyShowEventMissionView};

// Null for the player's own.
const Grouped* GroupedOf(MissionKind kind) {
    return kind == MissionKind::Field   ? &FieldMissions
           : kind == MissionKind::Event ? &EventMissions
                                        : nullptr;
}

// May be called repeatedly on one vector, as the lists of several groups are merged. With 5
// already in ids, achieved missions 5 and 7 and an unachieved 8 leave 5, 7.
void AddAchievedMissionIds(std::vector<int64_t>& ids, const MissionRecordList& missions) {
    for (const auto& mission : missions) {
        if (mission->State == Types::MissionState::Achieved && !std::ranges::count(ids, mission->Id))
            ids.push_back(mission->Id);
    }
}

// Runs the information panel's tab of missions: fills its pages and receives rewards.
class MissionViewModel final : public UIBehaviour, public IItemDetailPopupLookup {
    using Self = MissionViewModel;

  public:
    void OnCreated() override {
        _header->tabGroup->OnSelect += Bind<&Self::OnSelectTab>(this);
        WireRoutine(_header->badgeReceiveButton, Bind<&Self::OnClickBadgeReceiveButton>(this));
        Wire(_header->groupListButton, Bind<&Self::OnClickGroupListButton>(this));
        for (const Ref<MissionListView>& page : _pages) {
            const Grouped* const kind = GroupedOf(page->Kind());
            // The lambda holds a reference to the element of _pages itself, so that vector must
            // not grow or be replaced once this has run.
            page->OnSeenUnfilled = WhileAlive(*this, [this, &page] { Start(AskAgain(*page)); });
            page->OnClickEntry = WhileAlive(*this, [this, kind](int32_t id) { return Enter(kind, id); });
            page->OnClickRewardCard = Bind<&Self::OnClickRewardCard>(this);
            page->OnClickReceiveRewardButton =
                WhileAlive(*this, [this](MissionListItemView& row) { Start(ReceiveOne(row)); });
            // Pages with groups open on the list of groups. The player's missions have none, so
            // their page goes straight to the rows.
            page->SetState(kind ? MissionViewState::Group : MissionViewState::Item);
        }
    }

    void OnStart() override {
        Register(_missions, _contents, _questBoard);
        _contents.Hear(&ContentsUIMediator::NotifyBlockMainMenuAccess, Bind<&Self::ApplyRewardBlock>(this));
        // The quest that has just ended may still be there for a moment.
        _contents.Hear(&ContentsUIMediator::NotifyUnblockMainMenuAccess, [this] { SetRewardBlock(false); });
        // Handlers are in place before the requests below go out, so a change announced while an
        // answer is on its way still reaches the page.
        HearOfPlayerMissions();
        ApplyRewardBlock();
        Start(OnceThere([this] { return Ask(_missions->RequestPlayerMissionRecords, true); },
                        RefreshPlayerMissionView(true)));

        // It opens on what the player was last shown.
        MissionKind first = _missions->GetMissionKind().value_or(MissionKind::Player);
        // Each kind with a remembered group is entered at once. The later kind wins the opening
        // tab: with field group 3 and event group 7 both remembered, both are entered and the tab
        // opens on events.
        for (const Grouped* kind : {&FieldMissions, &EventMissions}) {
            HearOf(kind);
            Start(OnceThere([=, this] { return Ask(Mediator().*kind->RequestGroups); },
                            RefreshGroupView(kind)));
            // No remembered group becomes -1, and a negative id leaves the page on its group list.
            const int32_t groupId = (Mediator().*kind->GetGroupId)().value_or(-1);
            if (groupId < 0) continue;
            Start(Enter(kind, groupId));
            first = kind->Kind;
        }
        SelectMissionKind(first);
    }

    void OnEnd() override { Unregister(_missions, _contents, _questBoard); }

    std::shared_ptr<ItemModel> GetItemModel() override { return _itemModel; }

    FIELDS_AFTER(UIBehaviour, _header, _pages, _toPopup);

  private:
    // Gives an object to which the member pointers of Grouped can be applied. In
    // `Mediator().*kind->RequestGroups` the arrow binds first, so no brackets are needed until the
    // result is called.
    const Missions& Mediator() const { return *_missions.operator->(); }
    // Relies on _pages being ordered by the numeric value of MissionKind. A missing page makes
    // at() throw.
    MissionListView& Page(MissionKind kind) const { return *_pages.at(size_t(kind)); }

    // For the first lists, which come in the background.
    template <class Asker>
    Routine<> OnceThere(Asker list, Routine<> refresh) {
        if (co_await World::KeepAsking(list)) co_await std::move(refresh);
    }

    // They may be far between two tries.
    Routine<> AskAgain(Ref<MissionListView> page) {
        const Grouped* const kind = GroupedOf(page->Kind());
        // The refresh logs its own failure and leaves the page as it was, so what the player is
        // told depends on whether the page has been filled by now, from whatever source.
        co_await (kind ? RefreshGroupView(kind) : RefreshPlayerMissionView(true));
        if (!page->IsFilled()) Events::NotifyNotLoaded();
    }

    void SelectMissionKind(MissionKind kind) {
        _header->tabGroup->Select(int32_t(kind));
        ChangeView(kind);
    }

    void OnSelectTab(RadioButton&, int32_t index) {
        // The groups that he has chosen to see don't give way to one that comes late.
        if (Page(MissionKind(index)).ViewState() == MissionViewState::Group)
            _entering.at(size_t(index)).Stop();
        // Must come before ChangeView, which moves _currentKind on to the new page. The marks to
        // clear are those of the page being left.
        Page(_currentKind).ClearItemNewMark();
        ChangeView(MissionKind(index));
    }

    void ChangeView(MissionKind kind) {
        // Set first, because UpdateHeaderInfo finds its page through it.
        _currentKind = kind;
        for (const Ref<MissionListView>& page : _pages) page->Object().SetActive(page->Kind() == kind);
        UpdateHeaderInfo();
    }

    // Reads the page in view, whoever calls. A change to a hidden page may therefore end with this
    // call too, without its data getting into the header.
    void UpdateHeaderInfo() { _header->UpdateMenuInfo(Page(_currentKind), _isReceiveBlocked); }

    void OnClickGroupListButton() {
        Page(_currentKind).ClearItemNewMark();
        if (const Grouped* const kind = GroupedOf(_currentKind)) ChageGroup(kind);
    }

    // Rewards wait while a quest begins or ends.
    void ApplyRewardBlock() {
        // No quest at all means no block; a quest in a state other than Play does.
        const auto quest = _questBoard->RequestTryGetCurrentQuestState();
        SetRewardBlock(quest && quest->QuestState != Types::QuestState::Play);
    }
    void SetRewardBlock(bool isBlocked) {
        // Kept as well as passed on: rows filled later are given the flag, and
        // ReceiveMissionRewards tests it again before it asks.
        _isReceiveBlocked = isBlocked;
        for (const Ref<MissionListView>& page : _pages) page->ApplyReceiveBlock(_isReceiveBlocked);
        UpdateHeaderInfo();
    }

    void HearOfPlayerMissions() {
        _missions.Hear(&Missions::NotifyRefreshPlayerMissionItemView, Bind<&Self::ShowPlayerMissions>(this));
        _missions.Hear(&Missions::NotifyUpdatePlayerMissionItemView, Bind<&Self::UpdatePlayerMission>(this));
        // The notification brings only the added missions, without the rate and the receivable
        // flag that the header needs, so the whole list is asked for.
        _missions.Hear(
            &Missions::NotifyAddPlayerMissionItemView,
            WhileAlive(*this, [this](const MissionRecordList&) { Start(RefreshPlayerMissionView(true)); }));
        _missions.Hear(&Missions::NotifyShowPlayerMissionView, WhileAlive(*this, [this] {
            SelectMissionKind(MissionKind::Player);
            Start(RefreshPlayerMissionView(true));
        }));
    }

    Routine<> RefreshPlayerMissionView(bool useCache) {
        const auto answer = co_await Ask(_missions->RequestPlayerMissionRecords, useCache);
        if (!answer) co_return Log::Error("プレイヤーミッション情報の取得に失敗しました。");
        const auto& [missions, rate, canReceive] = *answer;
        ShowPlayerMissions(missions, rate, canReceive);
    }

    void ShowPlayerMissions(const MissionRecordList& missions, float rate, bool canReceive) {
        Page(MissionKind::Player).RefreshItems(missions, _isReceiveBlocked);
        SetPlayerMissionViewInfo(rate, canReceive);
    }

    void UpdatePlayerMission(const Missions::Record& mission, float rate, bool canReceive) {
        Page(MissionKind::Player).UpdateItem(*mission, _isReceiveBlocked);
        SetPlayerMissionViewInfo(rate, canReceive);
    }

    void SetPlayerMissionViewInfo(float rate, bool canReceive) {
        MissionListView& page = Page(MissionKind::Player);
        // The player's missions have no group, so the id stays empty and the page's own title
        // stands in for a group name.
        page.Shown = {std::nullopt, page.Title(), rate, canReceive};
        _header->VisibleTabBadge(MissionKind::Player, canReceive);
        UpdateHeaderInfo();
    }

    void HearOf(const Grouped* kind) {
        // The handlers keep kind, which points at one of the two constants above and so outlives
        // them.
        const auto hear = [this](auto notification, auto handler) {
            _missions.Hear(notification, WhileAlive(*this, handler));
        };
        hear(kind->OnRefreshGroups,
             [this, kind](const MissionGroupRecordList& groups) { ShowGroups(kind, groups); });
        hear(kind->OnRefreshMissions,
             [this, kind](const MissionRecordList& missions, const Missions::GroupRecord& group) {
                 // Rows are replaced only if their group is the one on the page. The group list is
                 // refreshed either way, since its badge depends on all groups.
                 if (IsShown(kind, group)) ShowMissions(kind, missions, *group);
                 Start(RefreshGroupView(kind));
             });
        hear(kind->OnUpdateMission,
             [this, kind](const Missions::Record& mission, const Missions::GroupRecord& group) {
                 Page(kind->Kind).UpdateItem(*mission, _isReceiveBlocked);
                 if (IsShown(kind, group)) SetMissionViewInfo(kind, *group);
                 Start(RefreshGroupView(kind));
             });
        hear(kind->OnAddMissions,
             [this, kind](const MissionRecordList&) { Start(RefreshMissionView(kind)); });
        hear(kind->OnShow, [this, kind](int32_t groupId) {
            SelectMissionKind(kind->Kind);
            Start(Enter(kind, groupId));
        });
    }

    // News of another group must not put its name and its rewards over these rows.
    bool IsShown(const Grouped* kind, const Missions::GroupRecord& group) const {
        // Before a group has been entered the id in Shown is empty and equals none, so the result
        // is false. A null group record gives false as well.
        return group && Page(kind->Kind).Shown.MasterMissionGroupId == group->MasterMissionGroupId;
    }

    Routine<> RefreshGroupView(const Grouped* kind) {
        const auto groups = co_await Ask(Mediator().*kind->RequestGroups);
        if (!groups)
            co_return Log::Error(Format("{0}ミッショングループ情報の取得に失敗しました。", kind->Name));
        ShowGroups(kind, *groups);
    }

    void ShowGroups(const Grouped* kind, const MissionGroupRecordList& groups) {
        Page(kind->Kind).RefreshGroups(groups);
        // The tab's badge stands for the whole kind: one group with a receivable reward is enough.
        _header->VisibleTabBadge(kind->Kind,
                                 std::ranges::any_of(groups, &MissionGroupRecord::CanReceiveReward));
        UpdateHeaderInfo();
    }

    Routine<> RefreshMissionView(const Grouped* kind) {
        // The id is read before the wait, and the player may enter another group meanwhile. With 3
        // asked for and 7 shown by the time the answer comes, IsShown rejects the rows of 3.
        if (const std::optional<int32_t> groupId = Page(kind->Kind).Shown.MasterMissionGroupId) {
            const auto answer = co_await Ask(Mediator().*kind->RequestMissions, *groupId);
            // Leaves without the group refresh below, so a failed request changes neither rows nor
            // groups.
            if (!answer) co_return Log::Error(Format("{0}ミッション情報の取得に失敗しました。", kind->Name));
            const auto& [missions, group] = *answer;
            if (IsShown(kind, group)) ShowMissions(kind, missions, *group);
        }
        co_await RefreshGroupView(kind);
    }

    void ShowMissions(const Grouped* kind, const MissionRecordList& missions, IMissionGroupRecord& group) {
        Page(kind->Kind).RefreshItems(missions, _isReceiveBlocked);
        SetMissionViewInfo(kind, group);
    }

    void SetMissionViewInfo(const Grouped* kind, IMissionGroupRecord& group) {
        // Sets the id that IsShown compares with, so it must go together with the rows, as in
        // ShowMissions, or be called for the group already shown.
        Page(kind->Kind).Shown = {group.MasterMissionGroupId, group.Name, group.AcheivementRate(),
                                  group.CanReceiveReward};
        UpdateHeaderInfo();
    }

    // The latest wins, however late its missions are.
    Routine<> Enter(const Grouped* kind, int32_t groupId) {
        // There is one slot per kind: entering event group 7 takes the place of a pending event
        // group 5, but leaves a pending field group alone.
        co_await _entering.at(size_t(kind->Kind)).Start(*this, EnterOnceThere(kind, groupId));
    }

    Routine<> EnterOnceThere(const Grouped* kind, int32_t groupId) {
        auto answer = co_await Ask(Mediator().*kind->RequestMissions, groupId);
        // The second value is the group record. Without it there is neither name nor rate to show,
        // so a null one counts as a failure.
        if (!answer || !answer.Value<1>()) {
            // At the start all kinds ask, and only the one that is looked at says so.
            if (_currentKind == kind->Kind) Events::NotifyNotLoaded();
            co_return;
        }
        // Only with a full answer is the mediator told of the group and the page switched to rows.
        // A failed entry leaves both as they were.
        const auto& [missions, group] = *answer;
        (Mediator().*kind->NotifyGroupId)(groupId);
        Page(kind->Kind).SetState(MissionViewState::Item);
        ShowMissions(kind, missions, *group);
    }

    void ChageGroup(const Grouped* kind) {
        // Stops a pending entry first. Its late answer would otherwise turn the page back from
        // groups to rows.
        _entering.at(size_t(kind->Kind)).Stop();
        Page(kind->Kind).SetState(MissionViewState::Group);
        UpdateHeaderInfo();
        Start(RefreshGroupView(kind));
    }

    void OnClickRewardCard(const std::shared_ptr<ItemModel>& model) {
        // Stored before the transition, as GetItemModel hands out whatever was set last.
        _itemModel = model;
        Transition(_toPopup);
    }

    Routine<> ReceiveOne(Ref<MissionListItemView> row) {
        const bool isReceived = co_await ReceiveMissionRewards({row->Record().Id});
        // On failure the row is switched on again. It is tested once more because it may have gone
        // during the wait.
        if (!isReceived && row) row->Object().SetActive(true);
    }

    Routine<> OnClickBadgeReceiveButton() {
        const Busy busy;
        std::vector<int64_t> ids;
        // One missing list does not hold up the rest. If groups 3, 5 and 9 are asked and 5 fails,
        // the player gets the notice, and the achieved missions of 3 and 9 are still claimed.
        bool areAllThere = true;
        const auto add = [&](auto answer) {
            areAllThere &= bool(answer);
            if (answer) AddAchievedMissionIds(ids, answer.Value());
        };
        if (const Grouped* const kind = GroupedOf(_currentKind)) {
            // The decltype is not evaluated; its 0 only stands for a group id. The questions are
            // all created first and then awaited in order, so ids follow the order of the groups
            // on the page.
            std::vector<decltype(Ask(Mediator().*kind->RequestMissions, 0))> questions;
            for (const int32_t groupId : Page(kind->Kind).GetCurrentMasterMissionGroupIds())
                questions.push_back(Ask(Mediator().*kind->RequestMissions, groupId));
            for (auto& question : questions) add(co_await std::move(question));
        } else {
            add(co_await Ask(_missions->RequestPlayerMissionRecords, true));
        }
        if (!areAllThere) Events::NotifyNotLoaded();
        if (!ids.empty()) co_await ReceiveMissionRewards(std::move(ids));
    }

    // The engine starts the reveal.
    Routine<bool> ReceiveMissionRewards(std::vector<int64_t> missionIds) {
        // Returns false without a notice, which makes ReceiveOne show its row again.
        if (_isReceiveBlocked) co_return false;
        const Busy busy;
        const auto received = co_await Ask(_missions->RequestMissionRewardReceiveRecords, missionIds);
        if (!received) {
            if (received.Error() == int64_t(Types::MissionRewardReceiveResultCode::NotReceivable)) {
                // This refusal sends the event page back to its groups, drops a pending entry
                // there and loads the groups anew. Other errors only post a short notification.
                ChageGroup(&EventMissions);
                Events::DialogEvent::Show({.DisplayPriority = Events::DisplayPriority::Contents,
                                           .MasterDialogNotificationId = NotReceivableDialogId,
                                           .MasterButtonIds = {CloseButtonId},
                                           .DefaultButton = CloseButtonId});
            } else {
                Events::SimpleNotificationEvent::Post(NotReceivedNotificationId);
            }
            Log::Error("ミッション報酬の受け取りに失敗しました。");
            co_return false;
        }
        for (const MissionKind changed : {MissionKind::Field, MissionKind::Player, MissionKind::Event}) {
            // Reloads just the kinds among the received records. Two field missions and one of the
            // player's reload field first, then player, and leave events alone.
            if (!std::ranges::count(*received, changed, &MissionRecord::MissionKind)) continue;
            const Grouped* const kind = GroupedOf(changed);
            // The player's list is asked for without the cache here, since the claim has just
            // changed it.
            co_await (kind ? RefreshMissionView(kind) : RefreshPlayerMissionView(false));
        }
        co_return true;
    }

    Ref<MissionHeaderView> _header;
    std::vector<Ref<MissionListView>> _pages;  // by MissionKind
    UITransitionDestination _toPopup;

    Receiver<Missions> _missions;
    Receiver<ContentsUIMediator> _contents;
    Receiver<QuestBoardMediator> _questBoard;
    // The kind whose page is in view. Only ChangeView writes it, so it agrees with which page is
    // active.
    MissionKind _currentKind = MissionKind::Player;
    std::array<RoutineSlot, Count<MissionKind>()> _entering;
    bool _isReceiveBlocked = false;
    std::shared_ptr<ItemModel> _itemModel;
};
COMPONENT(MissionViewModel);

}

}
