/*
 * Declares a base that fills and sizes the text plate, two ways of moving it, and small final
 * types for the kinds of text. A final type picks its kind, its plate rule and sometimes a prefix.
 * The base carries out Show and Hide and calls StartAnimation and StopAnimation of the layer
 * between them. Sequence views are split once more: Prepare sets the first look and AppendStay
 * fills the middle. An override of OnCreated has to call the base first, since it finds the canvas
 * and the parts.
 */
#pragma once

#include <limits>

#include "platform/motion/Animation.h"
#include "platform/scene/OptionalRef.h"
#include "world/views/ViewTypes.h"
#include "world/views/text/ICombatTextView.h"

namespace Platform {
class Canvas;
class ClipAnimation;
class Graphic;
class RichText;
}

// The views of all kinds of combat text. Their templates are field/text/<CombatTextType>.
namespace World {

// A small canvas in the world: a value on a plate that grows with it, and its marks.
class CombatTextViewBase : public Component, public ICombatTextView {
  public:
    // A word has none of them, and no kind has all.
    OptionalRef<RichText> text;
    // The two backgrounds are resized along with a growing text; limit and weak are switched by
    // the style flags at each Show.
    OptionalRef<Graphic> background, backgroundEffect, limit, weak;
    // The font grows with every character after the first.
    int32_t defaultFontSize = 24, fontSizeScaler = 2, padding = 16;
    FIELDS(text, background, backgroundEffect, limit, weak, defaultFontSize, fontSizeScaler, padding);

    CombatTextType TextType() const override { return _type; }
    int32_t DisplayOrder() const override;
    void SetDisplayOrder(int32_t order) override;
    void Show(const glm::vec3& position, const std::string& hitValue, CombatTextStyle displayStyle) override;
    void Hide() override;

    void OnCreated() override;

  protected:
    // Says whether font and plate follow the length of the text, what is added to the width, and
    // how wide the plate may become.
    struct PlateRule {
        bool Grows;
        float WidthOffset = 0, MaxWidth = std::numeric_limits<float>::max();
    };
    // Fixed keeps the sizes of the template, so its two zeros are not read. Wide has no limit in
    // practice, while Capped stops at 504.
    static constexpr PlateRule Fixed{false, 0, 0}, Wide{true, 128, std::numeric_limits<float>::max()},
        Capped{true, 32, 504};

    // The prefix is kept as a pointer and not copied, so it has to outlive the view, as a string
    // literal does.
    CombatTextViewBase(CombatTextType type, PlateRule plate, const char* prefix = "")
        : _type(type), _plate(plate), _prefix(prefix) {}

    // In place of one that is running. It ends in Hide.
    virtual void StartAnimation() = 0;
    // Hide calls this whether or not something is moving, so an override has to bear a call at
    // rest.
    virtual void StopAnimation() = 0;

    // Not const like the plate and the prefix, because DamageTextView lets its template set it.
    CombatTextType _type;

  private:
    // Uses text without a test, so it may be called only when there is one.
    void SetupScale(int32_t textCount);
    void ShowParts(bool show);

    const PlateRule _plate;
    const char* const _prefix;
    Ref<Canvas> _canvas;
    std::vector<Ref<Graphic>> _parts;
    float _aspectRatio = 1;
    // Starts at 0, so the first text that is not empty sets the sizes.
    int32_t _lastUpdateScaleTextCount = 0;
};

// Moves by the clip of its template.
class AnimationClipCombatTextView : public CombatTextViewBase {
  public:
    void OnCreated() override;
    // Finds the end of the clip by asking in each frame, and hides the view then.
    void OnLateUpdate() override;

  protected:
    using CombatTextViewBase::CombatTextViewBase;

  private:
    void StartAnimation() override;
    void StopAnimation() override;

    Ref<ClipAnimation> _animator;
    // True from StartAnimation until StopAnimation.
    bool _isShown = false;
};

// Comes in, stays and fades, within its duration.
class SequenceCombatTextView : public CombatTextViewBase {
  public:
    // In seconds for the whole showing. A duration of 2 gives 0.4 to come in, 1.4 to stay and 0.2
    // to fade.
    float duration = 1;
    FIELDS_AFTER(CombatTextViewBase, duration);

    // Needs both background and text in the template: unlike the base, the sequence views use them
    // without a test.
    void OnCreated() override;

  protected:
    using CombatTextViewBase::CombatTextViewBase;

