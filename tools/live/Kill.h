#pragma once

#include <functional>

namespace Scripts {

class Line;

// The line is "game|servers|both|nobody CHANGES SECONDS": they get a SIGKILL so long after the servers have
// changed the folder of their accounts so often, or at the end of the play if that comes first. One save is
// four changes: the file is begun and put in its place, and so is its copy.
// A game that outlives its servers breaks off the play and returns.
void PlayUntilKilled(Line& line, const std::function<void()>& play, const std::function<void()>& step);

}
