/*
 * Keeps a row of MP balls and a number in step with the mediator. An update only stores the newest
 * value in _mp; a request to apply it joins _animationQueue, which ShowChanges works off by
 * running Vanish or Gain until _showingMpBallCount has caught up. Gain may send a loose ball from
 * the field to a slot, and OnLanded lights that slot when it arrives. An initialize notice skips
 * all this and sets the row at once.
 */
#include "world/hud/panel/MpGaugeView.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/core/Waits.h"
#include "platform/drawing/Camera.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"

namespace World {

COMPONENT(MpGaugeView);

namespace {

constexpr Punch MpTextPunchScale{{0.5f, 0.5f, 0}, 0.2414, 5};

glm::vec2 ScreenPointOf(const SceneObject& object) {
    const Camera* const camera = Need(object.GetAbove<Canvas>()).TouchCamera();
    return camera ? camera->ToScreen(object.WorldPosition()) : object.WorldPosition();
}

}

void MpGaugeView::OnStart() {
    if (_gaugeMpBalls.empty()) Initialize();
    _joining.Start(*this, Join());
}

void MpGaugeView::OnEnd() {
    _joining.Stop();
    Unregister(_gauge);
    _animationQueue.clear();
    _showing.Stop();
}

void MpGaugeView::OnDestroyed() {
    // The loose balls were made without a parent, so destroying this object alone would leave them
    // behind.
    for (const Ref<MpBallDropView>& drop : _droppableMpBallCache)
        if (drop) Destroy(&drop->Object());
}

// Nothing is made while MP changes. A slot may have one ball flying to it and another still vanishing.
void MpGaugeView::Initialize() {
    MpBallDropView::CacheAnimationInfo();
    const int32_t maxMp = Data::Master().CommonParametersTable->PlayerMaxMp();
    for (int32_t slot = 0; slot < maxMp; ++slot) {
        _gaugeMpBalls.emplace_back(Instantiate(_mpBallPrefab, _slots.Get()))->Hide();
        for (int spare = 0; spare < 2; ++spare)
            _droppableMpBallCache.emplace_back(
                Instantiate(_droppableMpBallPrefab, nullptr, {}, Begin::Inactive));
    }
    _aliveMpBallDrops.resize(_gaugeMpBalls.size());
}

Routine<> MpGaugeView::Join() {
    co_await _gauge.Registered();
    // The handlers are in place before the current status is asked for, so no change can slip by
    // between the answer and the first notice.
    const auto initialize = Bind<&MpGaugeView::OnReceiveMpGaugeInitializeNotify>(this);
    _gauge.Hear(&MpGaugeMediator::NotifyMpGaugeInitialize, initialize);
    _gauge.Hear(&MpGaugeMediator::NotifyPlayerMpUpdated, Bind<&MpGaugeView::OnReceiveMpUpdatedNotify>(this));
    _gauge.Hear(&MpGaugeMediator::RequestMpGaugeApplyStatusToView,
                Bind<&MpGaugeView::OnReceiveMpGaugeApplyStatusToViewRequest>(this));
    _gauge->RequestCurrentMpStatus(initialize);
}

int32_t MpGaugeView::LitBalls() const {
    return int32_t(
        std::ranges::count_if(_gaugeMpBalls, [](const Ref<MpBall>& ball) { return ball->IsShow(); }));
}

void MpGaugeView::OnReceiveMpGaugeInitializeNotify(int32_t mp, int32_t) {
    // ShowChanges must be stopped before the balls are set, or it would go on altering them
    // towards an older target.
    _animationQueue.clear();
    _showing.Stop();
    for (int32_t slot = 0; slot < SlotCount(); ++slot) {
        if (slot < mp) {
            _gaugeMpBalls[slot]->Show();
        } else {
            _gaugeMpBalls[slot]->Hide();
        }
    }
    _mp = mp;
    ShowNumber(mp);
}

void MpGaugeView::OnReceiveMpGaugeApplyStatusToViewRequest(const Delegate<void(int32_t)>& onCompleted,
                                                           const std::optional<glm::vec3>& dropPosition) {
    _animationQueue.push_back({onCompleted, dropPosition});
    if (!_showing.Running()) _showing.Start(*this, ShowChanges());
}

// One after another, and each by how things stand when its turn comes.
Routine<> MpGaugeView::ShowChanges() {
    while (!_animationQueue.empty()) {
        const Change change = std::move(_animationQueue.front());
        _animationQueue.pop_front();
        if (std::max(_mp, 0) == _showingMpBallCount) continue;
        // _mp may have moved several times since the request. If 2 is shown and it is 5 by now,
        // this one turn gains all three, and a later turn finds nothing left to show.
        co_await (_mp < _showingMpBallCount ? Vanish() : Gain(change.DropPosition));
        change.OnCompleted(_showingMpBallCount);
    }
}

Routine<> MpGaugeView::Vanish() {
    // A copy, since _mp may change during the waits below, and the number must match the balls
    // that were really set.
    const int32_t target = _mp;
    for (int32_t slot = SlotCount(); slot-- > 0;) {
        if (const auto drop = std::exchange(_aliveMpBallDrops[slot], nullptr)) drop->Consume();
        MpBall& ball = *_gaugeMpBalls[slot];
        ball.Expect(false);
        if (slot < target) {
            ball.Show();
            continue;
        }
        // Going from 4 to 2 in a row of five takes a frame each for slots 4, 3 and 2, of which
        // only 3 and 2 play Consume; slots 1 and 0 are lit without a wait.
        if (ball.IsShow()) ball.Consume();
        co_await NextFrame();
    }
    ShowNumber(target);
}

// It is over when the last ball has been launched, not when that lands.
Routine<> MpGaugeView::Gain(std::optional<glm::vec3> dropPosition) {
    const int32_t target = _mp;
    for (int32_t slot = 0; slot < std::min(target, SlotCount()); ++slot) {
        MpBall& ball = *_gaugeMpBalls[slot];
        // A dark slot is lit directly when there is no place to drop from or no free loose ball;
        // otherwise it waits for OnLanded.
        if (!ball.IsShow() && !(dropPosition && Launch(slot, *dropPosition))) ball.Show();
        co_await NextFrame();
    }
    ShowNumber(target);
    _punch.Complete();
    _punch = PunchScale(_mpText->Object(), MpTextPunchScale);
}

// Whether a ball is on its way there now.
bool MpGaugeView::Launch(int32_t slot, const glm::vec3& dropPosition) {
    if (_aliveMpBallDrops[slot]) return true;
    const auto free = std::ranges::find_if(_droppableMpBallCache, [](const Ref<MpBallDropView>& drop) {
        return drop && !drop->Object().IsActive();
    });
    if (free == _droppableMpBallCache.end()) return false;

    MpBallDropView* const drop = free->Get();
    _aliveMpBallDrops[slot] = drop;
    // Being active marks the ball as taken until OnLanded switches it off.
    drop->Object().SetActive(true);
    _gaugeMpBalls[slot]->Expect(true);
    drop->NotifyAnimationCompleted = WhileAlive(*this, [this, slot, drop] { OnLanded(slot, *drop); });
    drop->Drop(ScreenPointOf(_gaugeMpBalls[slot]->Object()), dropPosition);
    return true;
}

void MpGaugeView::OnLanded(int32_t slot, MpBallDropView& drop) {
    drop.Object().SetActive(false);
    // Vanish may already have taken this ball out of the slot and Launch put another in, whose
    // entry must stay.
    if (_aliveMpBallDrops[slot] == &drop) _aliveMpBallDrops[slot] = nullptr;
    // The ball may have been spent on its way, or a newer one be under way in its place.
    if (_aliveMpBallDrops[slot]) return;
    _gaugeMpBalls[slot]->Expect(false);
    // _mp may have fallen during the flight. With _mp at 4, a ball that lands in slot 4 lights
    // nothing, as slots 0 to 3 are the filled ones.
    if (slot >= _mp) return;
    _gaugeAnimation->Rewind();
    _gaugeAnimation->Play();
    _gaugeMpBalls[slot]->Gain();
}

void MpGaugeView::ShowNumber(int32_t mp) {
    _showingMpBallCount = std::max(mp, 0);
    _mpText->SetText(std::to_string(_showingMpBallCount));
}

}
