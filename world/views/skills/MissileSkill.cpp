/*
 * Sends pooled projectiles from the source to its main target and holds the finish back until they
 * have arrived. The action, or the clip's event for a missile that waits, leads to SpawnMissile,
 * which adds to _missiles; the late update flies them, returns those that arrive and starts the
 * impacts. CanFinish reads that list, so an arrived missile leaves it before the finish is tried.
 * The food variant adds a delay before the throw and an icon, loaded in a routine of its own.
 */
#include "world/views/skills/MissileSkill.h"

#include "platform/core/VectorRules.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/InstancePool.h"
#include "world/views/LegacyUnit.h"

namespace World {

COMPONENT(MissileSkill);
COMPONENT(MissileFoodSkill);

void MissileSkill::DoAction() {
    if (!MissileInfo.Enabled || !MissileInfo.Template) return AttackSkill::DoAction();
    _isPending = MissileInfo.WaitForEvent;
    if (!_isPending) SpawnMissile();
}

void MissileSkill::SpawnPendingMissiles() {
    // Cleared as it is read, so a second event in the same action throws nothing more.
    if (std::exchange(_isPending, false)) SpawnMissile();
}

void MissileSkill::SpawnMissile() {
    const SkillTargetInfo* const targets = Source() ? Source()->SkillTargetInfo.get() : nullptr;
    LegacyUnit* const target = targets && targets->MainTarget ? targets->MainTarget->Unit.Get() : nullptr;
    InstancePool* const pool = InstancePool::Get();
    if (!target || !pool || !MissileInfo.Template) {
        // Without a missile no arrival will end the skill, so the finish is tried here.
        FinishIfPossible();
        return;
    }
    SceneObject& projectile = *pool->Acquire(*MissileInfo.Template);
    _missiles.emplace_back(MissileInfo, projectile, *Source(), *target);
    Dress(projectile);
    RegisterLateUpdate();
}

void MissileSkill::Dress(SceneObject& projectile) {
    // The pool has forgotten its size.
    projectile.SetLocalScale(MissileInfo.Template->LocalScale());
    FacingUtils::UpdateFacing(projectile, Source()->GetFacing());
}

void MissileSkill::ManagedLateUpdate() {
    for (size_t i = 0; i < _missiles.size();) {
        if (_missiles[i].Fly(float(Clock::GameDelta()))) {
            ++i;
            continue;
        }
        ReleaseProjectile(_missiles[i].Projectile());
        // The next missile moves into index i, which is why i stays. While others still fly,
        // CanFinish refuses and the finish is left to a later arrival.
        _missiles.erase(_missiles.begin() + ptrdiff_t(i));
        SpawnImpacts();
        FinishIfPossible();
    }
    if (_missiles.empty()) UnregisterLateUpdate();
}

void MissileSkill::ReleaseProjectile(SceneObject* projectile) {
    if (!projectile) return;
    Undress(*projectile);
    if (InstancePool* pool = InstancePool::Get())
        return pool->Release(MissileInfo.Template.Get(), projectile);
    Destroy(projectile);
}

void MissileSkill::OnDisabled() {
    if (_missiles.empty()) return;
    for (const MissileController& missile : std::exchange(_missiles, {}))
        ReleaseProjectile(missile.Projectile());
    StartAllImpactEvents();
}

void MissileFoodSkill::OnStateStarted(SkillStateType type) {
    if (type == SkillStateType::Start) {
        _hasSpawned = false;
        _iconRoutine.Start(*this, ShowIcon());
    }
    MissileSkill::OnStateStarted(type);
    // With nobody to throw it to there is nothing to wait for.
    if (type == SkillStateType::Action && !HasTargets()) _hasSpawned = true;
}

Routine<> MissileFoodSkill::ShowIcon() {
    co_await Until([this] { return _masterFoodId.has_value(); });
    co_await _icon.Load(*_masterFoodId);
    if (!IsEnabled()) co_return;
    _icon.ShowOn(Object());
    // A projectile may have left while the icon was still loading, so those in flight get it now.
    for (const MissileController& missile : _missiles) {
        if (missile.Projectile()) _icon.ShowOn(*missile.Projectile());
    }
}

Routine<> MissileFoodSkill::Throw() {
    if (!IsNearly(Delay, 0)) co_await Seconds(Delay);
    // Set before the spawn, which tries to finish when there is no target; CanFinish would refuse
    // without it.
    _hasSpawned = true;
    SpawnMissile();
}

void MissileFoodSkill::OnDisabled() {
    MissileSkill::OnDisabled();
    // The next run must wait in ShowIcon for its own id instead of showing the former dish.
    _masterFoodId.reset();
    _iconRoutine.Stop();
    FoodIcon::HideOn(Object());
    _icon.Release();
}

}
