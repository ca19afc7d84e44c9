/*
 * Drives the web API client against an HTTP server inside the test process and checks retries,
 * order of calls, events, headers and how results are classified. A fixture points the client at
 * that server, takes the server's answers from a queue, and gathers in one string what the server,
 * the failure event and the callbacks saw, so one comparison checks both order and number. Answers
 * arrive while a test steps the loop, so a test fills the queue, sends, and then steps until a
 * condition holds. The last two tests need no server: they look at the bytes of a request and at a
 * response built by hand.
 */
#include <deque>
#include <gtest/gtest.h>

#include "foundation/Reset.h"
#include "network/http/AccountEndpoints.h"
#include "network/http/EconomyEndpoints.h"
#include "network/http/PersonalNetworkSetting.h"
#include "network/http/WebApi.h"
#include "platform/frame/Loop.h"
#include "platform/system/Web.h"
#include "server/HttpServer.h"

using namespace Network;
using namespace Platform;

namespace {

// {"header": {"error_code": N}, "body": …}
std::string Envelope(int64_t errorCode, const auto& body) {
    // An unknown key with a nested value comes first and the body comes before the header, so
    // reading any of these answers also shows that the reader goes by key, not by position, and
    // can skip a whole value.
    Types::MessagePackWriter to;
    to.Map(3);
    to.Text("new_in_a_later_version");
    to.Map(1);
    to.Text("a");
    to.List(0);
    to.Text("body");
    Types::Pack(to, body);
    to.Text("header");
    Types::Pack(to, Types::ResponseHeader{.ErrorCode = errorCode});
    return to.Take();
}

// The log grows over the whole test, one word for each request that reaches the server, retries
// included. The path and headers hold only the latest request.
class WebApiTest : public testing::Test {
  protected:
    WebApiTest() {
        // The client is reached through a singleton, so what an earlier test left behind must go
        // before the server and the host are set. The first test relies on this when it expects
        // request number 1.
        Loop::ResetForTests();
        Foundation::ResetForTests();
        _server.Handle("/", [this](const Server::HttpRequest& request) {
            // Only the last part of the path is logged: "/api/news/article/list" becomes "list ".
            log += request.Path.substr(request.Path.rfind('/') + 1) + " ";
            path = request.Path;
            headers = request.Headers;
            // Once the scripted answers are used up, calls succeed with an empty record, so a test
            // scripts only the answers that matter to it.
            if (_answers.empty())
                return Server::HttpAnswer{.Body = Envelope(0, NewsArticleListResponseData())};
            const Server::HttpAnswer answer = _answers.front();
            _answers.pop_front();
            return answer;
        });
        auto& api = WebApi::Get();
        api.SetHost(*Url::Parse(_server.Url() + "/api"));
        api.OnWebApiRequestFailed
            .Add([this](int64_t status) { log += "failed" + std::to_string(status) + " "; })
            .Forever();
    }
    ~WebApiTest() override {
        // The reset stands in the destructor's body because the members are destroyed after it:
        // the server and the strings its handler writes to still exist here.
        Web::ResetForTests();
        Foundation::ResetForTests();
    }
    void StepUntil(const auto& condition) {
        // The number of steps is bounded, so a condition that never comes true fails the test
        // instead of hanging it. It is checked before the first step, so one that already holds
        // costs no step.
        for (int i = 0; i < 2000 && !condition(); ++i) Loop::Step(0.01);
        EXPECT_TRUE(condition());
    }
    bool Has(std::string_view name) const {
        return std::any_of(headers.begin(), headers.end(), [&](const auto& h) { return h.first == name; });
    }

    Server::HttpServer _server;
    std::deque<Server::HttpAnswer> _answers;
    std::string log, path;
    std::vector<std::pair<std::string, std::string>> headers;
};

}

TEST_F(WebApiTest, AFailedCallIsTriedAgainAtOnceAndAnswersOnce) {
    // Three failures use up the three retries, and the fourth try gets the default answer. That
    // gives four requests in the log but a single callback.
    for (int i = 0; i < 3; ++i) _answers.push_back({.Status = 404});
    int answers = 0;
    NewsArticleListRequest().Send([&](const NewsArticleListResponse& response) {
        ++answers;
        EXPECT_TRUE(response.Succeeded());
        EXPECT_EQ(response.RequestId, 1u);
    });
    // The callback must not run inside Send, so a caller may finish its own set-up first.
    EXPECT_EQ(answers, 0);
    StepUntil([&] { return answers > 0; });
    EXPECT_EQ(log, "list list list list ");
    EXPECT_EQ(path, "/api/news/article/list");
    EXPECT_TRUE(Has("X-Sivvo-Store-Type"));
    EXPECT_FALSE(Has("X-Sivvo-Session-Id"));
}

