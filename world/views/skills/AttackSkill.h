#pragma once

#include "world/views/skills/Skill.h"
#include "world/views/skills/SkillTargetInfo.h"

namespace World {

// How a hit is shown on its target.
struct HitInfo {
    bool Enabled = false, UseJitter = false;
    // Seconds after the action.
    float Delay = 0;
    AttachmentName Attachment{};
    Asset<SceneObject> SkillTemplate;
    glm::vec3 Jitter{};
    FIELDS(Enabled, UseJitter, Delay, Attachment, SkillTemplate, Jitter);
};

// A skill with targets. At its action it shows a hit on each and reports it; one that can't be shown is
// reported at once. It does not finish before its caster's clip has.
class AttackSkill : public Skill {
  public:
    CastAnimationName castAnimation = CastAnimationName::Attack;
    HitInfo hitInfo, allyHitInfo;
    FIELDS_AFTER(Skill, castAnimation, hitInfo, allyHitInfo);

    SkillImpactStartedHandler ImpactStateStarted;

    CastAnimationName ActionAnimation() const { return castAnimation; }
    bool HasEnemyImpact() const { return hitInfo.Enabled && hitInfo.SkillTemplate; }
    bool HasAllyImpact() const { return allyHitInfo.Enabled && allyHitInfo.SkillTemplate; }
    void ClearVisualTargets() { _skillTargetInfo = nullptr; }
    // Reports every target's hit, and shows none.
    void StartAllImpactEvents();

    void OnDestroyed() override;

  protected:
    uint32_t OverriddenMethods() const override { return Bit(SkillStateType::Action); }
    void OnStateStarted(SkillStateType type) override;
    bool CanFinish() const override;
    void Finish() override;

    // With at least one target.
    virtual void DoAction() { SpawnImpacts(); }
    void SpawnImpacts();
    bool HasTargets() const { return _skillTargetInfo && _skillTargetInfo->HasTargets(); }

  private:
    using TargetInfo = SkillTargetInfo::TargetInfo;

    void ForEachTarget(void (AttackSkill::*visit)(const TargetInfo&));
    const HitInfo& HitInfoFor(const TargetInfo& target) const;
    void SpawnImpact(const TargetInfo& target);
    Routine<> SpawnImpactLater(TargetInfo target);
    void SpawnImpactNow(const TargetInfo& target);
    void ReportImpact(const TargetInfo& target) { ImpactStateStarted(target); }

    std::shared_ptr<const SkillTargetInfo> _skillTargetInfo;
    // That of the first delayed hit holds for all later ones.
    std::optional<float> _waitDelay;
};

}
