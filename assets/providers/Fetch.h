#pragma once

#include <memory>
#include <string>

#include "assets/catalog/ResourceLocation.h"
#include "platform/core/Delegate.h"
#include "platform/core/Result.h"
#include "platform/system/AnyAsset.h"
#include "platform/system/Web.h"

// What the providers share.
namespace Foundation {

// Those of a location without any are all at rest.
RequestOptions OptionsOf(const ResourceLocation& location);
WebRequest WebRequestOf(const ResourceLocation& location);

// A thing of a registered class as a resource.
template <class T>
AnyAsset ResourceOf(std::shared_ptr<T> thing, const std::string& address) {
    return {AssetType::Of(typeid(T)), std::move(thing), address};
}

}
