/*
 * Counts down the time limit of a quest in one of two looks, standard or emphasised. RunTimer
 * chooses the look and starts Tick, which asks the mediator for the limit and then refreshes
 * gauge, text and colour. StopTimer ends that and hides both looks, also when the mediator
 * announces the end of the quest.
 */
#include "features/quest/field/QuestTimeLimitView.h"

#include <algorithm>

#include "features/quest/QuestUtility.h"
#include "features/quest/field/QuestAnchors.h"
#include "network/ServerTime.h"
#include "platform/scene/StyleSheet.h"

namespace Tovanel::UI {

COMPONENT(QuestTimeLimitView);

namespace {

constexpr int32_t SecondsTextId = 120000000, MinutesTextId = 120000001, ClockTextId = 120010001;

}

float QuestTimeLimitView::PartLeft(const World::QuestTimeLimitData& limit, int64_t now) {
    // Each time is cut to whole seconds before subtracting. From 1000 to 61000 with now at 31500,
    // 30 of 60 seconds are left, which gives 0.5. A limit without length gives 0 instead of a
    // division by zero.
    const int64_t end = limit.EndAt / 1000, whole = end - limit.StartAt / 1000;
    return whole <= 0 ? 0 : std::clamp(float(end - now / 1000) / float(whole), 0.0f, 1.0f);
}

std::string QuestTimeLimitView::TextFor(int64_t seconds, bool isEmphasised) {
    // 3725 seconds give 1, 2 and 5 here. Without emphasis 125 seconds give 2 minutes, and 59 are
    // told in seconds.
    if (isEmphasised) return QuestUtility::Text(ClockTextId, seconds / 3600, seconds / 60 % 60, seconds % 60);
    return seconds >= 60 ? QuestUtility::Text(MinutesTextId, seconds / 60)
                         : QuestUtility::Text(SecondsTextId, seconds);
}

Routine<> QuestTimeLimitView::Listen() {
    co_await _inprogress.Registered();
    _inprogress.Hear(&World::QuestInprogressMediator::NotifyQuestEnd,
                     Bind<&QuestTimeLimitView::StopTimer>(this));
}

void QuestTimeLimitView::OnEnd() {
    _registration.Stop();
    _inprogress.Unregister();
}

void QuestTimeLimitView::RunTimer(bool emphasisable) {
    // Must come before the flag changes, because a running Tick holds on to the look it began
    // with.
    StopTimer();
    _emphasisable = emphasisable;
    _tick.Start(*this, Tick());
}

void QuestTimeLimitView::StopTimer() {
    _tick.Stop();
    for (const Look* look : {&_standard, &_emphasis}) {
        if (look->view) look->view->SetActive(false);
    }
}

Routine<> QuestTimeLimitView::Tick() {
    const auto limit = co_await Ask(_inprogress->RequestQuestTimeLimit);
    // Without an answer both looks stay hidden.
    if (!limit) co_return;
    const Look& look = Shown();
    look.view->SetActive(true);
    co_await QuestUtility::CountDown(limit->EndAt, [&](int64_t seconds) {
        // At the last second the gauge is emptied outright, whatever the server clock would still
        // leave.
        look.gauge->Set(seconds == 0 ? 0 : PartLeft(*limit, App::ServerNow()));
        look.text->SetText(TextFor(seconds, _emphasisable));
        look.text->SetColor(StyleSheet::ColorOf(seconds >= 60 ? "white" : "paleCoral"));
    });
}

void QuestTimeLimitView::OnUpdate() {
    const IQuestAnchors* const anchors = _tick.Running() ? IQuestAnchors::Find() : nullptr;
    if (!anchors) return;
    const Rectangle& anchor =
        _emphasisable ? anchors->BelowProgressQuestAnchor() : anchors->QuestTimeLimitGationAnchor();
    TakeHeightOf(*Shown().view, anchor.Object());
}

}
