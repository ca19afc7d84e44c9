#include "ui/widgets/Wire.h"

#include "platform/core/GiveBack.h"

namespace Tovanel::UI {

namespace {

// `rearm` is an argument, so that it also goes off where the routine never starts. `made` is kept for the
// captures of a lambda.
template <class Rearms>
Routine<> RunAndRearm([[maybe_unused]] Rearms rearm, Delegate<Routine<>()> made) {
    co_await made();
}

}

void Wire(const Ref<UIButton>& button, Delegate<void()> action, Rearm rearm) {
    if (!button) return;
    button->OnClick += [button, action = std::move(action), rearm] {
        if (button && rearm == Rearm::Soon) button->ResetTriggerAfter(RearmSeconds);
        action();
    };
}

void WireRoutine(Component& owner, const Ref<UIButton>& button, Delegate<Routine<>()> routine) {
    if (!button) return;
    button->OnClick += WhileAlive(owner, [&owner, button, routine = std::move(routine)] {
        GiveBack rearm([button] {
            if (button) button->ResetTrigger();
        });
        owner.Start(RunAndRearm(std::move(rearm), routine));
    });
}

}