    // How it looks at first, in parts of its own sizes.
    void Begin(const glm::vec3& plateScale, const glm::vec3& textScale, float textAlpha);
    // Called before the sequence is built. It should call Begin, since the first step leads from
    // the look set there to the template's own.
    virtual void Prepare() = 0;
    // Has to fill the given seconds, or the fade begins at another time than the duration asks
    // for.
    virtual void AppendStay(Sequence& sequence, float seconds) = 0;

  private:
    // What a part looks like in the template. Scales are set as factors of it, so repeated
    // showings do not drift.
    struct Origin {
        glm::vec3 Position, Scale;
    };

    void StartAnimation() override;
    void StopAnimation() override { _animationSequence.Kill(); }

    Origin _originBackground{}, _originText{};
    Animation _animationSequence;
};

// The plate opens from no width and half its height while the text fades in, and then both shake
// until they fade.
class ShakeCombatTextView : public SequenceCombatTextView {
  public:
    float shakeStrength = 0.5f;
    int32_t shakeVibrato = 5;
    FIELDS_AFTER(SequenceCombatTextView, shakeStrength, shakeVibrato);

  protected:
    explicit ShakeCombatTextView(CombatTextType type) : SequenceCombatTextView(type, Fixed) {}

  private:
    void Prepare() override { Begin({0, 0.5f, 1}, glm::vec3(1), 0); }
    void AppendStay(Sequence& sequence, float seconds) override;
};

// The plate shrinks from twice its size while the text springs from a thin, tall shape to its own.
// Then both hold still. The text is opaque from the start.
class PopCombatTextView : public SequenceCombatTextView {
  protected:
    explicit PopCombatTextView(CombatTextType type) : SequenceCombatTextView(type, Wide) {}

  private:
    void Prepare() override { Begin(glm::vec3(2), {0.1f, 3, 1}, 1); }
    void AppendStay(Sequence& sequence, float seconds) override { sequence.AppendInterval(seconds); }
};

// Its template says which of the three kinds of damage it shows.
struct DamageTextView final : AnimationClipCombatTextView {
    DamageTextView() : AnimationClipCombatTextView(CombatTextType::Damage, Wide) {}
    // Goes straight to the base's fields, as the class between adds none. Damage holds unless the
    // template names another type.
    FIELDS_AFTER(CombatTextViewBase, AS(_type, "combatTextType"));
};
struct HealTextView final : AnimationClipCombatTextView {
    HealTextView() : AnimationClipCombatTextView(CombatTextType::Heal, Capped) {}
};
struct CriticalHealTextView final : AnimationClipCombatTextView {
    CriticalHealTextView() : AnimationClipCombatTextView(CombatTextType::CriticalHeal, Capped) {}
};
struct GuardTextView final : AnimationClipCombatTextView {
    GuardTextView() : AnimationClipCombatTextView(CombatTextType::Guard, Fixed) {}
};
struct MissTextView final : AnimationClipCombatTextView {
    MissTextView() : AnimationClipCombatTextView(CombatTextType::Miss, Fixed) {}
};
struct HpRegenTextView final : AnimationClipCombatTextView {
    HpRegenTextView() : AnimationClipCombatTextView(CombatTextType::HpRegen, Capped) {}
};
struct MpRegenTextView final : AnimationClipCombatTextView {
    // The plus counts as a character when the plate is sized, so a value of 35 is measured as 3.
    MpRegenTextView() : AnimationClipCombatTextView(CombatTextType::MpRegen, Capped, "+") {}
};
struct MpRecoveryTextView final : AnimationClipCombatTextView {
    MpRecoveryTextView() : AnimationClipCombatTextView(CombatTextType::MpRecovery, Capped, "+") {}
};
struct BurnDamageTextView final : ShakeCombatTextView {
    BurnDamageTextView() : ShakeCombatTextView(CombatTextType::Burn) {}
};
struct PoisonDamageTextView final : ShakeCombatTextView {
    PoisonDamageTextView() : ShakeCombatTextView(CombatTextType::Poison) {}
};
struct DamageOverTimeTextView final : PopCombatTextView {
    DamageOverTimeTextView() : PopCombatTextView(CombatTextType::DamageOverTime) {}
};
struct OverCriticalHealTextView final : PopCombatTextView {
    OverCriticalHealTextView() : PopCombatTextView(CombatTextType::OverCriticalHeal) {}
};

}
