#pragma once

#include <memory>
#include <string>

#include "assets/catalog/ResourceLocator.h"

namespace Foundation {

// A catalog in use and how to find out whether there is a newer one.
struct ResourceLocatorInfo {
    std::shared_ptr<const ResourceLocator> Locator;
    std::string CatalogHash;
    LocationPtr CatalogHashLocation;

    bool CanUpdateContent() const { return !CatalogHash.empty() && CatalogHashLocation; }
};

}
