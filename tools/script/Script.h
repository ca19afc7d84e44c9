#pragma once

#include <functional>
#include <map>
#include <sstream>
#include <string>
#include <vector>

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
    // Gets the whole line of any other word.
    std::function<void(const std::string&)> TakeShortCut;

    void PlayFile(const std::string& file);

  private:
    using Lines = std::vector<std::string>;
    // Up to the end of the lines, or of the repetition.
    Lines::const_iterator Play(Lines::const_iterator from, Lines::const_iterator end, bool echoes);
};

}
