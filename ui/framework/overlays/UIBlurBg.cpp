/*
 * Lends one blurred camera picture to several backgrounds and fades each of them. UIBlurCapture
 * counts the loans: Pop adds one, Push takes one back, and at zero the capture lets its picture
 * go. A UIBlurBg borrows in Show and returns the picture in ForceHide or when it is destroyed.
 */
#include "ui/framework/overlays/UIBlurBg.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"
#include "ui/framework/UIManager.h"
#include "world/effects/RenderEffect.h"

namespace Tovanel::UI {

COMPONENT(UIBlurCapture);
COMPONENT(UIBlurBg);

std::shared_ptr<Texture> UIBlurCapture::Pop(bool reCapture) {
    if (Camera* camera = Camera::Main(); camera && (_countPop < 1 || reCapture)) {
        auto& effect = Need(Object().Get<World::RenderEffect>());
        effect.Capture(camera);
        // A window of another size has another texture. Whoever holds the former one keeps it, uncounted.
        if (_renderTexture != effect.GetRenderTexture()) _countPop = 0;
        _renderTexture = effect.GetRenderTexture();
    }
    if (_renderTexture) ++_countPop;
    return _renderTexture;
}

void UIBlurCapture::Push(const std::shared_ptr<Texture>& texture) {
    // A former texture fails the comparison before the count is touched, so its late return does
    // not shorten the loans of the present one.
    if (texture && texture == _renderTexture && --_countPop <= 0) _renderTexture = nullptr;
}

void UIBlurBg::Show(bool reCapture) {
    if (!_rawImage->GetCanvas()) return;
    SetupTexture(reCapture);
    // An image without a picture would be white.
    if (!_renderTexture) return;
    Object().SetActive(true);
    _fade.Kill();
    _fade = AnimateAlpha(*_rawImage, 1, _durationFade);
}

void UIBlurBg::Hide(Delegate<void()> onComplete) {
    const auto finish = WhileAlive(*this, [this, onComplete] {
        // Comes before onComplete, which thus finds the object inactive and the picture returned.
        ForceHide();
        onComplete();
    });
    _fade.Kill();
    // Without a canvas there is no fade, but the caller still gets its onComplete, at once.
    if (!_rawImage->GetCanvas()) return Delegate<void()>(finish)();
    _fade = AnimateAlpha(*_rawImage, 0, _durationFade).OnComplete(finish);
}

void UIBlurBg::ForceHide() {
    _fade.Kill();
    _rawImage->SetColor(Color(glm::vec3(_rawImage->GetColor()), 0));
    Object().SetActive(false);
    ReleaseTexture();
}

void UIBlurBg::SetupTexture(bool reCapture) {
    if (!_capture && UIManager::Get()) _capture = UIManager::Get()->BlurCapture();
    // Leaving here while a picture is held keeps it to one loan, however often Show is called;
    // reCapture then has no effect.
    if (_renderTexture || !_capture) return;
    _renderTexture = _capture->Pop(reCapture);
    _rawImage->SetTexture(_renderTexture);
}

void UIBlurBg::ReleaseTexture() {
    if (!_renderTexture) return;
    if (_rawImage) _rawImage->SetTexture(nullptr);
    if (_capture) _capture->Push(_renderTexture);
    _renderTexture = nullptr;
}

}
