#pragma once

#include "platform/animation/Animator.h"
#include "platform/scene/Calls.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/TextElement.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/SkeletonEffect.h"
#include "world/hud/panel/AnimaGaugeView.h"

// The small signs over the units of a fight.
namespace World {

using namespace Platform;

// Calls for help over the leader of a fight, or thanks the player who has come.
class HeadUpDisplayBattleRecruitView final : public Component {
  public:
    void ShowAsRecruit();
    // It hides by itself.
    void ShowAsAppreciate();
    void Hide();

    void OnDisabled() override { Hide(); }

    FIELDS(_animator, _recruitRoot, _appreciateRoot);

  private:
    void Show(SceneObject& root, const char* trigger);
    Routine<> HideAfterThanks();

    Ref<Animator> _animator;
    Ref<SceneObject> _recruitRoot, _appreciateRoot;
    RoutineSlot _thanking;
};

// How many fight a creature, and how many may.
class HeadUpDisplaySkirmishCapacityView final : public Component {
  public:
    void Setup(int32_t current, int32_t maxCapacity, bool hasReservation);

    FIELDS(_places, _capacityText, _defaultColor, _reservationColor, _maxCapacityColor);

  private:
    Ref<SceneObject> _places;
    Ref<TextElement> _capacityText;
    Color _defaultColor{1}, _reservationColor{1}, _maxCapacityColor{1};
};

// The anima that a creature holds: a gauge for each element of which it has any.
class HeadUpDisplayAnimaGaugeView final : public Component {
  public:
    void UpdateView(const AnimaCounts& animas);

    FIELDS(_elements, _animaGaugeViews);

  private:
    Ref<SceneObject> _elements;
    std::vector<Ref<AnimaGaugeView>> _animaGaugeViews;
};

// Sparks around the player who has chosen a card. The player's unit hangs them on each model that it gets.
class HeadUpDisplaySkillReserveEffectView final : public Component, public ISkeletonEffect {
  public:
    void Show();

    bool HasEffectInstance() const override { return bool(_instance); }
    void AttachToRoot(SceneObject& root) override;

    FIELDS(_particlePrefab);

  private:
    Asset<SceneObject> _particlePrefab;
    Ref<SceneObject> _instance;
};

ENUM(HitNoticeKind, (Player, 0), (Creature, 1));

// Warns of a fatal skill that is about to hit its unit. Shown again meanwhile, it only turns.
class HeadUpDisplayHitNoticeView final : public Component {
  public:
    void Show(HitNoticeKind hitNoticeKind, bool isLeft);
    // Called once for each Show.
    Delegate<void()> OnShowFinished;

    FIELDS(_animator);
    CALLS(OnAnimationFinished);

  private:
    void OnAnimationFinished() { std::exchange(OnShowFinished, {})(); }

    Ref<Animator> _animator;
};

}
