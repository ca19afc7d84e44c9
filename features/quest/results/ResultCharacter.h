#pragma once

#include <string_view>

namespace Tovanel::UI {

// As a quest's comment on its clear or its reward: nobody appears.
inline constexpr std::string_view HideCharacterText = "-1";

}
