/*
 * Runs routines one after the other, or hands them to the platform's All and Any.
 */
#include "data/util/AsyncUtility.h"

namespace Data::AsyncUtility {

Routine<> Sequence(Routines routines) {
    for (Routine<>& routine : routines) co_await std::move(routine);
}

Routine<> WaitForAll(Routines routines) { co_await All(std::move(routines)); }
Routine<> WaitForAny(Routines routines) { co_await Any(std::move(routines)); }

}
