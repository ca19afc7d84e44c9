/*
 * Holds back a wish to quit while the window's save runs, then quits the game itself once the save
 * ends or three seconds have passed.
 */
#include "ui/framework/windows/SaveBeforeQuitting.h"

#include "platform/frame/Loop.h"
#include "platform/system/System.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

namespace {

constexpr double LongestSaving = 3;  // real seconds

Routine<> QuitAfter(RoutineHandle saving) {
    co_await World::EndsInTime(saving, LongestSaving);
    Loop::Quit();
}

}

Subscription SaveBeforeQuitting(Component& window, Delegate<Routine<>()> save) {
    return System::OnQuitWish.Add([&window, save, saving = RoutineHandle()](System::QuitWish& wish) mutable {
        // A second wish during the save is not refused.
        if (saving.Running()) return;
        saving = window.Start(save());
        // A save that is done at once needs no delay, so the wish goes through.
        if (!saving.Running()) return;
        wish.Refused = true;
        Tasks::Start(QuitAfter(saving));
    });
}

}
