/*
 * Runs the servers in a temporary folder and talks to them as a client would, over HTTP through
 * Post and over the game and chat connections through PlayedGame and PlayedChat. Sending does not
 * wait: answers come by callback while StepUntil runs, so each check needs such a wait before it.
 * The last two tests put troubles in the way with Tell and lift them with Forget, so that one
 * trouble does not reach the next question.
 */
#include <gtest/gtest.h>

#include "network/http/DestinationPointInformation.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/frame/Clock.h"
#include "platform/system/Json.h"
#include "platform/system/Web.h"
#include "server/Family.h"
#include "server/Servers.h"
#include "server/belongings/NewCharacter.h"
#include "tests/platform/system/TemporaryFolder.h"
#include "tests/server/PlayedGame.h"

using ixengine::network::channel::TransactionData;
using namespace Platform;

namespace {

class ServersTest : public testing::Test {
  protected:
    // This body runs before the members are destroyed, so the web calls are reset while the
    // servers still exist.
    ~ServersTest() override { Web::ResetForTests(); }

    // Makes a call look synchronous by stepping until its callback has stored the answer. A
    // connection that was hung up also counts as an answer, with status 0.
    WebCall Post(const std::string& path, const std::string& body) {
        WebRequest request;
        request.IsPost = true;
        request.Url = _servers.Url() + path;
        request.Body = body;
        std::optional<WebCall> answer;
        Web::Send(request, [&](const WebCall& call) { answer = call; });
        StepUntil([&] { return answer.has_value(); }, 40);
        return *answer;
    }

    // Asks everything that the game can ask on this connection, with zeros.
    template <class Game>
    void AskEverything(Server::Gate& gate) {
        Game game(gate);
        std::string problems;
        game.Link->onException.Add([&](const auto& error) { problems += Describe(error) + "\n"; }).Forever();
        game.HookOnUnknownMessage([&](const std::string& id) { problems += id + " "; });
        for (const auto& [familyId, family] : gate.Families()) {
            for (const auto& [functionId, question] : family->Questions()) {
                // A hundred zeros take 800 of the 1024 bytes, which leaves room for the function
                // id. Each question needs a new buffer, since the last one was moved away.
                Server::CircularBuffer message(1024);
                message.Push(functionId);
                for (int i = 0; i < 100; ++i) message.Push(int64_t(0));
                game.Link->SendData({familyId, std::move(message)});
            }
        }
        // The condition is never met, so this steps for the whole time and lets the replies come
        // in.
        StepUntil([] { return false; }, 0.5);
        EXPECT_EQ(problems, "");
        EXPECT_TRUE(game.Link->IsEstablished());
    }

    // Must stand before _servers, which takes its paths from it. Members are destroyed in reverse,
    // so the servers are gone before the folder is.
    TemporaryFolder _folder;
    Server::Servers _servers{_folder.Path, _folder.Path + "/content"};
};

}

TEST_F(ServersTest, EveryMessageHasAnAnswerThatTheGameCanRead) {
    AskEverything<PlayedGame>(_servers.Game);
    AskEverything<PlayedChat>(_servers.Chat);
}

TEST_F(ServersTest, WhoCallsAndDoesNotSayWhoHeIsMakesRoomForOthers) {
    std::vector<std::unique_ptr<PlayedGame>> strangers;
    for (int i = 0; i < 120; ++i) strangers.push_back(std::make_unique<PlayedGame>(_servers.Game));
    StepUntil([] { return false; }, 0.5);
    // Of the 120 callers at least 20 have to go, and the last to come must not be among them.
    EXPECT_LE(_servers.Game.Players().size(), 100u);
    EXPECT_TRUE(strangers.back()->Link->IsEstablished());
}

// In the bytes below \x81 opens a map of one pair and \xAC a text of 12 bytes. Literals are split
// after \xAC, \xAA and \xA4 because the next letter would be read as another hex digit. The final
// zero is added as a std::string, since a plain literal would end there.
TEST_F(ServersTest, TheApiSpeaksMessagePackToTheByte) {
    Server::Account& account = _servers.Accounts.AddUnkept();
    Server::AddCharacter(account, _servers.Menus, 7, "リナ", Types::Race::Man, {});
    // {"character_id": 7}, {"header": {"error_code": 0, …}, "body": {"progress": 0}}
    const WebCall answer = Post("/api/tutorial/progress/get",
                                "\x81\xAC"
                                "character_id\x07");
    EXPECT_EQ(answer.Status(), 200);
    EXPECT_TRUE(
        answer.Text().starts_with("\x82\xA6header\x84\xAA"
                                  "error_code" +
                                  std::string(1, '\0')));
    EXPECT_TRUE(
        answer.Text().ends_with("\xA4"
                                "body\x81\xA8progress" +
                                std::string(1, '\0')));
    // MessagePack never uses the byte C1, so this body cannot be read.
    EXPECT_EQ(Post("/api/tutorial/progress/get", "\xC1").Status(), 500);
}

