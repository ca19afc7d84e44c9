#pragma once

#include <span>
#include <string>
#include <string_view>

// The readers of what comes from outside, each with what it promises for any bytes at all.
namespace Fuzz {

struct Target {
    const char* Name;
    // Throws a std::logic_error where a promise is broken. Files go into the game's data folder.
    void (*Read)(std::string_view bytes);
    // Sound bytes to begin with.
    std::string (*Sample)();
};

std::span<const Target> Targets();

}
