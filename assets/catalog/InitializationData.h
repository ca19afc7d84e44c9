/*
 * Holds what start-up reads from the settings JSON: a small catalog whose two fixed keys lead to
 * the content catalogs, and whether diagnostics go on afterwards.
 */
#pragma once

#include <cstdint>
#include <string>

#include "assets/catalog/ResourceCatalogData.h"

namespace Foundation {

// The settings document. Its own catalog says where the real ones are.
struct InitializationData {
    int32_t BuildTarget = 0;
    std::string PlayerVersion;
    ResourceCatalogData Catalog;
    std::string LocalCatalogHash;
    bool PostDiagnosticEvents = false;
    // The quoted names are those in the document; changing one breaks reading of existing
    // settings.
    FIELDS(AS(BuildTarget, "_buildTarget"), AS(PlayerVersion, "_playerVersion"), AS(Catalog, "_catalog"),
           AS(LocalCatalogHash, "_localCatalogHash"), AS(PostDiagnosticEvents, "_postDiagnosticEvents"));

    static constexpr const char* BuiltInCatalogKey = "BuiltIn";
    static constexpr const char* NotBuiltInCatalogKey = "Bundled";
};

}
