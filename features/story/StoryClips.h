#pragma once

#include <string>
#include <string_view>

namespace Tovanel::UI {

// "{name}" in a line stands for a variable, whose value is its name.
std::string ReplaceVariables(std::string_view text);

}
