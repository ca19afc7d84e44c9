/*
 * Counts the performances on the map and shows a chapter's title card. Each living scope adds one
 * to the section, whose events mark the steps from 0 to 1 and back to 0. The player needs
 * SetGroupData before DoPerformance, which creates the card, fills it and waits until it has
 * played.
 */
#include "features/quest/map/QuestMapPerformance.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "features/quest/map/QuestMapUtility.h"
#include "platform/core/GiveBack.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/UISound.h"
#include "world/mediators/quests/QuestInformationMediator.h"

namespace Tovanel::UI {

COMPONENT(QuestMapScenarioPerformanceModel);
COMPONENT(QuestMapScenarioPerformancePlayer);

namespace {

constexpr int32_t NextChapterTextId = 140000000, LastChapterTextId = 140000001;

// As far as is known.
bool IsWhole(const QuestGroupRow& chapter) {
    World::Receiver<World::QuestInformationMediator> information;
    information.Register();
    // An unknown summary counts as 0, so a chapter that has quests isn't whole: 3 of 8 gives
    // false, 8 of 8 true.
    return information->TryGetQuestGroupSummary(chapter.ID).value_or(0) >=
           QuestMapUtility::GetQuestCount(chapter.QuestMapId);
}

// Where a chapter ends: tells what comes next. Its last chest may have waited until later ones were played.
struct ChapterOutlook final : Component {
    void Show(const QuestGroupRow& chapter) {
        // Passes over chapters that are already whole. After chapter 2, with 3 and 4 whole, it
        // names 5; with none left, the last text is shown.
        const QuestGroupRow* next = QuestUtility::ChapterAfter(chapter);
        while (next && IsWhole(*next)) next = QuestUtility::ChapterAfter(*next);
        Need(Object().Get<TextElement>())
            .SetText(next ? QuestUtility::Text(NextChapterTextId, next->ChapterNumber, next->ChapterTitle)
                          : QuestUtility::Text(LastChapterTextId));
    }
};
COMPONENT(ChapterOutlook);

}

void QuestMapPerformanceSection::Enter() {
    // Raised before the count goes up, so a listener still finds IsPlaying false.
    if (_counter == 0) OnEnter.RaiseSafely();
    ++_counter;
}

void QuestMapPerformanceSection::Leave() {
    if (--_counter == 0) OnLeave.RaiseSafely();
}

void QuestMapScenarioPerformanceModel::SetText(const QuestGroupRow& questGroup) {
    _chapterNumberText->SetText(questGroup.ChapterNumber);
    _titleText->SetText(questGroup.ChapterTitle);
    // Cards without an outlook below them show number and title alone.
    if (auto* const outlook = Object().GetBelow<ChapterOutlook>()) outlook->Show(questGroup);
}

Routine<> QuestMapScenarioPerformancePlayer::DoPerformance(Asset<QuestMapScenarioPerformanceModel> card) {
    const TouchBlock block;
    QuestMapScenarioPerformanceModel& shown = *Instantiate(card, _parent.Get());
    // Declared after the touch block and so destroyed before it: the card is gone when touches
    // count again.
    const GiveBack remove([object = Ref(&shown.Object())] { Destroy(object); });
    shown.SetText(_questGroup);
    UIAnimation& animation = Need(shown.Object().Get<UIAnimation>());
    animation.Show();
    PlayUISound("QuestMapChapterStart");
    co_await animation.Played();
}

}
