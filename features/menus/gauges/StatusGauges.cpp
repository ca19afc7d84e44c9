/*
 * Builds a column of gauges from a configured list and feeds them a character's parameters. The
 * gauges are created in the order of that list, and UpdateGage pairs them by position with the
 * fields of CharacterParameter, so both must agree in order. It then places, activates and sets up
 * each one at the end of the frame. Two smaller components show a plain number, and a text with
 * its progress.
 */
#include "features/menus/gauges/StatusGauges.h"

#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

COMPONENT(CharacterParameterGaugeController);
COMPONENT(CharacterParameterCollectionBonusController);
COMPONENT(StatusProficiencyView);

namespace {

constexpr float GaugeGap = 8;

// Shows the gauges with made-up values, for whoever works on their look.
class CharacterParameterViewBehaviour final : public UIBehaviour {
  public:
    void OnStart() override {
        // Critical, DamageLimit and HealLimit add up to more than their current limits and so show
        // the full state; the other three stay below theirs.
        _gaugeController->SetGaugeParameter({.HP = {32768, 168, 12768, 65536, 111072, 131072},
                                             .Attack = {1024, 168, 12768, 32768, 131072, 194304},
                                             .MagicAttack = {1124, 168, 12768, 22768, 101072, 134304},
                                             .Critical = {9999, 168, 12768, 9999, 90072, 99999},
                                             .DamageLimit = {32768, 168, 12768, 33000, 3110072, 1000000},
                                             .HealLimit = {1000, 168, 12768, 1200, 8000000, 10000000}});
        _collectionBounusController->SetCollectionBonus(1234567890);
    }

    FIELDS_AFTER(UIBehaviour, _gaugeController, _collectionBounusController);

  private:
    Ref<CharacterParameterGaugeController> _gaugeController;
    Ref<CharacterParameterCollectionBonusController> _collectionBounusController;
};

COMPONENT(CharacterParameterViewBehaviour);

}

void CharacterParameterGaugeController::OnCreated() {
    for (const GaugeInitializeInfo& info : _gaugeInitializeInfos) {
        // Inactive, so that no empty gauge is seen before its first values.
        ParameterGaugeView& gauge =
            *Instantiate(_parameterGaugeViewTemplate, &_gaugeParent->Object(), {}, Begin::Inactive);
        gauge.Initialize(info.icon.Shared(), UiText::Format(UiTextType::UiJobText, info.nameId),
                         float(info.spacing));
        _parameterGauges.emplace_back(gauge);
    }
}

void CharacterParameterGaugeController::Reset() {
    for (const Ref<ParameterGaugeView>& gauge : _parameterGauges) gauge->Reset();
}

// By value, since the routine runs on after its caller has returned and a reference might no
// longer hold.
Routine<> CharacterParameterGaugeController::UpdateGage(CharacterParameter parameter) {
    co_await EndOfFrame();
    const auto& [hp, attack, magicAttack, critical, damageLimit, healLimit] = parameter;
    size_t index = 0;
    float top = 0;
    for (const GaugeParameter& values : {hp, attack, magicAttack, critical, damageLimit, healLimit}) {
        // Fewer than six configured gauges make at() throw.
        ParameterGaugeView& gauge = *_parameterGauges.at(index++);
        Rectangle& area = Need(gauge.Object().Get<Rectangle>());
        area.SetInset(Edge::Top, top, area.Height());
        // Gauges 40 high would start at 0, 48 and 96.
        top += area.Height() + GaugeGap;
        gauge.Object().SetActive(true);
        gauge.Setup(values);
    }
}

void StatusProficiencyView::Setup(std::string text, float gaugeRait) {
    _text->SetText(std::move(text));
    _gauge->Set(gaugeRait);
    _maxProficiency->SetActive(gaugeRait >= 1);
}

}
