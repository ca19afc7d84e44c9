#include "features/quest/map/QuestMapPerformance.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/GiveBack.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

COMPONENT(QuestMapScenarioPerformanceModel);
COMPONENT(QuestMapScenarioPerformancePlayer);

namespace {

constexpr int32_t NextChapterTextId = 140000000, LastChapterTextId = 140000001;

// The chapter of the same tale that opens with this one's last quest; null where the tale ends for now.
const QuestGroupRow* ChapterAfter(const QuestGroupRow& chapter) {
    const auto& tables = Data::Master();
    const auto opensWith = [&](int32_t questId) {
        return tables.QuestTable->FindOrDefault(questId).QuestGroupId == chapter.ID;
    };
    for (const QuestGroupRow& row : tables.ExcelQuestGroupTable->items) {
        if (row.Category == chapter.Category && std::ranges::any_of(row.PreconditionQuestIds, opensWith))
            return &row;
    }
    return nullptr;
}

// Where a chapter ends: tells what it has opened.
struct ChapterOutlook final : Component {
    void Show(const QuestGroupRow& chapter) {
        const QuestGroupRow* const next = ChapterAfter(chapter);
        Need(Object().Get<TextElement>())
            .SetText(next ? QuestUtility::Text(NextChapterTextId, next->ChapterNumber, next->ChapterTitle)
                          : QuestUtility::Text(LastChapterTextId));
    }
};
COMPONENT(ChapterOutlook);

}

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
    if (auto* const outlook = Object().GetBelow<ChapterOutlook>()) outlook->Show(questGroup);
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
