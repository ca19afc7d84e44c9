#include <cstdio>
#include <string_view>

#include "server/Beside.h"
#include "server/content/Menus.h"
#include "server/content/Pictures.h"
#include "server/content/Rewards.h"
#include "server/content/World.h"
#include "server/quests/Deeds.h"

namespace {

bool IsRight(const auto& read) {
    if (!read) std::fprintf(stderr, "%s\n", read.Error().c_str());
    return bool(read);
}

}

// The servers that the game starts beside itself. The build asks them whether the files in a folder agree
// with the master rows and the content.
int main(int count, char** arguments) {
    if (count != 3) {
        std::fprintf(stderr, "The game starts this program by itself.\n");
        return 2;
    }
    if (arguments[1] == std::string_view("--check")) {
        const std::string folder = arguments[2];
        const bool isWorldRight = IsRight(Server::WorldPlan::Read(folder + "/world.json"));
        const bool areGoalsRight = IsRight(Server::CheckGoals());
        const bool areRewardsRight = IsRight(Server::CheckRewards());
        const std::string file = folder + "/menus.json";
        const auto menus = Server::Menus::Read(file);
        const bool areMenusRight = IsRight(menus) && IsRight(Server::CheckPictures(*menus, file));
        return isWorldRight && areGoalsRight && areRewardsRight && areMenusRight ? 0 : 1;
    }
    Server::RunBeside(arguments[1], arguments[2]);
}
