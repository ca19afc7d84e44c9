/*
 * Reads a script line by line and turns each first word into an action on the game's screen. Play
 * looks the word up among the blocks, then among the plain words, and hands the whole line to
 * TakeShortCut if neither knows it. The handlers read their arguments from the Line in the order
 * written. A block gets its body as a function it may call any number of times, which runs Play
 * again on the lines before the matching "end".
 */
#include "tools/script/Script.h"

#include <fstream>
#include <iostream>

#include "platform/system/Device.h"
#include "platform/ui/Sight.h"
#include "tools/fingers/Fingers.h"
#include "tools/fingers/OpenContent.h"
#include "tools/script/Beginner.h"

namespace Scripts {

using namespace Platform;

namespace {

constexpr double LongWait = 60;  // seconds

// Leading blanks are skipped, and a blank line gives an empty word, which Play passes over.
std::string FirstWord(const std::string& line) {
    std::string word;
    std::istringstream(line) >> word;
    return word;
}

// From the field, or from a card before it.
void OpenFromTheMenu(const std::string& name) {
    // The quest board has only its own way out.
    if (!Fingers::Shows("MenuButton")) {
        Fingers::Back();
        Fingers::WaitFor("MenuButton", LongWait);
    }
    OpenContent(name);
    Fingers::WaitUntil([] { return !Fingers::Shows("MainMenu"); }, name, LongWait);
    // Its help may open by itself.
    Fingers::Wait(1);
    if (!Fingers::Shows("WebViewPopup")) return;
    Fingers::Tap("WebViewPopup/Close");
    Fingers::WaitUntilGone("WebViewPopup", LongWait);
}

// Turns the written height over, as the fingers count from the opposite edge: on a screen 720
// high, "100 20" becomes 100, 700.
glm::vec2 Place(Line& line) {
    const float x = line.Next<float>();
    return {x, float(Device::ScreenHeight()) - line.Next<float>()};
}

}

std::string Line::Rest() {
    std::string rest;
    // Blanks before the text are dropped; with nothing left on the line the result is empty, not
    // an error.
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
               // Read in a statement of its own, because C++ does not fix the order in which
               // arguments are evaluated and the two places could swap.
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
          {"menu", [](Line& line) { OpenFromTheMenu(line.Rest()); }},
          {"tutorial", [](Line& line) { FollowTheGuideToTheTown(line.Rest()); }},
          {"tree", [](Line&) { std::cout << Sight::Tree(); }},
      },
      Blocks{{"repeat", [](Line& line, const auto& play) {
                  // With zero or less the body is not played at all, yet Play still steps over it.
                  for (int left = line.Next<int>(); left > 0; --left) play();
              }}} {}

void Script::PlayFile(const std::string& file) {
    std::ifstream text(file);
    if (!text) throw Error("Can't read " + file);
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    Play(lines, true);
}

void Script::Play(Lines lines, bool echoes) {
    // The lines are a view, so their owner must keep them until this returns.
    for (size_t at = 0; at < lines.size(); ++at) {
        const std::string word = FirstWord(lines[at]);
        if (word.empty() || word.starts_with('#')) continue;
        if (echoes) std::cout << "> " << lines[at] << std::endl;
        Line line(lines[at]);
        // Takes the first word off, so that handlers begin at their first argument.
        line.Next<std::string>();
        if (const auto block = Blocks.find(word); block != Blocks.end()) {
            const Lines body = BodyOf(lines.subspan(at + 1));
            block->second(line, [&] { Play(body, false); });
            // Moves to the "end", which the loop then steps past: a block at 2 with two body lines
            // has its "end" at 5, and 2 + 2 + 1 gives 5.
            at += body.size() + 1;
        } else if (const auto known = Words.find(word); known != Words.end()) {
            known->second(line);
        } else {
            // Needs TakeShortCut to be set, since calling an empty std::function throws.
            TakeShortCut(lines[at]);
        }
    }
}

Script::Lines Script::BodyOf(Lines following) const {
    // The opening line is already counted. Each inner block adds one and each "end" takes one off,
    // so an inner "end" does not close the outer block. A block opened through PlayLine has no
    // following lines and throws.
    int depth = 1;
    for (size_t at = 0; at < following.size(); ++at) {
        const std::string word = FirstWord(following[at]);
        if (Blocks.contains(word)) ++depth;
        if (word == "end" && --depth == 0) return following.first(at);
    }
    throw Error("An \"end\" is missing");
}

}
