#pragma once

#include <exception>
#include <string_view>

#include "foundation/tasks/Promise.h"
#include "platform/core/Delegate.h"
#include "platform/core/Routine.h"

// What the controllers of several scenes wait for.
namespace App {

// A scene whose routine breaks off would stand for ever: this leads to the error path instead.
Platform::Routine<> OrErrorScene(Platform::Routine<> routine);

// So many seconds, or less once the flag is set.
Platform::Routine<> UntilTapped(const bool* tapped, float seconds);

// Gives the reason of a rejection, else null. A server that holds the line but never answers counts as one
// too.
Platform::Routine<std::exception_ptr> WaitForPromise(Foundation::Promise<> promise);

// The exception and all that lie inside it, the outermost first.
void LogExceptions(std::exception_ptr exception, std::string_view during);

}
