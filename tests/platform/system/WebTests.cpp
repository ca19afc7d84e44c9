/*
 * Sends web calls to an HTTP server inside the test and checks what a caller can see of them:
 * status, error, text, progress and files. Except in the test that runs the clock live, time moves
 * only when Loop::Step is called, so timeouts of half a minute pass quickly and runs can be
 * repeated exactly. A test first sets a handler for a path, then sends, then steps the loop
 * through Wait until the call is done. The later tests cover cancelling, threads and queues.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

#include "platform/core/Routine.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/Web.h"
#include "server/HttpServer.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Platform;
using Server::HttpAnswer;
using Server::HttpRequest;

namespace {

// The destructor's body resets Web before the server member is destroyed, so no call is left that
// still talks to it.
struct WebTest : testing::Test {
    WebTest() { Loop::ResetForTests(); }
    ~WebTest() override {
        Web::ResetForTests();
        Loop::ResetForTests();
    }

    // Seconds of game time until the call is done.
    double Wait(const WebCall& call, double atMost = 100) {
        // A step is 0.05 seconds, so a timeout of 30 seconds takes about 600 steps. A call that is
        // not done after atMost fails the test but does not hang it.
        const double start = Clock::RealTime();
        while (!call.Done() && Clock::RealTime() < start + atMost) Loop::Step(0.05);
        EXPECT_TRUE(call.Done()) << call.Url();
        return Clock::RealTime() - start;
    }

    Server::HttpServer server;
};

}

TEST_F(WebTest, ACallIsNeverDoneInTheFrameThatSentIt) {
    // The line break in the value would smuggle in a second header, so the call is refused. That
    // could be known at once, yet it is reported only after a step, so callers always see a call
    // begin before it ends.
    const WebCall refused = Web::Send({.Url = server.Url(), .Headers = {{"X", "a\r\nInjected: b"}}});
    EXPECT_FALSE(refused.Done());
    Loop::Step(0.01);
    EXPECT_TRUE(refused.Done());
    EXPECT_EQ(refused.Status(), 0);
    EXPECT_NE(refused.Error(), "");
}

TEST_F(WebTest, TellsARefusalFromALostConnection) {
    using enum HttpAnswer::Trouble;
    // An answer with an error status is an error but not a network error, and its body can be
    // read. A broken connection gives status 0 and no text, even when four bytes had arrived. The
    // late answer takes 20 seconds, which is still within the usual time limit; the one that never
    // comes runs into it.
    const struct {
        const char* name;
        HttpAnswer answer;
        int status;
        bool isError, isNetworkError;
        const char* text;
    } cases[] = {
        {"whole", {.Body = "x"}, 200, false, false, "x"},
        {"refused", {.Status = 404, .Body = "x"}, 404, true, false, "x"},
        {"failed", {.Status = 503}, 503, true, false, ""},
        {"closed", {.Trouble = Close}, 0, true, true, ""},
        {"cut", {.Body = "four", .Trouble = CloseInTheMiddle}, 0, true, true, ""},
        {"rubbish", {.Trouble = Rubbish}, 0, true, true, ""},
        {"late", {.Body = "x", .Delay = 20}, 200, false, false, "x"},
        {"never", {.Trouble = Hang}, 0, true, true, ""},
    };
    for (const auto& c : cases) {
        // The handler refers to c of this round, so the call has to be finished before the next
        // round starts. It is set for "/" but also answers "/x".
        server.Handle("/", [&](const HttpRequest&) { return c.answer; });
        const WebCall call = Web::Send({.Url = server.Url() + "/x"});
        Wait(call);
        EXPECT_EQ(call.Status(), c.status) << c.name;
        EXPECT_EQ(!call.Error().empty(), c.isError) << c.name;
        EXPECT_EQ(call.IsNetworkError(), c.isNetworkError) << c.name;
        EXPECT_EQ(call.Text(), c.text) << c.name;
    }
    // Normally nothing listens on this port, so the connection itself fails.
    const WebCall nobody = Web::Send({.Url = "http://127.0.0.1:1/"});
    Wait(nobody);
    EXPECT_TRUE(nobody.IsNetworkError());
}

TEST_F(WebTest, AnAnswerThatWouldFillTheMemoryIsNotTaken) {
    const TemporaryFolder folder;
    const std::string file = folder.Path + "/long";
    // The stream is a temporary and is closed at the end of the statement, so the file exists
    // before it is resized.
    std::ofstream(file).put('x');
    // 300 << 20 is 300 MiB. The file is lengthened without a buffer of that size being filled.
    std::filesystem::resize_file(file, 300 << 20);
    server.Handle("/", [&](const HttpRequest&) { return HttpAnswer{.File = file}; });
    const WebCall call = Web::Send({.Url = server.Url()});
    Wait(call);
    EXPECT_NE(call.Error(), "");
    // The call has to give up early, below 10 MiB, and not only when everything has been received.
    EXPECT_LT(call.Received(), 10 << 20);
}

TEST_F(WebTest, AServerThatNeverAnswersCostsHalfAMinuteOrTheTimeGiven) {
    server.Handle("/", [](const HttpRequest&) { return HttpAnswer{.Trouble = HttpAnswer::Trouble::Hang}; });
    // Without a Timeout the limit is 30 seconds of game time; the tolerance of 1 leaves room for
    // the length of the steps.
    EXPECT_NEAR(Wait(Web::Send({.Url = server.Url()})), 30, 1);
    EXPECT_NEAR(Wait(Web::Send({.Url = server.Url(), .Timeout = 5})), 5, 1);
}

TEST_F(WebTest, APostArrivesInOnePieceWithTheHeadersThatWereNamed) {
    HttpRequest got;
    server.Handle("/api/login", [&](const HttpRequest& request) {
        got = request;
        return HttpAnswer{.Body = "ok"};
    });
    // Two million nul bytes show that the body is sent by its length, and the end behind them that
    // the last part arrived too.
    const std::string body = std::string(2'000'000, '\0') + "end";
    const WebCall call = Web::Send({.IsPost = true,
                                    .Url = server.Url() + "/api/login?a=%20b",
                                    .Headers = {{"Accept", "application/x-msgpack"}, {"X-Empty", ""}},
                                    .Body = body});
    Wait(call);
    EXPECT_EQ(call.Text(), "ok");
    EXPECT_EQ(got.Method, "POST");
    // The query reaches the server still encoded.
    EXPECT_EQ(got.Query, "a=%20b");
    EXPECT_EQ(got.Body, body);
    std::vector<std::string> names;
    for (const auto& [name, value] : got.Headers) names.push_back(name);
    // The list is complete: besides the named headers only Host and Content-Length are sent, and a
    // header with an empty value is not dropped.
    EXPECT_EQ(names, (std::vector<std::string>{"Host", "Accept", "X-Empty", "Content-Length"}));
}

TEST_F(WebTest, FollowsRedirectsAsFarAsAllowed) {
    server.Handle("/to/", [](const HttpRequest& request) {
        // Cuts off "/to/" to get the number of redirects left: /to/10 leads to /to/9 and so on
        // until /to/0 answers with the text.
        const int left = std::stoi(request.Path.substr(4));
        if (left == 0) return HttpAnswer{.Body = "there"};
        return HttpAnswer{
            .Status = 302, .Body = "-", .Headers = {{"Location", "/to/" + std::to_string(left - 1)}}};
    });
    const WebCall ten = Web::Send({.Url = server.Url() + "/to/10"});
    // Ten redirects are followed when nothing else is asked for, so the eleventh is one too many,
    // as is the third where two are allowed.
    const WebCall eleven = Web::Send({.Url = server.Url() + "/to/11"});
    const WebCall three = Web::Send({.Url = server.Url() + "/to/3", .Redirects = 2});
    // The braces copy the calls. Waiting on a copy is enough, because copies of a WebCall share
    // their state.
    for (const WebCall& call : {ten, eleven, three}) Wait(call);
    EXPECT_EQ(ten.Text(), "there");
    EXPECT_NE(eleven.Error(), "");
    EXPECT_NE(three.Error(), "");
}

TEST_F(WebTest, ADownloadTakesItsPlaceOnlyWhenItIsWhole) {
    const TemporaryFolder folder;
    const std::string file = folder.Path + "/new/file";
    const std::string bytes(5'000'000, 'x');
    // The handler reads this variable at each request, so assigning it between calls changes the
    // next answer. That must wait until the call before is done.
    HttpAnswer answer{.Body = bytes};
    server.Handle("/", [&](const HttpRequest&) { return answer; });
    const WebRequest request{.Url = server.Url(), .File = file};

    const WebCall whole = Web::Send(request);
    while (whole.Received() == 0) Loop::Step(0.01);
    // The first bytes have arrived but not all 5,000,000, so the target must not be visible yet.
    EXPECT_FALSE(Files::Exists(file));
    EXPECT_GT(whole.Progress(), 0);
    EXPECT_LT(whole.Progress(), 1);
    Wait(whole);
    EXPECT_EQ(whole.Error(), "");
    // The body went into the file and is not kept in memory as text as well.
    EXPECT_EQ(whole.Text(), "");
    EXPECT_EQ(*Files::ReadAll(file), bytes);

    // The limit is one byte less than the body, so the download fails although the server does
    // nothing wrong.
    const WebCall endless = Web::Send({.Url = server.Url(), .File = file, .Longest = 4'999'999});
    Wait(endless);
    EXPECT_NE(endless.Error(), "");
    answer = {.Body = "cut off", .Trouble = HttpAnswer::Trouble::CloseInTheMiddle};
    Wait(Web::Send(request));
    answer = {.Status = 500, .Body = "sorry"};
    const WebCall failed = Web::Send(request);
    Wait(failed);
    // The body of an error answer is given as text, so that it cannot replace the good file.
    EXPECT_EQ(failed.Text(), "sorry");
    EXPECT_EQ(*Files::ReadAll(file), bytes);
    // Three failed downloads have left the first file unchanged and nothing unfinished beside it.
    EXPECT_EQ(Files::List(folder.Path + "/new")->size(), 1u);

    // The default answer is a success with an empty body, which does replace the file: empty is
    // not taken for failed.
    answer = {};
    Wait(Web::Send(request));
    EXPECT_EQ(*Files::ReadAll(file), "");

    // The target would lie below a plain file and cannot be made. That is an error of the disk, so
    // it must not be reported as one of the network.
    const WebCall nowhere = Web::Send({.Url = server.Url(), .File = file + "/below"});
    Wait(nowhere);
    EXPECT_NE(nowhere.Error(), "");
    EXPECT_FALSE(nowhere.IsNetworkError());
}

TEST_F(WebTest, ByHandADownloadTakesTheSameStepsOnANewConnectionAndOnAKeptOne) {
    server.Handle("/", [](const HttpRequest&) { return HttpAnswer{.Body = std::string(9'000'000, 'x')}; });
    const auto download = [&] {
        const WebCall call = Web::Send({.Url = server.Url()});
        std::vector<int64_t> received;
        // Notes how much has arrived after each step. The limit of 100 keeps a stuck download from
        // looping forever; the size check below then fails.
        while (!call.Done() && received.size() < 100) {
            Loop::Step(0.01);
            received.push_back(call.Received());
        }
        EXPECT_EQ(call.Text().size(), 9'000'000u);
        return received;
    };
    const std::vector<int64_t> first = download();
    // The second download must match the first step by step, not just in its result.
    EXPECT_EQ(download(), first);
}

TEST_F(WebTest, ReadsFilesByTheirUrl) {
    const TemporaryFolder folder;
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/a b", "text"));
    // The %20 has to be decoded to a space before the file is looked up.
    const WebCall found = Web::Send({.Url = "file://" + folder.Path + "/a%20b"});
    const WebCall missing = Web::Send({.Url = "file://" + folder.Path + "/none"});
    Wait(found);
    Wait(missing);
    EXPECT_EQ(found.Error(), "");
    EXPECT_EQ(found.Text(), "text");
    EXPECT_NE(missing.Error(), "");
}

TEST_F(WebTest, TheAnswerIsHandedOverOnceAndNotAfterCancelling) {
    server.Handle("/", [](const HttpRequest& request) { return HttpAnswer{.Body = request.Path}; });
    std::vector<std::string> answers;
    // Notes the answer and then throws, so an exception in one handler must not keep the other
    // calls from getting theirs.
    const auto take = [&](const WebCall& call) {
        answers.emplace_back(call.Text());
        throw std::runtime_error("the others still get theirs");
    };
    WebCall cancelled = Web::Send({.Url = server.Url() + "/1"}, take);
    WebCall last = Web::Send({.Url = server.Url() + "/2"}, take);
    (void)Web::Send({.Url = server.Url() + "/3"}, take);
    // Cancelling ends the call at once, with an error, and its handler never runs. The third
    // call's handle was dropped right after sending, and yet its answer arrives.
    cancelled.Cancel();
    EXPECT_TRUE(cancelled.Done());
    EXPECT_NE(cancelled.Error(), "");
    for (int i = 0; i < 50; ++i) Loop::Step(0.05);
    // The calls may finish in either order, so the answers are sorted before comparing.
    std::sort(answers.begin(), answers.end());
    EXPECT_EQ(answers, (std::vector<std::string>{"/2", "/3"}));
}

TEST_F(WebTest, HasAThreadOfItsOwnWhenTheLoopRuns) {
    server.Handle("/", [](const HttpRequest& request) { return HttpAnswer{.Body = request.Path}; });
    // Sent before the clock runs live and finished afterwards, so the change must not lose a call
    // that is already under way.
    const WebCall sentBefore = Web::Send({.Url = server.Url() + "/before"});
    server.Start();
    Clock::RunLive();
    std::vector<WebCall> calls{sentBefore};
    for (int i = 0; i < 100; ++i) calls.push_back(Web::Send({.Url = server.Url() + "/" + std::to_string(i)}));
    const double start = Clock::RealTime();
    while (!std::all_of(calls.begin(), calls.end(), [](const WebCall& c) { return c.Done(); }) &&
           Clock::RealTime() < start + 20) {
        // The pause gives other threads real time to work. The loop ends after 20 seconds even if
        // a call is stuck.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Loop::Step(0.001);
    }
    EXPECT_EQ(calls.front().Text(), "/before");
    EXPECT_EQ(calls.back().Text(), "/99");
}

TEST_F(WebTest, AQueueLetsSoManyOutAtOnceAndNoneOnceItIsClosed) {
    int asked = 0;
    server.Handle("/", [&](const HttpRequest& request) {
        ++asked;
        return HttpAnswer{.Trouble = request.Path == "/slow" ? HttpAnswer::Trouble::Hang
                                                             : HttpAnswer::Trouble::None};
    });
    // Two places. The slow call keeps one of them, so the five others pass through the second in
    // turn, and the server is asked 1 + 5 = 6 times.
    const auto queue = std::make_shared<WebQueue>(2);
    const WebCall slow = Web::Send({.Url = server.Url() + "/slow", .Queue = queue});
    std::vector<WebCall> calls;
    for (int i = 0; i < 5; ++i) calls.push_back(Web::Send({.Url = server.Url() + "/x", .Queue = queue}));
    for (const WebCall& call : calls) Wait(call);
    EXPECT_EQ(asked, 6);

    // Takes the second place, making seven requests. The five behind it have to wait, as the
    // second of game time stepped below shows.
    const WebCall held = Web::Send({.Url = server.Url() + "/slow", .Queue = queue});
    for (int i = 0; i < 5; ++i) calls.push_back(Web::Send({.Url = server.Url() + "/x", .Queue = queue}));
    for (int i = 0; i < 20; ++i) Loop::Step(0.05);
    EXPECT_EQ(asked, 7);
    // Closing does not end the two calls already out; they run into their time limit. That frees
    // both places, yet none of the five waiting calls may go out, so the count stays at 7.
    queue->Closed = true;
    Wait(slow);
    Wait(held);
    EXPECT_EQ(asked, 7);
}
