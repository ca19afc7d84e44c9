#pragma once

#include <string_view>

// The way from here up to whoever collects the game's errors.
namespace Data::ErrorReport {

// Without one they are only logged.
void SetHandler(void (*handler)(std::string_view message));
void AddError(std::string_view message);

}
