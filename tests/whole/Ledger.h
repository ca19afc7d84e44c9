#pragma once

#include <string>

namespace Server {
class Servers;
}

// Asks the game, as its menus would, for all that its player has, and compares that with what the servers
// keep. Gives a line for whatever only one of the two knows; none where they agree.
std::string CompareWithServers(Server::Servers& servers);
