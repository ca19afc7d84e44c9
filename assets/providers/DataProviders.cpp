/*
 * Gets a whole file, from disk or by web request, and converts its bytes into a resource.
 * ProvideAsync chooses by the path: a local file is read, converted and answered before it
 * returns, while Fetch answers from a callback. The derived classes supply Convert, for text, for
 * classes with a registered reader, or for plain bytes.
 */
#include "assets/providers/DataProviders.h"

#include "assets/providers/Fetch.h"
#include "platform/core/Format.h"
#include "platform/scene/NoAssets.h"
#include "platform/system/Files.h"

namespace Foundation {

namespace {

std::shared_ptr<RawDataProvider::Bytes> BytesOf(std::string_view bytes) {
    return std::make_shared<RawDataProvider::Bytes>(bytes.begin(), bytes.end());
}

// The registration gives Bytes the AssetType that ResourceOf looks up when it wraps them.
const RegisterAsset<RawDataProvider::Bytes> s_bytes("Bytes", [](const std::string&, std::string_view bytes,
                                                                AssetFinder&) {
    return Result<std::shared_ptr<void>>(BytesOf(bytes));
});

}

void DataProvider::ProvideAsync(RequestHandle request) {
    const std::string path = request.Location()->LoadPath;
    if (PathShouldUseWebRequest(path)) return Fetch(request);
    if (!Files::Exists(path)) return Fail(request, "Invalid path: '" + path + "'.");
    // A file that is there and of no use is never a matter of course.
    auto bytes = Files::ReadAll(path);
    auto converted = bytes ? Convert(path, std::move(*bytes), request.Type()) : Failure{bytes.Error()};
    if (converted) {
        request.Succeed(std::move(*converted));
    } else {
        request.Fail(converted.Error());
    }
}

void DataProvider::Fetch(const RequestHandle& request) const {
    const std::string url = request.Location()->LoadPath;
    // The callback uses this provider, so it also holds a shared pointer that keeps the provider
    // alive until the answer has come.
    const WebCall call =
        Web::Send({.Url = url}, [this, alive = shared_from_this(), request, url](const WebCall& done) {
            if (!done.Error().empty()) return Fail(request, WhyNotFetched(url, done.Error()));
            auto converted = Convert(url, std::string(done.Text()), request.Type());
            if (converted) {
                request.Succeed(std::move(*converted));
            } else {
                // Unlike a local file, a fetched one that cannot be converted goes through Fail,
                // so it too gives no reason where failures are ignored.
                Fail(request, converted.Error());
            }
        });
    request.SetProgressCallback([call] { return call.Progress(); });
}

void DataProvider::Fail(const RequestHandle& request, const std::string& error) const {
    // The request ends either way, and only the reason is left out.
    if (IgnoresFailures()) {
        request.Fail();
    } else {
        request.Fail(error);
    }
}

std::string DataProvider::WhyNotFetched(const std::string& url, const std::string& error) const {
    return "Unable to load from " + url + ", error: " + error;
}

Result<AnyAsset> TextDataProvider::Convert(const std::string& path, std::string bytes,
                                           const WantedType&) const {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    // A UTF-8 byte order mark is no part of the text. Left in, it would make two otherwise equal
    // texts differ.
    if (bytes.starts_with(mark)) bytes.erase(0, mark.size());
    return ResourceOf(std::make_shared<std::string>(std::move(bytes)), path);
}

Result<AnyAsset> JsonDataProvider::Convert(const std::string& path, std::string bytes,
                                           const WantedType& type) const {
    const AssetType* const known = AssetType::Of(type.Stored);
    const std::string failure = Format("Unable to convert to {0}", ShortTypeName(type.Class));
    // A class may be unregistered, or registered without a reader. Both are refused before the
    // reader is called.
    if (!known || !known->read) return Failure{failure};
    NoAssets none;
    auto read = known->read(path, bytes, none);
    if (!read) return Failure{failure + ": " + read.Error()};
    return AnyAsset{known, std::move(*read), path};
}

Result<AnyAsset> RawDataProvider::Convert(const std::string& path, std::string bytes,
                                          const WantedType&) const {
    return ResourceOf(BytesOf(bytes), path);
}

std::string RawDataProvider::WhyNotFetched(const std::string& url, const std::string& error) const {
    return Format("{0} unable to load from {1}, error: {2}", Name(), url, error);
}

}
