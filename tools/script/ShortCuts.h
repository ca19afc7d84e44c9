#pragma once

#include <cstdint>
#include <string>

namespace Server {
class Servers;
}

namespace Scripts {

// Has the servers set the stage for this character, as a line of a script says. Throws for an unknown word.
void TakeShortCut(Server::Servers& servers, int64_t characterId, const std::string& line);

}