TEST_F(WebApiTest, WhatFailsForGoodReachesItsCallerAndThenEverybody) {
    // The first try and three retries all fail, which exhausts the call. The caller's callback
    // writes its word before the general failure event writes "failed503".
    for (int i = 0; i < 4; ++i) _answers.push_back({.Status = 503});
    NewsArticleListRequest().Send([&](const NewsArticleListResponse& response) {
        log += NameOf(response.GetResult()) + " ";
        EXPECT_FALSE(response.Data);
    });
    StepUntil([&] { return log.ends_with("failed503 "); });
    EXPECT_EQ(log, "list list list list MaintenanceMode failed503 ");
}

TEST_F(WebApiTest, ACallOfASessionThatIsOverFailsQuietlyAndOnce) {
    _answers.push_back({.Status = 404});
    NewsArticleListRequest().Send(
        [&](const NewsArticleListResponse& response) { log += NameOf(response.GetResult()); });
    // The session ends while the call is under way. The 404 would otherwise lead to a second
    // "list", and a final failure to "failed404"; neither may appear, yet the caller still gets
    // its one answer.
    WebApi::Get().EndSession();
    StepUntil([&] { return log.find("Failed") != log.npos; });
    EXPECT_EQ(log, "list Failed");
}

TEST_F(WebApiTest, AQuietCallLetsAllOthersGoFirstAndFailsForItsCallerAlone) {
    // The begin and end events pass different arguments after the call, and the trailing pack lets
    // one listener serve both. It would write "told " if a quiet call raised either event.
    const auto note = [&](uint64_t, const WebAPIRequest& call, auto&&...) {
        if (call.IsQuiet) log += "told ";
    };
    const auto begin = WebApi::Get().OnWebApiRequestBegin.Add(note);
    const auto end = WebApi::Get().OnWebApiRequestEnd.Add(note);
    // Four answers go to the four ordinary calls and the fifth, a 503, is left for the quiet one.
    // This works only if the quiet call goes last, though it is sent before the final list call
    // and with the high priority 9.
    for (int i = 0; i < 4; ++i) _answers.push_back({});
    _answers.push_back({.Status = 503});
    for (int i = 0; i < 3; ++i) NewsArticleListRequest().Send({});
    GachaGetRequest quiet({}, 9);
    quiet.IsQuiet = true;
    quiet.Send([&](const GachaGetResponse& response) { log += NameOf(response.GetResult()) + " "; });
    GachaListRequest().Send({});
    StepUntil([&] { return log.ends_with("Mode "); });
    // The extra steps give a wrongly made retry or a late "failed503" time to show up in the log.
    // One 503 is enough to end a quiet call.
    for (int i = 0; i < 20; ++i) Loop::Step(0.01);
    EXPECT_EQ(log, "list list list list get MaintenanceMode ");
}

// One that hangs keeps its place for half a minute.
TEST_F(WebApiTest, QuietCallsLeavePlaceForWhatThePlayerAsks) {
    for (int i = 0; i < 3; ++i) {
        GachaGetRequest quiet;
        quiet.IsQuiet = true;
        quiet.Send({});
    }
    _answers.push_back({.Trouble = Server::HttpAnswer::Trouble::Hang});
    // Three quiet calls are waiting but only one has reached the server, and that one hangs. The
    // three ordinary calls must then be answered through the places that remain, while the other
    // two quiet calls stay back.
    StepUntil([&] { return log == "get "; });
    int answers = 0;
    for (int i = 0; i < 3; ++i) NewsArticleListRequest().Send([&](const auto&) { ++answers; });
    StepUntil([&] { return answers == 3; });
    EXPECT_EQ(log, "get list list list ");
}

TEST_F(WebApiTest, AGetCarriesNothingOfTheCaller) {
    // The smallest call that can be queued without an endpoint class. It ignores its answer, so
    // the test watches the server's log instead.
    struct Get : WebAPIRequest {
        void Read(std::string_view) override {}
        void Deliver(uint64_t, int64_t) override {}
    };
    const auto call = std::make_shared<Get>();
    call->Uri = "/ping";
    call->Method = HTTPMethod::Get;
    // The id is set on purpose: its header must be missing because the call is a GET, not because
    // there was nothing to send.
    WebApi::Get().SivvoId = "7";
    WebApi::Get().QueueRequest(call);
    StepUntil([&] { return log == "ping "; });
    EXPECT_FALSE(Has("X-Sivvo-Id") || Has("Content-Type"));
}

TEST_F(WebApiTest, OnlyThreeCallsAreUnderWayAndTheUrgentOnesGoFirst) {
    int answers = 0;
    const auto count = [&](const auto&) {
        // The counter goes up before the throw, so the call whose callback throws is still counted
        // and the total can reach 5.
        if (++answers == 1) throw InvalidOperation("on purpose: it must not hold up the others");
    };
    for (int i = 0; i < 3; ++i) NewsArticleListRequest().Send(count);
    // The three news calls already fill the places, so these two wait. The larger number goes
    // first: "get" with 3 overtakes "list" with 1, although it was sent later.
    GachaListRequest({}, 1).Send(count);
    GachaGetRequest({}, 3).Send(count);
    StepUntil([&] { return answers == 5; });
    EXPECT_EQ(log, "list list list get list ");
}

