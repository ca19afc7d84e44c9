/*
 * Asks for the free bytes at the cache folder; callers can't tell a failed query from a full disk.
 */
#include "data/util/StorageUtility.h"

#include "platform/system/Files.h"
#include "platform/system/Folders.h"

namespace Data::StorageUtility {

uint64_t AvailableStorageSize() {
    const auto bytes = Platform::Files::FreeBytes(Platform::Folders::Cache());
    return bytes ? *bytes : 0;
}

}
