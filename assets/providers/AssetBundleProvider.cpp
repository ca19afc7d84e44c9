/*
 * Brings bundles, and the assets inside them, as resources. AssetBundleProvider downloads a bundle
 * or opens it from a file and wraps it in an AssetBundleResource. BundledAssetProvider finds those
 * wrappers among the dependencies of its request and loads its asset from the first. Its assets
 * and the built-in ones arrive through CompleteLater and Complete, which check their class.
 */
#include "assets/providers/AssetBundleProvider.h"

#include <algorithm>

#include "assets/AssetSystem.h"
#include "assets/providers/Fetch.h"
#include "foundation/bytes/ToStringBuilder.h"
#include "platform/core/Format.h"
#include "platform/system/Files.h"
#include "platform/system/Resources.h"

namespace Foundation {

namespace {

const RegisterAsset<AssetBundleResource> s_bundle(
    "AssetBundleResource",
    [](const std::string& address, std::string_view, AssetFinder&) -> Result<std::shared_ptr<void>> {
        return Failure{address + " is a bundle, which is no part of another"};
    });

// The last argument counts the attempts that have failed so far. With a RetryCount of 3, the first
// and second failures lead to another attempt, and the third gives 2 + 1 >= 3 and fails the
// request. With 0 or 1 the first failure is final.
void DownloadBundle(RequestHandle request, int32_t failures) {
    const LocationPtr location = request.Location();
    const RequestOptions options = OptionsOf(*location);
    const WebBundle download = Web::GetBundle(
        WebRequestOf(*location), options.Hash,
        [=](const WebBundle& done) {
            if (done.Error().empty()) {
                return request.Succeed(ResourceOf(std::make_shared<AssetBundleResource>(done), done.Url()));
            }
            const std::string error = "Web request " + done.Url() + " failed; error: " + done.Error();
            if (failures + 1 >= options.RetryCount) return request.Fail(error);
            AssetSystem::LogWarning(Format("<b>{0}</b> {1}', retrying {2}/{3}", "AssetBundleProvider", error,
                                           failures + 1, options.RetryCount));
            DownloadBundle(request, failures + 1);
        },
        options.Crc);
    // Each attempt sets this anew, so that the progress is that of the current download.
    request.SetProgressCallback([download] { return download.Progress(); });
}

// An asset that is missing, or of another class, fails without a reason.
void Complete(const RequestHandle& request, const AnyAsset& asset) {
    // The class is checked here already, because OnProvided would report a wrong one as an error.
    if (asset && request.Type().Take(asset)) {
        request.Succeed(asset);
    } else {
        AssetSystem::LogWarning(request.Location()->LoadPath + " is missing, or of another kind");
        request.Fail();
    }
}

void CompleteLater(const RequestHandle& request, const Later<AnyAsset>& load) {
    request.SetProgressCallback([load] { return load.Progress(); });
    load.WhenDone([request](const AnyAsset& asset) { Complete(request, asset); });
}

}

const std::shared_ptr<Bundle>& AssetBundleResource::GetAssetBundle() {
    if (!_bundle && _download) {
        // The download is given up before its file is taken, so opening is tried once. If there is
        // no file, this call and later ones return null.
        if (auto file = std::exchange(_download, {}).Take()) _bundle = Bundle::Use(std::move(file));
    }
    return _bundle;
}

void AssetBundleResource::Unload() {
    // Both sources are emptied, so that GetAssetBundle cannot open the bundle again afterwards and
    // a second Unload closes nothing.
    _download = {};
    if (const auto bundle = std::exchange(_bundle, nullptr)) bundle->Close();
}

std::string AssetBundleResource::ToString() const {
    return ToStringBuilder(*this, ToStringStyle::Compact)
        .Append("Bundle", _bundle ? _name : "none")
        .ToString();
}

std::shared_ptr<Bundle> OpenBundles(const std::vector<AnyAsset>& resources) {
    std::vector<std::shared_ptr<Bundle>> bundles;
    for (const AnyAsset& resource : resources) {
        // GetAssetBundle is called on each for its effect, which is to open a downloaded bundle.
        // Resources of another class are skipped, but a bundle that does not open stays in the
        // list as null, and if it is the first, the result is null.
        if (const auto bundle = resource.As<AssetBundleResource>())
            bundles.push_back(bundle->GetAssetBundle());
    }
    return bundles.empty() ? nullptr : bundles.front();
}

void AssetBundleProvider::ProvideAsync(RequestHandle request) {
    const std::string path = request.Location()->LoadPath;
    if (PathShouldUseWebRequest(path)) return DownloadBundle(request, 0);
    if (!Files::Exists(path)) return request.Fail("Invalid path: '" + path + "'.");
    Bundle::Open(path).WhenDone([=](const std::shared_ptr<Bundle>& bundle) {
        if (!bundle) return request.Fail("Local request " + path + " failed.");
        request.Succeed(ResourceOf(std::make_shared<AssetBundleResource>(path, bundle), path));
    });
}

void AssetBundleProvider::Release(const AnyAsset& resource) {
    if (const auto bundle = resource.As<AssetBundleResource>()) bundle->Unload();
}

void BundledAssetProvider::ProvideAsync(RequestHandle request) {
    const std::shared_ptr<Bundle> bundle = OpenBundles(request.GetDependencies());
    const LocationPtr& location = request.Location();
    if (!bundle) {
        return request.Fail("Unable to load dependent bundle from location " + location->ToString());
    }
    CompleteLater(request, bundle->Load(location->LoadPath));
}

void LegacyResourcesProvider::ProvideAsync(RequestHandle request) {
    CompleteLater(request, Resources::LoadAnyLater(request.Location()->LoadPath));
}

void LegacyResourcesProvider::Release(const AnyAsset& resource) { Resources::Unload(resource); }

}
