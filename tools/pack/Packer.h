#pragma once

#include <string>
#include <vector>

namespace Pack {

// Packs what stands in the folders: for the game into OUT/content, for the content server into
// OUT/content-server. Folders lie on top of each other; below each, the first step says when content comes:
//
//     resources/  is built into the game
//     built-in/   comes with the game
//     start-up/   is fetched at every start
//     later/      is fetched when the player likes
//
// and the rest is the address. Each folder of files makes one bundle. What has not changed since the last
// time stays as it is, and is read again only where its classes or what it stands on have changed.
//
// Gives what is wrong, each with its file and line; nothing is packed then.
std::vector<std::string> PackContent(const std::vector<std::string>& folders, const std::string& out);

}
