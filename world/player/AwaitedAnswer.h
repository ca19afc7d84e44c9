#pragma once

#include "network/engine/Silence.h"
#include "platform/motion/Animation.h"
#include "world/mediators/Asking.h"
#include "world/mediators/Mediator.h"

namespace World {

// Real seconds after which no answer can come any more: a link that is silent for so long has been given up.
inline constexpr double LinkPatience = ixengine::network::connection::LongestSilence + 5;

// The answer to one of the player's requests. Whatever the server does, the asker hears of it exactly once,
// so that the character never waits for good: a doubled answer is dropped, and silence ends in `giveUp`.
class AwaitedAnswer {
  public:
    // One that can't come is given up in this frame or the next, but never inside the call.
    AwaitedAnswer(const Alive& asker, bool canCome, Delegate<void()> giveUp, double patience = AnswerSeconds)
        : _asker(asker.GetLife()),
          _deadline(CallAfter(canCome ? patience : 0, std::move(giveUp)).Target(&asker).RealTime()) {}

    // Makes a callback for the request out of what is to happen then.
    template <class... Values>
    Delegate<void(Values...)> Once(Delegate<void(Values...)> then) const {
        return [asker = _asker, deadline = _deadline, then](Values... values) {
            if (!asker || !deadline.IsActive()) return;
            deadline.Kill();
            then(values...);
        };
    }

  private:
    Life _asker;
    Animation _deadline;
};

// Sends a request that ends in a success and a failure callback. Without an answer it fails with -1.
template <class Code = int64_t, class Signature, class... Arguments>
void AskServer(const Alive& asker, const Request<Signature>& request, SuccessResponse success,
               std::type_identity_t<Failed<Code>> failed, Arguments... arguments) {
    const AwaitedAnswer answer(asker, bool(request), [failed] { failed(Code(-1)); });
    request(arguments..., answer.Once(success), answer.Once(failed));
}

}
