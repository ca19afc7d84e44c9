#pragma once

namespace Scripts {

// Does what the screen asks for, from wherever a new player is until he stands in the town. Throws where that
// takes more than ten minutes.
void FollowTheGuideToTheTown();

}
