/*
 * Waits and error handling shared by the scenes' controllers. The waits look at their condition
 * again and again through Until, so flags and promises can be settled by other code meanwhile.
 */
#include "app/scenes/SceneRoutines.h"

#include "app/session/SceneDirector.h"
#include "network/tcp/ConnectAgent.h"
#include "platform/core/Waits.h"
#include "platform/frame/Clock.h"

namespace App {

using namespace Platform;

namespace {

constexpr double LongestAnswer = 30;  // seconds

}

Routine<> OrErrorScene(Routine<> routine) {
    try {
        co_await std::move(routine);
    } catch (...) {
        Log::Exception(std::current_exception(), "A scene");
        SceneDirector::MoveToErrorScene(SceneDirector::GeneralErrorDialogId);
    }
}

// The flag is read through the pointer at each look, so it must live until the routine ends;
// callers pass a field of their own component.
Routine<> UntilTapped(const bool* tapped, float seconds) {
    const double end = Clock::GameTime() + seconds;
    co_await Until([=] { return *tapped || Clock::GameTime() >= end; });
}

Routine<std::exception_ptr> WaitForPromise(Foundation::Promise<> promise) {
    // After 30 real seconds the wait ends only if the connection still stands. While the line is
    // lost it goes on, even past that limit.
    const double latest = Clock::RealTime() + LongestAnswer;
    // Of a lost line the director tells.
    co_await Until([&] {
        return promise.Ready() ||
               (Clock::RealTime() > latest && Need(Network::ConnectAgent::Get()).IsConnected());
    });
    // Settles a promise that has run out of time, so that Then below finds a reason. A promise
    // that was ready must keep its own outcome here.
    promise.Reject(std::make_exception_ptr(Error("The server has not answered")));
    std::exception_ptr reason;
    promise.Then({}, [&](std::exception_ptr rejected) { reason = rejected; });
    co_return reason;
}

// Throws each exception again to learn its type. An Error leads on to its inner one, and null ends
// the loop; any other type is logged and ends it too. An Error A that holds B is logged as A, then
// B.
void LogExceptions(std::exception_ptr exception, std::string_view during) {
    while (exception) {
        Log::Exception(exception, during);
        try {
            std::rethrow_exception(exception);
        } catch (const Error& error) {
            exception = error.Inner();
        } catch (...) {
            return;
        }
    }
}

}
