/*
 * Fades a menu's ground in and out through its canvas group, and sizes the bands around the
 * picture. Both fades start from the present alpha, so one can turn the other round midway.
 */
#include "ui/framework/overlays/UIMenuBg.h"

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/system/Resources.h"
#include "platform/ui/CanvasAnimations.h"

namespace Tovanel::UI {

COMPONENT(UIMenuBg);

UIMenuBg& UIMenuBg::Create(SceneObject& parent) {
    UIMenuBg& made = *Instantiate(Resources::Load<UIMenuBg>(MenuBgTemplatePath), &parent);
    made.Object().MoveToFirst();
    made.ForceHide();
    return made;
}

void UIMenuBg::OnSizeChanged() {
    const float height = Need(Object().Get<Rectangle>()).Height();
    // A height of 1600 around a picture of 1200 gives two bands of 200; a lower screen gives 0.
    const float band = std::max((height - _bgRectTransform->Height()) * 0.5f, 0.0f);
    _top->SetHeight(band);
    _bottom->SetHeight(band);
}

void UIMenuBg::Show() {
    Object().SetActive(true);
    // Measured anew, in case the height changed while this was hidden.
    OnSizeChanged();
    _fade.Kill();
    _fade = AnimateAlpha(*_canvasGroup, 1, _durationFade);
}

void UIMenuBg::Hide(Delegate<void()> onComplete) {
    _fade.Kill();
    _fade = AnimateAlpha(*_canvasGroup, 0, _durationFade).OnComplete(WhileAlive(*this, [this, onComplete] {
        ForceHide();
        onComplete();
    }));
}

void UIMenuBg::ForceHide() {
    _fade.Kill();
    _canvasGroup->SetAlpha(0);
    Object().SetActive(false);
}

}
