/*
 * Shows how far a patch download has come, asking PatchDownloadAgent on each update. A small line
 * serves until SwitchToFullView; then a panel takes its place and, once nothing is loading and the
 * last download has not failed, offers the start button. Failure is learned from the completion
 * event subscribed to in OnStart, and a new download clears it.
 */
#include "features/tutorial/BackgroundDownloadProgressView.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/patch/PatchDownloadAgent.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

using Network::PatchDownloadAgent;

COMPONENT(BackgroundDownloadProgressView);

void BackgroundDownloadProgressView::OnCreated() {
    Wire(_fullViewStartGameButton, Bind<&BackgroundDownloadProgressView::OnClickStartGame>(this),
         Rearm::ByHand);
}

void BackgroundDownloadProgressView::OnStart() {
    // Below the guide's balloon and the windows, unlike the hands.
    const int32_t order = Need(UIManager::Get()).SortOrderBase(SortOrderLevel::Contents);
    _simpleViewCanvas->sortingOrder = order + 1;
    _fullViewCanvas->sortingOrder = order;

    const Data::TutorialParameterTable& texts = *Data::Master().TutorialParameterTable;
    _simpleViewNowLoadingText->SetText(texts.DownloadingText());
    _fullViewNowLoadingText->SetText(texts.DownloadingText());
    _fullViewButtonText->SetText(texts.StartAdventureText());
    _fullViewWaitDownloadText->SetText(texts.WaitDownloadText());
    _progressFormat = texts.DownloadProgressTextFormat();
    _completion = PatchDownloadAgent::Get().OnDownloadCompleted.Add(
        [this](bool hasSucceeded) { _hasFailed = !hasSucceeded; });
}

void BackgroundDownloadProgressView::SwitchToFullView() {
    _isFullView = true;
    // Updated at once, so the views change within this call; if nothing is loading, the button may
    // be offered right here.
    OnUpdate();
}

void BackgroundDownloadProgressView::OnUpdate() {
    const PatchDownloadAgent& patch = PatchDownloadAgent::Get();
    const bool isLoading = patch.IsLoading();
    if (isLoading) _hasFailed = false;
    _simpleViewCanvas->Object().SetActive(!_isFullView && isLoading);
    _fullViewCanvas->Object().SetActive(_isFullView && !_hasFailed);
    _fullViewProgress->SetActive(isLoading);
    if (isLoading) {
        // A Progress of 0.4567 becomes "45.7", which is then put into the format from the master
        // data.
        const std::string percent = Format(_progressFormat, Format("{0:F1}", patch.Progress() * 100));
        (_isFullView ? _fullViewProgressText : _simpleViewProgressText)->SetText(percent);
        _fullViewProgressBar->Set(patch.Progress());
    } else if (_isFullView && !_hasFailed && !std::exchange(_hasOffered, true)) {
        // _hasOffered is set last in the condition, when the other parts already hold, so this
        // runs once.
        OfferStart();
    }
}

void BackgroundDownloadProgressView::OfferStart() {
    _fullViewStartGameButton->Object().SetActive(true);
    Need(_fullViewStartGameButton->Object().Get<UIAnimation>()).Play("Active");
    PlayUISound("DownloadSucceeded");
}

void BackgroundDownloadProgressView::OnClickStartGame() {
    Need(_fullViewStartGameButton->Object().Get<UIAnimation>()).Play("FadeOut");
    OnClickedStartGame.Raise();
    // Dropping the handlers after the first raise keeps a further click from reaching them.
    OnClickedStartGame.Clear();
}

}
