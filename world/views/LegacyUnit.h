#pragma once

#include <span>

#include "data/masterdata/EquipmentVisuals.h"
#include "foundation/ManagedBehaviour.h"
#include "platform/core/Event.h"
#include "platform/drawing/materials/PropertyBlock.h"
#include "platform/motion/Animation.h"
#include "platform/scene/OptionalRef.h"
#include "world/ecs/entities/SkeletonEffect.h"
#include "world/views/animation/AnimationEventHandler.h"
#include "world/views/animation/UnitControllerState.h"
#include "world/views/materials/MaterialProperties.h"
#include "world/views/skeleton/Placement.h"
#include "world/views/skills/SkillExecutor.h"
#include "world/views/skills/SkillTargetInfo.h"

namespace Platform {
class Mesh;
class SkinnedMeshRenderer;
}

namespace World {

class AttachmentHelper;
class EmotionKit;
class EnchantmentVisualKit;
class FaceAnimator;
class LegacyAccessory;
class LegacySkeleton;
class LegacyWeapon;
class LegacyWeaponComponent;
class UnitController;

// All that is seen and heard of one unit. AsyncBuilder gives it its model; engines drive it through this and
// never touch the model. While it has none, requests do nothing and questions are answered with false.
class LegacyUnit : public Foundation::ManagedBehaviour, public IAnimationEventReceiver, public IHasSkeleton {
  public:
    LegacyUnit();
    ~LegacyUnit() override;

    // The model hangs below it: it is scaled, and shaken by hits.
    Ref<SceneObject> unitViewHolder;
    FIELDS(unitViewHolder, _modelObject);

    // None for what is not built like a character.
    Types::Race Race{};
    bool DisableRandomIdleAnimation = false;
    // Whether the effects of its skills and equipment are shown.
    bool ShowEffect = true;
    bool IsChannelling = false, IsCasting = false;
    Event<> OnJumpStarted, OnJumpFinished;

    // The model and its place.

    void SetModelObject(SceneObject* model, std::shared_ptr<const LegacySkeleton> skeleton);
    // Forgets the model, which is its giver's to destroy.
    void RemoveModel();
    // Ends it, with the effects and the skills that are the unit's own. Nothing uses it yet.
    void DestroyModelObject();
    SceneObject* GetModelObject() const { return _modelObject.Get(); }
    const LegacySkeleton* GetSkeleton() const { return _skeleton.get(); }
    SceneObject* SkeletonRoot() override;
    const Mesh* GetMesh() const;
    // The body alone.
    void SetViewVisible(bool visible);

    const glm::vec3& Scale() const { return _scale; }
    void SetScale(const glm::vec3& scale);
    Facing GetFacing() const { return _facing; }
    void SetFacing(Facing facing);
    void FaceTowards(const SceneObject& target);

    bool IsValid() const { return bool(unitViewHolder); }
    bool IsActiveModel() const;
    bool IsCharacter() const;
    bool IsCreature() const;
    bool IsLikeCharacter() const { return IsCharacter() || Race != Types::Race::None; }

    // Attachment points.

    void SetAttachments(std::vector<LegacyAttachment> attachments);
    AttachmentHelper* GetAttachmentHelper() const;
    glm::vec3 GetAttachmentPosition(AttachmentName name) const;
    SceneObject& GetAttachmentTransform(AttachmentName name) const;
    void MoveTo(SceneObject& object, AttachmentName name, const Placement& placement = {});
    void AttachTo(SceneObject& object, AttachmentName name, const Placement& placement, bool preserveScale);
    void AttachTo(SceneObject& object, std::string_view boneName, const Placement& placement,
                  bool preserveScale);

    // Animation.

    void SetAnimations(Asset<AnimationKit> kit, bool update);
    void SetAnimationOverrides(Asset<AnimationKit> kit, size_t index);
    void SetAnimationSpeed(float speed);
    // True when that changes anything.
    bool SetAnimationReplacement(AnimationName name, AnimationName replacement);
    bool ClearAnimationReplacement(AnimationName name) {
        return SetAnimationReplacement(name, AnimationName::None);
    }
    void PlayState(UnitControllerState state);
    void PlayAnimation(AnimationName name);
    bool IsPlaying(AnimationName name) const;
    bool HasAnimation(AnimationName name) const;

