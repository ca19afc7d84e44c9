#pragma once

#include "assets/providers/ResourceProvider.h"

namespace Foundation {

// Content catalogs: the copy on disk as long as the server's hash is that of the copy, else the server's own,
// which becomes the copy. A copy that is damaged is fetched anew.
class CatalogDataProvider final : public ResourceProvider {
  public:
    explicit CatalogDataProvider(bool isOffline) : _isOffline(isOffline) {}

    std::string Name() const override { return "CatalogDataProvider"; }
    const WantedType& DefaultType() const override;
    // Either hash may be missing.
    bool IgnoresDependencyFailure() const override { return true; }
    void ProvideAsync(RequestHandle request) override;

  private:
    const bool _isOffline;
};

}
