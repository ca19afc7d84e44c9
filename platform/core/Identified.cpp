/*
 * Counts atomically, so threads creating objects together get different ids.
 */
#include "platform/core/Identified.h"

#include <atomic>

namespace Platform {

int32_t Identified::NextId() {
    static std::atomic<int32_t> last = 0;
    return ++last;
}

}
