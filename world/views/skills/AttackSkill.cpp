/*
 * Takes the targets from its caster when the action starts and visits the main one, then the
 * others. Each hit is shown now or after a delay by a pooled skill placed at the target, and that
 * skill's start or action reports the impact. Hits that can't be shown go straight to the report.
 */
#include "world/views/skills/AttackSkill.h"

#include "foundation/numbers/VectorExtensions.h"
#include "platform/core/VectorRules.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "world/views/LegacyUnit.h"

namespace World {

COMPONENT(AttackSkill);

void AttackSkill::OnStateStarted(SkillStateType type) {
    if (type != SkillStateType::Action) return;
    _skillTargetInfo = Source() ? Source()->SkillTargetInfo : nullptr;
    if (HasTargets()) DoAction();
}

// Without a caster there is nothing to wait for; otherwise both the cast and the skill's own
// activity must be over.
bool AttackSkill::CanFinish() const { return !Source() || (!Source()->IsCasting && !IsActive()); }

void AttackSkill::Finish() {
    ClearVisualTargets();
    Skill::Finish();
}

void AttackSkill::OnDestroyed() {
    // A skill destroyed halfway still drops its targets and ends properly.
    if (!IsFinished()) Finish();
}

void AttackSkill::ForEachTarget(void (AttackSkill::*visit)(const TargetInfo&)) {
    // Holds the list during the loop, as a listener to an impact may clear the skill's own
    // pointer.
    const std::shared_ptr<const SkillTargetInfo> targets = _skillTargetInfo;
    if (!targets) return;
    if (targets->MainTarget) (this->*visit)(*targets->MainTarget);
    for (const TargetInfo& target : targets->SubTargets) (this->*visit)(target);
}

void AttackSkill::StartAllImpactEvents() { ForEachTarget(&AttackSkill::ReportImpact); }

void AttackSkill::SpawnImpacts() { ForEachTarget(&AttackSkill::SpawnImpact); }

const HitInfo& AttackSkill::HitInfoFor(const TargetInfo& target) const {
    return target.SkillHitEffectType == SkillHitEffectType::Ally ? allyHitInfo : hitInfo;
}

void AttackSkill::SpawnImpact(const TargetInfo& target) {
    const HitInfo& hit = HitInfoFor(target);
    // A hidden object can't wait.
    if (!hit.Enabled || IsNearly(hit.Delay, 0) || !Object().IsActiveInHierarchy())
        return SpawnImpactNow(target);
    // If the first delayed hit waits 0.2 seconds, an ally's hit set to 0.5 waits 0.2 as well.
    if (!_waitDelay) _waitDelay = hit.Delay;
    Start(SpawnImpactLater(target));
}

// Takes the target by value, because the routine runs on after the caller's reference may be gone.
Routine<> AttackSkill::SpawnImpactLater(TargetInfo target) {
    co_await Seconds(*_waitDelay);
    SpawnImpactNow(target);
}

void AttackSkill::SpawnImpactNow(const TargetInfo& target) {
    const HitInfo& hit = HitInfoFor(target);
    // Checked when the hit is due and not when it was scheduled, since the unit or the caster can
    // change during the wait.
    const bool isSeen = hit.Enabled && target.ShowHitEffect && target.Unit && target.Unit->IsActiveModel() &&
                        Source() && Source()->ShowEffect;
    Skill* const impact = isSeen ? FromPool(hit.SkillTemplate) : nullptr;
    if (!impact) return ReportImpact(target);

    // Added before the activation below, so that no state it starts goes unheard. The listener
    // keeps its own copy of the target and is bound to the life of this skill.
    impact->AddStateStartedListener(WhileAlive(*this, [this, target](Skill& started, SkillStateType) {
        const SkillStateType state = started.CurrentState();
        if (state == SkillStateType::Start || state == SkillStateType::Action) ReportImpact(target);
    }));
    const glm::vec3 position = target.Unit->GetAttachmentPosition(hit.Attachment);
    impact->SetPosition(hit.UseJitter ? Foundation::ApplyJitter(position, hit.Jitter) : position);
    impact->ActivateWith(target.Unit.Get());
}

}
