#pragma once

#include <memory>

#include "assets/providers/ResourceProvider.h"
#include "platform/system/Bundle.h"
#include "platform/system/BundleCache.h"

namespace Foundation {

// A bundle that assets and scenes come from. A downloaded one is opened when it is first needed.
class AssetBundleResource {
  public:
    AssetBundleResource(const std::string& path, std::shared_ptr<Bundle> bundle)
        : _name(BundleCache::NameOf(path)), _bundle(std::move(bundle)) {}
    explicit AssetBundleResource(WebBundle download)
        : _name(BundleCache::NameOf(download.Url())), _download(std::move(download)) {}

    const std::shared_ptr<Bundle>& GetAssetBundle();
    // With all that was loaded from it.
    void Unload();
    // Its name, or "none" while it is not open. Nothing uses it yet.
    std::string ToString() const;

  private:
    const std::string _name;
    std::shared_ptr<Bundle> _bundle;
    WebBundle _download;
};

// Opens all bundles that a group of operations has brought, and gives the first.
std::shared_ptr<Bundle> OpenBundles(const std::vector<AnyAsset>& resources);

// Bundles from a file, the cache or the content server.
class AssetBundleProvider final : public ResourceProvider {
  public:
    std::string Name() const override { return "AssetBundleProvider"; }
    const WantedType& DefaultType() const override { return WantedType::Of<AssetBundleResource>(); }
    void ProvideAsync(RequestHandle request) override;
    void Release(const AnyAsset& resource) override;
};

// Assets of the first bundle that their location depends on. They live as long as it.
class BundledAssetProvider final : public ResourceProvider {
  public:
    std::string Name() const override { return "BundledAssetProvider"; }
    void ProvideAsync(RequestHandle request) override;
};

// What is built into the game.
class LegacyResourcesProvider final : public ResourceProvider {
  public:
    std::string Name() const override { return "LegacyResourcesProvider"; }
    void ProvideAsync(RequestHandle request) override;
    void Release(const AnyAsset& resource) override;
};

}
