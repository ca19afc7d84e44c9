#pragma once

#include <exception>
#include <utility>

#include "platform/core/Log.h"

namespace Platform {

// Runs a function once, at the latest when it goes: what a routine has taken comes back however it ends.
// What the function throws is logged.
template <class F>
class [[nodiscard]] GiveBack {
  public:
    explicit GiveBack(F f) : _f(std::move(f)) {}
    GiveBack(GiveBack&& other) noexcept : _f(std::move(other._f)), _owed(std::exchange(other._owed, false)) {}
    GiveBack& operator=(GiveBack&&) = delete;
    ~GiveBack() { Now(); }

    void Now() noexcept {
        if (!std::exchange(_owed, false)) return;
        try {
            _f();
        } catch (...) {
            Log::Exception(std::current_exception(), "Giving something back");
        }
    }

  private:
    F _f;
    bool _owed = true;
};

}
