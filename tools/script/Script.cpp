#include "tools/script/Script.h"

#include <fstream>
#include <iostream>

#include "platform/system/Device.h"
#include "platform/ui/Sight.h"
#include "tools/fingers/Fingers.h"
#include "tools/script/Beginner.h"

namespace Scripts {

using namespace Platform;

namespace {

constexpr double LongWait = 60;  // seconds

glm::vec2 Place(Line& line) {
    const float x = line.Next<float>();
    return {x, float(Device::ScreenHeight()) - line.Next<float>()};
}

}

std::string Line::Rest() {
    std::string rest;
    std::getline(_text >> std::ws, rest);
    return rest;
}

Script::Script()
    : Words{
          {"tap", [](Line& line) { Fingers::Tap(line.Rest()); }},
          {"tap-at", [](Line& line) { Fingers::Tap(Place(line)); }},
          {"hold", [](Line& line) { Fingers::Hold(line.Rest()); }},
          {"drag",
           [](Line& line) {
               const glm::vec2 from = Place(line);
               Fingers::Drag(from, Place(line));
           }},
          {"wheel", [](Line& line) { Fingers::TurnWheel(line.Next<float>()); }},
          {"type", [](Line& line) { Fingers::Type(line.Rest()); }},
          {"return", [](Line&) { Fingers::Return(); }},
          {"back", [](Line&) { Fingers::Back(); }},
          {"wait", [](Line& line) { Fingers::Wait(line.Next<double>()); }},
          {"wait-for", [](Line& line) { Fingers::WaitFor(line.Rest(), LongWait); }},
          {"wait-until-gone", [](Line& line) { Fingers::WaitUntilGone(line.Rest(), LongWait); }},
          {"picture", [](Line& line) { Fingers::SavePicture(line.Rest()); }},
          {"tutorial", [](Line&) { FollowTheGuideToTheTown(); }},
          {"tree", [](Line&) { std::cout << Sight::Tree(); }},
      } {}

void Script::PlayFile(const std::string& file) {
    std::ifstream text(file);
    if (!text) throw Error("Can't read " + file);
    Lines lines;
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    Play(lines.begin(), lines.end(), true);
}

Script::Lines::const_iterator Script::Play(Lines::const_iterator at, Lines::const_iterator end, bool echoes) {
    for (; at != end; ++at) {
        if (at->find_first_not_of(' ') == std::string::npos) continue;
        Line line(*at);
        const auto word = line.Next<std::string>();
        if (word.starts_with('#')) continue;
        if (word == "end") break;
        if (echoes) std::cout << "> " << *at << std::endl;
        if (word == "repeat") {
            const auto first = at + 1;
            for (int left = std::max(1, line.Next<int>()); left > 0; --left) at = Play(first, end, false);
            if (at == end) throw Error("A repetition has no end");
        } else if (const auto known = Words.find(word); known != Words.end()) {
            known->second(line);
        } else {
            TakeShortCut(*at);
        }
    }
    return at;
}

}
