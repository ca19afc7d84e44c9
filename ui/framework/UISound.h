#pragma once

#include <string_view>

namespace Tovanel::UI {

// By its name in the sound configuration; no name is no sound.
void PlayUISound(std::string_view name);

}
