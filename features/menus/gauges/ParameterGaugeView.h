#pragma once

#include <optional>

#include "features/menus/gauges/CharacterParameterGaugeModel.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

// The bar of one combat parameter, in three colours and with its two limits, and its number.
class ParameterGaugeView final : public Component {
  public:
    void Initialize(std::shared_ptr<Sprite> sprite, std::string name, float spacing);
    // All runs there from what was shown last.
    void Setup(const GaugeParameter& model);
    // Empty until the next Setup.
    void Reset();

    FIELDS(_icon, _parameterName, _gaugeParent, _collectionBonusView, _jobView, _weaponView,
           _currentLimitView, _jobLimitView, _numberBackground, _numberBackgroundSpacing, _numText,
           _limitNumText, _gaugeAnimation, _gaugeEffectView, _gaugeEffectStationaryView);

  private:
    struct ParameterAnimation {
        float Value = 0;
        Animation Running;
    };

    ValueAnimation<float> Play(ParameterAnimation& animation, int64_t to,
                               void (ParameterGaugeView::*apply)(float));
    void ApplyCurrent(float current);
    void ApplyCurrentLimit(float current);
    void ApplyJobLimit(float current);
    void OnCurrentReached();
    void ShowNumber(TextElement& label, TextElement& other, float value);
    float WidthOf(float ratio) const;

    Ref<Image> _icon;
    Ref<TextElement> _parameterName;
    // As wide as the whole scale.
    Ref<Rectangle> _gaugeParent;
    Ref<Rectangle> _collectionBonusView, _jobView, _weaponView, _currentLimitView, _jobLimitView;
    Ref<Rectangle> _numberBackground;
    float _numberBackgroundSpacing = 42;
    // Below the cap, and at it.
    Ref<TextElement> _numText, _limitNumText;
    // With the state "StatusBarFull".
    Ref<UIAnimation> _gaugeAnimation;
    Ref<Rectangle> _gaugeEffectView, _gaugeEffectStationaryView;

    std::optional<GaugeParameter> _model;
    ParameterAnimation _currentAnimation, _currentLimitAnimation, _jobLimitAnimation;
};

}