    bool IsInCombat() const;
    bool IsStunned() const;
    bool IsDead() const;
    bool IsRunning() const;
    bool IsDisabled() const { return IsStunned() || IsDead(); }
    bool CurrentStateIs(UnitControllerState state) const;
    float GetCurrentStateNormalizedTime() const;

    void SetBool(UnitControllerBool name, bool value);
    bool GetBool(UnitControllerBool name) const;
    void SetDead(bool value) { SetBool(UnitControllerBool::IsDead, value); }
    void SetInCombat(bool value) { SetBool(UnitControllerBool::InCombat, value); }
    void SetRunning(bool value) { SetBool(UnitControllerBool::IsRunning, value); }
    void SetStunned(bool value) { SetBool(UnitControllerBool::IsStunned, value); }
    void SetDespawned(bool value) { SetBool(UnitControllerBool::Despawned, value); }
    void SetShowWeapon(bool value) { SetBool(UnitControllerBool::ShowWeapon, value); }
    bool GetShowWeapon() const { return GetBool(UnitControllerBool::ShowWeapon); }
    void SetInteger(UnitControllerInteger name, int32_t value);

    void SetTrigger(UnitControllerTrigger name);
    void TriggerAction() { SetTrigger(UnitControllerTrigger::Action); }
    void TriggerChannel() { SetTrigger(UnitControllerTrigger::Channel); }
    void TriggerCancel() { SetTrigger(UnitControllerTrigger::Cancel); }
    void TriggerJump() { SetTrigger(UnitControllerTrigger::Jump); }
    void TriggerRoar() { SetTrigger(UnitControllerTrigger::Extra0); }
    void TriggerCast(CastAnimationName castAnimation);
    void TriggerDamage(DamageAnimationName damageAnimation);
    void ResetTrigger(UnitControllerTrigger name);
    void ResetAction() { ResetTrigger(UnitControllerTrigger::Action); }
    void ResetChannel() { ResetTrigger(UnitControllerTrigger::Channel); }
    void ResetCancel() { ResetTrigger(UnitControllerTrigger::Cancel); }
    void ResetJump() { ResetTrigger(UnitControllerTrigger::Jump); }

    // Emotes, face and sounds.

    void PlayEmote(Asset<EmotionKit> emote, bool fromStart);
    // Back to standing; the emote is reset when its state is left.
    void StopEmote();
    void ResetEmote();
    void StopCurrentEmoteSkill();
    const EmotionKit* CurrentEmote() const { return _currentEmote.Get(); }
    bool IsEmoting() const;

    FaceAnimator& GetFaceAnimator();
    bool CanBlink() const;

    void SetSounds(SoundList sounds) { _sounds = std::move(sounds); }
    void PlaySound(int32_t index);
    void PlayWeaponSound(int32_t index);
    void PlayEmoteSound(int32_t index);

    // Weapons and accessories: the unit releases those that it was given.

    // The pieces in its hands.
    Ref<LegacyWeaponComponent> LeftWeapon, RightWeapon;

    // For units without a race, whose weapon is a part of their model.
    void SetHasWeapon(bool value) { _hasWeapon = value; }
    bool HasWeapon() const;
    LegacyWeapon* MainWeapon() const { return _mainWeapon.Get(); }
    // The main one, or that of a skill.
    LegacyWeapon* CurrentWeapon() const { return _currentWeapon.Get(); }
    bool WeaponIsDrawn() const { return _weaponIsDrawn; }

