#pragma once

#include <string>

namespace Tovanel::UI {

// The key of a row of the manager's solo windows, as an authored field. The build refuses one that isn't
// there.
struct WindowKey : std::string {};

}
