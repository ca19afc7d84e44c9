#pragma once

#include <any>
#include <memory>
#include <string>

namespace Tovanel::UI {

// What a window closes with: the parameter chooses where its opener goes next.
struct UIWindowExitResult {
    explicit UIWindowExitResult(std::string exitParam) : ExitParam(std::move(exitParam)) {}
    virtual ~UIWindowExitResult() = default;

    std::string ExitParam;
};

// An exit with a value, for whoever opened the window from code.
struct UIWindowExitResultWithValue : UIWindowExitResult {
    UIWindowExitResultWithValue(std::string exitParam, std::any value)
        : UIWindowExitResult(std::move(exitParam)), ParamValue(std::move(value)) {}

    std::any ParamValue;
};

// Null where a window closes without one.
using ExitResultPtr = std::shared_ptr<const UIWindowExitResult>;

}
