#pragma once

#include <string>

// The folders that the game may use. Each is a full path without a slash at its end.
namespace Platform::Folders {

// What came with the game; read only.
std::string Content();
// What can be loaded again.
std::string Cache();
// The player's own things.
std::string Data();

void SetContent(std::string path);
void SetCache(std::string path);
void SetData(std::string path);

// Back to the places that the system gives.
void ResetForTests();

}
