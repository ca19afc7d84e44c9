/*
 * Fills a chapter's banner from its master data and the player's summary, then keeps the schedule
 * part current about once a second where there is a schedule. Setup has to come first, since the
 * later updates and the new mark read the summary it stores. The two filters are more than looks:
 * whether they are active also decides if the end of an event still has to be handled. When an
 * event ends while its banner is on show, the board is told through the event bus.
 */
#include "features/quest/board/QuestBoardBannerView.h"

#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/quest/board/QuestBoardSchedules.h"
#include "features/quest/map/QuestMapUtility.h"
#include "foundation/EventBus.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/ScheduleTexts.h"

namespace Tovanel::UI {

namespace Schedules = Data::EventScheduleExtensions;

COMPONENT(QuestBoardBannerView);

constexpr double RefreshSeconds = 1;
constexpr int32_t EndedTextId = 10030000;

void QuestBoardBannerView::Setup(const QuestGroupRow& questGroup, const Types::QuestGroupSummary& summary) {
    _summary = summary;
    Object().SetName(Format("QuestBanner_{0}", questGroup.ID));
    const auto& layout = Data::Master().QuestMapLayoutTable->FindOrDefault(questGroup.QuestMapId);
    _thumbnailImage->Setup(layout.ThumbnailSpritePath);
    _chapterNumberText->SetText(questGroup.ChapterNumber);
    _chapterTitleText->SetText(questGroup.ChapterTitle);

    const int32_t questCount = QuestMapUtility::GetQuestCount(questGroup.QuestMapId);
    // A map without quests counts as 0 instead of dividing by zero. With 3 of 12 quests cleared
    // the rate is 0.25, for both text and gauge.
    const float rate = questCount > 0 ? float(summary.QuestClearCount) / float(questCount) : 0;
    _chapterAchievementRateText->SetText(QuestMapUtility::AchievementText(rate));
    _achievementGauge->Set(rate);
    ShowAchievement(IsVisibleAchievement(questGroup.Category));

    // Set before the schedule is shown, because UpdateScheduleText reads this filter.
    _stopFilter->SetActive(summary.ContentStop.ContentStopState == Types::ContentStopState::Closed);
    UpdateScheduleText();
}

void QuestBoardBannerView::PlayNewScenarioAnimation() {
    DispNewIconScenarioAnimation();
    // The mark is hidden for a chapter that can't be entered, and then there is nothing to play.
    if (_questBoardNewIcon->Object().IsActive()) _questBoardNewIcon->Play("NewScenario");
}

void QuestBoardBannerView::DispNewIconScenarioAnimation() {
    _questBoardNewIcon->Object().SetActive(QuestBoardSchedules::CanBeEntered(_summary));
}

void QuestBoardBannerView::OnUpdate() {
    // Without a schedule the clock does not even run.
    if (!_summary.EventSchedule || (_currentTime += Clock::GameDelta()) < RefreshSeconds) return;
    _currentTime = 0;
    UpdateScheduleText();
}

void QuestBoardBannerView::UpdateScheduleText() {
    const bool isLocked = !_summary.IsReleased;
    // A lock darkens the banner even when there is no schedule, so this comes before the early
    // return.
    if (isLocked) _disableFilter->SetActive(true);
    const Schedules::Schedule& schedule = _summary.EventSchedule;
    if (!schedule) return;

    // On a lock the time that is left would read as the time until it opens.
    _scheduleInfo->SetActive(IsNoticeDisplay() && !(isLocked && Schedules::IsOpen(schedule)));
    if (Schedules::IsClose(schedule)) {
        // Makes the ending happen once: the first pass turns the disable filter on and posts the
        // event, and a second later that filter stops the next pass here. A banner that is locked
        // or stopped leaves here too, without a post.
        if (_stopFilter->IsActive() || _disableFilter->IsActive()) return;
        _questBoardNewIcon->Object().SetActive(false);
        _disableFilter->SetActive(true);
        _scheduleInfoText->SetText(QuestUtility::Text(EndedTextId));
        Foundation::EventBus::Post(Events::QuestBoardEvent{});
    } else if (Schedules::IsOpen(schedule)) {
        // Clears the filter that the branch below had set before the opening, unless the chapter
        // is locked.
        _disableFilter->SetActive(isLocked);
        _scheduleInfoText->SetText(QuestBoardSchedules::GetLeftScheduleText(
            Schedules::CurrentDateTime(),
            Schedules::ConvertMilliSecondToDatatime(Schedules::EndNearDateTime(schedule)),
            QuestBoardSchedules::LotteryTimes(int32_t(_summary.MasterQuestGroupId))));
    } else {
        _questBoardNewIcon->Object().SetActive(false);
        // Not begun yet: darkened, except where the stop filter already covers an unlocked
        // chapter.
        _disableFilter->SetActive(isLocked || !_stopFilter->IsActive());
        if (!IsNoticeDisplay()) return;
        _scheduleInfoText->SetText(ScheduleTexts::Start(
            Schedules::ConvertMilliSecondToDatatime(Schedules::StartNearDateTime(schedule))));
    }
}

}
