#include "data/util/StorageUtility.h"

#include <filesystem>

#include "platform/system/Folders.h"

namespace Data::StorageUtility {

uint64_t AvailableStorageSize() {
    std::error_code error;
    const auto space = std::filesystem::space(Platform::Folders::Cache(), error);
    return error ? 0 : space.available;
}

}
