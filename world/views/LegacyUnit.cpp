/*
 * Stands between the game and the model of a unit. SetModelObject ties a model to its controller,
 * renderer and attachment helper, and RemoveModel lets them go again; in between, calls for
 * animations, attachments and emotes are passed on to these helpers. Without a model most calls do
 * nothing or give a neutral answer, so callers need not ask first. In the other direction, events
 * inside the model's clips arrive in OnAnimationEvent, which hands them to weapons, face, effects,
 * sounds or the current skill.
 */
#include "world/views/LegacyUnit.h"

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/InstancePool.h"
#include "world/views/EmotionKit.h"
#include "world/views/FaceAnimator.h"
#include "world/views/animation/UnitController.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/skeleton/AttachmentHelper.h"
#include "world/views/skills/MissileSkill.h"

namespace World {

COMPONENT(LegacyCharacter);
COMPONENT(LegacyCreature);
COMPONENT(Npc);

namespace {

// The bones that stand in for points which a unit's table lacks. Models spell their feet in two ways.
struct Fallback {
    AttachmentName Name;
    const char* Bone;
    // Defaults to Bone, so only the feet name two. MoveTo takes this one and the other calls take
    // Bone: for FootLeft that is "L_Foot" against "L_foot".
    const char* BoneForMoving = Bone;
};

constexpr Fallback s_fallbacks[] = {
    {AttachmentName::Root, "Root"},
    {AttachmentName::Head, "Head"},
    {AttachmentName::Chest, "Chest"},
    {AttachmentName::HandLeft, "L_Weapon"},
    {AttachmentName::HandRight, "R_Weapon"},
    {AttachmentName::FootLeft, "L_foot", "L_Foot"},
    {AttachmentName::FootRight, "R_foot", "R_Foot"},
};

// Null means that the helper should be asked by the attachment name, either because the unit's own
// table has the point or because no bone stands in for it.
const Fallback* FallbackFor(const AttachmentHelper& helper, AttachmentName name) {
    const auto* const found = std::ranges::find(s_fallbacks, name, &Fallback::Name);
    return found == std::end(s_fallbacks) || helper.HasAttachment(name) ? nullptr : found;
}

void DestroyObjectOf(const Ref<Skill>& skill) {
    // The whole object goes, not just the Skill component on it.
    if (skill) Destroy(&skill->Object());
}

}

LegacyUnit::LegacyUnit() = default;
// Defined here, where FaceAnimator and AttachmentHelper are complete types, as unique_ptr needs to
// delete them.
LegacyUnit::~LegacyUnit() = default;

void LegacyUnit::OnCreated() {
    // A model that is already set at creation still needs its skeleton, controller and helper, so
    // it takes the same path as one set later.
    if (_modelObject) SetModelObject(_modelObject.Get(), std::make_shared<LegacySkeleton>(*_modelObject));
}

void LegacyUnit::OnStart() {
    RestoreWeapons();
    RegisterUpdate();
}

void LegacyUnit::ManagedUpdate() {
    // Expressions and blinks advance only for units like characters that have a model;
    // enchantments go on without either.
    if (_faceAnimator && _modelObject && IsLikeCharacter()) _faceAnimator->Update();
    LoopEnchantments();
}

void LegacyUnit::OnDestroyed() {
    // The face animator goes first; face loads still under way then find its life ended and do
    // nothing.
    _faceAnimator.reset();
    StopCurrentEmoteSkill();
    RemoveWeapons();
    RemoveAllAccessories();
}

void LegacyUnit::SetModelObject(SceneObject* model, std::shared_ptr<const LegacySkeleton> skeleton) {
    _modelObject = model;
    _skeleton = std::move(skeleton);
    if (!model) return;
    // GetOrAdd lets a model come back to a unit without getting a second controller.
    _unitController = GetOrAdd<UnitController>(*model);
    _unitController->SetUnit(*this);
    GetOrAdd<AnimationEventHandler>(*model).SetEventReceiver(this);
    model->AttachAt(*unitViewHolder);
    _renderer = model->GetBelow<SkinnedMeshRenderer>(Inactive::Include);
    // Attachments set before there was a skeleton were only stored. Passing them through again
    // builds the helper for the skeleton of this model.
    SetAttachments(std::move(_attachments));
    DisableDissolve();
}

void LegacyUnit::RemoveModel() {
    // Must come before the controller is dropped, because clearing the emote's animation overrides
    // goes through it.
    ResetEmote();
    _modelObject = nullptr;
    _unitController = nullptr;
    _renderer = nullptr;
    _skeleton.reset();
    _attachmentHelper.reset();
    // These told of the states of that model.
    IsCasting = IsChannelling = _weaponIsDrawn = _isDissolving = false;
}

void LegacyUnit::DestroyModelObject() {
    // The list is emptied before the skills are destroyed, so Skills never holds objects that are
    // on their way out.
    if (!IsLikeCharacter()) std::ranges::for_each(std::exchange(Skills, {}), &DestroyObjectOf);
    DestroyObjectOf(SpawnEffect);
    DestroyObjectOf(DespawnEffect);
    // The mesh, the materials and the texture that were built for it go with its renderer.
    Destroy(_modelObject.Get());
    // Comes after Destroy, since it clears _modelObject and would leave nothing to destroy.
    // RemoveModel alone only forgets the model and leaves the object alive.
    RemoveModel();
}

SceneObject* LegacyUnit::SkeletonRoot() { return _skeleton ? _skeleton->GetRootTransform() : nullptr; }

const Mesh* LegacyUnit::GetMesh() const { return _renderer ? _renderer->mesh.Get() : nullptr; }

void LegacyUnit::SetViewVisible(bool visible) {
    if (_renderer) _renderer->SetEnabled(visible);
}

void LegacyUnit::SetScale(const glm::vec3& scale) {
    // Kept even when there is no holder to scale.
    _scale = scale;
    if (unitViewHolder) unitViewHolder->SetLocalScale(scale);
}

void LegacyUnit::SetFacing(Facing facing) {
    // Remembered because SetAttachments makes a new helper later and has to turn it the same way.
    _facing = facing;
    if (_attachmentHelper) _attachmentHelper->SetFacing(facing);
    FacingUtils::UpdateFacing(Object(), facing);
}

void LegacyUnit::FaceTowards(const SceneObject& target) {
    // With the unit at x = 5 and the target at 3 it faces left; at equal x it faces right.
    SetFacing(Object().WorldPosition().x > target.WorldPosition().x ? Facing::Left : Facing::Right);
}

bool LegacyUnit::IsActiveModel() const {
    return _unitController && _modelObject && _modelObject->IsActiveInHierarchy();
}

// Compares the exact type, so a class derived from LegacyCharacter answers false, whereas the cast
// in IsCreature accepts derived classes too.
bool LegacyUnit::IsCharacter() const { return typeid(*this) == typeid(LegacyCharacter); }

bool LegacyUnit::IsCreature() const { return dynamic_cast<const LegacyCreature*>(this); }

void LegacyUnit::SetAttachments(std::vector<LegacyAttachment> attachments) {
    _attachments = std::move(attachments);
    if (!_skeleton) return;
    // The helper is replaced as a whole, so pointers from GetAttachmentHelper do not outlive this
    // call.
    _attachmentHelper = std::make_unique<AttachmentHelper>(_skeleton, _attachments);
    _attachmentHelper->SetFacing(_facing);
}

AttachmentHelper* LegacyUnit::GetAttachmentHelper() const {
    // Checks the model as well, so a helper is not handed out once its model is gone.
    return _modelObject ? _attachmentHelper.get() : nullptr;
}

glm::vec3 LegacyUnit::GetAttachmentPosition(AttachmentName name) const {
    AttachmentHelper* const helper = GetAttachmentHelper();
    // Without a helper the unit's own position stands in, so callers always get a usable place.
    if (!helper) return Object().WorldPosition();
    const Fallback* const fallback = FallbackFor(*helper, name);
    return fallback ? helper->GetBonePosition(fallback->Bone) : helper->GetAttachmentPosition(name);
}

SceneObject& LegacyUnit::GetAttachmentTransform(AttachmentName name) const {
    AttachmentHelper* const helper = GetAttachmentHelper();
    // The reference must point somewhere, so the unit's own object is given when there is no
    // helper.
    if (!helper) return Object();
    const Fallback* const fallback = FallbackFor(*helper, name);
    return fallback ? helper->GetBoneTransform(fallback->Bone) : helper->GetAttachmentTransform(name);
}

void LegacyUnit::MoveTo(SceneObject& object, AttachmentName name, const Placement& placement) {
    AttachmentHelper* const helper = GetAttachmentHelper();
    // Without a helper the object simply stays where it is.
    if (!helper) return;
    if (const Fallback* fallback = FallbackFor(*helper, name))
        return helper->MoveTo(object, fallback->BoneForMoving, placement);
    helper->MoveTo(object, name, placement);
}

void LegacyUnit::AttachTo(SceneObject& object, AttachmentName name, const Placement& placement,
                          bool preserveScale) {
    AttachmentHelper* const helper = GetAttachmentHelper();
    if (!helper) return;
    if (const Fallback* fallback = FallbackFor(*helper, name))
        return helper->AttachTo(object, fallback->Bone, placement, preserveScale);
    helper->AttachTo(object, name, placement, preserveScale);
}

void LegacyUnit::AttachTo(SceneObject& object, std::string_view boneName, const Placement& placement,
                          bool preserveScale) {
    if (AttachmentHelper* helper = GetAttachmentHelper())
        helper->AttachTo(object, boneName, placement, preserveScale);
}

void LegacyUnit::SetAnimations(Asset<AnimationKit> kit, bool update) {
    // Nothing is stored when there is no controller, here or in the calls below. Kits, overrides,
    // speed and parameters set before the model are lost and have to be set again after it.
    if (_unitController) _unitController->SetAnimations(std::move(kit), update);
}

void LegacyUnit::SetAnimationOverrides(Asset<AnimationKit> kit, size_t index) {
    if (_unitController) _unitController->SetAnimationOverrides(std::move(kit), index);
}

void LegacyUnit::SetAnimationSpeed(float speed) {
    if (_unitController) _unitController->SetAnimationSpeed(speed);
}

bool LegacyUnit::SetAnimationReplacement(AnimationName name, AnimationName replacement) {
    return _unitController && _unitController->SetAnimationReplacement(name, replacement);
}

void LegacyUnit::PlayState(UnitControllerState state) {
    if (_unitController) _unitController->PlayState(state);
}

void LegacyUnit::PlayAnimation(AnimationName name) {
    if (_unitController) _unitController->PlayAnimation(name);
}

bool LegacyUnit::IsPlaying(AnimationName name) const {
    return _unitController && _unitController->IsPlaying(name);
}

bool LegacyUnit::HasAnimation(AnimationName name) const {
    return _unitController && _unitController->HasAnimation(name);
}

bool LegacyUnit::IsInCombat() const { return _unitController && _unitController->InCombat(); }
bool LegacyUnit::IsStunned() const { return _unitController && _unitController->IsStunned(); }
bool LegacyUnit::IsDead() const { return _unitController && _unitController->IsDead(); }
bool LegacyUnit::IsRunning() const { return _unitController && _unitController->IsMoving(); }

bool LegacyUnit::CurrentStateIs(UnitControllerState state) const {
    return _unitController && _unitController->State() == state;
}

float LegacyUnit::GetCurrentStateNormalizedTime() const {
    // 0 also means that there is no controller, not only that a state has just begun.
    return _unitController ? _unitController->StateNormalizedTime() : 0;
}

void LegacyUnit::SetBool(UnitControllerBool name, bool value) {
    if (_unitController) _unitController->SetBool(name, value);
}

bool LegacyUnit::GetBool(UnitControllerBool name) const {
    return _unitController && _unitController->GetBool(name);
}

void LegacyUnit::SetInteger(UnitControllerInteger name, int32_t value) {
    if (_unitController) _unitController->SetInteger(name, value);
}

void LegacyUnit::SetTrigger(UnitControllerTrigger name) {
    if (_unitController) _unitController->SetTrigger(name);
}

void LegacyUnit::ResetTrigger(UnitControllerTrigger name) {
    if (_unitController) _unitController->ResetTrigger(name);
}

void LegacyUnit::TriggerCast(CastAnimationName castAnimation) {
    // The number of the cast goes in before the trigger, so that it is already there when the
    // action starts.
    SetInteger(UnitControllerInteger::CastState, int32_t(castAnimation));
    TriggerAction();
}

void LegacyUnit::TriggerDamage(DamageAnimationName damageAnimation) {
    if (_unitController) _unitController->TriggerDamage(damageAnimation);
}

void LegacyUnit::PlayEmote(Asset<EmotionKit> emote, bool fromStart) {
    if (!emote || !_unitController) return;
    // Has to precede the next line, as it empties _currentEmote and gives back the effect of the
    // emote before.
    StopCurrentEmoteSkill();
    _currentEmote = emote;
    // The effect is optional: an emote without a Skill, or a time without a pool, still plays its
    // clips.
    if (InstancePool* pool = emote->Skill ? InstancePool::Get() : nullptr) {
        _emoteEffect = pool->Acquire(*emote->Skill);
        _emoteEffect->SetWorldPosition(Object().WorldPosition());
        ActivateSkill(_emoteEffect->Get<Skill>(), false, false);
    }
    SetEmoteAnimations(*emote);
    // Asked after the overrides are in, because the start clip may come from the emote's own kit.
    // If it is missing or not wanted, the loop begins at once.
    const bool hasStart = fromStart && HasAnimation(AnimationName::EmoteStart);
    PlayState(hasStart ? UnitControllerState::EmoteStart : UnitControllerState::EmoteLoop);
}

void LegacyUnit::SetEmoteAnimations(const EmotionKit& emote) {
    SetAnimationOverrides(emote.CharacterAnimations, EmoteOverrideSlot);
    SetAccessoryAnimationOverrides(Data::AccessoryType::Hat, emote.HatAnimations, EmoteOverrideSlot);
    SetAccessoryAnimationOverrides(Data::AccessoryType::Cloak, emote.CloakAnimations, EmoteOverrideSlot);
}

void LegacyUnit::StopEmote() {
    // Only asks for an idle state; the effect and the overrides are cleared by ResetEmote.
    PlayState(IsInCombat() ? UnitControllerState::CombatIdle : UnitControllerState::Idle);
}

void LegacyUnit::ResetEmote() {
    if (!_currentEmote) return;
    StopCurrentEmoteSkill();
    // An empty kit puts empty assets into the emote slots of the body, hat and cloak, which takes
    // the overrides out.
    SetEmoteAnimations(EmotionKit());
}

void LegacyUnit::StopCurrentEmoteSkill() {
    // Both fields are emptied before anything is stopped, so a call that comes back here finds
    // nothing left to do. The local copy keeps the emote, whose Skill the pool needs below to know
    // the template.
    const Asset<EmotionKit> emote = std::exchange(_currentEmote, {});
    const Ref<SceneObject> effect = std::exchange(_emoteEffect, {});
    if (!effect) return;
    if (Skill* const skill = effect->Get<Skill>()) {
        // A cast may have taken its place as the current skill; that one goes on.
        if (_currentSkill == skill) {
            CancelCurrentSkill();
            _skillExecutor.SetSkill(nullptr);
        }
        skill->Abort();
    }
    // An effect from the pool goes back to it; it is destroyed only when the pool no longer
    // exists.
    if (InstancePool* pool = InstancePool::Get()) return pool->Release(emote->Skill.Get(), effect.Get());
    Destroy(effect);
}

bool LegacyUnit::IsEmoting() const {
    return CurrentStateIs(UnitControllerState::EmoteStart) || CurrentStateIs(UnitControllerState::EmoteLoop);
}

FaceAnimator& LegacyUnit::GetFaceAnimator() {
    // Made at the first request, so _faceAnimator stays null for units whose face nobody asked
    // for. The other uses in this file test for that.
    if (!_faceAnimator) _faceAnimator = std::make_unique<FaceAnimator>(*this);
    return *_faceAnimator;
}

bool LegacyUnit::CanBlink() const {
    using State = UnitControllerState;
    // In states outside this list, such as the two of an emote, FaceAnimator holds its blink timer
    // still.
    constexpr State calm[] = {
        State::Idle,       State::Walk,       State::JumpStart,       State::JumpEnd,
        State::CombatIdle, State::CombatWalk, State::CombatJumpStart, State::CombatJumpEnd};
    return _unitController && std::ranges::count(calm, _unitController->State()) > 0;
}

void LegacyUnit::PlaySound(int32_t index) { PlaySoundOf(_sounds, index, Object().WorldPosition()); }

void LegacyUnit::PlayWeaponSound(int32_t index) {
    if (_currentWeapon) _currentWeapon->PlaySound(index);
}

void LegacyUnit::PlayEmoteSound(int32_t index) {
    // Silent without an emote; an index that the emote's list does not have is logged.
    if (_currentEmote && !PlaySoundOf(_currentEmote->Sounds, index, Object().WorldPosition()))
        Log::Error(Format("Invalid sound index: {0}", index));
}

void LegacyUnit::OnAnimationEvent(EventName eventName) {
    switch (eventName) {
        case EventName::DrawWeaponEvent:
            return DrawWeapon();
        case EventName::SheatheWeaponEvent:
            return SheatheWeapon();
        case EventName::ResetFace:
            // An event changes a face animator that exists but does not create one.
            if (_faceAnimator) _faceAnimator->SetDefaultExpression();
            return;
        case EventName::ReleaseMissile:
            // The cast gives null when the current skill is of another kind, and the event is then
            // ignored.
            if (const auto missile = _currentSkill.As<MissileSkill>()) missile->SpawnPendingMissiles();
            return;
        case EventName::LeftFootStep:
        case EventName::RightFootStep:
        case EventName::FootStep:
            return OnFootStepEvent(eventName);
        default:
            break;
    }

    // The remaining events carry an index in their last two digits: 305 splits into index 5 and
    // base 300. A base must therefore be a multiple of 100, with indices from 0 to 99. Events with
    // a fixed meaning are handled above, before their numbers could be split like this.
    const int32_t index = int32_t(eventName) % 100;
    const auto range = EventName(int32_t(eventName) - index);
    switch (range) {
        case EventName::ShowWeapon:
        case EventName::HideWeapon:
            // Both events share this branch, and the base tells showing from hiding; the index
            // picks the part of the weapon.
            if (_currentWeapon) _currentWeapon->SetComponentVisible(index, range == EventName::ShowWeapon);
            return;
        case EventName::FaceExpression:
            if (_faceAnimator) _faceAnimator->SetExpression(index);
            return;
        case EventName::FaceAnimation:
            if (_faceAnimator) _faceAnimator->PlayAnimation(index);
            return;
        case EventName::PlayEffect:
            return ActivateEffect(index);
        case EventName::StopEffect:
            return DeactivateEffect(index);
        case EventName::PlayWeaponSound:
            return PlayWeaponSound(index);
        case EventName::PlaySound:
            return PlaySound(index);
        case EventName::PlayEmoteSounds:
            return PlayEmoteSound(index);
        default:
            Log::Warning(Format("Unsupported event: {0}", eventName));
    }
}

}
