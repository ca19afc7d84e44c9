#pragma once

#include <memory>
#include <type_traits>
#include <typeinfo>

#include "assets/operations/ResultKey.h"
#include "platform/system/AnyAsset.h"

namespace Foundation {

// The class of resources that somebody asks for, as far as those who find and provide them must know it.
struct WantedType {
    const std::type_info& Class;   // a Sprite
    const std::type_info& Stored;  // as catalogs know it: for a component, a template
    const std::type_info& Result;  // what the handle's Result() gives: an Asset<Sprite>
    // That, in memory of its own, or null for a resource of another class.
    std::shared_ptr<const void> (*Take)(const AnyAsset& resource);
    ResultKey (*Key)(const void* result);

    // AnyAsset takes whatever there is.
    template <class T>
    static const WantedType& Of() {
        static constexpr bool isAny = std::is_same_v<T, AnyAsset>;
        using Result = std::conditional_t<isAny, AnyAsset, Asset<T>>;
        static const WantedType type{
            .Class = typeid(T),
            .Stored = Platform::Details::IsInScene<T> ? typeid(SceneObject) : typeid(T),
            .Result = typeid(Result),
            .Take = [](const AnyAsset& resource) -> std::shared_ptr<const void> {
                if constexpr (isAny) {
                    return std::make_shared<const AnyAsset>(resource);
                } else {
                    Asset<T> asset = resource.As<T>();
                    return asset ? std::make_shared<const Asset<T>>(std::move(asset)) : nullptr;
                }
            },
            .Key = [](const void* result) { return KeyOrNone(*static_cast<const Result*>(result)); },
        };
        return type;
    }

    bool IsAny() const { return Class == typeid(AnyAsset); }
    // Whether a location of this class of assets may hold one.
    bool Matches(const AssetType* type) const { return IsAny() || (type && IsAssetAs(Stored, *type->info)); }
    bool operator==(const WantedType& other) const { return Class == other.Class; }
};

}
