#pragma once

#include "platform/core/Log.h"

namespace Platform {

// Calls somebody else's code, whose failure must not end the caller's work: what it throws is only logged.
template <class F>
void Guarded(std::string_view during, F&& f) {
    try {
        f();
    } catch (...) {
        Log::Exception(std::current_exception(), during);
    }
}

}
