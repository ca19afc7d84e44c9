#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Platform {

// The number of a shader property, an animation state or a parameter: the same for the same name as long as
// the program runs, never 0. Keep it in a static instead of asking every frame.
int32_t Id(std::string_view name);

const std::string& NameOfId(int32_t id);

}
