#include "features/quest/map/QuestMapPerformance.h"

#include "platform/core/GiveBack.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

COMPONENT(QuestMapScenarioPerformanceModel);
COMPONENT(QuestMapScenarioPerformancePlayer);

void QuestMapPerformanceSection::Enter() {
    if (_counter == 0) OnEnter.RaiseSafely();
    ++_counter;
}

void QuestMapPerformanceSection::Leave() {
    if (--_counter == 0) OnLeave.RaiseSafely();
}

void QuestMapScenarioPerformanceModel::SetText(const QuestGroupRow& questGroup) {
    _chapterNumberText->SetText(questGroup.ChapterNumber);
    _titleText->SetText(questGroup.ChapterTitle);
}

Routine<> QuestMapScenarioPerformancePlayer::DoPerformance(Asset<QuestMapScenarioPerformanceModel> card) {
    const TouchBlock block;
    QuestMapScenarioPerformanceModel& shown = *Instantiate(card, _parent.Get());
    const GiveBack remove([object = Ref(&shown.Object())] { Destroy(object); });
    shown.SetText(_questGroup);
    UIAnimation& animation = Need(shown.Object().Get<UIAnimation>());
    animation.Show();
    PlayUISound("QuestMapChapterStart");
    co_await animation.Played();
}

}
