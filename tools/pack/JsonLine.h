#pragma once

#include <string_view>

namespace Pack {

// The line, from 1, where the value at a path such as children/0/name begins; where the path ends early, that
// of its last step.
int LineOf(std::string_view json, std::string_view path);

}
