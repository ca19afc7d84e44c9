#pragma once

#include <cstdint>

#include "assets/catalog/ResourceLocation.h"
#include "assets/operations/AsyncOperation.h"
#include "platform/system/Web.h"

namespace Foundation {

// How much of all has been fetched, 0 to 1; the bytes so far; those of the file that has just come.
using DownloadProgressCallback = Delegate<void(float, int64_t, int64_t)>;

// The bundles and raw files that locations depend on, each once.
LocationList FilesNeededBy(const LocationList& locations);
// What of them the content server still has to send. On any thread.
int64_t DownloadSizeOf(const LocationList& files);

// Fetches files into the caches, several at a time.
class RemoteResourcesOperation final : public AsyncOperationBase<bool> {
  public:
    RemoteResourcesOperation(int32_t concurrencyLevel, LocationList files, DownloadProgressCallback progress);

    std::string DebugName() const override;
    // What is under way counts, too.
    float Progress() const override;

  private:
    void Execute() override { AskForMore(); }
    void Destroy() override { _queue->Closed = true; }
    void AskForMore();
    void Fetch(const LocationPtr& file, int32_t retries);
    void OnFetched(const LocationPtr& file, int32_t retries, const std::string& url,
                   const std::string& error);

    const LocationList _files;
    const DownloadProgressCallback _progress;
    const std::shared_ptr<WebQueue> _queue;
    size_t _next = 0;  // of the files
    size_t _asked = 0;
    size_t _done = 0;
    int64_t _bytes = 0;
};

}
