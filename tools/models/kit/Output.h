#pragma once

#include <functional>
#include <string>

namespace Models {

// What comes with the game, and what is fetched when the player likes.
inline const std::string BuiltIn = "built-in/", Later = "later/";

// Writes a file of the content, as "built-in/units/slime.glb". One that would not change is left alone, so
// that it is not packed again. On any thread.
void Write(const std::string& path, const std::string& bytes);

// Something to be made, beside all others and in any order: static const Work s_town(&WriteTown);
struct Work {
    explicit Work(std::function<void()> write);
};

// Does all work, into this folder, and takes away what else is there. False when any of it failed.
bool WriteAll(const std::string& folder);

}
