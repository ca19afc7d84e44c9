/*
 * Passes messages to one handler, which constinit sets to the log before any static constructor
 * runs.
 */
#include "data/util/ErrorReport.h"

#include "platform/core/Log.h"

namespace Data::ErrorReport {

namespace {

constinit void (*s_handler)(std::string_view) = &Platform::Log::Error;

}

void SetHandler(void (*handler)(std::string_view)) { s_handler = handler; }
void AddError(std::string_view message) { s_handler(message); }

}
