#include "platform/core/Event.h"

#include "platform/core/Log.h"

namespace Platform::Details {

void LogHandlerFailure(const std::exception_ptr& error) { Log::Exception(error, "A listener of an event"); }

}
