#include "account/sdk/LinkAuth.h"
#include "app/session/AccountAgent.h"
#include "app/session/SceneDirector.h"
#include "app/session/analytics/MobileServices.h"
#include "assets/AssetSystem.h"
#include "network/GameTime.h"
#include "network/tcp/ChatConnectAgent.h"
#include "network/tcp/ConnectAgent.h"
#include "network/tcp/ServerConnection.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "tests/app/scenes/SceneTest.h"
#include "tests/data/LogLines.h"
#include "tests/platform/system/UnreadableFile.h"
#include "tests/whole/Tour.h"
#include "ui/framework/overlays/FadeView.h"

using namespace App;
using namespace Network;
using namespace Platform;

namespace {

constexpr int32_t Terms = 8000001, Disconnected = 804000000, Quit = 806000000;
constexpr int32_t CannotGoOn = SceneDirector::GeneralErrorDialogId;

struct WayIn : SceneTest {
    void WaitForChat() {
        StepUntil([] { return ChatConnectAgent::Get()->IsConnected(); }, 60);
    }
    void AcceptTerms() {
        ASSERT_EQ(NextDialog(), Terms);
        Fingers::Tap("AgreementCheckBox");
        Fingers::Tap("同意する");
    }
    void ReturnToTitle() {
        SceneDirector::Get()->IgnoreDisconnectMessageOneTime();
        SceneDirector::Get()->MoveToTitleScene();
        EnterTitle();
    }
};

}

TOUR(WayIn, ANewPlayerReadsTheTermsAgreesAndStandsInTheField) {
    StartGame();
    Fingers::WaitFor("LogoCanvas");
    NotePicture("logo", 0.4);
    Fingers::WaitFor("BootstrapCanvas");
    NotePicture("start-up", 0.4);
    EnterTitle();
    NotePicture("title");
    Fingers::Tap("SupportMenuButton");
    Fingers::WaitFor("FaqButton");
    NotePicture("support");
    for (const auto& [button, sight] : {std::pair{"OptionButton", "音量"},
                                        {"RestoreButton", "PassCodeInputField"},
                                        {"TermsButton", "WebView"},
                                        {"LicenseButton", "Libraries"}}) {
        Fingers::Tap(button);
        Fingers::WaitFor(sight);
        NotePicture(Format("support: {0}", button));
        Fingers::Tap("Close");
        Fingers::WaitUntilGone(sight);
    }
    Fingers::Tap("Close");

    Fingers::Tap("StartGameButton");
    Answer(Terms, "キャンセル");
    Fingers::WaitUntilGone("AgreementCheckBox");
    EXPECT_FALSE(Files::FolderExists(folder + "/players/accounts"));

    Fingers::Tap("StartGameButton");
    Fingers::WaitFor("AgreementCheckBox");
    NotePicture("terms");
    Fingers::Tap("TermsButton");
    Fingers::WaitFor("WebView");
    Fingers::Wait(0.5);
    Fingers::Back();
    Fingers::WaitUntilGone("WebView");
    Fingers::Tap(Fingers::PlaceOf("同意する"));
    Fingers::Wait(0.5);
    EXPECT_TRUE(Fingers::Shows("AgreementCheckBox"));
    Fingers::Tap("AgreementCheckBox");
    Fingers::Return();
    WaitForField();
    WaitForChat();
    NotePicture("first arrival");
    EXPECT_EQ(MobileServices::Get().AnalyticsUserId, std::to_string(AccountAgent::CurrentCharacterId()));
}

TOUR(WayIn, ASecondStartFindsTheCharacterAndFetchesThePatch) {
    ForgetDownloads();
    EnterTitle();
    Fingers::Tap("StartGameButton");
    AcceptTerms();
    WaitForField();
    const int64_t id = AccountAgent::CurrentCharacterId();

    RestartGame();
    RestartServers();
    WatchDialogs();
    const LogLines log;
    QuelorLink::LinkSystem::SetDebugEnabled(true);
    QuelorLink::LinkSystem::SetLogAPIEnabled(true);
    EnterTitle();
    Fingers::Tap("StartGameButton");
    Answer(10000002, "ダウンロード", "a patch is due");
    Fingers::WaitFor("ProgressCount");
    HurryUntil([] { return Fingers::Shows("100.0%"); }, "the patch");
    Fingers::Wait(1);
    NotePicture("the patch is there", 0);
    Fingers::Tap("DownloadStandby/TouchToStart");
    WaitForField();
    EXPECT_EQ(AccountAgent::CurrentCharacterId(), id);
    EXPECT_EQ(CountAccounts(), 1);
    for (const std::string& secret :
         {ConnectAgent::Get()->SessionToken(), ConnectAgent::Get()->LinkSessionToken(),
          QuelorLink::LinkAuth::Get().GetLinkDeviceToken()})
        EXPECT_EQ(log.Text().find(secret), std::string::npos);

    // The download had no way out, but later windows have theirs.
    Fingers::Tap("プレゼント");
    Fingers::Tap("Blocker/Close");
}

