#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "platform/core/Result.h"

namespace App {

// What the player may say when starting the game.
struct Options {
    bool Help = false;
    bool NoWindow = false;
    std::optional<int64_t> Frames;  // stop after so many
    std::string Picture;            // where the last frame is written
    std::string Host;               // other servers than those on this machine
    std::string Link;               // that the game is opened with
    int64_t Player = 1;             // of those who play on this machine
    std::string Data;               // where the player's things are kept

    static Platform::Result<Options> Read(std::span<char* const> arguments);
    static const char* HelpText();
};

}
