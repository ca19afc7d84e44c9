/*
 * Runs the game and its servers in one process and brings them to the state that a test asks for.
 * The steps build on each other: Enter taps the title, which enters it, which starts the game.
 * HurryUntil moves the loop on between them. Players, devices and fresh downloads live under one
 * temporary folder, and the device number and port outlast restarts.
 */
#include "tests/TestGame.h"

#include <filesystem>

#include "app/scenes/StartupScene.h"
#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Texts.h"
#include "data/patch/PatchDownloadAgent.h"
#include "data/savedata/HelpSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "foundation/Reset.h"
#include "foundation/Settings.h"
#include "network/BuildInformation.h"
#include "network/http/DestinationPointInformation.h"
#include "network/tcp/ChatConnectAgent.h"
#include "platform/drawing/pictures/LateTextures.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Random.h"
#include "platform/scene/Scene.h"
#include "platform/system/AssetLoader.h"
#include "platform/system/Device.h"
#include "platform/system/Folders.h"
#include "platform/ui/Sight.h"
#include "tests/Fixtures.h"
#include "tools/fingers/Fingers.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/TouchBlocker.h"

using namespace Platform;
using namespace Tovanel::UI;

namespace {

// The fade, the loading screen and the touch blocker each have to be gone.
bool IsScreenClear() {
    return UIManagerUtility::GetFadeView()->IsAlreadyFadeIn() &&
           !LoadingScreenController::Get()->IsShowing() && !TouchBlocker::IsBlocking();
}

// Stores the hashes that the guide gives at this moment, so it has to run again if the guide's
// texts change.
void AcceptTerms() {
    const auto& guide = ::Network::DestinationPointInformation::Get();
    Foundation::SettingGroup& agreements = Foundation::PlayerSettings::Group("LocalAgreements");
    agreements.GetString("TermsOfAgreementHash").SetValue(guide.TermsHash());
    agreements.GetString("PrivacyPolicyOfAgreementHash").SetValue(guide.PrivacyPolicyHash());
}

}

// The servers start last and then set the service host, since RestartGame finds none to take it
// from yet.
TestGame::TestGame() : folder(Fixtures::NewFolder()) {
    Foundation::ResetForTests();
    // Creatures wander alike, whichever tests ran before.
    Random::Seed(7);
    DecodeTexturesLate(true);
    AssetLoader::KeepDecodedForTests({"Texture", "SoundClip"});
    // The cache lies outside the temporary folder, so the destructor leaves it for later tests.
    _cache = Folders::Content() + "-downloads";
    RestartGame();
    RestartServers();
}

// FindServers holds this fixture and must be cleared. The servers go before the folder in which
// they keep their players.
TestGame::~TestGame() {
    Fingers::SetStep({});
    Foundation::ResetForTests();
    DecodeTexturesLate(false);
    AssetLoader::KeepDecodedForTests({});
    App::FindServers = nullptr;
    servers.reset();
    std::filesystem::remove_all(folder);
}

// Running servers are kept. The same device number leads to the same data folder, so the game
// finds what it saved before.
void TestGame::RestartGame() {
    Foundation::ResetForTests();
    _hasStarted = false;
    Folders::SetData(folder + "/device-" + std::to_string(_device));
    Folders::SetCache(_cache);
    Device::SetReachability(Device::Network::Local);
    if (servers) App::BuildInformation::SetServiceHost(servers->Url());
    App::FindServers = [this] {
        if (!servers) RestartServers();
    };
}

// From device 1 the game moves to the folder device-2, which begins without saved data.
void TestGame::ChangeDevice() {
    ++_device;
    RestartGame();
}

void TestGame::ForgetDownloads() {
    _cache = folder + "/cache";
    std::filesystem::remove_all(_cache);
    Folders::SetCache(_cache);
}

void TestGame::RestartServers() {
    // The old servers must be gone before the new ones are built, as both use the same port and
    // players' folder.
    servers.reset();
    servers = std::make_unique<Server::Servers>(folder + "/players", Folders::Content() + "-server",
                                                Server::Listener::Open(_port));
    servers->GivesLoginBonuses = false;
    // The port starts as 0. The one actually opened is kept, so that later restarts use the same
    // address.
    _port = servers->Http.Port();
    App::BuildInformation::SetServiceHost(servers->Url());
}

std::string TestGame::SceneName() { return ActiveScene()->Name(); }

void TestGame::StartGame() {
    // The flag makes a second call do nothing until RestartGame clears it.
    if (!std::exchange(_hasStarted, true)) App::OpenStartupScene();
}

void TestGame::EnterTitle() {
    StartGame();
    HurryUntil([] { return SceneName() == "Title" && IsScreenClear(); }, "the title");
}

// The terms and the download are settled before the tap.
void TestGame::TapTheTitle() {
    EnterTitle();
    AcceptTerms();
    auto& patch = Tovanel::Network::PatchDownloadAgent::Get();
    patch.StartLoadAsset();
    HurryUntil([&] { return !patch.IsLoading(); }, "the end of the download");
    Fingers::Tap("StartGameButton");
}

// From the main scene it skips the title and only waits.
void TestGame::Enter() {
    if (SceneName() != "Main") TapTheTitle();
    WaitForField();
    // Help that opens by itself would stand in the way of every other test.
    auto& help = Need(Data::SaveDataManager::Get().TryGet<Data::HelpSaveData>());
    for (const auto& page : Data::Master().HelpTable->items) help.Write(page.ID, page.DateTimeBinary);
}

// Each of the two waits has the full time, so the default allows about 60 seconds in all.
void TestGame::WaitForField(double seconds) {
    HurryUntil([] { return SceneName() == "Main" && App::AccountAgent::Get().SyncedCharacterInfo(); },
               "the login", seconds);
    HurryUntil([] { return IsScreenClear() && ::Network::ChatConnectAgent::Get()->IsConnected(); },
               "the field", seconds);
}

// The condition is tested before the first step, so one that already holds costs no time. The
// exception names the scene and shows the tree of what is in sight.
void TestGame::HurryUntil(const std::function<bool()>& condition, const char* what, double seconds) {
    constexpr double step = 0.1;
    for (double passed = 0; !condition(); passed += step) {
        if (passed > seconds)
            throw InvalidOperation("In " + SceneName() + ", waited in vain for " + what + "\n" +
                                   Sight::Tree());
        Loop::Step(step);
    }
}

void TestGame::Step(double seconds) { Loop::Step(seconds); }

void TestGame::Pass(double seconds, double step) { Fixtures::Pass(seconds, step); }

bool TestGame::StepUntil(const std::function<bool()>& condition, double seconds) {
    return Fixtures::StepUntil(condition, seconds);
}
