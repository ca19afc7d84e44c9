/*
 * Shows a combat text on a canvas in the world, moves it and hides it again. Show places it, sets
 * the value and the marks, and starts the animation of the derived class, whose end leads to Hide.
 * The clip views ask their animator each frame whether it is done, while the sequence views build
 * a new sequence for each showing and are called back. OnCreated has to run first, as it finds the
 * canvas, the parts and the original sizes that the rest relies on.
 */
#include "world/views/text/CombatTextViews.h"

#include "platform/animation/ClipAnimation.h"
#include "platform/core/Text.h"
#include "platform/core/Waits.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/RichText.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/Rectangle.h"

namespace World {

COMPONENT(DamageTextView);
COMPONENT(HealTextView);
COMPONENT(CriticalHealTextView);
COMPONENT(GuardTextView);
COMPONENT(MissTextView);
COMPONENT(HpRegenTextView);
COMPONENT(MpRegenTextView);
COMPONENT(MpRecoveryTextView);
COMPONENT(BurnDamageTextView);
COMPONENT(PoisonDamageTextView);
COMPONENT(DamageOverTimeTextView);
COMPONENT(OverCriticalHealTextView);

void CombatTextViewBase::OnCreated() {
    // Looked up when the first view is created and shared by those after it.
    static const int layer = SortingLayerByName("CombatText");
    _canvas = Need(Object().Get<Canvas>());
    _canvas->SetMode(CanvasMode::World);
    _canvas->sortingLayer = layer;
    _canvas->SetEnabled(false);
    _parts = RefsOf(Object().GetAllBelow<Graphic>());
    const glm::vec2 size = Need(Object().Get<Rectangle>()).Size();
    // A template of 200 by 50 gives 0.25. Without a width the ratio stays 1, which avoids a
    // division by zero.
    if (size.x > 0) _aspectRatio = size.y / size.x;
}

int32_t CombatTextViewBase::DisplayOrder() const { return _canvas->sortingOrder; }

void CombatTextViewBase::SetDisplayOrder(int32_t order) { _canvas->sortingOrder = order; }

void CombatTextViewBase::Show(const glm::vec3& position, const std::string& hitValue,
                              CombatTextStyle displayStyle) {
    _canvas->SetEnabled(true);
    Object().SetWorldPosition(position);
    if (text) {
        text->SetText(_prefix + hitValue);
        if (_plate.Grows) SetupScale(Utf16Length(text->Text()));
    }
    // Switches on all graphics below, marks included, so the style flags have to be applied after
    // it.
    ShowParts(true);
    if (limit) limit->SetEnabled(HasCombatTextStyleFlag(displayStyle, CombatTextStyle::Limit));
    if (weak) weak->SetEnabled(HasCombatTextStyleFlag(displayStyle, CombatTextStyle::Weak));
    StartAnimation();
}

void CombatTextViewBase::Hide() {
    _canvas->SetEnabled(false);
    StopAnimation();
    ShowParts(false);
    // Last: its owner may show it anew at once.
    NotifyHide();
}

void CombatTextViewBase::SetupScale(int32_t textCount) {
    // The size depends on the number of characters alone, so going from 125 to 348 changes nothing
    // here.
    if (std::exchange(_lastUpdateScaleTextCount, textCount) == textCount) return;
    const int32_t fontSize = defaultFontSize + std::max(0, (textCount - 1) * fontSizeScaler);
    // With the default sizes, 4 characters give a font of 24 + 3 * 2 = 30 and (30 + 16) * 4 = 184,
    // so a Wide plate is 312 across and a Capped one 216. At 10 characters a Capped plate would
    // need 612 and is held at 504.
    const float width =
        std::min(float((fontSize + padding) * textCount) + _plate.WidthOffset, _plate.MaxWidth);
    text->SetFontSize(float(fontSize));
    for (const Graphic* plate : {background.Get(), backgroundEffect.Get()}) {
        if (plate) plate->GetRectangle().SetSize({width, width * _aspectRatio});
    }
}

void CombatTextViewBase::ShowParts(bool show) {
    for (const Ref<Graphic>& part : _parts) part->SetEnabled(show);
}

void AnimationClipCombatTextView::OnCreated() {
    CombatTextViewBase::OnCreated();
    _animator = Need(Object().Get<ClipAnimation>());
    // Leaves the start to StartAnimation, so the clip does not run before there is something to
    // show.
    _animator->playOnStart = false;
}

void AnimationClipCombatTextView::StartAnimation() {
    _animator->Play();
    _animator->Advance(0);
    _isShown = true;
}

void AnimationClipCombatTextView::OnLateUpdate() {
    // Without the flag a view at rest would hide itself in every frame and call NotifyHide each
    // time.
    if (_isShown && !_animator->IsPlaying()) Hide();
}

void AnimationClipCombatTextView::StopAnimation() {
    _isShown = false;
    _animator->Stop();
}

void SequenceCombatTextView::OnCreated() {
    CombatTextViewBase::OnCreated();
    // Taken before an animation has changed anything. Each showing starts from these values and
    // comes back to them.
    _originBackground = {background->Object().LocalPosition(), background->Object().LocalScale()};
    _originText = {text->Object().LocalPosition(), text->Object().LocalScale()};
}

void SequenceCombatTextView::Begin(const glm::vec3& plateScale, const glm::vec3& textScale, float textAlpha) {
    const auto put = [](Graphic& part, const Origin& origin, const glm::vec3& scale, float alpha) {
        // The position is put back as well, because a shake that was cut short can leave the part
        // off its place.
        part.Object().SetLocalPosition(origin.Position);
        part.Object().SetLocalScale(origin.Scale * scale);
        part.SetColor({glm::vec3(part.GetColor()), alpha});
    };
    put(*background, _originBackground, plateScale, 1);
    put(*text, _originText, textScale, textAlpha);
}

void SequenceCombatTextView::StartAnimation() {
    // A sequence still running would go on changing the parts that Prepare is about to set.
    StopAnimation();
    Prepare();
    const float comes = 0.2f * duration, stays = 0.7f * duration, goes = 0.1f * duration;
    Sequence sequence = MakeSequence();
    // Append puts a step after the ones before it, and Join runs beside the step last appended, so
    // plate and text come in together.
    sequence.Append(AnimateScale(background->Object(), _originBackground.Scale, comes).Ease(Ease::OutQuint))
        .Join(AnimateScale(text->Object(), _originText.Scale, comes).Ease(Ease::OutQuint))
        .Join(AnimateAlpha(*text, 1, comes).Ease(Ease::OutQuint));
    AppendStay(sequence, stays);
    sequence.Append(AnimateAlpha(*background, 0, goes).Ease(Ease::Linear)).Join(AnimateAlpha(*text, 0, goes));
    _animationSequence = sequence.Target(this).OnComplete(Bind<&CombatTextViewBase::Hide>(this));
}

void ShakeCombatTextView::AppendStay(Sequence& sequence, float seconds) {
    // The text stays in place and only its size shakes, which keeps it readable. A strength of 0.5
    // shakes the plate's scale by 0.25 and the text's by 0.125.
    sequence.Append(ShakeLocalPosition(background->Object(), {shakeStrength, seconds, shakeVibrato}))
        .Join(ShakeScale(background->Object(), {0.5f * shakeStrength, seconds, shakeVibrato}))
        .Join(ShakeScale(text->Object(), {0.25f * shakeStrength, seconds, shakeVibrato}));
}

}
