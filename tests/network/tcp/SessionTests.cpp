/*
 * Runs the app's scenes against test servers and checks the life of the game and chat sessions. A
 * test enters the game, changes how the servers behave by telling them a phrase, lets time pass,
 * and then looks at the connect agents, the dialogs and the log. Most of the cases concern things
 * that arrive at a bad moment: an answer after its session has ended, an error inside a callback,
 * or silence during a connection run.
 */
#include "app/session/AccountAgent.h"
#include "app/session/SceneDirector.h"
#include "network/SystemEvents.h"
#include "network/http/AccountEndpoints.h"
#include "network/http/DestinationPointInformation.h"
#include "network/http/WebApi.h"
#include "network/tcp/ChatConnectAgent.h"
#include "network/tcp/ConnectAgent.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "network/tcp/TovanelNetworkService.h"
#include "tests/app/scenes/SceneTest.h"
#include "tests/data/LogLines.h"

using namespace Network;
using namespace Platform;

namespace {

class Session : public SceneTest {
  protected:
    // The counter is captured by reference and must outlive the request. Disposing the returned
    // handle withdraws the callback, while simply dropping the handle leaves it in force.
    ResponseCallbackDisposable AskTheTime(int& answers) {
        return GameServer::Instance().SystemProtocol().SendGetServerTimeRequest([&](auto...) { ++answers; });
    }
};

TEST_F(Session, KnowsWhoIsCallingUntilTheServerFallsSilent) {
    Enter();
    const auto& guide = DestinationPointInformation::Get();
    EXPECT_FALSE(guide.IsCloseService() || guide.IsRefunding() || guide.RemoteAssetBundleVersion().empty());
    EXPECT_THAT(guide.ContactUrl(), testing::Not(testing::HasSubstr("user_id=none")));
    const WebApi& api = WebApi::Get();
    EXPECT_EQ(api.SivvoId, std::to_string(App::AccountAgent::CurrentCharacterId()));
    EXPECT_EQ(api.SivvoSessionId, ConnectAgent::Get()->SessionToken());

    int kept = 0, withdrawn = 0;
    AskTheTime(withdrawn).Dispose();
    AskTheTime(kept);
    Pass(1);
    EXPECT_EQ(kept, 1);
    EXPECT_EQ(withdrawn, 0);

    // The step is static and outlasts this test, so it is set back to 0 below. The short pass
    // before the request lets the new step take effect.
    TovanelNetworkService::UpdateTimeStep = 2;
    Pass(0.2);
    AskTheTime(kept);
    Pass(1);
    EXPECT_EQ(kept, 1) << "the pump pauses";
    TovanelNetworkService::UpdateTimeStep = 0;
    StepUntil([&] { return kept == 2; });

    servers->Tell("game silent");
    NextDialog();
    // Joining the two texts checks at once that both were cleared along with the session.
    EXPECT_EQ(api.SivvoId + api.SivvoSessionId, "");
}

TEST_F(Session, AMessageThatNobodyKnowsEndsTheLinkFromInsideItsReading) {
    Enter();
    auto& family = GameServer::Instance().SystemProtocol();
    GameServer::Instance().SystemProtocol().SendGetServerTimeRequest([&](auto...) {
        // An unknown message is fed to the family while it is still delivering the time's answer,
        // so the exception passes through the callback and the link is ended from within its own
        // reading.
        ixengine::network::channel::TransactionData unknown(family.Id, Encode(1234, nullptr));
        family.ReceiveSendDataMessage(unknown);
    });
    EXPECT_EQ(NextDialog(), 900000000);
    Pass(1);
    EXPECT_FALSE(ConnectAgent::Get()->IsConnected());
}

TEST_F(Session, ATokenThatComesLateBringsNoEndedSessionBack) {
    Enter();
    ChatConnectAgent& chat = Need(ChatConnectAgent::Get());
    chat.EndSession();
    Pass(2);
    // The token is held back for 2, and the session ends after 1. The pass of 4 therefore covers
    // the token's arrival, which must not open a connection.
    servers->Tell("/chat/login/session_token/create late 2");
    chat.StartConnect({});
    Pass(1);
    chat.EndSession();
    Pass(4);
    EXPECT_FALSE(chat.IsConnected());
    servers->Forget();

    // Leaving for the title ends the game's link on purpose, so its disconnect message is
    // suppressed this once.
    App::SceneDirector::Get()->IgnoreDisconnectMessageOneTime();
    App::SceneDirector::Get()->MoveToTitleScene();
    EnterTitle();
    servers->Tell("/login/session_token/create late 3");
    Fingers::Tap("StartGameButton");
    StepUntil([] { return ConnectAgent::Get()->IsConnecting(); });
    // The run is abandoned well before the token held back for 3 can come, and the way to the next
    // scene must still be free.
    Pass(0.5);
    App::SceneDirector::Get()->MoveToErrorSceneDirect();
    WaitForScene("Logo");
}

TEST_F(Session, TheChatTellsHowARunBetweenTwoFramesEndsAndWhatFailsOnItsLink) {
    Enter();
    ChatConnectAgent& chat = Need(ChatConnectAgent::Get());
    chat.EndSession();
    Pass(2);
    // Empty means that the callback has not run, which is not the same as a failed connection.
    std::optional<bool> result;
    chat.StartConnect([&](bool isConnected) { result = isConnected; });
    StepUntil([&] { return result.has_value(); });
    EXPECT_EQ(result, true);

    const LogLines log;
    // An exception from a listener must end up in the log under the name of its link and not
    // escape into the loop.
    ChatServer::Instance().ChatSessionProtocol().SendAuthenticationRequest(
        "", [](auto...) { throw InvalidOperation("a broken listener"); });
    Pass(1);
    EXPECT_THAT(log.Text(), testing::HasSubstr("chat server: InvalidOperation: a broken listener"));

    chat.EndSession();
    Pass(2);
    result.reset();
    // With the server silent the run stays open, so there is something to interrupt. The event
    // must stop it at once, as no step lies between raising it and the check.
    servers->Tell("chat silent");
    chat.StartConnect([&](bool isConnected) { result = isConnected; });
    Pass(1);
    EXPECT_TRUE(chat.IsConnectingWork());
    App::SystemEvents::Get().OnDisconnected.Raise();
    EXPECT_FALSE(chat.IsConnectingWork() || result.has_value())
        << "the game's silence stops a run, unanswered";

    servers->Forget();
    chat.EndSession();
    Pass(2);
    // The token call succeeds but names a host that can't be reached. This failure, unlike the
    // interrupted run above, is reported to the caller as false.
    servers->Api.AnswerAnybody<ChatLoginSessionTokenCreate>([](const auto&, auto& answer) {
        answer.ChatServer = Server::Present(Types::SocketAddress{"nowhere", 1});
    });
    chat.StartConnect([&](bool isConnected) { result = isConnected; });
    StepUntil([&] { return result.has_value(); });
    EXPECT_EQ(result, false);
    EXPECT_THAT(log.Text(), testing::HasSubstr("The answer has no usable address。接続に失敗しました。"));
}

}
