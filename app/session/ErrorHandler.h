#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/core/Format.h"

namespace App {

ENUM(ErrorType, (None, 0), (Warning, 1), (Error, 2));

struct ErrorParams {
    ErrorType Type{};
    std::string Header;
    std::string Message;
};

// Reports what went wrong but need not trouble the player: AddDevError("Missing area {0}", {id}). What ends
// the play goes to SceneDirector::MoveToErrorScene instead.
class ErrorHandler {
  public:
    using Arguments = std::vector<Platform::FormatArgument>;

    static void AddDevError(std::string_view message, const Arguments& args = {});
    static void AddDevWarning(std::string_view header, std::string_view message, const Arguments& args = {});
    static void AddError(std::string_view message, const Arguments& args = {});
    static void AddError(const ErrorParams& errorParams);
    static void AddWarning(std::string_view header, std::string_view message, const Arguments& args = {});
    static void AddWarning(const ErrorParams& errorParams);
    static void OnError(const ErrorParams& errorParams) { Error.Raise(errorParams); }

    // Raised for errors, never for warnings.
    static Platform::Event<const ErrorParams&> Error;
};

}