    void SetMainWeapon(LegacyWeapon* weapon, bool forceCurrent);
    // None is the main weapon.
    void SetCurrentWeapon(LegacyWeapon* weapon);
    void AttachWeapon(LegacyWeapon* weapon, bool setAnimations);
    void AttachWeapon(bool setAnimations);
    void RestoreWeapons();
    void DrawWeapon();
    void SheatheWeapon();
    void RaiseCurrentWeapon();
    void LowerCurrentWeapon();
    // The main weapon.
    void SetWeaponVisible(bool value);
    void RemoveWeapons();
    void ClearAllWeaponAnimations();

    void SetHatAnimations(Asset<AnimationKit> kit) { _hatAnimations = std::move(kit); }
    void SetCloakAnimations(Asset<AnimationKit> kit) { _cloakAnimations = std::move(kit); }
    const std::vector<Ref<LegacyAccessory>>& Accessories() const { return _accessories; }
    void AttachAccessory(LegacyAccessory& accessory);
    void RemoveAccessory(Ref<LegacyAccessory> accessory);
    void RemoveAllAccessories();
    void SetAccessoriesVisible(bool visible);
    void SetAccessoryAnimationOverrides(Data::AccessoryType type, const Asset<AnimationKit>& kit,
                                        size_t index);

    // Its look: what is set shows once it is applied.

    void SetEyeColors(const Color& iris, const Color& highlights);
    void SetHairColors(const Color& base, const Color& highlights);
    void SetSkinColors(const Color& base, const Color& marks);
    void SetOutline(const Color& color, float thickness) { _materialProperties.Outline = {color, thickness}; }
    void SetHitColor(const Color& hitColor) { _materialProperties.HitColor = hitColor; }
    void SetupDissolve(Dissolve dissolve) { _materialProperties.Dissolve = std::move(dissolve); }
    // None leaves that part as it is.
    void SetFaceFaceTextures(std::shared_ptr<Texture> leftEye, std::shared_ptr<Texture> rightEye,
                             std::shared_ptr<Texture> mouth);
    // A fade, which applies itself, where the duration is above 0.
    void SetDitherAlpha(float alpha, float duration);

    const PropertyBlock& GetMaterialProperties();
    // To the body, and with `recursive` to its weapon and accessories.
    void ApplyMaterialProperties(bool recursive = true);
    void EnableDissolve() { SetDissolving(true); }
    void DisableDissolve() { SetDissolving(false); }

    // A flash, and a jolt away from this side.
    void OnHitAction(float duration, const Color& hitColor, bool shake, Facing shakeFacing);

    // Skills.

    // Those of its weapon, or a creature's own; some may be none.
    std::vector<Ref<Skill>> Skills;
    Ref<Skill> SpawnEffect, DespawnEffect, DeathEffect;
    // These three serve one cast: they are emptied when it has finished or is cancelled.
    std::shared_ptr<World::SkillTargetInfo> SkillTargetInfo;
    Event<const World::SkillTargetInfo::TargetInfo&> ImpactStateStarted;
    Event<const std::shared_ptr<World::SkillTargetInfo>&> SkillFinished;

    // `beforeActivate` is the moment to set the targets and to listen. Nothing starts for an id that the unit
    // lacks.
    void ActivateSkill(int32_t masterSkillId, int32_t visualKitId, bool channeling, bool showWeapon,
                       const Delegate<void()>& beforeActivate = {});
    void ActivateSkill(Skill* skill, bool channeling, bool showWeapon,
                       const Delegate<void()>& beforeActivate = {});
    // SkillFinished is not raised for what is cancelled.
    void CancelSkill(int32_t masterSkillId, int32_t visualKitId);
    void CancelCurrentSkill();
    bool IsActivatingSkill(int32_t masterSkillId, int32_t visualKitId) const;
    bool IsCurrentSkillActivating() const;

    // It stays the current one after it has finished.
    Skill* CurrentSkill() const { return _currentSkill.Get(); }
    void SetCurrentSkill(Skill* skill);
    int32_t CurrentSkillVisualKitId() const { return _currentSkillVisualKitId; }
    int32_t CurrentMasterSkillId() const { return _currentMasterSkillId; }
    SkillExecutor& GetSkillExecutor() { return _skillExecutor; }
    void ClearTargets() { SkillTargetInfo = nullptr; }
    void ClearSkills();
    // The last one with this id, or none.
    static Skill* TryGetSkill(std::span<const Ref<Skill>> skills, int32_t visualKitId);

