#pragma once

#include <cstdint>
#include <optional>

#include "assets/operations/AsyncOperationHandle.h"
#include "foundation/Singleton.h"
#include "platform/core/Event.h"
#include "platform/core/Request.h"
#include "platform/core/Routine.h"

namespace Tovanel::Network {

using namespace Platform;

// What the window that offers the download calls, and what it shows.
struct DownloadConfirmOrder {
    Delegate<void()> OnDownload;
    Delegate<void()> OnLaterDownload;
    Delegate<void()> OnCancellation;
    int32_t PatchSize = 0;  // in megabytes
};

// The content that is fetched when the player likes: measures it, asks for leave and fetches it, also while
// the game goes on. First GetDownloadSizeAsync, then one of the dialogs, then StartLoadAsset.
class PatchDownloadAgent final : public Foundation::Singleton<PatchDownloadAgent>, public Alive {
  public:
    // Released by itself when it is over.
    Foundation::AsyncOperationHandle<int64_t> GetDownloadSizeAsync();
    // Not where it could not be measured.
    bool HasPatch() const { return PatchSize() > 0; }
    int64_t PatchSize() const { return _patchSize.value_or(0); }

    // The running download, if there is one already.
    Foundation::AsyncOperationHandle<> StartLoadAsset();
    bool IsLoading() const { return _downloadHandle.IsValid(); }
    float Progress() const { return IsLoading() ? _downloadHandle.Progress() : 0; }
    // Whether all has come. After a failure the handlers stay for the next try.
    Event<bool> OnDownloadCompleted;

    using Action = Delegate<void()>;
    // Before the title is left.
    Routine<> ShowDownloadConfirmDialog(Action confirm, Action cancel);
    // While the player goes on: as a dialog, which also asks for what could not be measured, and as a window
    // in which he can put it off. Devices that are too weak for it put it off unasked.
    Routine<> ShowBackgroundDownloadConfirmDialog(Action confirm, Action cancel, Action noPatch);
    Routine<> ShowBackgroundDownloadConfirmDialog(Action confirm, Action doLater, Action cancel,
                                                  Action noPatch);
    static bool UnsuitableDeviceForBackgroundDownload();

    // Opens that window, which reads GetOrder, and tells when it has closed.
    Request<void(Delegate<void()> onClosed)> OpenConfirmWindow;
    const DownloadConfirmOrder& GetOrder() const { return _confirmOrder; }

  private:
    friend Singleton;
    PatchDownloadAgent() = default;
    ~PatchDownloadAgent() = default;

    void OnMeasured(Foundation::AsyncOperationHandle<int64_t> handle);
    void OnPatchDownloadCompleted(Foundation::AsyncOperationHandle<>);
    int32_t PatchMegabytes() const;
    Routine<> AskByDialog(int32_t dialog, Action confirm, Action cancel);

    Foundation::AsyncOperationHandle<> _downloadHandle;
    Foundation::AsyncOperationHandle<int64_t> _downloadSizeOperation;
    std::optional<int64_t> _patchSize;
    DownloadConfirmOrder _confirmOrder;
};

}
