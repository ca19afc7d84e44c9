#pragma once

#include "platform/drawing/pictures/Texture.h"
#include "platform/motion/Animation.h"
#include "platform/scene/Component.h"
#include "platform/ui/Image.h"

namespace Tovanel::UI {

using namespace Platform;

// One blurred picture of the field, shared by all that show it at the same time. It stands beside its effect.
class UIBlurCapture final : public Component {
  public:
    // Taken anew when nobody holds it, or when that is asked for. Null where there is no field to see.
    std::shared_ptr<Texture> Pop(bool reCapture);
    void Push(const std::shared_ptr<Texture>& texture);

  private:
    std::shared_ptr<Texture> _renderTexture;
    int32_t _countPop = 0;
};

// Shows that picture behind a window.
class UIBlurBg final : public Component {
  public:
    static constexpr const char* BlurBgTemplatePath = "UI/Templates/UIBlurBg";

    // A picture that it holds already stays. Off a canvas nothing happens.
    void Show(bool reCapture);
    void Hide(Delegate<void()> onComplete = {});
    void ForceHide();

    // In place of the UI manager's.
    void SetCapture(UIBlurCapture* capture) { _capture = capture; }
    float DurationFade() const { return _durationFade; }

    void OnDestroyed() override { ReleaseTexture(); }

    FIELDS(_rawImage, _durationFade);

  private:
    void SetupTexture(bool reCapture);
    void ReleaseTexture();

    Ref<RawImage> _rawImage;
    float _durationFade = 0.16f;

    Ref<UIBlurCapture> _capture;
    std::shared_ptr<Texture> _renderTexture;
    Animation _fade;
};

}
