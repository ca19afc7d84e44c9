#pragma once

#include "features/quest/QuestUtility.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// One chapter on the board. That of an event counts down to its end, or tells when it begins.
class QuestBoardBannerView final : public Component {
  public:
    void Setup(const QuestGroupRow& questGroup, const Types::QuestGroupSummary& summary);
    // How much of the chapter is done.
    void ShowAchievement(bool enable) { _chapterAchievementBase->SetActive(enable); }
    static bool IsVisibleAchievement(Types::QuestGroupCategory category) {
        return category != Types::QuestGroupCategory::Special;
    }
    // The new mark comes in, or simply stands there.
    void PlayNewScenarioAnimation();
    void DispNewIconScenarioAnimation();
    const Ref<UIButton>& Button() const { return _toQuestMapButton; }

    void OnUpdate() override;
    FIELDS(_toQuestMapButton, _thumbnailImage, _chapterNumberText, _chapterTitleText,
           AS(_chapterAchievementBase, "achievement"), AS(_chapterAchievementRateText, "achievementRateText"),
           _achievementGauge, AS(_questBoardNewIcon, "newIcon"), _disableFilter, _stopFilter, _scheduleInfo,
           _scheduleInfoText);

  private:
    bool IsNoticeDisplay() const { return _summary.EventSchedule && _summary.EventSchedule->NoticeDisplay; }
    void UpdateScheduleText();

    Ref<UIButton> _toQuestMapButton;
    Ref<AssetImage> _thumbnailImage;
    Ref<UITextReference> _chapterNumberText, _chapterTitleText, _chapterAchievementRateText,
        _scheduleInfoText;
    Ref<Gauge> _achievementGauge;
    Ref<UIAnimation> _questBoardNewIcon;
    Ref<SceneObject> _chapterAchievementBase, _disableFilter, _stopFilter, _scheduleInfo;

    Types::QuestGroupSummary _summary;
    double _currentTime = 0;
};

}
