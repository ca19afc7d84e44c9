#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Result.h"

namespace Platform {
class AssetFinder;
}

// The master data in the form in which it is packed: fast to read, and only for games whose tables have the
// same fields.
namespace Data {

class MasterDataTable;

std::string WriteMasterData(MasterDataTable& master);

struct MasterDataFile {
    std::shared_ptr<MasterDataTable> Master;
    // Fetches the pictures and templates that rows name; main thread.
    std::vector<std::function<void(Platform::AssetFinder&)>> Assets;
};

// On any thread.
Platform::Result<MasterDataFile> ReadMasterData(std::string_view bytes);

}
