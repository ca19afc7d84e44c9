/*
 * Answers a request for a raw file from the first source that has it: the cache, a path that
 * exists as a file, or a web download. Begin makes that choice, and a failed download with tries
 * left goes back to it, so the next attempt looks in the cache first. Bytes from a file or the web
 * are saved to the cache before the request is answered.
 */
#include "assets/providers/UnbundledAssetProvider.h"

#include "assets/cache/UnbundledAssetCache.h"
#include "assets/providers/Fetch.h"
#include "foundation/bytes/Hashing.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/system/Files.h"

namespace Foundation {

namespace {

using UnbundledAssetCache::ChecksumError;

const RegisterAsset<UnbundledAssetResource> s_file("UnbundledAssetResource", [](const std::string&,
                                                                                std::string_view bytes,
                                                                                AssetFinder&) {
    return Result<std::shared_ptr<void>>(std::make_shared<UnbundledAssetResource>(std::string(bytes)));
});

void Succeed(const RequestHandle& request, std::string bytes) {
    const std::string& path = request.Location()->LoadPath;
    request.Succeed(ResourceOf(std::make_shared<UnbundledAssetResource>(std::move(bytes)), path));
}

// A checksum is compared only where the location carries options. A mismatch fails the request at
// once, without a retry, and before the save, so that these bytes don't enter the cache.
void ReadLocal(const RequestHandle& request, const ResourceLocation& location) {
    auto bytes = Files::ReadAll(location.LoadPath);
    if (!bytes) return request.Fail(bytes.Error());
    const RequestOptions* const options = location.Options();
    if (options && CRC32::GetCrc32(std::span(reinterpret_cast<const uint8_t*>(bytes->data()),
                                             bytes->size())) != options->Crc) {
        return request.Fail(ChecksumError);
    }
    // Has to come before Succeed, which moves the bytes away.
    UnbundledAssetCache::SaveCachedAsset(location, *bytes);
    Succeed(request, std::move(*bytes));
}

void Begin(const RequestHandle& request, int32_t failures);

// Here failures counts the attempts that went wrong before this one. With a RetryCount of 3,
// failures 0 and 1 lead to another attempt and 2 fails the request: three requests in all. A
// RetryCount of 0 or 1 gives a single one.
void DownloadFile(const RequestHandle& request, int32_t failures) {
    const LocationPtr location = request.Location();
    // The callback copies the request and the location pointer, as it may run after this function
    // has returned.
    const WebCall download = Web::Send(WebRequestOf(*location), [=](const WebCall& call) {
        if (call.Error().empty() && UnbundledAssetCache::IsWhole(*location, call.Text())) {
            UnbundledAssetCache::SaveCachedAsset(*location, call.Text());
            return Succeed(request, std::string(call.Text()));
        }
        const std::string error = Format("{0}: web request {1} failed with error '{2}'", RequestHandle::Name,
                                         call.Url(), call.Error().empty() ? ChecksumError : call.Error());
        const int32_t requests = OptionsOf(*location).RetryCount;
        if (failures + 1 >= requests) return request.Fail(error);
        Log::Warning(Format("<b>{0}</b> {1}', retrying {2}/{3}", "AssetBundleProvider", error, failures + 1,
                            requests));
        Begin(request, failures + 1);
    });
    request.SetProgressCallback([download] { return download.Progress(); });
}

void Begin(const RequestHandle& request, int32_t failures) {
    const LocationPtr location = request.Location();
    auto cached = UnbundledAssetCache::LoadCachedAsset(*location);
    // An error from the cache ends the request; an empty result is merely a miss and goes on to
    // the path.
    if (!cached) return request.Fail(cached.Error());
    if (*cached) return Succeed(request, std::move(**cached));
    const std::string& path = location->LoadPath;
    if (Files::Exists(path)) return ReadLocal(request, *location);
    if (PathShouldUseWebRequest(path)) return DownloadFile(request, failures);
    request.Fail(Format("Invalid path in {0}: '{1}'.", RequestHandle::Name, path));
}

}

void UnbundledAssetProvider::ProvideAsync(RequestHandle request) { Begin(request, 0); }

}
