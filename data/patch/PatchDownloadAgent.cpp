/*
 * Measures the patch, asks the player whether to fetch it, and runs the download.
 * GetDownloadSizeAsync comes first: the dialogs wait for its operation and then go by the size
 * that OnMeasured has stored. StartLoadAsset keeps a single download in _downloadHandle, and its
 * completion releases that handle and tells the listeners of OnDownloadCompleted how it went. The
 * dialogs start no download themselves; they only call the action that matches the answer.
 */
#include "data/patch/PatchDownloadAgent.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "assets/AssetSystem.h"
#include "data/events/DialogEvents.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/system/Device.h"

namespace Tovanel::Network {

using namespace Foundation;
using Events::CommonButton, Events::DialogEvent;

namespace {

constexpr const char* DownloadKey = AssetSystem::RemoteResourcesKey;

constexpr int32_t ForegroundDialog = 10000002;
constexpr int32_t BackgroundDialog = 10000001, UnmeasuredDialog = 10000003;
constexpr int32_t DownloadButton = 10010001;

// Compared with the whole model name, so every variant of a device needs its own entry.
constexpr std::string_view UnsuitableDevices[] = {
    "iPhone8,1",       "iPhone8,2",      "samsung SCV43",   "HUAWEI PRA-LX2",  "HUAWEI FIG-LA1",
    "HUAWEI POT-LX2J", "HUAWEI SNE-LX2", "HUAWEI WAS-LX2J", "HUAWEI ANE-LX2J", "SHARP SHL24",
    "SHARP SHV39",     "SHARP SHV40",    "SHARP SH-M08",    "SHARP SHV43",     "SHARP SH-01L",
    "SHARP SHV42",     "SHARP S3-SH",    "SHARP S5-SH",     "kyocera kyv41",   "FUJITSU F-01J",
    "FUJITSU F-02L",   "LGE X5-LG",      "Sony SO-01K",     "Sony SOV36",      "Sony 701SO",
    "Sony G8342",
};

}

AsyncOperationHandle<int64_t> PatchDownloadAgent::GetDownloadSizeAsync() {
    _downloadSizeOperation = AssetSystem::GetDownloadSizeAsync(DownloadKey);
    _downloadSizeOperation.CompletedT(Bind<&PatchDownloadAgent::OnMeasured>(this));
    return _downloadSizeOperation;
}

void PatchDownloadAgent::OnMeasured(AsyncOperationHandle<int64_t> handle) {
    // Without this, a failed measurement would leave the size of an earlier one. Empty means
    // unknown, which differs from a size of 0.
    _patchSize.reset();
    if (handle.Status() == AsyncOperationStatus::Succeeded) {
        _patchSize = handle.Result();
    } else {
        Log::Warning("The size of the patch is not known");
    }
    handle.Release();
}

AsyncOperationHandle<> PatchDownloadAgent::StartLoadAsset() {
    // A call during a download gets the handle of the one that is running instead of starting a
    // second.
    if (!IsLoading()) {
        _downloadHandle = AssetSystem::DownloadResourcesAsync(DownloadKey, 4);
        _downloadHandle.Completed(Bind<&PatchDownloadAgent::OnPatchDownloadCompleted>(this));
    }
    return _downloadHandle;
}

// Those who hear of a success still see the download, those of a failure can start it anew.
void PatchDownloadAgent::OnPatchDownloadCompleted(AsyncOperationHandle<>) {
    const bool isDone = IsLoading() && _downloadHandle.Status() == AsyncOperationStatus::Succeeded;
    if (isDone) {
        OnDownloadCompleted.RaiseSafely(true);
        // Success is told once to each listener. After a failure they stay, so they also hear how
        // the next attempt ends.
        OnDownloadCompleted.Clear();
    }
    // Asked again, because a listener may have ended the download in the meantime. On failure the
    // release comes before the event, so that a listener that calls StartLoadAsset gets a new
    // download.
    if (IsLoading()) _downloadHandle.Release();
    if (!isDone) OnDownloadCompleted.RaiseSafely(false);
}

int32_t PatchDownloadAgent::PatchMegabytes() const {
    // Rounded up in units of a million bytes: 1,200,000 bytes show as 2, and a patch of a single
    // byte as 1 instead of 0.
    return int32_t(std::ceil(float(PatchSize()) / 1'000'000));
}

Routine<> PatchDownloadAgent::AskByDialog(int32_t dialog, Action confirm, Action cancel) {
    const int32_t button = co_await DialogEvent::ShowRichAsync({
        .MasterDialogNotificationId = dialog,
        .CommentFormatParameter = {PatchMegabytes()},
        .MasterButtonIds = {DownloadButton},
        .DefaultButton = CommonButton::Cancel,
    });
    // Any result other than these two buttons calls neither action.
    if (button == DownloadButton) confirm();
    if (button == CommonButton::Cancel) cancel();
}

Routine<> PatchDownloadAgent::ShowDownloadConfirmDialog(Action confirm, Action cancel) {
    co_await _downloadSizeOperation;
    // Asks whatever the measurement gave; only the background dialogs can end without a question.
    co_await AskByDialog(ForegroundDialog, confirm, cancel);
}

Routine<> PatchDownloadAgent::ShowBackgroundDownloadConfirmDialog(Action confirm, Action cancel,
                                                                  Action noPatch) {
    co_await _downloadSizeOperation;
    // An unknown size still leads to a question, with a dialog of its own; noPatch is called only
    // when the size is known and there is nothing to fetch.
    if (!_patchSize) {
        co_await AskByDialog(UnmeasuredDialog, confirm, cancel);
    } else if (HasPatch()) {
        co_await AskByDialog(BackgroundDialog, confirm, cancel);
    } else {
        noPatch();
    }
}

Routine<> PatchDownloadAgent::ShowBackgroundDownloadConfirmDialog(Action confirm, Action doLater,
                                                                  Action cancel, Action noPatch) {
    // Decided before the wait, so such a device gets its answer without the size being known.
    if (UnsuitableDeviceForBackgroundDownload()) {
        doLater();
        co_return;
    }
    co_await _downloadSizeOperation;
    if (!HasPatch()) {
        noPatch();
        co_return;
    }
    // OpenConfirmWindow is handed nothing but the closing callback, so the actions and the size
    // must be in place before it.
    _confirmOrder = {confirm, doLater, cancel, PatchMegabytes()};
    // Shared by the callback and the wait below, so the flag lives as long as either of them needs
    // it.
    const auto isClosed = std::make_shared<bool>(false);
    // Without a window nobody can answer.
    if (!OpenConfirmWindow([isClosed] { *isClosed = true; })) {
        cancel();
        co_return;
    }
    // Keeps the routine running until the window closes; the flag tells that it closed, not which
    // answer was given.
    co_await Until([isClosed] { return *isClosed; });
}

bool PatchDownloadAgent::UnsuitableDeviceForBackgroundDownload() {
    return std::ranges::find(UnsuitableDevices, Device::Model()) != std::end(UnsuitableDevices);
}

}
