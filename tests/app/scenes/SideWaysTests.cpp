#include "account/sdk/LinkAuth.h"
#include "account/sdk/LinkBridges.h"
#include "app/scenes/closure/ServiceTransferConstants.h"
#include "app/scenes/developer/DevelopmentEnvironments.h"
#include "app/scenes/developer/LoginConsoleController.h"
#include "app/session/AccountAgent.h"
#include "app/session/ReviewGuidance.h"
#include "app/session/SceneDirector.h"
#include "assets/AssetSystem.h"
#include "network/BuildInformation.h"
#include "platform/scene/Template.h"
#include "platform/system/Apps.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Preferences.h"
#include "platform/system/System.h"
#include "tests/app/scenes/SceneTest.h"
#include "tests/whole/Tour.h"

using namespace App;
using namespace Platform;

namespace {

class SideWays : public SceneTest {
  protected:
    void Announce(const std::string& file, const std::string& json) {
        ASSERT_TRUE(Files::WriteAll(folder + "/players/" + file, json));
    }

    std::string NextOpened() {
        const size_t before = Apps::Opened().size();
        HurryUntil([&] { return Apps::Opened().size() > before; }, "another application");
        return Apps::Opened().back();
    }

    // What dialogs say at the start has been downloaded by then.
    void HavePlayedBefore() {
        EnterTitle();
        RestartGame();
        WatchDialogs();
    }
};

TOUR(SideWays, AnOldVersionIsSentToTheStoreAndAskedAgain) {
    HavePlayedBefore();
    Announce("guide.json", R"({"update_required": true})");
    StartGame();
    Answer(8000000, "アップデート", "an update is required");
    EXPECT_EQ(NextOpened(), BuildInformation::Load().StoreUrl);
    NotePicture("on the way to the store", 0);
    EXPECT_EQ(NextDialog(), 8000000);
}

TEST_F(SideWays, WhoMeetsAMaintenanceCanReadAboutItOnTheOfficialSite) {
    EnterTitle();
    servers->Tell("/status maintenance");
    TapTheTitle();
    Answer(8000002, "公式サイト");
    EXPECT_TRUE(NextOpened().ends_with("/pages/news"));
}

TEST_F(SideWays, AServiceThatEndsInMidPlayIsNotHiddenByTheLoadingScreen) {
    Enter();
    Announce("guide.json", R"({"is_refunding": true})");
    servers->Tell("game hang-up");
    NextDialog();
    Fingers::Tap("再接続");
    WaitForScene("ServiceClose");
    Fingers::WaitUntilGone("Loading");
}

TOUR(SideWays, AFullDiskIsToldOf) {
    Enter();
    // In the way of every new version of the file.
    const std::string inTheWay = Folders::Data() + "/preferences.json.new";
    ASSERT_TRUE(Files::MakeFolder(inTheWay));
    Preferences::SetInt("any", 1);
    EXPECT_FALSE(Preferences::Save());
    Answer(807000000, "OK", "the disk is full");
    ASSERT_TRUE(Files::RemoveTree(inTheWay));
}

TEST_F(SideWays, AGuideThatCannotBeHadEndsNoServiceAndIsAskedForAgain) {
    HavePlayedBefore();
    servers->Tell("/guide error");
    StartGame();
    Answer(8000004, "OK", "no connection");
    Answer(8000004, "OK");
    servers->Forget();
    EnterTitle();
}

TOUR(SideWays, AnEndedServiceLeavesItsNoticeAndMakesNoAccount) {
    Announce("guide.json", R"({"is_refunding": true})");
    StartGame();
    WaitForScene("ServiceClose");
    NotePicture("refund: no account yet", 1.5);
    Fingers::Tap(Fingers::PlaceOf("NextButton"));
    Fingers::Wait(1);
    Fingers::Tap("RestoreButton");
    Fingers::WaitFor("PassCodeInputField");
    NotePicture("refund: restore");

    Announce("guide.json", "{}");
    servers->Tell("/guide error");
    RestartGame();
    Clock::SetUtcMilliseconds(4'102'369'200'000);  // on the closing day
    StartGame();
    WaitForScene("ServiceClose");
    NotePicture("closure", 1.5);
    Fingers::Tap("ContactButton");
    EXPECT_TRUE(Apps::Opened().back().starts_with("mailto:"));
    EXPECT_FALSE(Files::FolderExists(folder + "/players/accounts"));
}

TOUR(SideWays, TheMailForARefundNamesTheAccountAndItsPaidPoints) {
    Enter();
    const std::string device = QuelorLink::LinkAuth::Get().GetLinkDeviceToken();
    Need(servers->Accounts.OfDevice(device)).Wallet = {4321, 765};
    Announce("guide.json", R"({"is_refunding": true})");
    RestartGame();
    StartGame();
    WaitForScene("ServiceClose");
    Fingers::WaitFor("ContactButton");
    NotePicture("refund: request");
    // Nobody asks for a refund of points that nobody has counted.
    WatchDialogs();
    servers->Tell("/purchase/balance error");
    Fingers::Tap("ContactButton");
    Answer(8000004, "OK");
    EXPECT_TRUE(Apps::Opened().empty());
    servers->Forget();
    // As a restore from its support menu does.
    QuelorLink::LinkAuth::Get().ClearLinkSessionToken();
    Fingers::Tap("ContactButton");
    StepUntil([] { return !Apps::Opened().empty(); });
    EXPECT_NE(Apps::Opened().back().find(device), std::string::npos);
    EXPECT_NE(Apps::Opened().back().find("4321"), std::string::npos);
}

TOUR(SideWays, TheSuccessorGetsTheAccountByALinkThatWorksOnce) {
    Enter();
    const int64_t character = AccountAgent::CurrentCharacterId();
    Announce("guide.json", R"({"is_transfer_service": true})");
    RestartGame();
    StartGame();
    Fingers::WaitFor("TransferStore", 30);
    NotePicture("transfer: to the store");
    Fingers::Tap("CloseButton");
    NextOpened();

    RestartGame();
    Apps::SetInstalled({ServiceTransferConstants::NewAppPackageName});
    StartGame();
    WaitForScene("ServiceTransfer");
    NotePicture("transfer: to the successor", 1.5);
    Fingers::Tap("アプリを開く");
    const std::string link = NextOpened();

    Announce("guide.json", "{}");
    const auto follow = [&](std::string_view picture = {}) {
        ChangeDevice();
        WatchDialogs();
        QuelorLink::LinkDeepLinkDeviceBridge::Open(link);
        TapTheTitle();
        Answer(700010005, "引き継ぐ", picture);
        return NextDialog();
    };
    ASSERT_EQ(follow("a restore link"), 700010007);
    NotePicture("restored");
    Fingers::Tap("OK");
    WaitForField();
    EXPECT_EQ(AccountAgent::CurrentCharacterId(), character);
    EXPECT_NE(follow(), 700010007);
    NotePicture("the link is spent");
    EXPECT_EQ(CountAccounts(), 1);
}

// The link comes while another account is in play, and its session with it.
TEST_F(SideWays, ALinkThatComesInMidPlayLeadsToTheTitleAndIntoItsAccount) {
    Enter();
    const int64_t former = AccountAgent::CurrentCharacterId();
    const auto exported = QuelorLink::LinkAuth::Get().CreateLinkExportToken();
    StepUntil([&] { return exported.Done(); });
    const std::string link = "dravik://restore/" + exported.Result().Value;
    ChangeDevice();
    WatchDialogs();
    Enter();
    ASSERT_NE(AccountAgent::CurrentCharacterId(), former);

    System::SetPaused(true);
    QuelorLink::LinkDeepLinkDeviceBridge::Open(link);
    System::SetPaused(false);
    Answer(700010014, "OK");
    TapTheTitle();
    Answer(700010004, "引き継ぐ");
    Answer(700010007, "OK");
    WaitForField();
    EXPECT_EQ(AccountAgent::CurrentCharacterId(), former);
    EXPECT_FALSE(HasDialogs());

    // The last link counts, and asks for nothing.
    ChangeDevice();
    WatchDialogs();
    QuelorLink::LinkDeepLinkDeviceBridge::Open(link);
    QuelorLink::LinkDeepLinkDeviceBridge::Open("dravik://launch-as-new-account");
    Enter();
    EXPECT_FALSE(HasDialogs());
}

TOUR(SideWays, ARatingIsAskedForOnceAndInTown) {
    Enter();
    const int64_t town = AccountAgent::CurrentMasterAreaId();
    const auto goTo = [&](int64_t area) {
        servers->Stage.SendTo(AccountAgent::CurrentCharacterId(), area);
        Pass(1, 0.1);
        WaitForField();
    };
    Need(ReviewGuidance::Get(true)).SetupReviewGuidance();
    goTo(town + 1);
    EXPECT_FALSE(HasDialogs());
    goTo(town);
    Answer(200000000, "評価する", "a rating is asked for");
    EXPECT_EQ(NextOpened(), BuildInformation::Load().StoreUrl);
    ReviewGuidance::Get(true)->SetupReviewGuidance();
    goTo(town);
    EXPECT_FALSE(HasDialogs());
}

TOUR(SideWays, ADeveloperKeepsATestAccountAndPicksServersFromAListThatPlayersAreRefused) {
    EnterTitle();
    const auto load = Foundation::AssetSystem::LoadAssetAsync<SceneObject>("ui/entrance/LoginConsole");
    StepUntil([&] { return load.IsCompleted(); });
    auto& console =
        Need(Instantiate(*load.Result(), &Fingers::WaitFor("Title"))->Get<LoginConsoleController>());
    int setUps = 0;
    console.OnSetupAccount += [&] { ++setUps; };
    Fingers::Tap("Set up");
    Fingers::Tap("AccountToken");
    Fingers::Type("test-account");
    Fingers::Return();
    Pass(0.6);
    NotePicture("developer: login console", 0);
    Fingers::Tap("Set up");
    EXPECT_EQ(setUps, 1);
    EXPECT_EQ(*Files::ReadAll(Folders::Data() + "/link/last-account-token"), "test-account");

    bool wasRefused = false;
    auto& environments = DevelopmentEnvironments::Get();
    environments.FetchEnvironments("http", [] {}, [&](std::exception_ptr) { wasRefused = true; });
    EXPECT_TRUE(wasRefused && !environments.Fetching());

    const int32_t port = servers->Http.Port();
    environments.Source = [=](std::string, auto fulfil, auto) {
        fulfil({{.Scheme = "http", .Name = "other", .Host = "127.0.0.1", .Port = 1},
                {.Scheme = "http", .Name = "master", .Host = "127.0.0.1", .Port = port}});
    };
    Foundation::AssetSystem::LoadSceneAsync("EnvironmentSelect");
    Fingers::WaitFor("PortInput/" + std::to_string(port));
    NotePicture("developer: servers");
    Fingers::Tap("CopyButton");
    Fingers::Tap("ManualButton");
    EXPECT_TRUE(Fingers::Shows("ManualPanel/ApiVersion") && !Fingers::Shows("PresetPanel/ApiVersion"));
    EXPECT_TRUE(Fingers::Shows(std::to_string(port)));
}

}
