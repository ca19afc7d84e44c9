/*
 * Turns reports of trouble into log lines and passes errors on to whoever listens. The overloads
 * that take a message with arguments fill it in first. Errors then go to the log and on through
 * OnError to the Error event, while dev reports and warnings end at the log. The data layer joins
 * the same path by a handler that is set during static initialization.
 */
#include "app/session/ErrorHandler.h"

#include "data/util/ErrorReport.h"
#include "foundation/Reset.h"
#include "platform/core/Log.h"

namespace App {

using namespace Platform;

Event<const ErrorParams&> ErrorHandler::Error;

namespace {

// A reset drops the listeners; whoever must hear errors afterwards has to subscribe again.
const Foundation::OnReset s_reset([] { ErrorHandler::Error.Clear(); });

const struct HearsOfTheData {
    HearsOfTheData() {
        Data::ErrorReport::SetHandler([](std::string_view message) { ErrorHandler::AddError(message); });
    }
} s_hearsOfTheData;

// Without arguments a message is no format: its braces stay.
std::string Filled(std::string_view message, const ErrorHandler::Arguments& args) {
    // "Missing area {0}" with the argument 5 becomes "Missing area 5".
    return args.empty() ? std::string(message) : Format(message, args);
}

}

void ErrorHandler::AddDevError(std::string_view message, const Arguments& args) {
    Log::Error(Format("[AddDevError] message={0}", Filled(message, args)));
}

void ErrorHandler::AddDevWarning(std::string_view header, std::string_view message, const Arguments& args) {
    Log::Warning(Format("[AddDevWarning] header={0} message={1}", header, Filled(message, args)));
}

void ErrorHandler::AddError(std::string_view message, const Arguments& args) {
    AddError(ErrorParams{.Type = ErrorType::Error, .Message = Filled(message, args)});
}

void ErrorHandler::AddError(const ErrorParams& errorParams) {
    Log::Error(Format("[AddError] message={0}", errorParams.Message));
    OnError(errorParams);
}

void ErrorHandler::AddWarning(std::string_view header, std::string_view message, const Arguments& args) {
    AddWarning(ErrorParams{ErrorType::Warning, std::string(header), Filled(message, args)});
}

void ErrorHandler::AddWarning(const ErrorParams& errorParams) {
    Log::Warning(Format("[AddWarning] header={0} message={1}", errorParams.Header, errorParams.Message));
}

}
