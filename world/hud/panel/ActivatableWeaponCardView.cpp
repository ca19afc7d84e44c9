/*
 * Drives the look of a weapon card from two sides: calls from the panel set animator parameters,
 * and the animator's states report back on enter and exit to switch effects and release input.
 * Whether the card is usable is worked out from the stored hand and weapon, and is remembered
 * apart from what is shown, since a card being played keeps its own look. Effects that must play
 * over other cards are moved to a foreign root for that time and brought home afterwards.
 * SetupCard must run before the other calls, as nearly everything reads the weapon.
 */
#include "world/hud/panel/ActivatableWeaponCardView.h"

#include <algorithm>

#include "platform/core/Id.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/ui/CanvasAnimations.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/widgets/UIPreloadResources.h"

namespace World {

COMPONENT(ActivatableWeaponCardView);

namespace {

constexpr double RefreshAnimationDuration = 0.25;
// The flash takes 0.4 s and the card's own scaling 0.2 s, so the card has settled halfway through
// the flash.
constexpr double ReloadAnimationDuration = 0.4, HalfReloadAnimationDuration = ReloadAnimationDuration / 2;
constexpr glm::vec3 CooldownImageAnimationScale{2, 2, 1}, ReloadStartScale{0.8f}, OriginScale{1};
constexpr float PickUpLocalMoveY = 25, PutDownLocalMoveY = 0;
constexpr double LiftAnimationDuration = 0.2414;

// Tells the card beside it of one state of its animator.
class CardStateBehaviour final : public AnimatorBehaviour {
  public:
    void OnStateEnter(Animator&, int) override { Card().OnStateEnter(state); }
    void OnStateExit(Animator&, int) override { Card().OnStateExit(state); }