TOUR(WayIn, TheTitleIsReturnedToWithoutAWordAndLaterLossesAreStillTold) {
    Enter();
    Fingers::Back();
    Answer(Quit, "キャンセル", "the back key in town");
    Fingers::Tap("MenuButton");
    Pass(1.5);
    Fingers::Drag({20, 1700}, {20, 300}, 0.2);
    Pass(1.5);
    Fingers::Tap("SubMenuCard/Title");
    Fingers::Tap("TitleButton");
    NextDialog();
    NotePicture("back to the title?");
    Fingers::Tap("DialogPrimaryButton");
    WaitForScene("Logo");
    EXPECT_FALSE(ChatConnectAgent::Get()->IsConnected());

    Enter();
    ReturnToTitle();
    Enter();
    EXPECT_FALSE(HasDialogs());
    ConnectAgent::Get()->Disconnect();
    EXPECT_EQ(NextDialog(), Disconnected);
    NotePicture("the connection is lost");
}

TOUR(WayIn, EveryTroubleAtTheTitleIsToldAndLeadsBackToIt) {
    const struct {
        const char* trouble;
        int32_t dialogId;
        const char* caption;
        bool isSecondWord = true;  // whether the player then reads that he can't go on
    } cases[] = {
        {"/auth/devices hang-up", 8000007, "タイトルへ"},
        {"/auth/sessions rubbish", 8000007, "タイトルへ"},
        {"/status maintenance", 8000002, "閉じる"},
        {"/status hang-up", 8000004, "閉じる"},
        {"/startup/account/create error 3", Disconnected, "タイトルへ", false},
        {"/login/session_token/create hang-up", 803000000, "タイトルへ", false},
        {"/login/session_token/create silent", Disconnected, "タイトルへ", false},
        {"/login/session_token/create maintenance", 8000003, "タイトルへ", false},
        {"Session.Authentication silent", Disconnected, "タイトルへ", false},
        {"Login.CharacterList silent", 6, "タイトルへ"},
        {"Login.CharacterList error 1", 1, "お問い合わせ"},
        {"Login.CharacterCreate error 1000", 3, "タイトルへ"},
        {"/tutorial/progress/get error 3", 5, "タイトルへ"},
    };
    EnterTitle();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.trouble);
        servers->Tell(c.trouble);
        Fingers::Tap("StartGameButton");
        if (&c == cases) AcceptTerms();
        Answer(c.dialogId, c.caption, c.trouble);
        if (c.isSecondWord) Answer(CannotGoOn, "タイトルへ", &c == cases ? "the way back" : "");
        servers->Forget();
        WaitForScene("Logo");
        EnterTitle();
        EXPECT_FALSE(HasDialogs());
    }
    Enter();
    EXPECT_EQ(CountAccounts(), 1);
}

TOUR(WayIn, ALoginThatFailsOrNeverArrivesIsToldAndTriedAgain) {
    Enter();
    for (const char* trouble : {"Login.CharacterSelect error 7", "Login.CharacterSelect silent"}) {
        SCOPED_TRACE(trouble);
        ReturnToTitle();
        servers->Tell(trouble);
        Fingers::Tap("StartGameButton");
        Answer(20020001, "再接続", trouble);
        servers->Forget();
        WaitForScene("Title");
        WaitForField();
    }
}

