/*
 * Animates one drop of experience, either as a text that rises and fades or as a ball that pops
 * up, bobs and turns into a text. Each start goes through Begin, which stops what the view was
 * doing and resets it, so a pooled view can be used again. The text runs as a tween sequence; the
 * ball runs as a routine that checks the owner between frames. MergeExp adds further experience to
 * the number on show.
 */
#include "world/hud/drops/ExpDropView.h"

#include "platform/core/Waits.h"
#include "platform/drawing/Drawable.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Random.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"
#include "ui/framework/UISound.h"

namespace World {

COMPONENT(ExpDropView);

namespace {

constexpr float DropScaler = 4, IdleAnimationRange = 1, IdleAnimationSpeed = 0.5f;

// Of the seconds for which a ball bobs.
std::optional<RandomAnimationInformationCache<float>> s_expAnimationInfoCache;

void SetAlpha(Graphic& graphic, float alpha) {
    graphic.SetColor(Color(glm::vec3(graphic.GetColor()), alpha));
}

// Runs up to the end and back again: with an end of 2, the times 1, 2, 3 and 4 give 1, 2, 1 and 0.
// An end of 0 gives 0 and avoids a remainder by zero.
float ForthAndBack(float time, float end) {
    return end > 0 ? end - std::abs(std::fmod(time, 2 * end) - end) : 0;
}

}

// Fills the cache on the first call; later calls leave the drawn values as they are.
void ExpDropView::CacheAnimationInfo() {
    if (s_expAnimationInfoCache) return;
    for (float& idleDuration : s_expAnimationInfoCache.emplace().Entries)
        idleDuration = Random::Range(1.f, 1.5f);
}

void ExpDropView::Begin(const Drop& drop, bool asBall) {
    // The old routine and animations are stopped before anything is reset, or they would go on
    // changing the new drop.
    _routine.Stop();
    KillAllOf(*this);
    _drop = drop;
    _owner = drop.Owner;
    Object().SetWorldPosition(_dropPosition = drop.Position);
    // A ball starts at nothing because PopAndBob grows it; a text is there in full size from the
    // start.
    SetBodyScale(asBall ? 0 : 1);
    canvas->sortingLayer = SortingLayerByName("CombatText");
    canvas->sortingOrder = 0;
    SetGlow(false);
    expBallImage->SetEnabled(asBall);
    expBallImage->SetSprite(expBallSprites.at(StepOf(drop.Rarity)).Shared());
    SetAlpha(*expBallImage, 1);
    expText->Hide();
}

void ExpDropView::SimpleDropText(const Drop& drop, Callback onShowCompleted, Callback onAnimationCompleted) {
    Begin(drop, false);
    ShowText();
    RichText& text = *expText->text;
    // Has to follow ShowText, which sets the text's alpha to 1.
    SetAlpha(text, 0);
    // Fades in for 0.25 seconds and holds for 0.25, so onShowCompleted comes at 0.5. Then it rises
    // for 1 and fades for 0.5, and onAnimationCompleted comes at 2.
    MakeSequence()
        .Append(AnimateAlpha(text, 1, 0.25))
        .AppendInterval(0.25)
        .AppendCallback(std::move(onShowCompleted))
        .Append(AnimatePosition(Object(), Axis::Y, _dropPosition.y + 0.25f, 1))
        .Append(AnimateAlpha(text, 0, 0.5))
        .Target(this)
        .OnComplete(std::move(onAnimationCompleted));
}

void ExpDropView::DropAndConsume(const Drop& drop, Callback onAnimationCompleted) {
    Begin(drop, true);
    _routine.Start(*this, TurnIntoTextAndFly(std::move(onAnimationCompleted)));
}

void ExpDropView::DropAndStay(const Drop& drop, Callback onAnimationCompleted) {
    Begin(drop, true);
    _routine.Start(*this, TurnIntoTextAndStay(std::move(onAnimationCompleted)));
}

void ExpDropView::Consume(Callback onAnimationCompleted) {
    _routine.Start(*this, Fly(std::move(onAnimationCompleted)));
}

void ExpDropView::MergeExp(Types::DropExperienceBallRarity rarity,
                           Types::DropExperienceAmountRarity textRarity, int64_t expAmount,
                           Callback onAnimationCompleted) {
    // One that is still counting would lose the rest of its amount.
    _merge.Complete();
    // The rarities rise at once, while the amount is counted up. From 100 with 50 added, the text
    // shows 125 halfway and 150 at the end.
    _drop.Rarity = std::max(_drop.Rarity, rarity);
    _drop.TextRarity = std::max(_drop.TextRarity, textRarity);
    canvas->sortingOrder = 1;
    SceneObject& text = expText->text->Object();
    // Read after the earlier merge has been completed, so the scale to return to is not one caught
    // in the middle of shrinking.
    const glm::vec3 scale = text.LocalScale();
    text.SetLocalScale(scale * 1.05f);
    const auto count = [this, from = _drop.ExpAmount, expAmount](double part) {
        _drop.ExpAmount = from + std::llround(double(expAmount) * part);
        ShowText();
    };
    _merge = MakeSequence()
                 .Append(Animate([] { return 0.0; }, count, 1.0, 0.5))
                 .Join(AnimateScale(text, scale, 0.5))
                 .Join(JumpLocalPosition(text, glm::vec3(0), 50, 1, 0.5))
                 .Target(this)
                 .OnComplete(std::move(onAnimationCompleted));
}

// Rainbow lights all four effects, Silver and Gold the last two, and the other rarities none.
void ExpDropView::SetGlow(bool on) {
    using enum Types::DropExperienceBallRarity;
    const bool isRainbow = on && _drop.Rarity == Rainbow;
    const bool isPrecious = isRainbow || (on && (_drop.Rarity == Silver || _drop.Rarity == Gold));
    effect1->SetEnabled(isRainbow);
    effect2->SetEnabled(isRainbow);
    effect3->SetEnabled(isPrecious);
    effect4->SetEnabled(isPrecious);
}

bool ExpDropView::IsValidActor() const { return _owner && !Loop::IsQuitting(); }

Routine<> ExpDropView::PopAndBob() {
    for (float scale = 0; scale < 1 && IsValidActor();) {
        // Grows by 4 per second, so the ball has its full size after a quarter of a second; the
        // cap keeps a long frame from overshooting.
        SetBodyScale(scale = std::min(scale + DropScaler * float(Clock::GameDelta()), 1.f));
        co_await NextFrame();
    }
    SetGlow(true);
    // CacheAnimationInfo must have run before the first ball gets here.
    const float duration = Need(s_expAnimationInfoCache).Get();
    for (float time = 0; time < duration && IsValidActor();) {
        time += float(Clock::GameDelta());
        const float height =
            idleAnimation.At(ForthAndBack(time * IdleAnimationSpeed, idleAnimation.LastTime()));
        // Set from _dropPosition each time and not from the current place, so the bobbing does not
        // drift.
        Object().SetWorldPosition(_dropPosition + glm::vec3(0, IdleAnimationRange * height, 0));
        co_await NextFrame();
    }
    SetGlow(false);
}

Routine<> ExpDropView::TurnIntoTextAndFly(Callback completed) {
    co_await PopAndBob();
    // Without an owner the routine ends here, and the callback is not called.
    if (!IsValidActor()) co_return;
    expBallImage->SetEnabled(false);
    ShowText();
    co_await Seconds(1);
    co_await Fly(std::move(completed));
}

Routine<> ExpDropView::TurnIntoTextAndStay(Callback completed) {
    co_await PopAndBob();
    if (!IsValidActor()) co_return;
    ShowText();
    // ShowText has just made the text opaque; it must start clear to fade in while the ball fades
    // out.
    SetAlpha(*expText->text, 0);
    co_await MakeSequence()
        .Append(AnimateAlpha(*expText->text, 1, 0.5))
        .Join(AnimateAlpha(*expBallImage, 0, 0.5))
        .Target(this);
    expBallImage->SetEnabled(false);
    if (IsValidActor()) completed();
}

Routine<> ExpDropView::Fly(Callback completed) {
    // Aims at half the owner's height, which is 1 above its position for a scale of 2.
    co_await FlyTo(_owner, {0, _drop.OwnerScale.y / 2, 0});
    // FlyTo also returns when the owner has gone, so arrival has to be told apart from that before
    // the sound and the callback.
    if (!IsValidActor()) co_return;
    Tovanel::UI::PlayUISound("ExperienceGet");
    completed();
}

}
