#pragma once

#include "platform/scene/Asset.h"

namespace Platform {

// For reading a text that stands for itself: it can name no other assets.
struct NoAssets : AssetFinder {
    std::shared_ptr<void> Find(const std::type_info&, const std::string&) override { return nullptr; }
};

}
