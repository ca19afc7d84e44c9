#include "assets/providers/DataProviders.h"

#include "assets/providers/Fetch.h"
#include "platform/core/Format.h"
#include "platform/system/Files.h"

namespace Foundation {

namespace {

// A document stands for itself: it can name no other assets.
class NoAssets : public AssetFinder {
    std::shared_ptr<void> Find(const std::type_info&, const std::string&) override { return nullptr; }
};

// The bytes of a file, at once or later.
void ReadOrFetch(const std::string& path, Delegate<void(Result<std::string>)> take) {
    if (PathShouldUseWebRequest(path)) {
        Web::Send({.Url = path}, [take = std::move(take)](const WebCall& call) {
            if (call.Error().empty()) return take(std::string(call.Text()));
            take(Failure{"Unable to load from " + call.Url() + ", error: " + call.Error()});
        });
    } else if (Files::Exists(path)) {
        take(Files::ReadAll(path));
    } else {
        take(Failure{"Invalid path: '" + path + "'."});
    }
}

}

void DataProvider::ProvideAsync(RequestHandle request) {
    const std::string path = request.Location()->LoadPath;
    ReadOrFetch(path, [this, alive = shared_from_this(), request, path](Result<std::string> bytes) {
        auto converted = bytes ? Convert(path, std::move(*bytes), request.Type()) : Failure{bytes.Error()};
        if (converted) return request.Succeed(std::move(*converted));
        IgnoresFailures() ? request.Fail() : request.Fail(converted.Error());
    });
}

Result<AnyAsset> TextDataProvider::Convert(const std::string& path, std::string bytes,
                                           const WantedType&) const {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    if (bytes.starts_with(mark)) bytes.erase(0, mark.size());
    return ResourceOf(std::make_shared<std::string>(std::move(bytes)), path);
}

Result<AnyAsset> JsonDataProvider::Convert(const std::string& path, std::string bytes,
                                           const WantedType& type) const {
    const AssetType* const known = AssetType::Of(type.Stored);
    const std::string failure = Format("Unable to convert to {0}", ShortTypeName(type.Class));
    if (!known || !known->read) return Failure{failure};
    NoAssets none;
    auto read = known->read(path, bytes, none);
    if (!read) return Failure{failure + ": " + read.Error()};
    return AnyAsset{known, std::move(*read), path};
}

}
