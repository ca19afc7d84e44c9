#pragma once

#include "features/menus/gauges/ParameterGaugeView.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// The six gauges of a character, below each other: the template ui/menus/StatusGauges.
class CharacterParameterGaugeController final : public Component {
  public:
    struct GaugeInitializeInfo {
        // Among the texts of jobs.
        int32_t nameId = 0;
        Asset<Sprite> icon;
        int32_t spacing = 0;
        FIELDS(nameId, icon, spacing);
    };

    // The gauges appear with their first values, at the end of the frame.
    void SetGaugeParameter(const CharacterParameter& parameter) {
        _update.Start(*this, UpdateGage(parameter));
    }
    void Reset();

    void OnCreated() override;

    FIELDS(_gaugeParent, AS(_parameterGaugeViewTemplate, "gauge"), AS(_gaugeInitializeInfos, "gauges"));

  private:
    Routine<> UpdateGage(CharacterParameter parameter);

    Ref<Rectangle> _gaugeParent;
    Asset<ParameterGaugeView> _parameterGaugeViewTemplate;
    std::vector<GaugeInitializeInfo> _gaugeInitializeInfos;

    std::vector<Ref<ParameterGaugeView>> _parameterGauges;
    RoutineSlot _update;
};

class CharacterParameterCollectionBonusController final : public Component {
  public:
    void SetCollectionBonus(int64_t collectionLevel) {
        _collectionBonusText->SetText(std::to_string(collectionLevel));
    }

    FIELDS(_collectionBonusText);

  private:
    Ref<TextElement> _collectionBonusText;
};

// How well a recipe is mastered, from 0 to 1, with a mark at the end.
class StatusProficiencyView final : public Component {
  public:
    void Setup(std::string text, float gaugeRait);

    FIELDS(_text, _maxProficiency, _gauge);

  private:
    Ref<UITextReference> _text;
    Ref<SceneObject> _maxProficiency;
    Ref<Gauge> _gauge;
};

}