TEST_F(WebApiTest, TellsWhenTheFirstCallBeginsAndTheLastEnds) {
    auto& api = WebApi::Get();
    const auto begin = api.OnWebApiRequestBegin.Add([&](uint64_t id, const auto&, bool isFirst) {
        log += std::to_string(id) + (isFirst ? " is the first, " : " begins, ");
    });
    const auto end = api.OnWebApiRequestEnd.Add([&](uint64_t, const auto&, int64_t status, bool isLast) {
        log += std::to_string(status) + (isLast ? " was the last, " : " ends, ");
    });
    for (int i = 0; i < 5; ++i) _answers.push_back({.Status = 404});
    NewsArticleListRequest().Send({});
    NewsArticleListRequest().Send({});
    // The begin events are raised inside Send, before the loop has been stepped.
    EXPECT_EQ(log, "1 is the first, 2 begins, ");
    StepUntil([&] { return log.ends_with("last, "); });
    // Two begins and two ends make four commas. The retries after the 404s add "list" to the log
    // but must not raise the events again.
    EXPECT_EQ(std::count(log.begin(), log.end(), ','), 4) << log;
}

TEST_F(WebApiTest, ADevelopersOwnServerIsOneOfTheSettings) {
    const PersonalNetworkSetting own;
    // Only the host name is given here. The scheme, port 3000 and version v1 in the expected
    // address are the defaults of the settings.
    own.HostName().SetValue("localhost");
    WebApi::Get().SetHost(*own.Scheme().Value(), *own.HostName().Value(), own.HostPort().Value(),
                          *own.ApiVersion().Value());
    EXPECT_EQ(WebApi::Get().BaseUri()->Text(), "http://localhost:3000/v1");
}

TEST_F(WebApiTest, ALongAnswerIsReadBesideTheFrame) {
    NewsArticleListResponseData data;
    data.NewsArticles.emplace().resize(2000);
    _answers.push_back({.Body = Envelope(0, data)});
    size_t articles = 0;
    NewsArticleListRequest().Send(
        [&](const NewsArticleListResponse& r) { articles = Need(r.Data).NewsArticles->size(); });
    StepUntil([&] { return articles > 0; });
    EXPECT_EQ(articles, 2000u);
}

TEST(Endpoint, SendsItsArgumentsByNameAndNilWhereThereAreNone) {
    EXPECT_EQ(NewsArticleListRequest().Serialize(), "\xC0");
    // 0x82 opens a map of two, 0xAC and 0xAF announce names of 12 and 15 bytes, and 0x2A is 42.
    // The literal is broken after \xAC because the "c" that follows would be read as another hex
    // digit.
    EXPECT_EQ(GachaGetRequest({.CharacterId = 7, .MasterGachaId = 42}).Serialize(),
              "\x82\xAC"
              "character_id\x07\xAF"
              "master_gacha_id\x2A");
}

TEST(Endpoint, ResultsAreToldApart) {
    // Bytes that can't be read leave the response as it was constructed. The status is set
    // afterwards in both cases, so the result can depend on the two together.
    const auto read = [](int64_t status, const std::string& bytes) {
        StartupAccountCreateResponse response;
        try {
            response = StartupAccountCreateResponse::Deserialize(bytes);
        } catch (const Error&) {
        }
        response.HttpStatusCode = status;
        return response;
    };
    const StartupAccountCreateResponseData ok{.Ok = true};
    using Error = StartupAccountCreate::Error;
    // Code 1003 is unknown to this endpoint and gives no error value, but the call still fails. 1
    // << 32 has 32 zero low bits, so cutting it to 32 bits would turn it into None. Status 302
    // fails despite a good envelope, and status 0 with no bytes is Failed, not ParseError.
    const struct {
        int64_t status;
        std::string bytes;
        ResponseResult result;
        std::optional<Error> error;
    } cases[] = {
        {200, Envelope(0, ok), ResponseResult::Succeed, Error::None},
        {200, Envelope(1002, ok), ResponseResult::Failed, Error::AlreadyCreatedAccount},
        {200, Envelope(1003, ok), ResponseResult::Failed, {}},
        {200, Envelope(int64_t(1) << 32, ok), ResponseResult::Failed, {}},
        {302, Envelope(0, ok), ResponseResult::Failed, Error::None},
        {503, "", ResponseResult::MaintenanceMode, {}},
        {200, "<html>", ResponseResult::ParseError, {}},
        {0, "", ResponseResult::Failed, {}},
    };
    for (const auto& c : cases) {
        const auto response = read(c.status, c.bytes);
        EXPECT_EQ(response.GetResult(), c.result) << c.status;
        EXPECT_EQ(response.ErrorCode(), c.error) << c.status;
    }
    EXPECT_TRUE(read(503, "").Failed()) << "maintenance is a failure too";
}
