#pragma once

#include <string>

namespace Scripts {

// What the servers beside the game have on their disk, and what its store has charged, in one line that two
// plays of the same deeds agree on: of what is drawn by lot it tells only how much.
std::string ReadTheBooks();

}
