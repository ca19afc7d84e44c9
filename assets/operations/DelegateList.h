#pragma once

#include <algorithm>
#include <exception>
#include <utility>
#include <vector>

#include "platform/core/Delegate.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Log.h"

namespace Foundation {

using namespace Platform;

// Callbacks in the order in which they were added. Unlike an event, it also calls in the same run what is
// added during it: an operation calls each callback once and would never come to those.
template <class... Args>
class DelegateList {
  public:
    using Callback = Delegate<void(Args...)>;

    int Count() const { return int(_callbacks.size()); }

    void Add(Callback callback) { _callbacks.push_back(std::move(callback)); }

    // The first equal one. During a run its place stays, so that the run does not lose its own.
    void Remove(const Callback& callback) {
        const auto found = std::ranges::find(_callbacks, callback);
        if (found == _callbacks.end()) return;
        *found = {};
        if (_runs == 0) _callbacks.erase(found);
    }

    // What a callback throws is logged, and the others are called all the same.
    void Invoke(Args... args) {
        ++_runs;
        for (size_t i = 0; i < _callbacks.size(); ++i) {
            const Callback callback = _callbacks[i];
            try {
                callback(args...);
            } catch (...) {
                Log::Exception(std::current_exception(), "Telling of an asset operation");
            }
        }
        if (--_runs == 0) std::erase(_callbacks, Callback());
    }

    // Not during a run.
    void Clear() { _callbacks.clear(); }

  private:
    std::vector<Callback> _callbacks;
    int _runs = 0;
};

}
