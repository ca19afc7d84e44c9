#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <thread>

#include "app/scenes/StartupScene.h"
#include "app/session/AccountAgent.h"
#include "network/BuildInformation.h"
#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/system/Folders.h"
#include "platform/ui/Sight.h"
#include "server/Beside.h"
#include "tests/TestGame.h"
#include "tools/fingers/Fingers.h"

// What tools/play runs: a line is a word and its arguments. Places count from the upper left, as in a
// picture.
namespace {

using namespace Platform;

class Script : public TestGame {
  protected:
    using Line = std::istringstream;

    template <class T>
    static T Next(Line& line) {
        T value{};
        if (!(line >> value)) throw ArgumentError("Something is missing", "line");
        return value;
    }
    static std::string Rest(Line& line) {
        std::string text;
        std::getline(line >> std::ws, text);
        return text;
    }
    static glm::vec2 Place(Line& line) {
        const float x = Next<float>(line);
        return {x, float(Device::ScreenHeight()) - Next<float>(line)};
    }
    static int64_t Player() { return App::AccountAgent::CurrentCharacterId(); }
    Server::Stage& Stage() const { return Need(servers).Stage; }

    void GoLive() {
        servers.reset();
        App::FindServers = [this] {
            const auto url = Server::StartBeside(folder + "/servers", Folders::Content() + "-server");
            url ? App::BuildInformation::SetServiceHost(*url) : Log::Error(url.Error());
        };
        Fingers::SetStep([last = std::chrono::steady_clock::now()]() mutable {
            std::this_thread::sleep_until(last + std::chrono::microseconds(16'667));
            const auto before = std::exchange(last, std::chrono::steady_clock::now());
            Loop::Step(std::chrono::duration<double>(last - before).count());
        });
    }

    const std::map<std::string, std::function<void(Line&)>> words{
        {"start", [this](Line&) { StartGame(); }},
        {"tap", [](Line& line) { Fingers::Tap(Rest(line)); }},
        {"tap-at", [](Line& line) { Fingers::Tap(Place(line)); }},
        {"hold", [](Line& line) { Fingers::Hold(Rest(line)); }},
        {"drag",
         [](Line& line) {
             const glm::vec2 from = Place(line);
             Fingers::Drag(from, Place(line));
         }},
        {"type", [](Line& line) { Fingers::Type(Rest(line)); }},
        {"return", [](Line&) { Fingers::Return(); }},
        {"back", [](Line&) { Fingers::Back(); }},
        {"wait", [](Line& line) { Fingers::Wait(Next<double>(line)); }},
        {"wait-for", [](Line& line) { Fingers::WaitFor(Rest(line), 60); }},
        {"picture", [](Line& line) { Fingers::SavePicture(Rest(line)); }},
        {"tree", [](Line&) { std::cout << Sight::Tree(); }},
        // Short cuts, which --live does not have.
        {"enter", [this](Line&) { Enter(); }},
        {"area", [this](Line& line) { Stage().SendTo(Player(), Next<int64_t>(line)); }},
        {"quest", [this](Line& line) { Stage().StartQuest(Player(), Next<int64_t>(line)); }},
        {"win", [this](Line&) { Stage().WinQuest(Player()); }},
        {"lose", [this](Line&) { Stage().LoseQuest(Player()); }},
        {"creature",
         [this](Line& line) {
             Types::GmclPosition place = Stage().PositionOf(Player());
             place.X += 2;
             Stage().SpawnNear(Player(), Next<int64_t>(line), place);
         }},
        {"residents", [this](Line&) { Stage().BringResidents(); }},
    };
};

TEST_F(Script, DISABLED_Play) {
    std::ifstream file(&Need(std::getenv("DRAVIK_SCRIPT")));
    if (std::getenv("DRAVIK_LIVE")) GoLive();
    for (std::string text; std::getline(file, text);) {
        Line line(text);
        std::string word;
        if (!(line >> word) || word.starts_with('#')) continue;
        ASSERT_TRUE(words.contains(word)) << "There is no \"" << word << '"';
        std::cout << "> " << text << std::endl;
        words.at(word)(line);
    }
}

}
