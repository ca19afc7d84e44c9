#pragma once

#include <string>

namespace Scripts {

// Does what the screen asks for, from wherever a player is until he stands free in the town. Throws where
// that takes more than ten minutes.
void FollowTheGuideToTheTown(const std::string& name = "");

}
