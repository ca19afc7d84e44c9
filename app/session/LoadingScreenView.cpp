/*
 * Shows a picture over loading and takes it away again, in step with two transitions of the UI
 * graph. TransitionToShow hands the view its picture's path and ends without waiting for the load;
 * the card fades in when the picture arrives. Hide closes the window and fades the screen out,
 * after which the picture is freed and _isFinished lets TransitionToIdle end.
 */
#include "app/session/LoadingScreenView.h"

#include "app/session/LoadingScreenController.h"
#include "app/session/NowLoadingView.h"
#include "assets/AssetSystem.h"
#include "platform/core/Waits.h"
#include "platform/system/Resources.h"
#include "platform/ui/CanvasAnimations.h"
#include "ui/framework/graph/UITransitionBehaviour.h"
#include "ui/framework/overlays/FadeView.h"

namespace Tovanel::UI {

namespace {

constexpr double PictureFadeSeconds = 0.2414;

class TransitionToShow final : public UITransitionBehaviour {
  public:
    void OnStart() override {
        View().Initialize(Need(SourceParent().Object().Get<LoadingScreenController>()).GetBackgroundPath());
    }
    bool IsFinished() override { return View().IsInitialized(); }

  private:
    LoadingScreenView& View() const { return Need(GetDestinationNodeUIBehaviour<LoadingScreenView>()); }
};

class TransitionToIdle final : public UITransitionBehaviour {
  public:
    bool IsFinished() override { return Need(GetSourceNodeUIBehaviour<LoadingScreenView>()).IsFinished(); }
};

COMPONENT(TransitionToShow);
COMPONENT(TransitionToIdle);

}

COMPONENT(LoadingScreenView);

void LoadingScreenView::Initialize(const std::string& backgroundPath) {
    NowLoadingView::Show();
    _backgroundSpriteHandle = Foundation::AssetSystem::LoadAssetAsync<Texture>(backgroundPath);
    // Set before the picture has come, so that a slow or failed load does not hold up the
    // transition.
    _isInitialized = true;
    _showing.Start(*this, ShowPicture());
}

Routine<> LoadingScreenView::ShowPicture() {
    const Asset<Texture> picture = co_await _backgroundSpriteHandle;
    if (!picture) {
        // Released here, a failed load leaves no valid handle, and FadeAway skips the unloading.
        ReleasePicture();
        co_return;
    }
    _background->SetTexture(picture.Shared());
    _background->SetNativeSize();
    AnimateAlpha(*_card, 1, PictureFadeSeconds);
}

void LoadingScreenView::Hide() {
    // Cleared before the window closes: a true left from an earlier hide would let
    // TransitionToIdle end at once.
    _isFinished = false;
    CloseWindow();
    Start(FadeAway());
}

Routine<> LoadingScreenView::FadeAway() {
    co_await Until([this] { return _isInitialized; });
    co_await UIManagerUtility::DoFadeOut(_fadeDuration);
    // The picture may still be loading. Its routine has to stop before the image is emptied, or it
    // could put the texture back afterwards.
    _showing.Stop();
    // The image lets go of the texture before the handle does, so that it is no longer in use here
    // when the unused resources are unloaded.
    _background->SetTexture(nullptr);
    _card->SetAlpha(0);
    // Nobody sees this take its time.
    if (ReleasePicture()) co_await Resources::UnloadUnused();
    NowLoadingView::Hide();
    _isFinished = true;
}

bool LoadingScreenView::ReleasePicture() {
    // This makes a second call harmless, as when OnDestroyed follows a finished fade.
    if (!_backgroundSpriteHandle.IsValid()) return false;
    _backgroundSpriteHandle.Release();
    return true;
}

}
