/*
 * Keeps two registries, one of asset classes and one of conversions between them, which static
 * objects fill through the functions in Details. Each list lives inside a function, so it exists
 * at its first use, whichever file's static objects are made first.
 */
#include "platform/scene/Asset.h"

#include <algorithm>
#include <deque>
#include <vector>

#include "platform/core/FirstWith.h"

namespace Platform {

namespace {

// Filled by static objects of other files. Entries stay where they are.
std::deque<AssetType>& Types() {
    static std::deque<AssetType> types;
    return types;
}

struct Other {
    const std::type_info* From;
    const std::type_info* To;
    Details::MakeOther Make;
};
std::vector<Other>& Others() {
    static std::vector<Other> others;
    return others;
}

// Looks for a single step only; conversions are not chained. The pointer holds until the next
// conversion is added, as the vector may move its entries.
const Other* FindOther(const std::type_info& wanted, const std::type_info& type) {
    const auto found = std::ranges::find_if(
        Others(), [&](const Other& other) { return *other.From == type && *other.To == wanted; });
    return found == Others().end() ? nullptr : &*found;
}

}

void Details::AddAssetType(AssetType type) { Types().push_back(std::move(type)); }

void Details::AddOtherAsset(const std::type_info& from, const std::type_info& to, MakeOther make) {
    Others().push_back({&from, &to, std::move(make)});
}

bool IsAssetAs(const std::type_info& wanted, const std::type_info& type) {
    return type == wanted || FindOther(wanted, type);
}

std::shared_ptr<void> AssetAs(const std::type_info& wanted, const std::type_info& type,
                              const std::shared_ptr<void>& asset) {
    // Null stays null even where no conversion exists, and an asset already of the wanted class
    // keeps its identity.
    if (!asset || type == wanted) return asset;
    const Other* const other = FindOther(wanted, type);
    return other ? other->Make(asset) : nullptr;
}

const AssetType* AssetType::ByName(std::string_view name) {
    // Without a dot, rfind gives npos, and npos + 1 wraps to 0, so the whole name stays.
    name.remove_prefix(name.rfind('.') + 1);
    return FirstWith(Types(), [](const AssetType& t) -> std::string_view { return t.name; }, name);
}

const AssetType* AssetType::Of(const std::type_info& info) {
    const auto found = std::ranges::find_if(Types(), [&](const AssetType& t) { return *t.info == info; });
    return found == Types().end() ? nullptr : &*found;
}

}
