/*
 * Runs the three growth banners, each as a routine that fills its view, lets it appear, stays for
 * a while and lets it disappear. NotificationBanner supplies the shared steps: Appear switches the
 * object on and plays "Show", Disappear plays "Hide" and switches it off after that. A routine
 * that is stopped halfway does not reach Disappear, so ForceHide does the switching off at once.
 */
#include "features/notices/Banners.h"

#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "foundation/numbers/ColorExtensions.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/Layout.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

COMPONENT(PlayerJobLevelUpNotificationView);
COMPONENT(PlayerJobLevelUpRewardNotificationView);
COMPONENT(OverallPowerStatusNotificationView);

void NotificationBanner::ForceHide() {
    _animation->Stop(false);
    Object().SetActive(false);
}

// Returns the running animation, so the caller chooses whether to wait for it.
Animation NotificationBanner::Appear() {
    Object().SetActive(true);
    _animation->Show();
    return _animation->Played();
}

Routine<> NotificationBanner::Disappear() {
    _animation->Hide();
    co_await _animation->Played();
    // Comes after the wait, since an inactive object would cut the hiding short.
    Object().SetActive(false);
}

Routine<> PlayerJobLevelUpNotificationView::Show(int32_t level, int32_t masterJobId) {
    const Data::MasterDataTable& master = Data::Master();
    const bool isNovice = masterJobId == master.CommonParametersTable->NoviceJobId();
    // The novice's job and an unknown id both end as null here, and then name and icon are
    // switched off; a job without a visual loses just its icon.
    const auto* const job = isNovice ? nullptr : master.JobTable->Find(masterJobId);
    const auto* const visual = job ? master.JobVisualTable->Find(job->VisualKitId) : nullptr;
    _currentLevel->SetText(std::to_string(level));
    _jobName->SetText(job ? job->Name : "");
    _jobName->Object().SetActive(job);
    _jobIcon->SetSprite(visual ? visual->JobIcon.Shared() : nullptr);
    _jobIcon->Object().SetActive(visual);

    PlayUISound("JobLevelUp");
    co_await Appear();
    co_await Seconds(ShowDuration());
    co_await Disappear();
}

Routine<> PlayerJobLevelUpRewardNotificationView::Show(std::vector<Events::JobLevelUpRewardInfo> rewards) {
    if (rewards.empty()) co_return;
    // Not awaited: the first page is prepared while the banner comes in.
    Appear();
    // One page for each round. With 3 cards and 7 rewards, first is 0, 3 and 6, and the last page
    // has a single card.
    for (size_t first = 0; first < rewards.size(); first += _rewardCardViews.size()) {
        // Hides the row while its cards are loaded one after another and laid out.
        _rewardCanvasGroup->SetAlpha(0);
        co_await SetupPage(std::span(rewards).subspan(first));
        // The row has placed them by then.
        co_await NextFrame();
        SpreadCards(0.2 * ShowDuration());
        // Starts together with the spreading, which takes a fifth of it: 0.3 of 1.5 seconds.
        co_await Seconds(ShowDuration());
    }
    co_await Disappear();
    // Waits for the banner to be gone, so that the cards do not turn empty in sight.
    for (const auto& card : _rewardCardViews) card->Release();
}

Routine<> PlayerJobLevelUpRewardNotificationView::SetupPage(
    std::span<const Events::JobLevelUpRewardInfo> rewards) {
    for (size_t slot = 0; slot < _rewardCardViews.size(); ++slot) {
        RewardCardView& card = *_rewardCardViews[slot];
        card.Release();
        // The span holds all rewards that are left, perhaps more than there are slots; slots
        // beyond its end are switched off.
        card.Object().SetActive(slot < rewards.size());
        if (slot < rewards.size()) co_await card.SetupReward(rewards[slot]);
    }
}

void PlayerJobLevelUpRewardNotificationView::SpreadCards(double seconds) {
    AnimateAlpha(*_rewardCanvasGroup, 1, seconds);
    std::vector<Rectangle*> shown;
    for (const auto& card : _rewardCardViews)
        if (card->Object().IsActive()) shown.push_back(card->Object().Get<Rectangle>());
    // Needs at least one active card, which the loop in Show grants. Places 0, 100 and 200 give
    // the middle 100.
    const glm::vec2 middle = (shown.front()->AnchoredPosition() + shown.back()->AnchoredPosition()) / 2.0f;
    for (Rectangle* card : shown)
        AnimateAnchoredPosition(*card, card->AnchoredPosition(), seconds).From(middle);
}

Routine<> OverallPowerStatusNotificationView::Show() {
    // Asked again, because Set may have changed the numbers since the banner was queued.
    if (!AbleToShow()) co_return;
    // The old value moves up to the new one, so AbleToShow is false until another Set brings a
    // rise, and the same gain is not shown twice.
    const int64_t after = _afterOverallPower, before = std::exchange(_beforeOverallPower, after);
    const auto write = [](TextElement& text, int64_t score) { text.SetText(Format("{0:N0}", score)); };
    write(*_beforeScoreText, before);
    // Unseen while it is no greater, but with the room that it takes in the end, so that nothing jumps.
    write(*_currentScoreText, after);
    Need(_currentScoreText->Object().Get<LayoutElement>()).SetMin({_currentScoreText->PreferredWidth(), -1});
    const auto count = [&](int64_t score) {
        write(*_currentScoreText, score);
        _currentScoreText->SetColor(Foundation::Alpha(_currentScoreText->GetColor(), score > before ? 1 : 0));
    };
    count(before);
    co_await Appear();
    co_await Seconds(_increaseAnimationDurationStartInterval);

    const double start = Clock::GameTime();
    for (double progress = 0; progress < 1;) {
        co_await NextFrame();
        // Cut off at 1, so the last round writes the full difference. From 1000 to 1500, half the
        // time gives 1250.
        progress = std::min(1.0, (Clock::GameTime() - start) / _increaseAnimationDuration);
        count(before + int64_t(double(after - before) * progress));
    }
    co_await Seconds(ShowDuration());
    co_await Disappear();
}

}
