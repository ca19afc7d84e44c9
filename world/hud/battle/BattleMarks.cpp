/*
 * Drives the small widgets over units in a fight: animator triggers for calls and thanks, a member
 * count, anima gauges, particles and a hit notice. Callers decide what to show and pass in the
 * values. The recruit view also takes itself down, by a routine that waits for the end of its
 * thanks.
 */
#include "world/hud/battle/BattleMarks.h"

#include "platform/animation/ParticleSystem.h"
#include "platform/core/Format.h"
#include "platform/core/Id.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"

namespace World {

COMPONENT(HeadUpDisplayBattleRecruitView);
COMPONENT(HeadUpDisplaySkirmishCapacityView);
COMPONENT(HeadUpDisplayAnimaGaugeView);
COMPONENT(HeadUpDisplaySkillReserveEffectView);
COMPONENT(HeadUpDisplayHitNoticeView);

void HeadUpDisplayBattleRecruitView::ShowAsRecruit() { Show(*_recruitRoot, "recruit"); }

void HeadUpDisplayBattleRecruitView::ShowAsAppreciate() {
    Show(*_appreciateRoot, "appreciate");
    _thanking.Start(*this, HideAfterThanks());
}

void HeadUpDisplayBattleRecruitView::Show(SceneObject& root, const char* trigger) {
    _animator->SetEnabled(true);
    // Both triggers are cleared first, so that one left over from an earlier call cannot fire
    // after the new one.
    for (const char* each : {"recruit", "appreciate"}) _animator->ResetTrigger(Id(each));
    _animator->SetTrigger(Id(trigger));
    root.SetActive(true);
}

Routine<> HeadUpDisplayBattleRecruitView::HideAfterThanks() {
    // All three conditions count: the trigger has been consumed, the state is reached, and it has
    // played through once (a normalized time of 1). Without the first, a state still standing at
    // its end from earlier thanks would end the wait at once.
    co_await Until([this] {
        return !_animator->IsSet(Id("appreciate")) && _animator->CurrentState() == Id("Appreciate") &&
               _animator->NormalizedTime() >= 1;
    });
    Hide();
}

void HeadUpDisplayBattleRecruitView::Hide() {
    if (_animator) _animator->SetEnabled(false);
    // This runs from OnDisabled too, so the references are tested before use.
    for (const Ref<SceneObject>& root : {_recruitRoot, _appreciateRoot}) {
        if (root) root->SetActive(false);
    }
}

void HeadUpDisplaySkirmishCapacityView::Setup(int32_t current, int32_t maxCapacity, bool hasReservation) {
    // Above the limit the places are hidden, yet the text is still written: 5 fighters for 4
    // places give "5/4".
    _places->SetActive(current <= maxCapacity);
    _capacityText->SetText(Format("{0}/{1}", current, maxCapacity));
    // Being full outranks a reservation: 4/4 takes the maximum colour with or without one, and 3/4
    // the reservation colour if there is one.
    _capacityText->SetColor(current >= maxCapacity ? _maxCapacityColor
                            : hasReservation       ? _reservationColor
                                                   : _defaultColor);
}

void HeadUpDisplayAnimaGaugeView::UpdateView(const AnimaCounts& animas) {
    bool holdsAny = false;
    for (const Ref<AnimaGaugeView>& gauge : _animaGaugeViews) {
        const int32_t count = animas.at(size_t(gauge->Element()));
        gauge->Object().SetActive(count > 0);
        if (count > 0) gauge->UpdateAnimaCount(count);
        holdsAny |= count > 0;
    }
    _elements->SetActive(holdsAny);
}

void HeadUpDisplaySkillReserveEffectView::AttachToRoot(SceneObject& root) {
    // The former instance goes first, so that a change of model does not leave two sets of
    // particles.
    Destroy(_instance);
    _instance = Instantiate(*_particlePrefab, &root);
}

void HeadUpDisplaySkillReserveEffectView::Show() {
    if (!_instance || !IsActiveAndEnabled()) return;
    for (ParticleSystem* particles : _instance->GetAllBelow<ParticleSystem>()) particles->Play();
}

void HeadUpDisplayHitNoticeView::Show(HitNoticeKind hitNoticeKind, bool isLeft) {
    if (!IsActiveAndEnabled()) return;
    // A scale of -1 on x mirrors the notice for the left side.
    Object().SetLocalScale({isLeft ? -1 : 1, 1, 1});
    _animator->SetInt(Id("hitNoticeKind"), int32_t(hitNoticeKind));
}

}