    // One of its skills beside the current one, as clips ask for it.
    void ActivateEffect(int32_t visualKitId);
    void DeactivateEffect(int32_t visualKitId);

    // Enchantments: their kits stay their giver's.

    void AddEnchantment(EnchantmentVisualKit& visualKit, bool playOnce);
    void ActivateEnchantStart(const EnchantmentVisualKit& visualKit);
    // A quiet one goes without its end effect.
    bool RemoveEnchantment(const EnchantmentVisualKit& visualKit, bool quiet);
    void RemoveEnchantmentAt(int32_t index, bool quiet);
    void RemoveAllEnchantments(bool quiet);
    std::vector<EnchantmentVisualKit*> GetEnchantments() const;
    bool HasEnchant() const { return !_enchantmentList.empty(); }
    // -1 when all have had their one showing.
    int32_t FindNextEnchantment() const;

    void OnAnimationEvent(EventName eventName) override;
    void OnCreated() override;
    void OnStart() override;
    void ManagedUpdate() override;
    void OnDestroyed() override;

  private:
    struct EnchantmentInfo {
        Ref<EnchantmentVisualKit> VisualKit;
        bool DisplayOnce = false, HasPlayed = false, WaitStartSkill = false;
    };

    void SetEmoteAnimations(const EmotionKit& emote);
    void SetDissolving(bool on);
    Routine<> ReactToHit(float duration, Color hitColor, bool shake, Facing shakeFacing);
    void TakeOff(const LegacyWeapon& weapon);
    void OnCurrentSkillFinished(Skill& skill);
    void OnImpactStateStarted(const World::SkillTargetInfo::TargetInfo& target);
    void StopListeningTo(Skill& skill);
    void ForgetCast();
    void OnFootStepEvent(EventName eventName);
    glm::vec3 GetFootStepPosition(EventName eventName) const;
    void OnEnchantStartSkillFinished(Skill& skill);
    void LoopEnchantments();
    void WindDown(const Ref<EnchantmentVisualKit>& visualKit, bool quiet);

    OptionalRef<SceneObject> _modelObject;
    Ref<UnitController> _unitController;
    Ref<SkinnedMeshRenderer> _renderer;
    std::shared_ptr<const LegacySkeleton> _skeleton;
    std::vector<LegacyAttachment> _attachments;
    std::unique_ptr<AttachmentHelper> _attachmentHelper;
    glm::vec3 _scale{1};
    Facing _facing = Facing::Right;
    SoundList _sounds;

    Asset<EmotionKit> _currentEmote;
    Ref<SceneObject> _emoteEffect;
    std::unique_ptr<FaceAnimator> _faceAnimator;

    Ref<LegacyWeapon> _mainWeapon, _currentWeapon;
    bool _hasWeapon = false, _weaponIsDrawn = false;
    std::vector<Ref<LegacyAccessory>> _accessories;
    Asset<AnimationKit> _hatAnimations, _cloakAnimations;

    MaterialProperties _materialProperties;
    PropertyBlock _propertyBlock;
    Animation _ditherValueAnimation;
    bool _isDissolving = false;
    TaskSlot _hitAction;

    SkillExecutor _skillExecutor{*this};
    Ref<Skill> _currentSkill;
    int32_t _currentSkillVisualKitId = -1, _currentMasterSkillId = -1;
    std::vector<Ref<Skill>> _activeEffects;

    std::vector<EnchantmentInfo> _enchantmentList;
    // The ids of the loops that run: enchantments that share one show it once.
    std::vector<int32_t> _activeLoops;
};

class LegacyCharacter final : public LegacyUnit {};
class LegacyCreature : public LegacyUnit {};
class Npc final : public LegacyUnit {};

}
