/*
 * Drives the experience gauge, the level-up effect and the status notice over a character. The
 * gauge collects gains in _reserveExp, and a single Rise routine pays them out frame by frame,
 * raising an event at each level; Setup must come before GainExp. The effect plays an animation
 * together with sparks and then calls back. The notice hides while something else needs its place
 * and returns if it was not seen long enough.
 */
#include "world/hud/growth/GrowthViews.h"

#include <algorithm>
#include <cmath>

#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/util/Globals.h"
#include "platform/animation/ParticleSystem.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Template.h"

namespace World {

COMPONENT(HeadUpDisplayExpGaugeView);
COMPONENT(HeadUpDisplayLevelUpEffectView);
COMPONENT(HeadUpDisplayStatusUpNotificationView);

namespace {

constexpr double ShowGaugeDuration = Data::Globals::SilverRatio;
constexpr float FadePerFrame = 0.1618f;
constexpr double ReadingTime = 2;

// A little more than all that is shown already: a gain of any size takes only a few frames.
int64_t NextStep(int64_t added, int64_t all) {
    // The share already added is part of the next step, so steps roughly double. With 1000 to add
    // and a part of 0.03, they run 3, 6, 12, 24. The floor of 1 keeps the count moving even when
    // the clock's delta is 0.
    const double part = std::min(Data::Globals::GoldenRatio * Clock::GameDelta(), 1.0);
    const double step = std::ceil(double(added) + double(all - added) * part * part * (3 - 2 * part));
    return step >= double(all - added) ? all - added : std::max<int64_t>(int64_t(step), 1);
}

}

void HeadUpDisplayExpGaugeView::Setup(int32_t masterJobId, int32_t currentLevel, int64_t currentExp) {
    Reset();
    _masterJobId = masterJobId;
    _currentLevel = currentLevel;
    _currentExp = currentExp;
    _requiredExpList.clear();
    if (const auto* const job = Data::Master().JobTable->Find(masterJobId)) {
        for (const auto& level : job->jobLevelInformation)
            _requiredExpList.push_back(level.RequiredExperiencePoint);
    }
    ShowFill();
    _isAlreadySetup = true;
}

void HeadUpDisplayExpGaugeView::Reset() {
    _expGaugeTask.Stop();
    _hideGaugeTask.Stop();
    _reserveExp = 0;
    _isAlreadySetup = false;
    _gaugeCanvasGroup->SetAlpha(0);
}

int64_t HeadUpDisplayExpGaugeView::RequiredExp() const {
    // The level is the index, held within the list: with five entries, level 7 reads entry 4.
    return _requiredExpList.empty() ? 0 : _requiredExpList[size_t(std::clamp(_currentLevel, 0, MaxLevel()))];
}

void HeadUpDisplayExpGaugeView::ShowFill() {
    _expBar->SetFill(RequiredExp() > 0 ? float(double(_currentExp) / double(RequiredExp())) : 0);
}

void HeadUpDisplayExpGaugeView::GainExp(int64_t amount) {
    if (_requiredExpList.empty()) return Log::Error("This exp gauge not setup yet.");
    _reserveExp += amount;
    if (!_expGaugeTask.Running()) _expGaugeTask.Start(*this, Rise());
}

Routine<> HeadUpDisplayExpGaugeView::Rise() {
    // _reserveExp is read anew each round, so a gain that arrives during the rise extends this run
    // instead of starting another.
    for (int64_t added = 0; added < _reserveExp; co_await NextFrame()) {
        if (_currentLevel >= MaxLevel()) {
            _expBar->SetFill(1);
            break;
        }
        // A step stops at the end of the level, so one frame passes at most one level. At 80 of
        // 100, a step of 50 becomes 20, and the other 30 follow in later frames.
        const int64_t step = std::min(NextStep(added, _reserveExp), RequiredExp() - _currentExp);
        added += step;
        _currentExp += step;
        const bool levelsUp = _currentExp >= RequiredExp();
        if (levelsUp) {
            ++_currentLevel;
            _currentExp = 0;
        }
        ShowFill();
        KeepShown();
        if (levelsUp) OnPlayerJobLevelUp.Raise(_masterJobId, _currentLevel - 1, _currentLevel);
    }
    // The next run counts from 0 again, so what was paid out must not remain. At the top level
    // this also drops the rest.
    _reserveExp = 0;
}

void HeadUpDisplayExpGaugeView::KeepShown() {
    _gaugeCanvasGroup->SetAlpha(1);
    _hideGaugeTask.Start(*this, HideInTime());
}

Routine<> HeadUpDisplayExpGaugeView::HideInTime() {
    co_await Seconds(ShowGaugeDuration);
    // The fade goes by frames, not by time: from 1 it takes seven steps to reach 0.
    for (; _gaugeCanvasGroup->Alpha() > 0; co_await NextFrame())
        _gaugeCanvasGroup->SetAlpha(std::max(_gaugeCanvasGroup->Alpha() - FadePerFrame, 0.0f));
}

void HeadUpDisplayLevelUpEffectView::Show(SceneObject& stage, Delegate<void()> onAnimationComplete) {
    // An inactive view can't play, so it calls back at once and the caller is not left waiting.
    if (!IsActiveAndEnabled()) return onAnimationComplete();
    if (!_animationTask.Running()) _animationTask.Start(*this, Play(stage, std::move(onAnimationComplete)));
}

Routine<> HeadUpDisplayLevelUpEffectView::Play(Ref<SceneObject> stage, Delegate<void()> onAnimationComplete) {
    SetPlaying(true);
    _animator->SetTrigger(Id("performance"));
    {
        const Ref sparks = Instantiate(*_particlePrefab, stage.Get());
        // The sparks live only as long as this block, and are gone before the wait for the
        // animator.
        const GiveBack remove([sparks] { Destroy(sparks); });
        for (ParticleSystem* particles : sparks->GetAllBelow<ParticleSystem>()) particles->Play();
        co_await Until([&] {
            return !sparks ||
                   std::ranges::none_of(sparks->GetAllBelow<ParticleSystem>(), &ParticleSystem::IsPlaying);
        });
    }
    co_await Until([this] {
        // The state alone is not enough: right after the trigger is set, the animator may still
        // stand in StandBy without having taken it up.
        return !_animator->IsSet(Id("performance")) && _animator->CurrentState() == Id("StandBy");
    });
    SetPlaying(false);
    onAnimationComplete();
}

void HeadUpDisplayLevelUpEffectView::SetPlaying(bool isPlaying) {
    _animator->SetEnabled(isPlaying);
    _levelUpImage->SetEnabled(isPlaying);
}

void HeadUpDisplayStatusUpNotificationView::Show() {
    _secondsSeen = 0;
    _comesAgain = false;
    StatusUpNotificationView::Show();
}

void HeadUpDisplayStatusUpNotificationView::GiveWay(bool isNeeded) {
    if (isNeeded) {
        // Called again on each frame of the interruption, it must leave here, or _comesAgain would
        // be worked out anew for a notice that is already hidden.
        if (!Animator().IsPlaying()) return;
        Hide();
        _comesAgain = _secondsSeen < ReadingTime;
    } else {
        // The replay starts from the beginning, but the seconds seen go on. Cut off at 1.2, the
        // notice returns; cut off again after one more second, it has passed 2 and stays away.
        if (std::exchange(_comesAgain, false)) Animator().Play("Notify", Tovanel::UI::PlayMode::Replay);
        if (_canvasGroup->Alpha() > 0) _secondsSeen += Clock::GameDelta();
    }
}

void HeadUpDisplayStatusUpNotificationView::OnDisabled() {
    if (!_canvasGroup) return;
    Hide();
    _comesAgain = false;
}

void HeadUpDisplayStatusUpNotificationView::Hide() {
    Animator().Stop(false);
    _canvasGroup->SetAlpha(0);
}

}
