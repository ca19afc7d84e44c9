#pragma once

#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

// The loading screen's window. Without its picture it shows the mark alone.
class LoadingScreenView final : public UIBehaviour {
  public:
    void Initialize(const std::string& backgroundPath);
    void Hide();

    bool IsInitialized() const { return _isInitialized; }
    bool IsFinished() const { return _isFinished; }

    void OnDestroyed() override { ReleasePicture(); }

    FIELDS_AFTER(UIBehaviour, _card, _background, _fadeDuration);

  private:
    Routine<> ShowPicture();
    Routine<> FadeAway();
    // Whether there was one.
    bool ReleasePicture();

    // Unseen as long as it has no picture.
    Ref<CanvasGroup> _card;
    Ref<RawImage> _background;
    // How long the whole screen fades when it hides.
    float _fadeDuration = 0.25f;

    Foundation::AsyncOperationHandle<Asset<Texture>> _backgroundSpriteHandle;
    RoutineSlot _showing;
    bool _isInitialized = false, _isFinished = false;
};

}
