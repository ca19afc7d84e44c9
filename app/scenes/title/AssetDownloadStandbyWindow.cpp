/*
 * Runs the patch download behind a web page and a gauge, and closes with true or false for its
 * caller. One routine leads through the steps: it shows the page, starts the agent, waits for its
 * verdict and then for the player's touch. The frame update beside it polls the agent for the
 * gauge. The two share _isSuccess, which the agent's completion event fills in. A failure closes
 * the window at once, while a success waits for a touch.
 */
#include "app/scenes/title/TouchToStart.h"
#include "data/patch/PatchDownloadAgent.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/controls/WebView.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/UiText.h"

namespace App {

using namespace Platform;
using namespace Tovanel::UI;
using Tovanel::Network::PatchDownloadAgent;

namespace {

constexpr int32_t DownloadingTextId = 10030001, FinishedTextId = 10030002, ProgressTextId = 10030003;
constexpr double BannerFadeDuration = 0.4;

// Shows a page and the progress while the patch comes. It closes with whether all of it has.
class AssetDownloadStandbyWindow final : public ModalWindowViewBase,
                                         public ICloseTriggerReceiver,
                                         public IUpdatableBehaviour {
  public:
    bool IsInitialized() const override { return true; }

    void OnStart() override {
        _touchToStart->SetAlpha(0);
        ShowProgress(0);
        Start(Execute());
    }

    void OnUpdate() override {
        const PatchDownloadAgent& patch = PatchDownloadAgent::Get();
        if (patch.IsLoading()) return ShowProgress(patch.Progress());
        // The last progress polled may lie short of the end, so a success sets the gauge to full.
        // After a failure it stays where it was.
        if (_isSuccess.value_or(false)) ShowProgress(1);
    }

    void OnCloseTriggered() override {
        // Touches before the fade-in has ended find the flag false and do nothing. The exchange
        // clears it, so a second touch cannot close the window twice.
        if (std::exchange(_isWaitingToTouch, false)) CloseWindow("Close", true);
    }

    FIELDS_AFTER(ModalWindowViewBase, _banner, _progressSlider, _description, _progressCount, _touchToStart);
    CALLS(OnCloseTriggered);

  private:
    Routine<> Execute() {
        co_await NextFrame();
        _banner->Load(::Network::DestinationPointInformation::Get().BannerUrl());
        _banner->Show(BannerFadeDuration);
        _description->SetText(UiText::Format(UiTextType::UiTitleFlowText, DownloadingTextId));
        // Subscribed before the load starts, so that a download which ends at once is not missed.
        // The subscription is a local of the routine and lasts until the routine ends.
        const Subscription completed =
            PatchDownloadAgent::Get().OnDownloadCompleted.Add([this](bool success) { _isSuccess = success; });
        PatchDownloadAgent::Get().StartLoadAsset();
        // Waits for the window's own transition too, since a quick verdict could otherwise close
        // it while it is still opening.
        co_await Until([this] { return _isSuccess && !HasTransitionProcess(); });
        if (!*_isSuccess) co_return CloseWindow("Close", false);
        _description->SetText(UiText::Format(UiTextType::UiTitleFlowText, FinishedTextId));
        co_await _touchToStart->FadeIn();
        _isWaitingToTouch = true;
    }

    void ShowProgress(float progress) {
        _progressSlider->Set(progress);
        // A progress of 0.4567 is shown as 45.7.
        _progressCount->SetText(
            UiText::Format(UiTextType::UiTitleFlowText, ProgressTextId, Format("{0:F1}", progress * 100)));
    }

    Ref<WebView> _banner;
    Ref<Gauge> _progressSlider;
    Ref<UITextReference> _description, _progressCount;
    Ref<TouchToStart> _touchToStart;
    // Empty until the agent reports, which Execute tells apart from a reported failure.
    std::optional<bool> _isSuccess;
    bool _isWaitingToTouch = false;
};

// Nothing on the blocker offers a way out of the download.
class AssetDownloadStandbySetting final : public UIBehaviour {
  public:
    void OnStart() override { Need(UIBlocker::Get()).SetActiveExitButton(false); }
    // The blocker outlives the title, and serves all later windows.
    void OnEnd() override {
        // At the scene's end the blocker may be gone already, so it is tested here, where OnStart
        // insists on it.
        if (UIBlocker* blocker = UIBlocker::Get()) blocker->SetActiveExitButton(true);
    }
};

COMPONENT(AssetDownloadStandbyWindow);
COMPONENT(AssetDownloadStandbySetting);

}

}
