/*
 * Runs the casts, side effects, footsteps and enchantments of a unit. A cast finds its skill by
 * id, connects the listeners and is then handed to the skill executor; finishing or cancelling it
 * empties the targets and events that belong to that one cast. Effects and footsteps are activated
 * directly on their skills, without the executor. An enchantment goes through a start, a loop and
 * an end skill, where the loop waits for the start to finish.
 */
#include "foundation/numbers/VectorExtensions.h"
#include "world/views/FootStepsManager.h"
#include "world/views/LegacyUnit.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/skills/AttackSkill.h"
#include "world/views/skills/EnchantmentVisualKit.h"

namespace World {

Skill* LegacyUnit::TryGetSkill(std::span<const Ref<Skill>> skills, int32_t visualKitId) {
    // Counts down so that the last match wins. The test comes before the decrement, so an empty
    // span ends at once and the index is not used after it wraps.
    for (size_t i = skills.size(); i-- > 0;) {
        if (skills[i] && skills[i]->Id == visualKitId) return skills[i].Get();
    }
    return nullptr;
}

void LegacyUnit::ActivateSkill(int32_t masterSkillId, int32_t visualKitId, bool channeling, bool showWeapon,
                               const Delegate<void()>& beforeActivate) {
    // A different cast ends the running one even if the new id then turns out to be unknown. The
    // same pair of ids skips the cancel and activates the skill again.
    if (masterSkillId != _currentMasterSkillId || visualKitId != _currentSkillVisualKitId)
        CancelCurrentSkill();
    Skill* const skill = TryGetSkill(Skills, visualKitId);
    if (!skill) return;
    // Set after the cancel, which resets both to -1.
    _currentMasterSkillId = masterSkillId;
    _currentSkillVisualKitId = visualKitId;
    ActivateSkill(skill, channeling, showWeapon, beforeActivate);
}

// Leaves the two ids and _currentSkill as they are: the overload above sets the ids, and
// SetCurrentSkill the skill.
void LegacyUnit::ActivateSkill(Skill* skill, bool channeling, bool showWeapon,
                               const Delegate<void()>& beforeActivate) {
    if (!skill) return;
    if (_currentWeapon) _currentWeapon->SetEffectVisible(ShowEffect);
    // What is left of an earlier cast must not end this one.
    if (_currentSkill) StopListeningTo(*_currentSkill);
    // Connected ahead of the activation, so that a skill which finishes inside it is still heard.
    skill->AddSkillFinishedListener(Bind<&LegacyUnit::OnCurrentSkillFinished>(this));
    if (auto* attack = dynamic_cast<AttackSkill*>(skill))
        attack->ImpactStateStarted = Bind<&LegacyUnit::OnImpactStateStarted>(this);
    // Comes after any cancel made by the overload above, because that empties the targets and
    // events; what was set earlier would be lost.
    beforeActivate();
    _skillExecutor.Activate(skill, channeling, showWeapon);
}

void LegacyUnit::SetCurrentSkill(Skill* skill) { _currentSkill = skill; }

void LegacyUnit::CancelSkill(int32_t masterSkillId, int32_t visualKitId) {
    // Both ids must match, so a late cancel for an earlier cast does not end the present one.
    if (masterSkillId == _currentMasterSkillId && visualKitId == _currentSkillVisualKitId)
        CancelCurrentSkill();
}

void LegacyUnit::CancelCurrentSkill() {
    if (!_currentSkill || !_unitController) return;
    // Listening stops before the executor cancels. Otherwise an end reported by the skill would be
    // passed on as SkillFinished.
    StopListeningTo(*std::exchange(_currentSkill, {}));
    _skillExecutor.Cancel();
    // Triggers still waiting are withdrawn, so that the controller does not enter a state for a
    // cast that is over.
    ResetChannel();
    ResetAction();
    IsChannelling = false;
    SetShowWeapon(false);
    _currentMasterSkillId = _currentSkillVisualKitId = -1;
    ForgetCast();
}

bool LegacyUnit::IsActivatingSkill(int32_t masterSkillId, int32_t visualKitId) const {
    return _skillExecutor.IsActive() && masterSkillId == _currentMasterSkillId &&
           visualKitId == _currentSkillVisualKitId;
}

// Asks the skill itself, where IsActivatingSkill asks the executor and compares ids. During an
// emote the answer is false even if the skill is active.
bool LegacyUnit::IsCurrentSkillActivating() const {
    return IsActiveModel() && !IsEmoting() && _currentSkill && _currentSkill->IsActive();
}

void LegacyUnit::StopListeningTo(Skill& skill) {
    skill.RemoveSkillFinishedListener(Bind<&LegacyUnit::OnCurrentSkillFinished>(this));
    if (auto* attack = dynamic_cast<AttackSkill*>(&skill)) attack->ImpactStateStarted = nullptr;
}

void LegacyUnit::ForgetCast() {
    ClearTargets();
    ImpactStateStarted.Clear();
    SkillFinished.Clear();
}

// _currentSkill and its ids are not touched, so a skill under way can still be cancelled.
void LegacyUnit::ClearSkills() {
    Skills.clear();
    ForgetCast();
}

void LegacyUnit::OnImpactStateStarted(const World::SkillTargetInfo::TargetInfo& target) {
    ImpactStateStarted.RaiseSafely(target);
}

void LegacyUnit::OnCurrentSkillFinished(Skill& skill) {
    StopListeningTo(skill);
    // An own reference keeps the targets alive while the listeners run, even if one of them clears
    // SkillTargetInfo. ForgetCast has to follow the event, since it removes those listeners.
    const auto targets = SkillTargetInfo;
    SkillFinished.RaiseSafely(targets);
    ForgetCast();
}

void LegacyUnit::ActivateEffect(int32_t visualKitId) {
    Skill* const skill = TryGetSkill(Skills, visualKitId);
    if (!skill) return;
    // Drops the entry of this same skill and those that have become empty, so a skill is listed
    // once however often a clip asks for it.
    std::erase_if(_activeEffects, [&](const Ref<Skill>& effect) { return !effect || effect == skill; });
    _activeEffects.emplace_back(skill);
    skill->ActivateWith(this);
}

void LegacyUnit::DeactivateEffect(int32_t visualKitId) {
    // Looked up among the active effects and not in Skills, which may have been replaced by those
    // of another weapon since the effect began.
    Skill* const skill = TryGetSkill(_activeEffects, visualKitId);
    if (!skill) return;
    std::erase(_activeEffects, skill);
    skill->Deactivate();
}

void LegacyUnit::OnFootStepEvent(EventName eventName) {
    const FootStepsManager* const manager = FootStepsManager::Get();
    if (!manager) return;
    // The ground position without its height picks the skill, and there may be none for it. Place
    // and facing are set before it is activated.
    Skill* const step = Skill::FromPool(manager->GetFootStepSkill(Foundation::XZ(Object().WorldPosition())));
    if (!step) return;
    step->SetPosition(GetFootStepPosition(eventName));
    step->SetFacing(_facing);
    step->ActivateWith(this);
}

glm::vec3 LegacyUnit::GetFootStepPosition(EventName eventName) const {
    if (eventName == EventName::LeftFootStep) return GetAttachmentPosition(AttachmentName::FootLeft);
    if (eventName == EventName::RightFootStep) return GetAttachmentPosition(AttachmentName::FootRight);
    // Any event other than the two foot steps is placed at the root bone, or at the unit itself
    // while there is no helper.
    const AttachmentHelper* const helper = GetAttachmentHelper();
    return helper ? helper->GetBonePosition("Root") : Object().WorldPosition();
}

void LegacyUnit::AddEnchantment(EnchantmentVisualKit& visualKit, bool playOnce) {
    visualKit.Object().AttachAt(Object());
    visualKit.InitializeIfNeeded();
    Skill* const start = visualKit.StartSkill();
    // Listed first: the start may be over inside its activation.
    _enchantmentList.push_back(
        {.VisualKit = visualKit, .DisplayOnce = playOnce, .WaitStartSkill = bool(start)});
    if (!start) return;
    start->AddSkillFinishedListener(Bind<&LegacyUnit::OnEnchantStartSkillFinished>(this));
    start->ActivateWith(this);
}

void LegacyUnit::OnEnchantStartSkillFinished(Skill& skill) {
    // The listener is told the skill and not the kit, so the kit is found by its start skill.
    // There is no early exit: a kit that was added twice has both entries released.
    for (EnchantmentInfo& enchantment : _enchantmentList) {
        if (enchantment.VisualKit && enchantment.VisualKit->StartSkill() == &skill)
            enchantment.WaitStartSkill = false;
    }
}

// Shows the start again for a kit that is on the list. WaitStartSkill is not set, so the loop is
// not held back this time.
void LegacyUnit::ActivateEnchantStart(const EnchantmentVisualKit& visualKit) {
    if (visualKit.StartSkill() && std::ranges::count(GetEnchantments(), &visualKit))
        visualKit.StartSkill()->ActivateWith(this);
}

// Can be called again and again, since a loop that is active is left alone. The ids are gathered
// anew each time: for loops 7, 7 and 9 the first 7 and the 9 run, and once the first kit is
// removed the next call starts the other 7.
void LegacyUnit::LoopEnchantments() {
    if (_enchantmentList.empty() || !IsActiveModel()) return;
    _activeLoops.clear();
    // An index stays usable if an activation changes the list, which an iterator would not.
    for (size_t i = 0; i < _enchantmentList.size(); ++i) {
        const EnchantmentInfo& enchantment = _enchantmentList[i];
        if (enchantment.WaitStartSkill || !enchantment.VisualKit) continue;
        Skill* const loop = enchantment.VisualKit->LoopSkill();
        if (!loop || std::ranges::count(_activeLoops, loop->Id)) continue;
        _activeLoops.push_back(loop->Id);
        if (!loop->IsActive()) loop->ActivateWith(this);
    }
}

bool LegacyUnit::RemoveEnchantment(const EnchantmentVisualKit& visualKit, bool quiet) {
    const auto found = std::ranges::find_if(_enchantmentList, [&](const EnchantmentInfo& enchantment) {
        return enchantment.VisualKit == &visualKit;
    });
    if (found == _enchantmentList.end()) return false;
    RemoveEnchantmentAt(int32_t(found - _enchantmentList.begin()), quiet);
    return true;
}

void LegacyUnit::RemoveEnchantmentAt(int32_t index, bool quiet) {
    // Also turns away the -1 with which FindNextEnchantment says that there is none.
    if (index < 0 || index >= std::ssize(_enchantmentList)) return;
    // Copied before the erase, which destroys the entry. The list is already without the kit when
    // its skills are stopped or its end skill starts.
    const Ref<EnchantmentVisualKit> visualKit = _enchantmentList[size_t(index)].VisualKit;
    _enchantmentList.erase(_enchantmentList.begin() + index);
    WindDown(visualKit, quiet);
}

void LegacyUnit::RemoveAllEnchantments(bool quiet) {
    // The list is emptied first and the loop runs over the old entries, so changes made to the
    // member meanwhile do not disturb it.
    for (const EnchantmentInfo& enchantment : std::exchange(_enchantmentList, {}))
        WindDown(enchantment.VisualKit, quiet);
}

// Stops the loop and the start if they are active, then shows the end unless quiet. The kit itself
// is not destroyed.
void LegacyUnit::WindDown(const Ref<EnchantmentVisualKit>& visualKit, bool quiet) {
    if (!visualKit) return;
    for (Skill* skill : {visualKit->LoopSkill(), visualKit->StartSkill()}) {
        if (skill && skill->IsActive()) skill->Deactivate();
    }
    if (!quiet && visualKit->EndSkill()) visualKit->EndSkill()->ActivateWith(this);
}

std::vector<EnchantmentVisualKit*> LegacyUnit::GetEnchantments() const {
    std::vector<EnchantmentVisualKit*> kits;
    for (const EnchantmentInfo& enchantment : _enchantmentList) {
        if (enchantment.VisualKit) kits.push_back(enchantment.VisualKit.Get());
    }
    return kits;
}

int32_t LegacyUnit::FindNextEnchantment() const {
    // Takes the first entry that may be shown repeatedly or has not had its turn. With a played
    // one-time entry, an unplayed one and a repeating one the result is 1.
    const auto found = std::ranges::find_if(_enchantmentList, [](const EnchantmentInfo& enchantment) {
        return !enchantment.HasPlayed || !enchantment.DisplayOnce;
    });
    return found == _enchantmentList.end() ? -1 : int32_t(found - _enchantmentList.begin());
}

}
