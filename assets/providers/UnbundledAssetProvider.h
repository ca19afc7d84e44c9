#pragma once

#include <string>

#include "assets/providers/ResourceProvider.h"

namespace Foundation {

// A file as it is.
class UnbundledAssetResource {
  public:
    explicit UnbundledAssetResource(std::string bytes) : _bytes(std::move(bytes)) {}
    const std::string& GetBytes() const { return _bytes; }

  private:
    const std::string _bytes;
};

// Raw files from their cache, from a file or from the content server, and into the cache on the way.
class UnbundledAssetProvider final : public ResourceProvider {
  public:
    std::string Name() const override { return "UnbundledAssetProvider"; }
    const WantedType& DefaultType() const override { return WantedType::Of<UnbundledAssetResource>(); }
    void ProvideAsync(RequestHandle request) override;
};

}
