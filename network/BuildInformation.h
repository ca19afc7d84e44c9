#pragma once

#include <cstdint>
#include <string>

#include "network/records/Shops.h"
#include "platform/core/Fields.h"

namespace App {

// Which build this is, and which service it talks to: the text resource "BuildInformation".
struct BuildInformation {
    std::string CompanyName;
    std::string ProductName;
    std::string BundleIdentifier;
    std::string Version;
    int32_t VersionCode = 0;
    std::string VersionHash;
    std::string ServiceHost;
    std::string CommitHash;
    std::string ShortCommitHash;
    std::string BranchName;
    std::string AssetBundleCacheHash;
    std::string BuildDate;
    std::string StoreUrl;
    std::string StoreType;
    std::string Scheme;
    FIELDS(CompanyName, ProductName, BundleIdentifier, Version, VersionCode, VersionHash, ServiceHost,
           CommitHash, ShortCommitHash, BranchName, AssetBundleCacheHash, BuildDate, StoreUrl, StoreType,
           Scheme);

    static BuildInformation Load();
    // Other servers than the build's own.
    static void SetServiceHost(std::string url);

    Types::StoreType GetStoreType() const;
    std::string ToString() const;
};

}
