/*
 * Shows a story stage inside the UI: it fits the stage's camera and canvases to the screen and
 * passes taps and skips on to the callbacks given with the stage. SetupView takes a stage over and
 * ReleaseView destroys it. InitializeIfNeeded has to come before ShowBlurBg, since the blurred
 * field is made there.
 */
#include "features/story/SkitView.h"

#include "features/story/Stage.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Template.h"
#include "platform/system/Resources.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/GestureRecognizer.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/framework/overlays/UIBlurBg.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(CoNarrative);
COMPONENT(SkitView);

void CoNarrative::AdjustScale() {
    constexpr float Narrowest = 9.0f / 16;
    Camera& camera = Need(NarrativeCamera::Get()).Camera();
    // At an aspect of 0.5 the factor is 0.5625 / 0.5 = 1.125, so halfHeight is 540 and the visible
    // width stays 540, as on a screen of 9 to 16.
    camera.halfHeight = OrthographicSize * std::max(Narrowest / camera.Aspect(), 1.0f);
    for (const Ref<CanvasScaler>& scaler : _canvasScalers)
        if (Canvas* canvas = scaler->Object().Get<Canvas>()) canvas->SetCamera(&camera);
}

void CoNarrative::SetTimeline(SceneObject& timeline) {
    timeline.SetParent(&_narrative->Object(), Keep::Local);
    Destroy(std::exchange(_timeline, &timeline));
}

void SkitView::OnCreated() { Wire(_skipButton, Bind<&SkitView::OnSkip>(this)); }

void SkitView::OnEnabled() {
    _subscriptions.push_back(_singleTapGesture->Ended.Add(Bind<&SkitView::OnSingleTap>(this)));
    _subscriptions.push_back(GestureRecognizer::OnEscapeKeyDown.Add(Bind<&SkitView::OnSkip>(this)));
}

void SkitView::InitializeIfNeeded() {
    if (_blurBg) return;
    _blurBg = Instantiate(Resources::Load<UIBlurBg>(UIBlurBg::BlurBgTemplatePath), _backgroundRoot.Get());
    _blurBg->Object().MoveToFirst();
    _blurBg->Object().SetLayer(Layers::IntermezzoBackground);
}

void SkitView::SetupView(CoNarrative& stage, Delegate<void()> onSingleTap,
                         Delegate<void()> onSkipButtonClicked) {
    _narrativeInstance = &stage;
    stage.Object().AttachAt(Object());
    stage.AdjustScale();
    _onSingleTap = std::move(onSingleTap);
    _onSkipButtonClicked = std::move(onSkipButtonClicked);
}

void SkitView::ReleaseView() {
    _onSingleTap = _onSkipButtonClicked = {};
    // The reference is emptied before the stage is destroyed, so HasNarrative is false from here
    // on. Without a stage nothing is destroyed.
    if (_narrativeInstance) Destroy(&std::exchange(_narrativeInstance, {})->Object());
}

void SkitView::SetTouchable(bool isTouchable) {
    // The rest starts only on the change from untouchable to touchable, so repeated calls with
    // true do not prolong it.
    if (isTouchable && !_isTouchable) _rest.Start(HandsRest(1));
    _isTouchable = isTouchable;
    _hitRect->SetActive(isTouchable);
    _singleTapGesture->SetEnabled(isTouchable);
    _skipButtonRoot->SetActive(isTouchable);
    _skipButton->ResetTrigger();
}

// The first touches were meant for the fight that a story has ended.
void SkitView::OnSingleTap() {
    if (!_rest.Running()) _onSingleTap();
}

bool SkitView::HasBlurBg() const {
    if (!_blurBg) Log::Error("Please initialize skitView before use");
    return bool(_blurBg);
}

void SkitView::ShowBlurBg() {
    // Without a blurred field the error is logged and the root is switched off.
    _backgroundRoot->SetActive(HasBlurBg());
    if (_blurBg) _blurBg->Show(true);
}

void SkitView::HideBlurBg() {
    if (HasBlurBg()) _blurBg->ForceHide();
    _backgroundRoot->SetActive(false);
}

}
