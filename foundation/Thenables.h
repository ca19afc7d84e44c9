#pragma once

#include <type_traits>
#include <utility>

#include "platform/core/Routine.h"

namespace Foundation::inline Thenables {

// Waits for a routine, an operation or anything else that a routine can wait for, then calls `next`, which
// may be or give a routine that is waited for too: Task::Start(Then(std::move(download), [=] { Open(path);
// })).
template <class Wait, class Next>
Platform::Routine<> Then(Wait wait, Next next) {
    co_await std::move(wait);
    if constexpr (!std::is_invocable_v<Next&>) {
        co_await std::move(next);
    } else if constexpr (std::is_void_v<std::invoke_result_t<Next&>>) {
        next();
    } else {
        co_await next();
    }
}

}