TEST_F(WayIn, ALossInTheFieldLeadsBackInByOneButton) {
    // The servers share the clock: what they said on waking would prove the line alive.
    const auto sleep = [&] {
        servers->Tell("game silent");
        Step(0.1);
        Clock::PassRealTime(3600);
    };
    const std::function<void()> losses[] = {[&] { servers->Tell("game silent"); }, sleep,
                                            [&] { servers.reset(); }};
    Enter();
    const int64_t id = AccountAgent::CurrentCharacterId();
    for (const auto& lose : losses) {
        WaitForChat();
        lose();
        Answer(Disconnected, "再接続");
        if (servers) servers->Forget();
        WaitForScene("Title");
        WaitForField();
        EXPECT_EQ(AccountAgent::CurrentCharacterId(), id);
        EXPECT_FALSE(HasDialogs());
    }
    WaitForChat();
}

TEST_F(WayIn, AnAccountThatMovesInMidPlayCanBeTakenBackOrLeftForANewOne) {
    using namespace QuelorLink;
    constexpr int32_t isElsewhere = 8000013, isRestored = 190060000;
    Enter();
    const int64_t id = AccountAgent::CurrentCharacterId();
    const auto await = [&](const auto& operation) {
        StepUntil([&] { return operation.Done(); });
        return operation.Result();
    };
    const auto other =
        std::make_shared<LinkAuth>(LinkContext{.API = std::make_shared<LinkWebAPI>(*LinkSystem::Config()),
                                               .AuthBridge = std::make_shared<LinkAuthBridge>(),
                                               .EnvBridge = std::make_shared<LinkEnvironmentBridge>()});
    const auto move = [&] {
        const std::string session = ConnectAgent::Get()->SessionToken();
        await(other->RestoreLinkAccountWithToken(await(LinkAuth::Get().CreateLinkExportToken()).Value));
        EXPECT_TRUE(await(other->LoginToLinkServer()).Result.IsSuccess());
        EXPECT_FALSE(servers->Accounts.OfSession(session));
        Answer(Disconnected, "再接続");
    };

    move();
    const std::string passcode = await(other->CreateEmailBackup("hana@example.com")).Value;
    Answer(isElsewhere, "引き継ぐ", "the account has moved");
    Fingers::Tap("EmailInputField");
    Fingers::Type("hana@example.com");
    Fingers::Tap("PassCodeInputField");
    Fingers::Type(passcode);
    NotePicture("to get it back");
    Fingers::Tap("RestoreButton");
    // At once: there is no account here that could be lost.
    Answer(isRestored, "OK");
    WaitForScene("Logo");
    Enter();
    EXPECT_EQ(AccountAgent::CurrentCharacterId(), id);

    move();
    ASSERT_EQ(NextDialog(), isElsewhere);
    Fingers::Tap("DismissButton");
    WaitForScene("Logo");
    TapTheTitle();
    Answer(isElsewhere, "新しく始める");
    Answer(8000012, "新しく始める");
    WaitForField();
    EXPECT_FALSE(HasDialogs());
    EXPECT_EQ(CountAccounts(), 2);
}

TOUR(WayIn, ContentThatCannotBeHadIsTriedAgainLessAndLessOften) {
    ForgetDownloads();
    const LogLines log;
    servers->Tell("/content/ hang-up");
    StartGame();
    Pass(20);
    size_t reboots = 0;
    for (size_t at = 0; (at = log.Text().find("Change scene : Reboot", at)) != std::string::npos; ++at)
        ++reboots;
    EXPECT_TRUE(reboots >= 2 && reboots <= 5) << reboots;
    Fingers::WaitUntil(
        [] {
            return Fingers::Shows("もう一度ためしています") &&
                   Tovanel::UI::UIManagerUtility::GetFadeView()->IsAlreadyFadeIn();
        },
        "the word that it tries again", 60);
    NotePicture("trying again", 0);
    servers->Forget();
    EnterTitle();
}

TOUR(WayIn, ContentThatChangesOrMovesIsLoadedAnewOnTheWayToTheTitle) {
    const std::string guide = folder + "/players/guide.json", moved = servers->Url() + "/moved";
    const std::string below = "/moved/AssetBundles2/";
    servers->Http.Handle(below, Server::FilesOf(below, Folders::Content() + "-server"));
    const std::function<void()> changes[] = {
        &Foundation::AssetSystem::ForceCatalogChange,
        [&] { ASSERT_TRUE(Files::WriteAll(guide, R"({"assetbundle_url": ")" + moved + R"("})")); }};
    Enter();
    for (const auto& change : changes) {
        const LogLines log;
        change();
        ReturnToTitle();
        EXPECT_NE(log.Text().find("Change scene : Reboot"), std::string::npos);
        Enter();
        EXPECT_FALSE(HasDialogs());
    }
    EXPECT_TRUE(Foundation::AssetSystem::RemoteLoadPath().starts_with(moved));
}

