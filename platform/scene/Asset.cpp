#include "platform/scene/Asset.h"

#include <algorithm>
#include <deque>

namespace Platform {

namespace {

// Filled by static objects of other files. Entries stay where they are.
std::deque<AssetType>& Types() {
    static std::deque<AssetType> types;
    return types;
}

}

void Details::AddAssetType(AssetType type) { Types().push_back(std::move(type)); }

const AssetType* AssetType::ByName(std::string_view name) {
    const auto found =
        std::ranges::find(Types(), name, [](const AssetType& t) -> std::string_view { return t.name; });
    return found == Types().end() ? nullptr : &*found;
}

const AssetType* AssetType::Of(const std::type_info& info) {
    const auto found = std::ranges::find_if(Types(), [&](const AssetType& t) { return *t.info == info; });
    return found == Types().end() ? nullptr : &*found;
}

}
