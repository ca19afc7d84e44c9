#pragma once

#include <cstdint>

// Nothing uses it yet.
namespace Data::StorageUtility {

// Bytes that are free where content is kept; 0 when that can't be told.
uint64_t AvailableStorageSize();

}
