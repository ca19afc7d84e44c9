/*
 * Fills the rows for groups and for single missions from server records and master tables. SetInfo
 * stores the record first, and what follows, such as the schedule, the reward and the receive
 * button, reads the stored one. A group's phase is worked out again as the clock runs and decides
 * whether the row takes clicks. A mission's reward card is filled by a routine, started by SetInfo
 * in a visible row and otherwise by OnEnabled.
 */
#include "features/profile/missions/MissionRows.h"

#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/masterdata/Missions.h"
#include "features/quest/information/QuestTargetModel.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

using Data::MasterIdUtility::MasterIdToString;
using Phase = MissionSchedule::Phase;
using Types::MissionState;

COMPONENT(MissionListGroupView);
COMPONENT(MissionListItemView);

namespace {

// The id is looked up among the group icons first and then among the areas. A group icon with an
// empty path counts as missing. If neither is found, this is logged and the path is empty.
std::string IconPathOf(int32_t visualKitId) {
    const auto* const icon = Data::Master().MissionGroupIconTable->Find(visualKitId);
    if (icon && !icon->IconImagePath.empty()) return icon->IconImagePath;
    if (const auto* const area = Data::Master().AreaTable->Find(visualKitId)) return area->IconPath;
    Log::Error(
        Format("MissionGroup.xlsxに設定されているVisualKitId : {0} , "
               "がMissionGroupIconTable又はAreaTableから見つかりませんでした。 "
               "正しいID設定、アイコン設定が行われているか確認をお願いします。",
               visualKitId));
    return {};
}

}

// The cast cuts off the fraction, so 0.996 gives 99% and not 100%.
std::string AchievementRateText(float rate) {
    // 29 of 100 are a hair less than 0.29.
    return Format("{0}%", int32_t(rate * 100 + 0.001f));
}

void MissionListGroupView::OnCreated() {
    WireRoutine(*this, _button, Bind<&MissionListGroupView::OnClickButton>(this));
}

void MissionListGroupView::SetInfo(World::IMissionGroupRecord& record) {
    const auto* const row = Data::Master().MissionGroupTable->Find(record.MasterMissionGroupId);
    // The row keeps its former content, as nothing has been changed yet.
    if (!row) {
        return Log::Error(
            Format(" サーバーから送られてきたGroupID: {0} , "
                   "がMissionGroup.xlsxに設定されているIdから見つかりませんでした。",
                   record.MasterMissionGroupId));
    }
    _record = record;
    _titleText->SetText(record.Name);
    _gauge->Set(record.AcheivementRate());
    _acheivementRateText->SetText(AchievementRateText(record.AcheivementRate()));
    _badge->SetActive(record.CanReceiveReward);
    _iconImage->Setup(IconPathOf(row->VisualKitId));
    UpdateScheduleText();
}

// An open group counts even when it is achieved; in the receipt phase it counts only until then.
bool MissionListGroupView::IsAcceptable() const {
    return _phase == Phase::Open || (_phase == Phase::Receipt && !IsAchieved());
}

void MissionListGroupView::OnUpdate() {
    if (_record.EventSchedule && Clock::GameTime() >= _nextRefreshTime) UpdateScheduleText();
}

void MissionListGroupView::UpdateScheduleText() {
    // Counted from now and not from the last due time. If an update was due at 11 and the frame
    // comes at 13.4, there is one update and the next is due at 14.4.
    _nextRefreshTime = Clock::GameTime() + IntervalTime;
    // Without a schedule the phase stays as it was, which is Open in a new row.
    if (_record.EventSchedule) {
        const auto schedule = MissionSchedule::Of(*_record.EventSchedule, _record.AcceptanceEndTime);
        _phase = schedule.CurrentPhase();
        _scheduleText->SetText(schedule.Text());
    }
    const bool takesClicks = _phase == Phase::Open || _phase == Phase::Receipt;
    _button->SetInteractable(takesClicks);
    // An achieved group is grey but still takes clicks while its phase allows them.
    _look->SetGrey(!takesClicks || IsAchieved());
}

Routine<> MissionListGroupView::OnClickButton() { co_await OnClickEntry(MasterMissionGroupId()); }

void MissionListItemView::OnCreated() {
    Wire(_button, Bind<&MissionListItemView::OnClickButton>(this));
    _rewardCardView->OnClick += WhileAlive(*this, [this](const std::shared_ptr<ItemModel>& model) {
        if (model) OnClickRewardCard(model);
    });
}

// Rows are also filled while their page is hidden, where no routine runs.
void MissionListItemView::OnEnabled() {
    // No mission id means that SetInfo has not come yet. A setup that did not reach its end is
    // started again here.
    if (_record.MasterMissionId && !_showsReward) _rewardSetup.Start(*this, ShowReward());
}

void MissionListItemView::SetInfo(World::IMissionRecord& record, bool isReceiveBlocked) {
    // The exchange stores the new record and hands back the old one, whose id tells whether the
    // row now stands for another mission.
    const bool isAnother = std::exchange(_record, record).MasterMissionId != record.MasterMissionId;
    const auto* const row = Data::Master().MissionTable->Find(record.MasterMissionId);
    _acheivementConditionText->SetText(row ? row->Name
                                           : "[" + MasterIdToString(record.MasterMissionId) + "]");
    _progressNumberText->SetText(Format("{0}/{1}", record.Progress, record.NecessaryProgress));
    // A mission that needs nothing counts as full, which also avoids dividing by zero. Otherwise 3
    // of 4 gives 0.75.
    const float part =
        record.NecessaryProgress > 0 ? float(record.Progress) / float(record.NecessaryProgress) : 1;
    // The gauge runs only from one value to the next of the same mission; for another one it
    // starts at its place.
    if (isAnother) {
        _gauge->Set(part);
    } else {
        _gauge->RunTo(part);
    }
    _clearStamp->SetActive(record.State == MissionState::Achieved ||
                           record.State == MissionState::RewardReceived);
    _categoryImage->SetSprite(Need(QuestTargetModelBuilder::Get(true))
                                  .GetTriggerKindSprite(record.TriggetKind)
                                  .CategoryIconSprite.Shared());
    ApplyReceiveBlock(isReceiveBlocked);
    if (!isAnother) return;
    // Cleared also in a hidden row, so that OnEnabled knows that the reward is still to be shown.
    _showsReward = false;
    if (IsActiveAndEnabled()) _rewardSetup.Start(*this, ShowReward());
}

Routine<> MissionListItemView::ShowReward() {
    using Reward = Data::ExcelMissionRewardTable::MissionReward;
    const auto& rewards = Data::Master().ExcelMissionRewardTable->items;
    if (auto* const reward = FirstWith(rewards, &Reward::MissionId, _record.MasterMissionId)) {
        co_await _rewardCardView->SetupReward(*reward, true);
    } else {
        Log::Error("ミッション<" + MasterIdToString(_record.MasterMissionId) +
                   ">の報酬が見つかりません。MissionReward.xlsxを確認してください。");
    }
    // Also set where no reward was found, so the search and its log entry do not come back each
    // time the row is enabled.
    _showsReward = true;
}

// Works from the stored record, so the list can call it alone when only the block changes.
void MissionListItemView::ApplyReceiveBlock(bool isReceiveBlocked) {
    _button->SetInteractable(_record.State == MissionState::Achieved && !isReceiveBlocked);
}

void MissionListItemView::OnClickButton() {
    Object().SetActive(false);
    OnClickReceiveRewardButton(*this);
}

}
