#pragma once

#include <memory>
#include <utility>

#include "platform/core/Event.h"

namespace Platform {

// What an operation brings: early in a later frame, or with the call that began it where the answer was
// known. Copies are the same operation; a routine awaits it with co_await.
template <class T>
class Later {
  public:
    Later() : _state(std::make_shared<State>()) {}

    bool Done() const { return _state->done; }
    bool Ready() const { return Done(); }
    static constexpr bool IsHandle = true;
    // A plain T() until it is there.
    const T& Result() const { return _state->result; }
    float Progress() const { return Done() ? 1 : _state->progress; }

    // Called once, with the result; at once if that is there already.
    void WhenDone(Delegate<void(const T&)> callback) const {
        if (Done()) return callback(Result());
        _state->whenDone.Add(std::move(callback)).Forever();
    }

    // For whoever carries out the operation.
    void Finish(T result) const {
        const std::shared_ptr<State> state = _state;
        state->result = std::move(result);
        state->done = true;
        state->whenDone.RaiseSafely(state->result);
        state->whenDone.Clear();
    }
    void SetProgress(float progress) const { _state->progress = progress; }

  private:
    struct State {
        T result{};
        bool done = false;
        float progress = 0;
        Event<const T&> whenDone;
    };
    std::shared_ptr<State> _state;
};

}
