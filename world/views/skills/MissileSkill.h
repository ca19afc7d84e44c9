#pragma once

#include "world/views/skills/AttackSkill.h"
#include "world/views/skills/FoodIcon.h"
#include "world/views/skills/MissileController.h"

namespace World {

// Throws something at its main target; all targets are hit when that arrives.
class MissileSkill : public AttackSkill {
  public:
    World::MissileInfo MissileInfo;
    FIELDS_AFTER(AttackSkill, MissileInfo);

    // At the cast clip's event.
    void SpawnPendingMissiles();

    void ManagedLateUpdate() override;
    void OnDisabled() override;

  protected:
    bool CanFinish() const override { return AttackSkill::CanFinish() && _missiles.empty(); }
    void DoAction() override;
    void SpawnMissile();
    // When it leaves, and before it goes back to the pool.
    virtual void Dress(SceneObject& projectile);
    virtual void Undress(SceneObject&) {}

    std::vector<MissileController> _missiles;

  private:
    void ReleaseProjectile(SceneObject* projectile);

    bool _isPending = false;
};

// Throws a dish to somebody, after the skill's delay.
class MissileFoodSkill : public MissileSkill {
  public:
    void SetMasterFoodId(int32_t masterFoodId) { _masterFoodId = masterFoodId; }

    void OnDisabled() override;

  private:
    uint32_t OverriddenMethods() const override {
        return MissileSkill::OverriddenMethods() | Bit(SkillStateType::Start);
    }
    void OnStateStarted(SkillStateType type) override;
    bool CanFinish() const override { return MissileSkill::CanFinish() && _hasSpawned; }
    void DoAction() override { Start(Throw()); }
    void Dress(SceneObject& projectile) override { _icon.ShowOn(projectile); }
    void Undress(SceneObject& projectile) override { FoodIcon::HideOn(projectile); }
    Routine<> ShowIcon();
    Routine<> Throw();

    std::optional<int32_t> _masterFoodId;
    FoodIcon _icon;
    RoutineSlot _iconRoutine;
    bool _hasSpawned = false;
};

}
