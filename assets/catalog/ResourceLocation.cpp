/*
 * Compares and describes locations, hands out their dependencies and sorts paths by how they are
 * fetched.
 */
#include "assets/catalog/ResourceLocation.h"

#include "foundation/bytes/ToStringBuilder.h"

namespace Foundation {

const RequestOptions* ResourceLocation::Options() const {
    if (const auto* bundle = DataAs<AssetBundleRequestOptions>()) return bundle;
    return DataAs<UnbundledAssetRequestOptions>();
}

std::string ResourceLocation::ToString() const {
    return ToStringBuilder(*this, ToStringStyle::Compact)
        .Append("LoadPath", LoadPath)
        .Append("ResourceType", ResourceType ? ResourceType->name : "")
        .Append("ProviderName", ProviderName)
        .ToString();
}

bool ResourceLocation::IsSame(const ResourceLocation& other) const {
    if (this == &other) return true;
    // Missing options count as an empty hash. Size, timeouts and primary key play no part in the
    // comparison.
    const RequestOptions *mine = Options(), *others = other.Options();
    return LoadPath == other.LoadPath && ProviderName == other.ProviderName &&
           ResourceType == other.ResourceType && DependenciesHash == other.DependenciesHash &&
           (mine ? mine->Hash : "") == (others ? others->Hash : "");
}

LocationList DependenciesOf(const LocationPtr& location) {
    LocationList list;
    // Each pointer aims at the dependency but shares ownership with the location given, so holding
    // a dependency keeps that owner alive.
    for (const ResourceLocation* dependency : location->Dependencies) list.emplace_back(location, dependency);
    return list;
}

bool PathShouldUseWebRequest(std::string_view path) { return path.find("://") != path.npos; }
bool IsRemotePath(std::string_view path) { return path.starts_with("http"); }

}
