#pragma once

#include <memory>

#include "ui/cards/WeaponCardView.h"
#include "world/ecs/components/ActivatableWeapon.h"
#include "world/hud/panel/AnimaGlow.h"
#include "world/hud/panel/PressSession.h"
#include "world/hud/panel/RecastOverlay.h"
#include "world/player/panel/CardRules.h"

namespace World {

// What lights the cards of the hand.
struct HandState : CardMeans {
    bool IsPanelUsable = false;
};

// One card of the hand. Its animator has a layer for its life (drawn, charging, performing, gone) and one for
// the finger. It asks nobody for anything: the panel tells it what happens.
class ActivatableWeaponCardView final : public Tovanel::UI::WeaponCardViewBase {
  public:
    // Called once.
    Delegate<void()> OnDisappeared;

    void SetupCard(std::shared_ptr<ActivatableWeapon> weapon, const HandState& hand);
    const std::shared_ptr<ActivatableWeapon>& Weapon() const { return _weapon; }

    void SetHand(const HandState& hand) { _hand = hand; }
    // Forced, it also shows the result on a card that is being played.
    void UpdateUsableState(bool doAnimation, bool force);
    bool IsUsable() const { return _isUsable; }
    void UpdateLevel();
    void UpdateCost() override;
    void UpdateView() override;

    // Slides from where it is into its slot.
    void RefreshAnimation();
    void PickUpAnimation();
    void PutDownAnimation();

    // Their effects play below `effectRoot`, over the other cards.
    void DrawAnimation(SceneObject& effectRoot);
    void StartCharge(SceneObject& effectRoot);
    void StartPerform(SceneObject& effectRoot);
    void ChargeCancel() { EndCharge(false); }
    void ChargeInterrupt() { EndCharge(true); }
    void EndPerformAndDisappear();
    void PopAnimation();
    void ResetAnimation();
    // Charging, performing or disappearing.
    bool IsPerforming() const;

    void StartCooldownAnimation();
    void ReloadAnimation();

    // For the behaviours of its animator's states.
    void OnStateEnter(std::string_view state);
    void OnStateExit(std::string_view state);

    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

    FIELDS_AFTER(WeaponCardViewBase, _levelText, _face, _cooldown, _reloadFlash, _backgroundEffect,
                 _frameEffect, _requireAnimaFrameEffect, _requireAnimaShineEffect, _drawAnimaImages,
                 _chargeEffects, _performEffects, _effectRoot, _drawEffect, _interruptEffect,
                 _disappearEffect);
    CALLS(EnableDrawAnimaEffect);

  private:
    void EnableDrawAnimaEffect();
    void EndCharge(bool isInterrupted);
    void SetLife(std::string_view parameter);
    void SetCardEffect(bool isShow);
    void UpdateCardEffectRoot(SceneObject* effectRoot, bool front);
    void MoveY(float to);
    void OnRecastFinished();
    SceneObject& EffectByRarity(const std::vector<Ref<AnimaGlow>>& effects) const;
    SceneObject* EffectOfState(std::string_view state) const;

    Ref<TextElement> _levelText;
    Ref<CanvasGroup> _face;
    Ref<RecastOverlay> _cooldown;
    Ref<Graphic> _reloadFlash;
    Ref<Image> _backgroundEffect;
    Ref<AnimaGlow> _frameEffect, _requireAnimaFrameEffect, _requireAnimaShineEffect;
    std::vector<Ref<Image>> _drawAnimaImages;
    std::vector<Ref<AnimaGlow>> _chargeEffects, _performEffects;  // by the skill's rarity
    Ref<SceneObject> _effectRoot, _drawEffect, _interruptEffect, _disappearEffect;

    Ref<Animator> _animator;
    Ref<PressMotion> _press;
    Ref<CanvasGroup> _canvasGroup;
    std::shared_ptr<ActivatableWeapon> _weapon;
    HandState _hand;
    bool _isUsable = true;
    Animation _localMove, _refresh, _reload;
    TransformWatch _moved;
};

}
