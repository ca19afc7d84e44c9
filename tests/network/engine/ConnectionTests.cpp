/*
 * Tests the network client against a GamePeer in the same thread. NetworkConnection holds both
 * ends: StartConnect sets up the service and notes each event in news, Connect goes on until the
 * connection stands, and StepUntil moves time forward until something holds. Talk is the contract
 * on the game's side, whose texts end up in heard. Time is the loop's own, so a test can wait
 * through a minute and a half of silence quickly. What tests compare in the end is mostly the
 * order of news and heard.
 */
#include <gmock/gmock.h>
#include <string>
#include <vector>

#include "network/engine/Connection.h"
#include "network/engine/NetworkService.h"
#include "network/engine/Scheduler.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/frame/Loop.h"
#include "server/GamePeer.h"

using namespace ixengine::network;
using namespace ixengine::network::connection;
using channel::TransactionData;
using ixengine::foundation::CircularBuffer;
using ixengine::foundation::Engine;
using Server::GamePeer;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr int32_t Service = Engine::TASK_ID_NETWORK_SERVICE;

// The four extra bytes are for the count that Push writes before a text. Talk pops the same
// layout.
CircularBuffer Text(std::string_view text) {
    CircularBuffer payload(static_cast<int32_t>(4 + text.size()));
    payload.Push(text);
    return payload;
}

// Sends texts and keeps those that come.
struct Talk : Contract {
    explicit Talk(uint32_t id = 7) : Contract(id) {}
    void Say(std::string_view text) { Send(Text(text)); }
    void ReceiveSendDataMessage(TransactionData& data) override {
        std::string text;
        // Throws when the payload is too short. Nothing is caught here, so the error reaches the
        // connection, which reports it through onException.
        data.Payload.Pop(text);
        heard.push_back(text);
        if (onHeard) onHeard();
    }
    std::vector<std::string> heard;
    std::function<void()> onHeard;
};

// The game and a server in one thread, on the loop's time.
struct NetworkConnection : testing::Test {
    GamePeer server;
    std::shared_ptr<Client> client;
    Talk talk;
    std::vector<std::string> news;

    // The body runs before the members are destroyed, so the service ends while talk, news and the
    // server, which it may still refer to, are alive.
    ~NetworkConnection() override { Engine::GetScheduler().Dispose(); }

    void Step() {
        // The loop moves time by a sixtieth of a second, and then the scheduler runs the game's
        // tasks. A test that wants the game to stand still leaves the second part out.
        Platform::Loop::Step(1.0 / 60);
        Engine::GetScheduler().Update(0);
    }
    bool StepUntil(const std::function<bool()>& condition, double seconds = 2) {
        // The seconds are counted in steps, 120 for the usual two. A condition that never holds
        // turns this into plain waiting.
        for (int step = 0; step < seconds * 60; ++step) {
            if (condition()) return true;
            Step();
        }
        return condition();
    }
    void StartConnect() {
        const auto service = std::make_shared<NetworkService>();
        ASSERT_TRUE(Engine::GetScheduler().Add(Service, service, 10));
        client = service->Connect(server.EndPoint());
        client->AddContract("Talk", talk);
        const auto note = [&](const char* what) {
            // The inner lambda copies what and this, since it is called long after note is gone.
            return [this, what](Connection&) { news.push_back(what); };
        };
        client->EventListener = {note("open"),         note("terminated"),    note("not connected"),
                                 note("not received"), note("socket broken"), note("closed")};
        client->onException
            .Add([this](const std::exception_ptr& error) { news.push_back(Platform::Describe(error)); })
            .Forever();
    }
    void Connect() {
        StartConnect();
        ASSERT_TRUE(StepUntil([&] { return client->IsEstablished(); }));
        // One more step before the list is cleared, so that a test sees only the news that follows
        // the opening.
        Step();
        news.clear();
    }
    GamePeer::Client& Peer() { return *server.Clients().at(0); }
};

}

