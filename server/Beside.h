#pragma once

#include <string>

#include "platform/core/Result.h"

namespace Server {

// Finds the servers that run beside the games of this machine, or starts them, and answers with their URL.
// Games that name the same folder share them and meet there. They end some seconds after the last of these
// games.
Platform::Result<std::string> StartBeside(const std::string& folder, const std::string& content);

// Two games at once are two players, each with things of its own: this is the player's folder (folder,
// folder-2, folder-3…) or, where another game uses that already, the next one. It stays this game's until it
// ends.
std::string ClaimFolder(const std::string& folder, int64_t player = 1);

// What the program dravik-servers does. It inherits the locked folder and the open listener.
void RunBeside(const std::string& folder, const std::string& content);

}
