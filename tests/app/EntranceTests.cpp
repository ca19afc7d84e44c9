#include <algorithm>
#include <filesystem>

#include "app/Entrance.h"
#include "network/GameTime.h"
#include "network/SystemEvents.h"
#include "network/tcp/ChatConnectAgent.h"
#include "network/tcp/ConnectAgent.h"
#include "network/tcp/ServerConnection.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "tests/TestGame.h"

using namespace App;
using namespace Network;
using namespace Platform;

class EntranceTest : public TestGame {
  protected:
    // Goes on until the player is told that something went wrong.
    void WaitForProblem(double seconds = 60) {
        StepUntil([] { return Entrance::Get(false)->HasFailed(); }, seconds);
    }
    int CountAccounts() const {
        const std::filesystem::recursive_directory_iterator files(folder + "/players");
        return int(std::count_if(begin(files), end(files),
                                 [](const auto& f) { return f.path().extension() == ".json"; }));
    }
    void TryAgain() {
        Entrance::Get(false)->TryAgain();
        StepUntil([] { return Entrance::Get(false)->IsInside(); }, 30);
    }
};

TEST_F(EntranceTest, ASecondStartFindsTheFirstOnesCharacter) {
    std::string log;
    Log::AddSink([&](Log::Level, std::string_view text, std::string_view) { log += text; });
    Enter();
    const int64_t id = Entrance::Get(false)->CharacterId();
    const std::string token = ConnectAgent::Get()->SessionToken(),
                      link = ConnectAgent::Get()->LinkSessionToken();
    EXPECT_EQ(log.find(token), std::string::npos);
    EXPECT_EQ(log.find(link), std::string::npos);
    StepUntil([] { return ChatConnectAgent::Get()->IsConnected(); });

    RestartServers();
    RestartGame();
    Enter();
    EXPECT_EQ(Entrance::Get(false)->CharacterId(), id);
    EXPECT_EQ(CountAccounts(), 1);
}

TEST_F(EntranceTest, TheClockStaysInStepWithTheServers) {
    Enter();
    StepUntil([] { return GameTime::Get(false)->IsReady(); });
    Pass(600);
    EXPECT_NEAR(double(GameTime::Get(false)->Now()), double(Clock::UtcMilliseconds()), 200);
    EXPECT_TRUE(GameServer::Instance().IsConnect());
}

// What can go wrong on the way in: the player is told, and trying again leads in once it is over.
TEST_F(EntranceTest, EveryTroubleEndsInAMessageAndAWayOn) {
    const struct {
        const char* trouble;
        const char* told;
    } cases[] = {
        {"/startup/account/create error 3", "ゲームサーバーに接続できませんでした。"},
        {"/guide/ hang-up", "サーバーに接続できませんでした。"},
        {"/guide/ rubbish", "サーバーに接続できませんでした。"},
        {"/status maintenance", "ただいまメンテナンス中です。しばらくお待ちください。"},
        {"/login/session_token/create error 1001", "ゲームサーバーに接続できませんでした。"},
        {"/login/session_token/create maintenance", "ゲームサーバーに接続できませんでした。"},
        {"Session.Authentication silent", "ゲームサーバーに接続できませんでした。"},
        {"Session.Authentication hang-up", "ゲームサーバーに接続できませんでした。"},
        {"Login.CharacterList silent", "キャラクターの一覧が届きませんでした。"},
        {"Login.CharacterSelect hang-up", "キャラクターを選べませんでした。"},
    };
    Entrance& entrance = BeginEntering();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.trouble);
        servers->Tell(c.trouble);
        entrance.TryAgain();
        Step();
        WaitForProblem();
        EXPECT_TRUE(entrance.Message().starts_with(c.told)) << entrance.Message();
        servers->Forget();
        TryAgain();
        ConnectAgent::Get()->Disconnect();
        WaitForProblem();
    }
    EXPECT_EQ(CountAccounts(), 1);
}

TEST_F(EntranceTest, AFaultOfItsOwnIsToldTooAndLeavesAWayOn) {
    Subscription broken =
        SystemEvents::Get().OnLoggedIn.Add([](int64_t) { throw InvalidOperation("on purpose"); });
    BeginEntering();
    WaitForProblem();
    EXPECT_FALSE(Entrance::Get(false)->IsInside());
    broken.End();
    TryAgain();
}

TEST_F(EntranceTest, ContentGoesOnByItselfAfterALostLine) {
    servers->Tell("/content/ hang-up");
    Entrance& entrance = BeginEntering();
    StepUntil([&] { return entrance.Message().starts_with("通信が途切れました"); });
    servers->Forget();
    StepUntil([&] { return entrance.IsInside(); });
    EXPECT_FALSE(entrance.HasFailed());
}

TEST_F(EntranceTest, ALinkThatFallsSilentInPlayIsToldOnceAndLeadsBackIn) {
    Enter();
    servers->Tell("game silent");
    WaitForProblem();
    servers->Forget();
    TryAgain();
}

TEST_F(EntranceTest, TheChatComesBackByItselfAfterAMinuteWithoutItsServer) {
    Enter();
    StepUntil([] { return ChatConnectAgent::Get()->IsConnected(); });
    servers->Tell("chat refuse");
    ChatServer::Instance().ReleaseClient();
    Pass(60);
    EXPECT_FALSE(ChatConnectAgent::Get()->IsConnected());
    EXPECT_TRUE(Entrance::Get(false)->IsInside());
    servers->Forget();
    StepUntil([] { return ChatConnectAgent::Get()->IsConnected(); }, 60);
}

TEST_F(EntranceTest, AMachineThatSleptForAnHourConnectsAnew) {
    Enter();
    Clock::PassRealTime(3600);
    WaitForProblem();
    TryAgain();
}