// The texts differ in size on purpose of the path they take: a short one, one of 100,000 bytes and
// an empty one. The extra answers go to contract 99, which the client does not have, and they must
// leave no news.
TEST_F(NetworkConnection, CarriesMessagesBothWaysInTheirOrder) {
    server.OnMessage = [](GamePeer::Client& from, TransactionData& message) {
        from.Send(message.ContractId, message.Payload.Clone());
        from.Send(99, Text("for nobody"));
    };
    Connect();
    const std::string longText(100'000, 'x');
    talk.Say("竜");
    talk.Say(longText);
    talk.Say("");
    EXPECT_TRUE(StepUntil([&] { return talk.heard.size() == 3; }));
    EXPECT_THAT(talk.heard, ElementsAre("竜", longText, ""));
    EXPECT_THAT(news, ElementsAre());
}

TEST_F(NetworkConnection, ReportsWhatAContractThrowsAndBringsTheNextMessage) {
    Connect();
    // An empty payload brings no report. The next one claims 5 bytes and holds none, which gives
    // the single report expected below. Neither stops the text behind them.
    Peer().Send(7, CircularBuffer(0));
    CircularBuffer cut(4);
    cut.Push(int32_t{5});
    Peer().Send(7, std::move(cut));
    Peer().Send(7, Text("next"));
    EXPECT_TRUE(StepUntil([&] { return !talk.heard.empty(); }));
    EXPECT_THAT(news, ElementsAre("BufferUsedSizeTooShortException: "));
    EXPECT_TRUE(client->IsEstablished());
}

TEST_F(NetworkConnection, DropsWhatComesForAContractThatIsGone) {
    Connect();
    auto brief = std::make_unique<Talk>(8);
    client->AddContract("Brief", *brief);
    EXPECT_EQ(client->FindContract<Talk>("Brief"), brief.get());
    EXPECT_EQ(client->FindContract<Talk>("System"), nullptr);
    // The contract is destroyed without being taken off the client by hand. The text to contract 7
    // comes after the one to 8, so once it is heard, the late one has been dealt with.
    brief.reset();
    Peer().Send(8, Text("too late"));
    Peer().Send(7, Text("next"));
    EXPECT_TRUE(StepUntil([&] { return !talk.heard.empty(); }));
    EXPECT_EQ(client->FindContract("Brief"), nullptr);
}

TEST_F(NetworkConnection, AnAnswerReachesItsAskerOnceAndNobodyElse) {
    Connect();
    Network::Families::SystemProtocol<Network::ClientSide> system;
    client->AddContract("SystemProtocolContract", system);
    std::vector<uint64_t> times;
    const auto ask = [&] {
        return system.SendGetServerTimeRequest([&](uint64_t time) { times.push_back(time); });
    };
    ask();
    ask();
    // The third request is given up at once, so its answer must go unheard.
    ask().Dispose();
    ask();
    const auto answer = [&](const char* function, int64_t id, uint64_t time) {
        Peer().Send(system.Id, Network::Encode(Network::FunctionId(function, "_Response"), &id, time));
    };
    // The requests have the numbers 1 to 4. Nobody asked -1, the second answer to 2 is too many,
    // and 3 was given up. The answer to 4 names another function, which is reported and uses the
    // request up, so the right one behind it comes too late. That leaves the times 2 and 7, and
    // shows that answers need not keep the order of the requests.
    answer("GetServerTime", -1, 1);
    answer("GetServerTime", 2, 2);
    answer("GetServerTime", 2, 3);
    answer("GetServerTime", 3, 4);
    answer("WordCheck", 4, 5);
    answer("GetServerTime", 4, 6);
    answer("GetServerTime", 1, 7);
    EXPECT_TRUE(StepUntil([&] { return times.size() == 2; }));
    EXPECT_THAT(times, ElementsAre(2, 7));
    EXPECT_THAT(news, ElementsAre(HasSubstr("request 4 of System with another function's answer")));
}

TEST_F(NetworkConnection, TheServersRequestMayBeAnsweredLater) {
    std::vector<std::string> answers;
    server.OnMessage = [&](GamePeer::Client&, TransactionData& message) {
        const auto [function, id, result, token] =
            Network::Decode<uint32_t, int64_t, int32_t, std::string>(message.Payload);
        answers.push_back(Platform::Format("{0} {1} {2} {3}", function, id, result, token));
        EXPECT_EQ(message.Payload.GetUsedSize(), 5) << "an empty list and no character";
    };
    Connect();
    auto session = std::make_unique<Network::Families::SessionProtocol<Network::ClientSide>>();
    client->AddContract("Session", *session);
    const auto ask = [&](int64_t id) {
        Peer().Send(session->Id, Network::Encode(Network::FunctionId("SampleToClient", "_Request"), &id,
                                                 std::string("token"), false));
        StepUntil([] { return false; }, 0.2);
    };
    // No handler is set yet, so request 4 stays without an answer.
    ask(4);
    std::function<void()> answer;
    // The handler keeps respond and returns. The answer is sent when the test calls it, after ask
    // has already stepped the loop for a while.
    session->OnSampleToClientRequest.Handler = [&](int64_t id, const std::string& token, const auto&,
                                                   auto respond) {
        answer = [=] { respond(id, Types::AuthenticationResultCode::Failure, token, {}, std::nullopt); };
    };
    ask(5);
    EXPECT_THAT(answers, ElementsAre());
    answer();
    session.reset();
    // The session is gone by now, and answering again must neither send anything nor report an
    // error. The list below still has one entry.
    answer();
    StepUntil([] { return false; }, 0.2);
    EXPECT_THAT(answers, ElementsAre("3919239028 5 1 token"));
    EXPECT_THAT(news, ElementsAre());
}

TEST_F(NetworkConnection, StaysAliveByPings) {
    Connect();
    // 90 seconds are more than twice the silence that ends a connection in the next test, so
    // something must have been exchanged in between.
    StepUntil([] { return false; }, 90);
    EXPECT_TRUE(client->IsEstablished());
    EXPECT_GT(client->RTT.SmoothedValue(), 0);
    EXPECT_LT(client->RTT.SmoothedValue(), 50);
}

TEST_F(NetworkConnection, EndsWhenTheServerFallsSilent) {
    Connect();
    Peer().IsSilent = true;
    // Nothing happens for 39 seconds, and the end comes within the two that StepUntil adds, so the
    // limit lies between 39 and 41 seconds.
    StepUntil([] { return false; }, 39);
    EXPECT_TRUE(client->IsEstablished());
    EXPECT_FALSE(client->IsTimeoutCommunication());
    EXPECT_TRUE(StepUntil([&] { return !news.empty(); }));
    EXPECT_THAT(news, ElementsAre("terminated"));
    EXPECT_FALSE(client->IsEstablished());
    EXPECT_TRUE(client->IsTimeoutCommunication());
}

TEST_F(NetworkConnection, EndsInEachWayWithItsNews) {
    struct {
        const char* how;
        std::function<void()> end;
        std::vector<std::string> news;
    } const ends[] = {
        {"the server hangs up", [&] { Peer().HangUp(); }, {"not received", "terminated"}},
        {"the server ends it", [&] { Peer().Terminate(); }, {"terminated"}},
        {"the game drops it", [&] { client->Close(); }, {"closed"}},
        {"the game ends it",
         [&] {
             client->Terminate();
             client->Terminate();
         },
         {"terminated"}},
        {"the service is removed", [&] { Engine::GetScheduler().Remove(Service); }, {}},
        {"all is ended", [&] { Engine::GetScheduler().WaitUntilAllTaskFinished(); }, {}},
    };
    bool saidGoodbye = false;
    // Set when the server loses its client, so each round finds out whether the game said goodbye
    // first.
    server.OnGone = [&](GamePeer::Client& gone) { saidGoodbye = gone.HasSaidGoodbye; };
    for (const auto& [how, end, expected] : ends) {
        SCOPED_TRACE(how);
        Connect();
        Peer().Send(7, Text("the last words"));
        // Gets the server's words on their way before the end comes.
        server.Pass();
        end();
        EXPECT_TRUE(StepUntil([&] { return server.Clients().empty() && news.size() == expected.size(); }));
        // Where no news is expected the wait above does not depend on it, so a little more time is
        // given for surplus news to show up.
        StepUntil([] { return false; }, 0.1);
        EXPECT_EQ(news, expected);
        EXPECT_FALSE(client->IsEstablished());
        EXPECT_FALSE(client->IsTimeoutCommunication());
        // The bindings refer into the array, so the address of end tells which row this is. From
        // the fourth row on, the game ends the connection in good order and says goodbye. In the
        // first three it does not.
        EXPECT_EQ(saidGoodbye, &end >= &ends[3].end);
        talk.Say("into the void");
        Engine::GetScheduler().Remove(Service);
    }
    // Six rounds give two texts: only when the server ends the connection are its last words still
    // heard.
    EXPECT_EQ(talk.heard, std::vector<std::string>(2, "the last words")) << "who ends it hears no more";
}

TEST_F(NetworkConnection, GivesUpWhenItCannotConnect) {
    // The server accepts the connection but stays silent, so the handshake gets no answer.
    server.OnConnected = [](GamePeer::Client& accepted) { accepted.IsSilent = true; };
    StartConnect();
    StepUntil([] { return false; }, 9.9);
    EXPECT_THAT(news, ElementsAre()) << "the handshake may take ten seconds";
    EXPECT_TRUE(StepUntil([&] { return news.size() == 2; }));
    EXPECT_THAT(news, ElementsAre("not connected", "terminated"));

    Engine::GetScheduler().Remove(Service);
    news.clear();
    const auto service = std::make_shared<NetworkService>();
    Engine::GetScheduler().Add(Service, service, 10);
    // This attempt is expected to be refused, because nothing should listen on port 1 of the local
    // machine. It ends through another event than the silent server does.
    client = service->Connect({"127.0.0.1", 1});
    client->EventListener.OnExceptionConnecting = [&](Connection&) { news.push_back("refused"); };
    EXPECT_TRUE(StepUntil([&] { return !news.empty(); }));
}

TEST_F(NetworkConnection, BringsNothingMoreOnceAMessageHasRemovedTheService) {
    Connect();
    talk.onHeard = [&] {
        // Removes the service from inside its own delivery of a message. It is gone for Search at
        // once, and the second text must not come through although it was sent.
        Engine::GetScheduler().Remove(Service);
        EXPECT_EQ(Engine::GetScheduler().Search(Service), nullptr);
    };
    Peer().Send(7, Text("first"));
    Peer().Send(7, Text("second"));
    EXPECT_TRUE(StepUntil([&] { return server.Clients().empty(); }));
    EXPECT_THAT(talk.heard, ElementsAre("first"));
}

TEST_F(NetworkConnection, WaitsForFramesThatComeByteByByte) {
    Connect();
    Peer().IsSlow = true;
    Peer().Send(7, Text("slow"));
    EXPECT_TRUE(StepUntil([&] { return !talk.heard.empty(); }));
    EXPECT_THAT(talk.heard, ElementsAre("slow"));
}

TEST_F(NetworkConnection, EndsWithAnErrorThatSaysWhatCouldNotBeRead) {
    // Behind the first byte stand the frame's number in four bytes and its length in groups of
    // seven bits. FF FF FF 7F is four full groups, 2^28 - 1 or 268435455. Five times FF fills 32
    // bits and is read as 4294967295, not as a negative length.
    const std::pair<std::vector<uint8_t>, const char*> rubbish[] = {
        {{1, 1, 0, 0, 0, 0}, "Frame 1 came after frame 2"},
        {{1, 9, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0x7F}, "Frame 9 claims 268435455 bytes"},
        {{1, 9, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF}, "Frame 9 claims 4294967295 bytes"},
    };
    for (const auto& [bytes, error] : rubbish) {
        SCOPED_TRACE(error);
        Connect();
        Peer().Send(7, Text("before"));
        Peer().SendRaw(bytes);
        EXPECT_TRUE(StepUntil([&] { return !news.empty() && news.back() == "terminated"; }));
        // The error comes first and the end after it. What arrived before the bad frame is still
        // delivered.
        EXPECT_THAT(news.front(), HasSubstr(error));
        EXPECT_THAT(talk.heard, ElementsAre("before"));
        talk.heard.clear();
        Engine::GetScheduler().Remove(Service);
    }
}

TEST_F(NetworkConnection, ReportsAFrameOfNoUseAndGoesOnBehindIt) {
    // Here the frames themselves are whole, so the reader knows where the next one begins. Behind
    // the length stands a flag for compression, then contract and size in four bytes each. In the
    // second row the length 10 is 1 + 4 + 4 + 1, and the size claims 2 bytes where one is left.
    const std::pair<std::vector<uint8_t>, const char*> rubbish[] = {
        {{1, 9, 0, 0, 0, 6, 1, 0xFF, 0xFF, 0xFF, 0xFF, 0x0F}, "A compressed block of 5 bytes is damaged"},
        {{1, 9, 0, 0, 0, 10, 0, 7, 0, 0, 0, 2, 0, 0, 0, 5}, "contract 7 claims 2 bytes, 1 are there"},
        {{1, 9, 0, 0, 0, 10, 0, 7, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 5}, "contract 7 claims -1 bytes"},
        {{1, 9, 0, 0, 0, 7, 0, 7, 0, 0, 0, 2, 0}, "BufferUsedSizeTooShortException"},
    };
    for (const auto& [bytes, error] : rubbish) {
        SCOPED_TRACE(error);
        Connect();
        Peer().SendRaw(bytes);
        // A good frame to follow the bad one. Its length 14 is the flag, 4 for the contract, 4 for
        // the size and a payload of 5, which is a count of 1 and the letter.
        Peer().SendRaw(std::vector<uint8_t>{1, 10, 0, 0, 0, 14, 0, 7, 0, 0, 0, 5, 0, 0, 0, 1, 0, 0, 0, '!'});
        EXPECT_TRUE(StepUntil([&] { return !talk.heard.empty(); }));
        EXPECT_THAT(news, ElementsAre(HasSubstr(error)));
        EXPECT_THAT(talk.heard, ElementsAre("!"));
        EXPECT_TRUE(client->IsEstablished());
        talk.heard.clear();
        Engine::GetScheduler().Remove(Service);
        // Peer takes the first client on the server's list, so the old one has to be gone before
        // the next round connects.
        StepUntil([&] { return server.Clients().empty(); });
    }
}

TEST_F(NetworkConnection, StopsReadingWhileTheGameStandsStillAndLosesNothing) {
    Connect();
    // Moves time without updating the scheduler, so the connection can go on while no contract
    // hears anything.
    const auto stand = [](double seconds) { Platform::Loop::Step(seconds); };
    const auto received = [&] { return client->GetTransporter().TotalReceiveSize.load(); };
    const std::string longText(500'000, 'x');
    constexpr size_t count = 30;
    for (size_t i = 0; i < count; ++i) Peer().Send(7, Text(longText));
    for (int i = 0; i < 60; ++i) stand(1);
    const int64_t whileStanding = received();
    EXPECT_TRUE(StepUntil([&] { return talk.heard.size() == count; }, 10));
    // Less than two thirds had been taken in while the game stood still. The rest waited until the
    // game listened again, and all thirty texts arrived.
    EXPECT_LT(whileStanding, received() * 2 / 3);
    EXPECT_THAT(news, ElementsAre()) << "a minute of not listening is no silence";
}

TEST_F(NetworkConnection, EndsWhenTheServerReadsNothingAnyMore) {
    Connect();
    const std::string longText(500'000, 'x');
    // Twenty million characters are queued before the loop takes a single step.
    for (int i = 0; i < 40; ++i) talk.Say(longText);
    EXPECT_TRUE(StepUntil([&] { return news.size() == 2; }));
    EXPECT_THAT(news, ElementsAre(HasSubstr("reads nothing"), "terminated"));
}

TEST_F(NetworkConnection, SendsToItsTargetsThroughStagesOfItsOwn) {
    // Lets nothing out in the clear, and puts what comes in under another contract.
    struct Censor : channel::ICheckpoint {
        bool TransferForward(TransactionData& data) override {
            // False stops a message. Only contract 7 is held to this, so the connection's own
            // messages pass.
            return data.ContractId != 7 || data.Encryption;
        }
        bool TransferBackward(TransactionData& data) override {
            if (data.ContractId == 8) data.ContractId = 7;
            return true;
        }
    };
    struct Factory : channel::DefaultChannelFactory {
        channel::Channel CreateSerializer() const override {
            channel::Channel stages;
            stages.AddCheckPoint(std::make_unique<Censor>());
            return stages;
        }
    };
    server.OnMessage = [](GamePeer::Client& from, TransactionData& message) {
        from.Send(8, message.Payload.Clone());
    };
    Connect();
    const auto second =
        Engine::GetScheduler().Search<NetworkService>(Service)->Connect(server.EndPoint(), 50, Factory());
    Talk other, plain(8);
    second->AddContract("Talk", other);
    client->AddContract("Plain", plain);
    ASSERT_TRUE(StepUntil([&] { return second->IsEstablished(); }));

    // This goes through the stages of second and is stopped there, since Say does not ask for
    // encryption.
    other.Say("in the clear");
    TransactionData both(7, Text("both"));
    both.Encryption = true;
    // 999 is nobody's id and is passed over. The other two connections each send the message
    // through their own stages. The server answers both under contract 8: on client that is plain,
    // while the Censor of second turns it into 7, which is other.
    both.SendTargets = {client->GetId(), 999, second->GetId()};
    second->SendData(both.Clone());
    StepUntil([] { return false; }, 0.5);
    EXPECT_THAT(other.heard, ElementsAre("both"));
    EXPECT_THAT(plain.heard, ElementsAre("both"));
    // 7 bytes of frame, made of the first byte, 4 for the number, 1 for the length and 1 for the
    // flag. Then 8 for contract and size, and 8 for the text with its count.
    EXPECT_EQ(client->GetTransporter().TotalSendSize, 7 + 8 + 8);
    EXPECT_GT(client->GetTransporter().LastSendTime, 0);
}