TEST_F(WayIn, ADamagedTokenFallsBackOnItsCopy) {
    Enter();
    const int64_t id = AccountAgent::CurrentCharacterId();
    const std::string token = QuelorLink::LinkAuth::Get().GetLinkDeviceToken();
    const std::string file = Folders::Data() + "/link/device-token.json";
    RestartGame();
    ASSERT_TRUE(Files::WriteAll(file, "{}"));
    Enter();
    EXPECT_EQ(AccountAgent::CurrentCharacterId(), id);
    ASSERT_TRUE(Files::WriteAll(file + ".copy", "{}"));
    EXPECT_EQ(QuelorLink::LinkAuth::Get().GetLinkDeviceToken(), token);
}

TOUR(WayIn, WhoseAccountIsLostHearsWhyAndBeginsAnewOnlyAfterAQuestion) {
    constexpr int32_t LostAccount = 8000011, BeginAnew = 8000012;
    int accounts = 1;
    Enter();
    for (const std::string& file :
         {folder + "/players/accounts/1.json", Folders::Data() + "/link/device-token.json"}) {
        SCOPED_TRACE(file);
        RestartGame();
        ForgetDownloads();
        WatchDialogs();
        for (const char* copy : {"", ".copy"}) ASSERT_TRUE(Files::WriteAll(file + copy, "{}"));
        RestartServers();
        EnterTitle();
        Fingers::Tap("StartGameButton");
        ASSERT_EQ(NextDialog(), LostAccount);
        Fingers::WaitFor("新しく始める");
        NotePicture("the account is lost");
        Fingers::Tap("引き継ぐ");
        Fingers::WaitFor("PassCodeInputField");
        Fingers::Tap("Close");
        Answer(LostAccount, "新しく始める");
        Answer(BeginAnew, "キャンセル", "begin anew?");
        EXPECT_EQ(CountAccounts(), accounts);
        Answer(LostAccount, "新しく始める");
        Answer(BeginAnew, "新しく始める");
        // Who is new need not fetch the patch first, as the former player would.
        WaitForField();
        EXPECT_EQ(CountAccounts(), ++accounts);
    }
}

TEST_F(WayIn, AnAccountThatCannotBeReadJustNowIsNotCalledLost) {
    Enter();
    const int64_t id = AccountAgent::CurrentCharacterId();
    for (const std::string& file :
         {folder + "/players/accounts/1.json", Folders::Data() + "/link/device-token.json"}) {
        SCOPED_TRACE(file);
        RestartGame();
        WatchDialogs();
        {
            const UnreadableFile unreadable(file);
            RestartServers();
            TapTheTitle();
            Answer(8000007, "タイトルへ");
        }
        Answer(CannotGoOn, "タイトルへ");
        Enter();
        EXPECT_EQ(AccountAgent::CurrentCharacterId(), id);
    }
}

TEST_F(WayIn, TheBackKeyAtTheTitleAsksBeforeItEndsTheGame) {
    EnterTitle();
    Fingers::Back();
    Answer(Quit, "キャンセル");
    Fingers::Wait(0.5);
    EXPECT_FALSE(Loop::IsQuitting());
    Fingers::Back();
    Answer(Quit, "終了する");
    StepUntil(&Loop::IsQuitting);
}

TEST_F(WayIn, TheClockStaysInStepAndTheChatComesBackByItself) {
    Enter();
    WaitForChat();
    servers->Tell("chat refuse");
    ChatServer::Instance().ReleaseClient();
    Pass(100, 0.25);
    EXPECT_FALSE(ChatConnectAgent::Get()->IsConnected());
    EXPECT_NEAR(double(GameTime::Get(false)->Now()), double(Clock::UtcMilliseconds()), 600);
    servers->Forget();
    WaitForChat();
    EXPECT_FALSE(HasDialogs());
}