  private:
    // The behaviour has to sit on the same object as the card, because it is looked up there.
    ActivatableWeaponCardView& Card() const { return Need(Object().Get<ActivatableWeaponCardView>()); }
};
COMPONENT(CardStateBehaviour);

}

void ActivatableWeaponCardView::OnCreated() {
    WeaponCardViewBase::OnCreated();
    _animator = Object().Get<Animator>();
    _press = Object().Get<PressMotion>();
    _canvasGroup = Object().Get<CanvasGroup>();
    _moved = TransformWatch(Object());
    _cooldown->OnFinished = Bind<&ActivatableWeaponCardView::OnRecastFinished>(this);
}

void ActivatableWeaponCardView::OnDisabled() {
    WeaponCardViewBase::OnDisabled();
    // Run to their end, so that a card disabled halfway does not come back half transparent or
    // shrunk.
    _refresh.Complete();
    _reload.Complete();
}

void ActivatableWeaponCardView::SetupCard(std::shared_ptr<ActivatableWeapon> weapon, const HandState& hand) {
    // What it was before may have left an effect on.
    for (const char* state : {"Draw", "Charge", "Perform", "Interrupt", "Disappear"})
        if (_weapon) EffectOfState(state)->SetActive(false);

    // Replaced only after the loop, which needs the former weapon's rarity to find the charge and
    // perform effects that were lit.
    _weapon = std::move(weapon);
    _hand = hand;
    _press->BlockInput = false;
    UpdateLevel();
    SetupCardModel(_weapon->MasterWeaponId);
    // Forced, because the remembered state belongs to the former weapon, or is the initial true,
    // and an equal result would otherwise leave the old look. The hand must be stored by now.
    UpdateUsableState(false, true);

    for (const auto* effects : {&_chargeEffects, &_performEffects})
        Need(EffectByRarity(*effects).Get<AnimaGlow>()).SetElement(_weapon->WeaponElement);
    // Rarity 2 gives 0.2, for example; the animator gets the rarity as a float in steps of a
    // tenth.
    _animator->SetFloat(Id("performState"), 0.1f * float(_weapon->FatalSkill.Rarirty));
}

void ActivatableWeaponCardView::UpdateView() {
    WeaponCardViewBase::UpdateView();
    if (!_cardModel) return;
    // A skill that has grown with the weapon's level may ask for other anima than the first did.
    UpdateAnima(*_requireAnimaRoot, _weapon->FatalSkill.RequireAnimas, _requireAnimaInstances);

    const Types::Element element = _cardModel->Element();
    const auto& visual = Need(Tovanel::UI::CardModelBuilder::Get()).GetElementVisualInfo(element);
    for (const Ref<Image>& image : _drawAnimaImages) {
        image->SetSprite(visual.DrawEffect.Shared());
        // Stays off until EnableDrawAnimaEffect is called in the course of the draw.
        image->SetEnabled(false);
    }
    _backgroundEffect->SetSprite(_cardModel->Visual.CardBackgroundOverlay);
    for (const auto& glow : {_frameEffect, _requireAnimaFrameEffect, _requireAnimaShineEffect})
        glow->SetElement(element);
}

void ActivatableWeaponCardView::UpdateLevel() { _levelText->SetText(std::to_string(_weapon->Level)); }

void ActivatableWeaponCardView::UpdateCost() {
    _costText->SetText(std::to_string(CostOf(*_weapon)));
    const auto& fonts = Need(Tovanel::UI::UIPreloadResources::Get());
    // Either reason alone turns the number green.
    const bool isCheaper = _weapon->IsSpecialityWeaponClass || _weapon->IsCostReduced;
    _costText->SetMaterial(
        (isCheaper ? fonts.FontStandard_D_SDF_GreenMaterial : fonts.FontStandard_D_SDF_DefaultMaterial)
            .Shared());
}

// The new state is stored even while the card is being played, but its look is then left alone.
// Whoever ends the play must therefore force an update: without force, an unchanged state returns
// at once and the card would keep the look of the charge.
void ActivatableWeaponCardView::UpdateUsableState(bool doAnimation, bool force) {
    const bool isUsable = _hand.IsPanelUsable && !_hand.WhyNotPlayed(*_weapon, ServerTime());
    if (isUsable == _isUsable && !force) return;
    _isUsable = isUsable;
    if (isUsable && doAnimation) _press->UsableAnimation();
    if (IsPerforming() && !force) return;
    _face->SetGrey(!isUsable);
    SetCardEffect(isUsable);
}

// The two rarities light different parts: SuperFatal swaps the background and shows the overlay
// with both anima glows, Fatal shows just the frame. Any other rarity, or isShow false, turns
// these off. Without a card model the background stays as it is.
void ActivatableWeaponCardView::SetCardEffect(bool isShow) {
    const Types::SkillRarity rarity = _weapon->FatalSkill.Rarirty;
    const bool isSuper = isShow && rarity == Types::SkillRarity::SuperFatal;
    if (_cardModel)
        SetBackground(isSuper ? _cardModel->Visual.CardBackgroundEffect : _cardModel->Visual.CardBackground);
    _backgroundEffect->Object().SetActive(isSuper);
    _requireAnimaFrameEffect->Object().SetActive(isSuper);
    _requireAnimaShineEffect->Object().SetActive(isSuper);
    _frameEffect->Object().SetActive(isShow && rarity == Types::SkillRarity::Fatal);
}

// The target is the local origin, so the card must already hang below its new slot when this is
// called; it then slides there while fading in.
void ActivatableWeaponCardView::RefreshAnimation() {
    _canvasGroup->SetAlpha(0);
    _refresh = MakeSequence()
                   .Append(AnimateLocalPosition(Object(), {}, RefreshAnimationDuration).Ease(Ease::InSine))
                   .Join(AnimateAlpha(*_canvasGroup, 1, RefreshAnimationDuration).Ease(Ease::OutQuad))
                   .Target(this);
}

void ActivatableWeaponCardView::PickUpAnimation() { MoveY(PickUpLocalMoveY); }
void ActivatableWeaponCardView::PutDownAnimation() { MoveY(PutDownLocalMoveY); }

void ActivatableWeaponCardView::MoveY(float to) {
    // The slide into the slot drives the local position too, so it is brought to its end before
    // the lift starts. A lift still under way is dropped where it is, and the new one goes on from
    // that height.
    _refresh.Complete();
    _localMove.Kill();
    _localMove = AnimateLocalPosition(Object(), Axis::Y, to, LiftAnimationDuration);
}

// The animator hears of one thing at a time; nothing leads back to rest.
void ActivatableWeaponCardView::SetLife(std::string_view parameter) {
    // Setting one parameter clears the other six. An empty name matches none of them and so clears
    // them all.
    for (const std::string_view name :
         {"draw", "animaDraw", "pop", "charge", "perform", "interrupt", "disappear"})
        _animator->SetBool(Id(name), name == parameter);
}

void ActivatableWeaponCardView::DrawAnimation(SceneObject& effectRoot) {
    _press->BlockInput = true;
    SetLife(_weapon->WeaponElement == Types::Element::Normal ? "draw" : "animaDraw");
    // Keeps its place on screen while it changes parents. Leaving a draw state, or ResetAnimation,
    // brings it back.
    _drawEffect->SetParent(&effectRoot, Keep::World);
}

void ActivatableWeaponCardView::EnableDrawAnimaEffect() {
    // An image that got no sprite for this element stays off instead of showing as a blank area.
    for (const Ref<Image>& image : _drawAnimaImages) image->SetEnabled(image->GetSprite() != nullptr);
}

void ActivatableWeaponCardView::PopAnimation() {
    _press->BlockInput = true;
    SetLife("pop");
}

void ActivatableWeaponCardView::StartCharge(SceneObject& effectRoot) {
    _press->BlockInput = true;
    SetLife("charge");
    // A charging card is shown in full colour whatever the hand allows meanwhile; EndCharge works
    // the grey out anew.
    _face->SetGrey(false);
    UpdateCardEffectRoot(&effectRoot, false);
}

void ActivatableWeaponCardView::StartPerform(SceneObject& effectRoot) {
    _press->BlockInput = true;
    SetLife("perform");
    _face->SetGrey(true);
    SetCardEffect(false);
    UpdateCardEffectRoot(&effectRoot, true);
}

// Serves both cancel and interrupt, which differ in the animator parameter alone. The forced
// update restores grey and glow, which may have gone stale during the charge.
void ActivatableWeaponCardView::EndCharge(bool isInterrupted) {
    _press->BlockInput = false;
    SetLife(isInterrupted ? "interrupt" : "");
    UpdateUsableState(false, true);
    UpdateCardEffectRoot(nullptr, false);
}

void ActivatableWeaponCardView::EndPerformAndDisappear() {
    _press->BlockInput = true;
    SetLife("disappear");
    UpdateCardEffectRoot(nullptr, false);
}

// Brings the effects home at once instead of waiting for the animator to leave its states.
void ActivatableWeaponCardView::ResetAnimation() {
    SetLife("");
    UpdateCardEffectRoot(nullptr, false);
    _drawEffect->AttachAt(*_effectRoot);
    _localMove.Kill();
}

// Reads the parameters and not the current state, so it is already true right after SetLife,
// before the animator has made its transition.
bool ActivatableWeaponCardView::IsPerforming() const {
    return _animator->IsSet(Id("charge")) || _animator->IsSet(Id("perform")) ||
           _animator->IsSet(Id("disappear"));
}

SceneObject& ActivatableWeaponCardView::EffectByRarity(const std::vector<Ref<AnimaGlow>>& effects) const {
    // A rarity beyond the list takes the last effect: with two effects, rarity 3 becomes min(3, 1)
    // = 1. The list must not be empty, or at() throws.
    return effects.at(std::min(size_t(_weapon->FatalSkill.Rarirty), effects.size() - 1))->Object();
}

// Matching by ending lets several draw or perform states share one effect. States without an
// effect give null, which both callers check.
SceneObject* ActivatableWeaponCardView::EffectOfState(std::string_view state) const {
    if (state.ends_with("Draw")) return _drawEffect.Get();
    if (state == "Charge") return &EffectByRarity(_chargeEffects);
    if (state.ends_with("Perform")) return &EffectByRarity(_performEffects);
    if (state == "Interrupt") return _interruptEffect.Get();
    return state == "Disappear" ? _disappearEffect.Get() : nullptr;
}

void ActivatableWeaponCardView::OnStateEnter(std::string_view state) {
    if (SceneObject* const effect = EffectOfState(state)) effect->SetActive(true);
    // Shows the current state on a card that pops up, even if it has not changed since.
    if (state == "Pop") UpdateUsableState(false, true);
}

void ActivatableWeaponCardView::OnStateExit(std::string_view state) {
    if (SceneObject* const effect = EffectOfState(state)) effect->SetActive(false);
    if (state.ends_with("Draw")) _drawEffect->AttachAt(*_effectRoot);
    // Must come before the next line: with the parameter still set, IsPerforming would be true and
    // the input would stay blocked.
    if (state == "Disappear") _animator->SetBool(Id("disappear"), false);
    _press->BlockInput = IsPerforming();
    // Comes last, when effects, parameter and input are settled, so the listener finds a card that
    // is done with its exit.
    if (state == "Disappear") TakeOut(OnDisappeared)();
}

void ActivatableWeaponCardView::UpdateCardEffectRoot(SceneObject* effectRoot, bool front) {
    // The order decides who lies on top when both share a parent. Moved to the front, charge ends
    // up last and perform just before it; moved to the back, charge is first and perform second.
    for (SceneObject* const effect : {&EffectByRarity(_performEffects), &EffectByRarity(_chargeEffects)}) {
        if (effectRoot) {
            effect->SetParent(effectRoot, Keep::World);
        } else {
            effect->AttachAt(*_effectRoot);
        }
        if (front) {
            effect->MoveToLast();
        } else {
            effect->MoveToFirst();
        }
    }
}

// An effect that plays over the other cards goes along with this one.
void ActivatableWeaponCardView::OnLateUpdate() {
    // Without a weapon there is no rarity to pick the effects by.
    if (!_weapon || !_moved.Changed()) return;
    for (SceneObject* const effect : {&EffectByRarity(_performEffects), &EffectByRarity(_chargeEffects)}) {
        // An effect at home is carried along as part of the card; copying the position and scale
        // is for one that hangs elsewhere.
        if (effect->Parent() == _effectRoot.Get()) continue;
        effect->SetWorldPosition(Object().WorldPosition());
        effect->SetLocalScale(Object().LocalScale());
    }
}

void ActivatableWeaponCardView::StartCooldownAnimation() {
    const bool isRecasting = _cooldown->Play(_weapon->FatalSkill.ReusableTime);
    UpdateUsableState(isRecasting, false);
}

void ActivatableWeaponCardView::OnRecastFinished() {
    // No animation here, since ReloadAnimation plays the usable one itself and it would otherwise
    // start twice.
    UpdateUsableState(false, false);
    ReloadAnimation();
}

void ActivatableWeaponCardView::ReloadAnimation() {
    // A flash still running is finished first, so that two do not drive the same scale and alpha.
    _reload.Complete();
    if (_isUsable) _press->UsableAnimation();
    Sequence flash = MakeSequence().Target(this);
    flash.Append(AnimateScale(_reloadFlash->Object(), CooldownImageAnimationScale, ReloadAnimationDuration)
                     .From(OriginScale)
                     .Ease(Ease::InSine));
    // Ends at 0, which leaves the flash invisible until the next reload.
    flash.Join(AnimateAlpha(*_reloadFlash, 0, ReloadAnimationDuration).From(1).Ease(Ease::OutSine));
    // At rest the card itself grows from 0.8 to 1 as well. In any other state its scale is left
    // alone.
    if (_animator->CurrentState() == Id("Idle"))
        flash.Join(AnimateScale(Object(), OriginScale, HalfReloadAnimationDuration)
                       .From(ReloadStartScale)
                       .Ease(Ease::InSine));
    _reload = flash;
}

}
