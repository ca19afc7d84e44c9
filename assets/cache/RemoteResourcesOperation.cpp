/*
 * Finds the files that locations depend on, adds up the size of those not yet cached, and
 * downloads them: raw files into the unbundled cache, bundles into the bundle cache. AskForMore
 * starts requests, Fetch sends each one through the shared queue, and OnFetched counts the answer
 * and calls AskForMore again until none is under way.
 */
#include "assets/cache/RemoteResourcesOperation.h"

#include <algorithm>
#include <unordered_set>

#include "assets/cache/CacheManager.h"
#include "assets/cache/UnbundledAssetCache.h"
#include "assets/providers/Fetch.h"
#include "platform/core/Format.h"
#include "platform/core/Guarded.h"
#include "platform/core/Log.h"
#include "platform/frame/Workers.h"
#include "platform/system/BundleCache.h"
#include "platform/system/Files.h"

namespace Foundation {

namespace {

bool IsNeeded(const ResourceLocation& file) {
    if (!IsRemotePath(file.LoadPath)) return false;
    if (file.DataAs<UnbundledAssetRequestOptions>()) return !UnbundledAssetCache::IsCached(file);
    return !CacheManager::IsCached(file.LoadPath, OptionsOf(file).Hash);
}

// A raw file with a wrong checksum has to go, because IsCached looks at the size alone and would
// take it for a good one next time.
bool KeepIfWhole(const ResourceLocation& file, const std::string& path) {
    const auto bytes = Files::ReadAll(path);
    if (bytes && UnbundledAssetCache::IsWhole(file, *bytes)) return true;
    (void)Files::Remove(path);
    return false;
}

}

LocationList FilesNeededBy(const LocationList& locations) {
    LocationList files;
    std::unordered_set<std::string_view> known;
    for (const LocationPtr& location : locations) {
        for (const LocationPtr& file : DependenciesOf(location)) {
            // The set holds views into the paths of the locations kept in the list, so these stay
            // valid. Files without options are left out, since the size is read from the options
            // unchecked later.
            if (file->Options() && known.insert(file->LoadPath).second) files.push_back(file);
        }
    }
    return files;
}

int64_t DownloadSizeOf(const LocationList& files) {
    int64_t size = 0;
    for (const LocationPtr& file : files) {
        if (IsNeeded(*file)) size += file->Options()->Size;
    }
    return size;
}

RemoteResourcesOperation::RemoteResourcesOperation(int32_t concurrencyLevel, LocationList files,
                                                   DownloadProgressCallback progress)
    : _files(std::move(files)),
      _progress(std::move(progress)),
      _queue(std::make_shared<WebQueue>(std::max(concurrencyLevel, 1))) {}

std::string RemoteResourcesOperation::DebugName() const {
    return AsyncOperation::DebugName() + '(' + std::to_string(_files.size()) + ')';
}

float RemoteResourcesOperation::Progress() const {
    if (_files.empty()) return 1;
    // With 10 files, 3 done, 5 asked for and AtOnce 2, this gives (3 + 2) / 10 = 0.5.
    return float(_done + std::min(_asked, size_t(_queue->AtOnce))) / float(_files.size());
}

void RemoteResourcesOperation::AskForMore() {
    // Enough that none has to wait for a frame, and so few that no frame waits for them.
    constexpr size_t ahead = 16;
    while (_asked < ahead && _next < _files.size()) {
        const LocationPtr& file = _files[_next++];
        if (IsNeeded(*file)) {
            ++_asked;
            Fetch(file, OptionsOf(*file).RetryCount);
        } else {
            ++_done;
        }
    }
    // The loop stops at 16 requests or at the end of the list, so zero here means that no file is
    // left. An empty list, or one that is fully cached, completes at once.
    if (_asked == 0) Complete(true, true);
}

// The files come into their caches by themselves, also when this operation has ended.
void RemoteResourcesOperation::Fetch(const LocationPtr& file, int32_t retries) {
    WebRequest request = WebRequestOf(*file);
    // The answer may come after the operation is gone, so the callback keeps its id and looks it
    // up again. If it is not found or has completed, the answer is dropped.
    const auto end = [id = Id(), file, retries, url = request.Url](const std::string& error) {
        auto* const self = static_cast<RemoteResourcesOperation*>(AsyncOperation::Find(id));
        if (self && !self->IsCompleted()) self->OnFetched(file, retries, url, error);
    };
    request.Queue = _queue;
    if (file->DataAs<UnbundledAssetRequestOptions>()) {
        request.File = UnbundledAssetCache::GetCachedAssetFilePath(*file);
        // No file can take a folder's place. All of the cache can be loaded again.
        if (Files::FolderExists(request.File)) (void)Files::RemoveTree(request.File);
        Web::Send(request, [=, path = request.File](const WebCall& answer) {
            if (!answer.Error().empty()) return end(answer.Error());
            Workers::Run(
                [=] { return KeepIfWhole(*file, path); },
                [=](WorkResult<bool> kept) { end(kept.Value() ? "" : UnbundledAssetCache::ChecksumError); });
        });
    } else {
        Web::GetBundle(
            std::move(request), OptionsOf(*file).Hash, [=](const WebBundle& answer) { end(answer.Error()); },
            OptionsOf(*file).Crc);
    }
}

void RemoteResourcesOperation::OnFetched(const LocationPtr& file, int32_t retries, const std::string& url,
                                         const std::string& error) {
    if (!error.empty()) {
        const std::string text = Format("web request {0} failed with error '{1}'", url, error);
        // A RetryCount of 2 allows three attempts, with 2, 1 and 0 retries left; an error in the
        // last one fails the whole operation.
        if (retries <= 0) {
            _queue->Closed = true;
            return Fail(std::make_exception_ptr(Error("RemoteResourcesOperation: " + text)));
        }
        Log::Warning("<b>RemoteResourcesOperation</b>: " + text + ", retrying");
        // The file stays counted in _asked while it is tried again, so the operation cannot
        // complete without it.
        return Fetch(file, retries - 1);
    }
    // The size comes from the options, not from the answer. Files found in the cache raise _done
    // but not _bytes, so the share and the bytes need not grow together.
    const int64_t size = file->Options()->Size;
    _bytes += size;
    ++_done;
    --_asked;
    Platform::Guarded("Telling how far a download is",
                      [&] { _progress(float(_done) / float(_files.size()), _bytes, size); });
    AskForMore();
}

}
