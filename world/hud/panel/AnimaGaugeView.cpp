/*
 * Shows how much anima of each element the player has. The controller waits for the mediator,
 * listens for changes and asks once for the present status; all three lead to UpdateAnimaGauge,
 * which hands each gauge the values of its own element. A gauge keeps its last count, so it can
 * show the old and new numbers during a change and leave the animator alone when nothing changed.
 */
#include "world/hud/panel/AnimaGaugeView.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/animation/Animator.h"
#include "platform/core/Id.h"
#include "ui/framework/UIBehaviour.h"
#include "world/hud/panel/AnimaGlow.h"
#include "world/mediators/hud/AnimaGaugeMediator.h"

namespace World {

COMPONENT(AnimaGaugeView);

namespace {

constexpr float UnavailableAlpha = 0.4f;

int32_t MaxAnimaCount() { return Data::Master().CommonParametersTable->MaxAnimaCount(); }

// The player's own gauges, on the battle panel.
class AnimaGaugeController final : public Tovanel::UI::UIBehaviour {
  public:
    void OnStart() override { _joining.Start(*this, Join()); }
    void OnEnd() override {
        _joining.Stop();
        Unregister(_gauge);
    }

    FIELDS_AFTER(UIBehaviour, _animaGaugeViews);

  private:
    Routine<> Join() {
        co_await _gauge.Registered();
        const auto update = Bind<&AnimaGaugeController::UpdateAnimaGauge>(this);
        _gauge.Hear(&AnimaGaugeMediator::NotifyPlayerAnimaInitialize, update);
        _gauge.Hear(&AnimaGaugeMediator::NotifyPlayerAnimaUpdated, update);
        _gauge->RequestPlayerAnimaStatus(update);
    }

    void UpdateAnimaGauge(const AnimaCounts& animas, const AnimaAvailability& availableAnimas) {
        for (const Ref<AnimaGaugeView>& view : _animaGaugeViews) {
            // The element's numeric value is the index into both collections, so their order has
            // to match the enum.
            view->SetAvailableAnima(availableAnimas.at(size_t(view->Element())));
            view->UpdateAnimaCount(animas.at(size_t(view->Element())));
        }
    }

    std::vector<Ref<AnimaGaugeView>> _animaGaugeViews;
    Receiver<AnimaGaugeMediator> _gauge;
    RoutineSlot _joining;
};
COMPONENT(AnimaGaugeController);

}

float AnimaGaugeView::GetFullParameter(int32_t count, int32_t maxAnimaCount) {
    // The exact counts are tested before the maximum, so with a maximum of 2 a count of 2 gives
    // 0.2 and not 0.3.
    if (count == 1) return 0.1f;
    if (count == 2) return 0.2f;
    return count >= maxAnimaCount ? 0.3f : 0;
}

void AnimaGaugeView::OnCreated() {
    const Color color = GlowOf(_element);
    _symbol->SetTint(color);
    for (const Ref<Graphic>& effect : _effects) effect->SetTint(color);
}

void AnimaGaugeView::SetAvailableAnima(bool isAvailableAnima) {
    for (const Ref<Graphic>& effect : _effects) effect->SetEnabled(isAvailableAnima);
    Need(Object().Get<CanvasGroup>()).SetAlpha(isAvailableAnima ? 1 : UnavailableAlpha);
}

void AnimaGaugeView::UpdateAnimaCount(int32_t count) {
    // Clamped before comparing: with a maximum of 5, going from 5 to 7 changes nothing, while
    // going from 4 to 7 shows 4 in front, 5 behind, and sets "increase".
    const int32_t before = std::exchange(_animaCount, std::clamp(count, 0, MaxAnimaCount()));
    if (before == _animaCount) return;
    _frontGauge->SetText(std::to_string(before));
    _backGauge->SetText(std::to_string(_animaCount));

    Animator& animator = Need(Object().Get<Animator>());
    animator.SetBool(Id("increase"), _animaCount > before);
    animator.SetBool(Id("decrease"), _animaCount < before);
    ShowLevel();
}

void AnimaGaugeView::ShowLevel() {
    // Zero is handled here, so an empty gauge has level 0 even if the maximum were 0.
    const float level = _animaCount > 0 ? GetFullParameter(_animaCount, MaxAnimaCount()) : 0;
    Need(Object().Get<Animator>()).SetFloat(Id("isFull"), level);
}

}
