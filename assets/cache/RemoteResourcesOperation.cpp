#include "assets/cache/RemoteResourcesOperation.h"

#include <algorithm>
#include <unordered_set>

#include "assets/cache/CacheManager.h"
#include "assets/cache/UnbundledAssetCache.h"
#include "assets/providers/Fetch.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/system/BundleCache.h"

namespace Foundation {

namespace {

bool IsNeeded(const ResourceLocation& file) {
    if (!IsRemotePath(file.LoadPath)) return false;
    if (file.DataAs<UnbundledAssetRequestOptions>()) return !UnbundledAssetCache::IsCached(file);
    return !CacheManager::IsCached(file.LoadPath, OptionsOf(file).Hash);
}

}

LocationList FilesNeededBy(const LocationList& locations) {
    LocationList files;
    std::unordered_set<std::string_view> known;
    for (const LocationPtr& location : locations) {
        for (const LocationPtr& file : DependenciesOf(location)) {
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
    : _concurrencyLevel(std::max(concurrencyLevel, 1)),
      _files(std::move(files)),
      _progress(std::move(progress)) {}

std::string RemoteResourcesOperation::DebugName() const {
    return AsyncOperation::DebugName() + '(' + std::to_string(_files.size()) + ')';
}

float RemoteResourcesOperation::Progress() const {
    return _files.empty() ? 1 : float(_taken) / float(_files.size());
}

void RemoteResourcesOperation::Execute() { StartNext(); }

void RemoteResourcesOperation::StartNext() {
    while (_active < _concurrencyLevel && _taken < _files.size()) {
        const LocationPtr& file = _files[_taken++];
        if (!IsNeeded(*file)) continue;
        ++_active;
        Fetch(file, OptionsOf(*file).RetryCount);
    }
    if (_active == 0) Complete(true, true);
}

// The files come into their caches by themselves, also when this operation has ended.
void RemoteResourcesOperation::Fetch(const LocationPtr& file, int32_t retries) {
    const auto whenDone = [id = Id(), file, retries](const auto& answer) {
        auto* const self = static_cast<RemoteResourcesOperation*>(AsyncOperation::Find(id));
        if (self && !self->IsCompleted()) self->OnFetched(file, retries, answer.Url(), answer.Error());
    };
    WebRequest request = WebRequestOf(*file);
    if (file->DataAs<UnbundledAssetRequestOptions>()) {
        request.File = UnbundledAssetCache::GetCachedAssetFilePath(*file);
        Web::Send(std::move(request), whenDone);
    } else {
        Web::GetBundle(std::move(request), OptionsOf(*file).Hash, whenDone);
    }
}

void RemoteResourcesOperation::OnFetched(const LocationPtr& file, int32_t retries, const std::string& url,
                                         const std::string& error) {
    if (!error.empty()) {
        const std::string text = Format("web request {0} failed with error '{1}'", url, error);
        if (retries <= 0) {
            const auto failure = std::make_exception_ptr(Error("RemoteResourcesOperation: " + text));
            return Complete(false, false, failure);
        }
        Log::Warning("<b>RemoteResourcesOperation</b>: " + text + ", retrying");
        return Fetch(file, retries - 1);
    }
    const int64_t size = file->Options()->Size;
    _bytes += size;
    --_active;
    _progress(Progress(), _bytes, size);
    StartNext();
}

}
