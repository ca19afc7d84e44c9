/*
 * Declares the component for a unit's health bar, its styles and the state that its animations
 * share. Show has to come before ApplyToView, because it sets the style and the ratio against
 * which later values are measured.
 */
#pragma once

#include "platform/motion/Animation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Image.h"
#include "world/hud/overhead/UnitStanding.h"

namespace World {

using namespace Platform;

// The bar over a unit. What was lost or gained shows for a moment on a second bar behind it.
class HeadUpDisplayUnitHealthBarView final : public Component {
  public:
    struct Style {
        // The key by which UpdateStyle finds the entry in _styles.
        HealthBarKind Kind{};
        Asset<Sprite> BorderSprite;
        glm::vec2 BorderSize{0}, GaugePosition{0}, GaugeSize{0};
        bool GaugeFlash = false;
        Color Under35BarColor{0}, Over35BarColor{0}, Over80BarColor{0};
        FIELDS(Kind, BorderSprite, BorderSize, GaugePosition, GaugeSize, GaugeFlash, Under35BarColor,
               Over35BarColor, Over80BarColor);
    };

    void Show(int64_t hp, int64_t maxHp, HealthBarKind kind, bool skipAnimation,
              Delegate<void()> onAnimationCompleted = {});
    void Hide(bool skipAnimation, Delegate<void()> onAnimationCompleted);
    void UpdateKind(HealthBarKind kind);
    void ApplyToView(int64_t hp, int64_t maxHp);

    void OnUpdate() override;
    // From then on ApplyToView does nothing.
    void OnQuit() override { _isApplicationQuit = true; }

    FIELDS(_border, _foregroundBar, _backgroundBar, _actionGaugeView, _healBackgroundColor,
           _damageBackgroundColor, _styles);

  private:
    void UpdateStyle(HealthBarKind kind);
    Color GetColorFromRate(float rate) const;
    void DoVisibleAnimation(bool isShow, bool skipAnimation, Delegate<void()> onCompleted);
    void DoDamageAnimation(float rate);
    void DoHealAnimation(float rate);
    ValueAnimation<float> FillTo(Image& bar, float rate, double seconds);
    void ResetBarAnimation(float rate, bool skipBackground);
    void UpdateGaugeFlash(float rate);
    void SetAlpha(float alpha);

    Ref<Image> _border, _foregroundBar, _backgroundBar;
    Ref<SceneObject> _actionGaugeView;
    Color _healBackgroundColor{1}, _damageBackgroundColor{1};
    std::vector<Style> _styles;

    // A copy of the matching entry, or an empty style that bears the requested kind if there is
    // none.
    Style _style;
    // The ratio last applied. During a gain it is ahead of the front bar, which still shows the
    // old one.
    float _currentHpRate = 0;
    // The front bar's colour without the flash, kept apart so that the flash has something to
    // return to.
    Color _currentForegroundBarColor{1};
    // From 0 to 1 it brightens, then it goes back.
    std::optional<float> _flashPhase;
    // Separate, so that a blow can restart the bars while the fade goes on.
    Animation _barAnimation, _visibleAnimation;
    bool _isApplicationQuit = false;
};

}
