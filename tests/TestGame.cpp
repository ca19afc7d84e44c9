#include "tests/TestGame.h"

#include <filesystem>

#include "app/Entrance.h"
#include "foundation/Reset.h"
#include "network/BuildInformation.h"
#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/system/Folders.h"

using namespace Platform;

namespace {

std::string NewFolder() {
    std::string path = std::filesystem::temp_directory_path() / "dravik-XXXXXX";
    return mkdtemp(path.data()) ? path : "";
}

}

TestGame::TestGame() : folder(NewFolder()) {
    BeginGame();
    RestartServers();
}

TestGame::~TestGame() {
    Foundation::ResetForTests();
    servers.reset();
    std::filesystem::remove_all(folder);
}

void TestGame::BeginGame() {
    Foundation::ResetForTests();
    Folders::SetData(folder + "/data");
    Folders::SetCache(folder + "/cache");
    Device::SetReachability(Device::Network::Local);
    if (servers) App::BuildInformation::SetServiceHost(servers->Url());
}

void TestGame::RestartServers() {
    servers.reset();
    servers = std::make_unique<Server::Servers>(folder + "/players", Folders::Content() + "-server");
    App::BuildInformation::SetServiceHost(servers->Url());
}

void TestGame::RestartGame() { BeginGame(); }

App::Entrance& TestGame::BeginEntering() { return *App::Entrance::Get(true); }

void TestGame::Enter() {
    App::Entrance& entrance = BeginEntering();
    StepUntil([&] { return entrance.IsInside() || entrance.HasFailed(); });
    EXPECT_TRUE(entrance.IsInside()) << entrance.Message();
}

void TestGame::Step(double seconds) { Loop::Step(seconds); }

void TestGame::Pass(double seconds, double step) {
    for (double passed = 0; passed < seconds; passed += step) Loop::Step(step);
}

bool TestGame::StepUntil(const std::function<bool()>& condition, double seconds) {
    constexpr double frame = 1.0 / 60;
    for (double passed = 0; passed < seconds && !condition(); passed += frame) Loop::Step(frame);
    EXPECT_TRUE(condition()) << "not within " << seconds << " s";
    return condition();
}
