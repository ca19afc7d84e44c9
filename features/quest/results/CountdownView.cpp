/*
 * Writes the seconds left, once a second, and then calls the given action unless Finish stops the
 * routine first.
 */
#include "features/quest/results/CountdownView.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/core/Waits.h"

namespace Tovanel::UI {

COMPONENT(CountdownView);

void CountdownView::StartCoutDown(Delegate<void()> countDownEnd, int32_t countDownCounter) {
    if (countDownCounter == 0)
        countDownCounter = Data::Master().CommonParametersTable->GetInt("QUEST_END_COUNTDOWN_TIME");
    _isPaused = false;
    _count.Start(*this, Count(std::move(countDownEnd), countDownCounter));
}

// The number is lowered before it is written: 3 shows 2, 1 and 0 for a second each, then the
// action runs.
Routine<> CountdownView::Count(Delegate<void()> countDownEnd, int32_t counter) {
    while (counter-- > 0) {
        _countDownText->SetText(std::to_string(counter));
        co_await Seconds(1);
        co_await Until([this] { return !_isPaused; });
    }
    countDownEnd();
}

}
