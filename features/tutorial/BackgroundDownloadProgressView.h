#pragma once

#include "platform/ui/Canvas.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// The download that runs beside the tutorial's last lessons: first a small line, then a panel that waits for
// its end and offers the button that sets out.
class BackgroundDownloadProgressView final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    void SwitchToFullView();
    // Raised once.
    Event<> OnClickedStartGame;

    void OnCreated() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnEnd() override { _completion.End(); }

    FIELDS_AFTER(UIBehaviour, _simpleViewCanvas, _simpleViewNowLoadingText, _simpleViewProgressText,
                 _fullViewCanvas, _fullViewProgress, _fullViewButtonText, _fullViewWaitDownloadText,
                 _fullViewNowLoadingText, _fullViewProgressText, _fullViewProgressBar,
                 _fullViewStartGameButton);

  private:
    void OfferStart();
    void OnClickStartGame();

    Ref<Canvas> _simpleViewCanvas, _fullViewCanvas;
    Ref<SceneObject> _fullViewProgress;
    Ref<UITextReference> _simpleViewNowLoadingText, _simpleViewProgressText, _fullViewButtonText,
        _fullViewWaitDownloadText, _fullViewNowLoadingText, _fullViewProgressText;
    Ref<Gauge> _fullViewProgressBar;
    Ref<UIButton> _fullViewStartGameButton;

    std::string _progressFormat;
    // The last download has failed, and no other has begun.
    bool _hasFailed = false;
    bool _isFullView = false, _hasOffered = false;
    Subscription _completion;
};

}