TEST_F(ServersTest, ADeviceIsKnownToTheAccountLinkAndOpensOneAccount) {
    // Cuts out the first text value without parsing: in {"a":"xy"} the search finds 4, begin is 6
    // and the quote at 8 ends it. The token must be the first text in the answer, with no space
    // after the colon.
    const auto value = [](const std::string& json) {
        const size_t begin = json.find(":\"") + 2;
        return json.substr(begin, json.find('"', begin) - begin);
    };
    const std::string device = value(std::string(Post("/auth/devices", "{}").Text()));
    const std::string body = R"({"os_name":"","link_device_token":")" + device + "\"}";
    const std::string first = value(std::string(Post("/auth/sessions", body).Text()));
    const int64_t id = Need(_servers.Accounts.OfLink(first)).Id;
    const std::string second = value(std::string(Post("/auth/sessions", body).Text()));
    // Each session has its own token, yet both lead to the same account.
    EXPECT_NE(first, second);
    ASSERT_TRUE(_servers.Accounts.OfLink(second));
    EXPECT_EQ(_servers.Accounts.OfLink(second)->Id, id);
    EXPECT_EQ(Post("/auth/sessions", R"({"link_device_token":"guess"})").Status(), 401);
}

TEST_F(ServersTest, GivesThePackedContent) {
    ASSERT_TRUE(Files::WriteAll(_folder.Path + "/content/catalog.json", "{}"));
    EXPECT_EQ(Post("/content/local/AssetBundles2/catalog.json", "").Text(), "{}");
}

TEST_F(ServersTest, HasEveryPageThatTheGuideAndTheRowsName) {
    Network::Guide guide;
    ASSERT_TRUE(FromJson(Post("/guide/any", "").Text(), guide));
    std::vector<std::string> urls{
        guide.terms_url,         guide.privacypolicy_url,    guide.banner_url, guide.contact_url + "?id=1",
        guide.official_site_url, guide.official_twitter_url, guide.shikin_url, guide.tokusyo_url};
    for (const auto& row : Server::Rows().HelpTable->items)
        urls.push_back(guide.help_url + "/" + row.UrlPath);
    // Post puts the servers' address in front again, so it is cut off here. Every url must begin
    // with it.
    for (const std::string& url : urls)
        EXPECT_EQ(Post(url.substr(_servers.Url().size()), "").Status(), 200) << url;
}

TEST_F(ServersTest, DoesWrongWhatItIsTold) {
    const std::string path = "/api/gacha/list", body =
                                                    "\x81\xAC"
                                                    "character_id\x07";
    // Sums up an answer as its status, its first byte and "late" if it took over 3 seconds. An
    // empty body leaves nothing after the space, as in "403 ".
    const auto status = [&](const char* trouble) {
        _servers.Tell(trouble);
        const double before = Clock::RealTime();
        const WebCall answer = Post(path, body);
        _servers.Forget();
        return std::to_string(answer.Status()) + " " + std::string(answer.Text().substr(0, 1)) +
               (Clock::RealTime() - before > 3 ? " late" : "");
    };
    EXPECT_EQ(status("# nothing\n/shop silent"), "200 \x82");
    // Both lines fit the path. Had the shorter one won, the status would be 403.
    EXPECT_EQ(status("/gacha refuse\n/gacha/list late 3"), "200 \x82 late") << "the narrowest place decides";
    EXPECT_EQ(status("/gacha/ refuse"), "403 ");
    EXPECT_EQ(status("http hang-up"), "0 ");
    EXPECT_EQ(status("all rubbish"), "200 \xC1");
    EXPECT_THROW(_servers.Tell("all sorts"), ArgumentError);
    EXPECT_THROW(_servers.Tell("game late soon"), ArgumentError);

    // The same from a file, which is followed.
    ASSERT_TRUE(Files::WriteAll(_folder.Path + "/trouble.txt", "http refuse\n"));
    // The servers need a step of the loop to notice the file, and another below to notice that it
    // is gone.
    Loop::Step(0.1);
    EXPECT_EQ(Post(path, body).Status(), 403);
    ASSERT_TRUE(Files::Remove(_folder.Path + "/trouble.txt"));
    Loop::Step(0.1);
    EXPECT_EQ(Post(path, body).Status(), 200);
}

TEST_F(ServersTest, AMessageMeetsTheTroubleToldForIt) {
    // Declared before game, so that it outlives the callbacks that write to it.
    std::string news;
    PlayedGame game(_servers.Game);
    game.Link->onException.Add([&](const auto&) { news += "unreadable "; }).Forever();
    const auto ask = [&](const char* trouble) {
        _servers.Tell(trouble);
        const double asked = Clock::RealTime();
        // The callback copies asked, because it may still be waiting when ask has returned.
        game.SystemProtocol().SendWordCheckRequest(
            "竜", Types::SystemWordCheckCategory::Name, [&, asked](auto result, const auto&) {
                news += NameOf(result) + (Clock::RealTime() - asked > 2 ? " late " : " ");
            });
        // Waits the full 3 seconds, so an answer held back by 2 arrives before the trouble is
        // forgotten.
        StepUntil([] { return false; }, 3);
        _servers.Forget();
    };
    ask("System.WordCheck late 2");
    ask("System.WordCheck error 3");
    ask("System rubbish");
    ask("game silent");
    // The late answer gives "Ok late ", the error "NgWord ", the rubbish "unreadable ", and the
    // silence adds nothing.
    EXPECT_EQ(news, "Ok late NgWord unreadable ");
    EXPECT_TRUE(game.Link->IsEstablished());
    // Has to come last, as it ends the link that the other questions share.
    ask("System.WordCheck hang-up");
    EXPECT_FALSE(game.Link->IsEstablished());
}
