#pragma once

#include <functional>
#include <map>
#include <span>
#include <sstream>
#include <string>

#include "platform/core/Error.h"

namespace Scripts {

// What follows a line's first word.
class Line {
  public:
    explicit Line(const std::string& text) : _text(text) {}

    template <class T>
    T Next() {
        T value{};
        if (!(_text >> value)) throw Platform::ArgumentError("Something is missing", "line");
        return value;
    }
    std::string Rest();

  private:
    std::istringstream _text;
};

// Plays the game from a few plain lines; tools/play lists their words. What goes wrong throws.
class Script {
  public:
    // Knows the words of the fingers.
    Script();

    std::map<std::string, std::function<void(Line&)>> Words;
    // These open lines that go as far as their "end", and play them as they see fit.
    std::map<std::string, std::function<void(Line&, const std::function<void()>& play)>> Blocks;
    // Gets the whole line of any other word.
    std::function<void(const std::string&)> TakeShortCut;

    void PlayFile(const std::string& file);
    void PlayLine(const std::string& line) { Play({&line, 1}, true); }

  private:
    using Lines = std::span<const std::string>;
    void Play(Lines lines, bool echoes);
    // The lines of a block whose first comes just before these.
    Lines BodyOf(Lines following) const;
};

}
