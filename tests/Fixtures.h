#pragma once

#include <functional>
#include <string>

#include "platform/core/Request.h"

// What fixtures of any kind share.
namespace Fixtures {

// An empty one among the temporary files, which the caller removes.
std::string NewFolder();

void Pass(double seconds, double step);

// Frame by frame. The test fails where the condition does not come true in time.
bool StepUntil(const std::function<bool()>& condition, double seconds = 10);

// On a bad line it may have to wait for many others.
template <class Request, class... Args>
auto AnswerTo(const Request& request, const Args&... args) {
    auto question = Platform::Ask(request, args...);
    StepUntil([&] { return question.Ready(); }, 40);
    return question.Result();
}

}
