/*
 * Compares the platform's web calls with bare libcurl, for a hundred small answers at once and for
 * one large file. Both sides talk to the same server inside this process, which starts when a
 * benchmark first asks for its address. The libcurl versions wait on the sockets, while the
 * platform's calls make progress through steps of the frame loop. The loop and the web state are
 * global, so the platform benchmarks reset them at their end.
 */
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <curl/curl.h>
#include <thread>
#include <vector>

#include "bench/platform/system/PlainDownload.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/Files.h"
#include "platform/system/System.h"
#include "platform/system/Web.h"
#include "server/HttpServer.h"

using namespace Platform;

namespace {

// Holds the file that is served and also receives the downloads.
const std::string Folder = "/tmp/dravik-web-benchmark";
// 200 * 2^20 = 209715200 bytes.
constexpr size_t LargeSize = 200 << 20;

Server::HttpServer& Host() {
    // The server is never deleted, so its handlers stay valid until the process ends.
    static Server::HttpServer& server = *[] {
        auto* made = new Server::HttpServer;
        made->Handle("/small",
                     [](const auto&) { return Server::HttpAnswer{.Body = std::string(1000, 'x')}; });
        (void)Files::WriteAll(Folder + "/large", std::string(LargeSize, 'x'));
        // The large file is written before the server starts, so no request can come too early for
        // it.
        made->Handle("/files/", Server::FilesOf("/files/", Folder));
        made->Start();
        // Registered after Folder was constructed, so it runs before that string is destroyed.
        std::atexit([] { (void)Files::RemoveTree(Folder); });
        return made;
    }();
    return server;
}

// libcurl aborts a transfer when the callback returns another number than the bytes it was given.
size_t Append(char* bytes, size_t size, size_t count, void* to) {
    static_cast<std::string*>(to)->append(bytes, size * count);
    return size * count;
}

// What a program does that knows nothing but libcurl.
void PlainCalls(CURLM* multi, const std::string& url, int count) {
    // Sized once, because each call keeps a pointer to its own answer and growth would move them.
    std::vector<std::string> answers(count);
    std::vector<CURL*> calls;
    for (int i = 0; i < count; ++i) {
        // The easy handles are new in each round, but the multi handle is the caller's and keeps
        // its connections for reuse.
        CURL* call = curl_easy_init();
        curl_easy_setopt(call, CURLOPT_URL, url.c_str());
        curl_easy_setopt(call, CURLOPT_WRITEFUNCTION, Append);
        curl_easy_setopt(call, CURLOPT_WRITEDATA, &answers[i]);
        curl_multi_add_handle(multi, call);
        calls.push_back(call);
    }
    // Starts at 1 so that perform runs at least once, which then sets the number of unfinished
    // transfers. Polling sleeps until a socket is ready, for a second at most.
    for (int running = 1; running > 0;) {
        curl_multi_perform(multi, &running);
        if (running > 0) curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    for (CURL* call : calls) {
        // A handle must leave the multi handle before it is cleaned up.
        curl_multi_remove_handle(multi, call);
        curl_easy_cleanup(call);
    }
}

// Frames as short as they come and without drawing, so that what is measured is the requests.
void WaitFor(const std::vector<WebCall>& calls) {
    System::SetPaused(true);
    for (const WebCall& call : calls) {
        // Waiting for the calls in turn costs nothing extra: one step advances the whole loop, and
        // calls that are already done are passed without sleeping.
        while (!call.Done()) {
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            Loop::Step(0.0002);
        }
    }
}

void HundredCallsPlain(benchmark::State& state) {
    const std::string url = Host().Url() + "/small";
    CURLM* multi = curl_multi_init();
    for (auto _ : state) PlainCalls(multi, url, 100);
    curl_multi_cleanup(multi);
}

void HundredCalls(benchmark::State& state) {
    const std::string url = Host().Url() + "/small";
    Clock::RunLive();
    for (auto _ : state) {
        std::vector<WebCall> calls;
        for (int i = 0; i < 100; ++i) calls.push_back(Web::Send({.Url = url}));
        WaitFor(calls);
    }
    Web::ResetForTests();
    Loop::ResetForTests();
}

void LargeFilePlain(benchmark::State& state) {
    const std::string url = Host().Url() + "/files/large";
    for (auto _ : state) DownloadPlain(url, Folder + "/plain");
    state.SetBytesProcessed(state.iterations() * LargeSize);
}

void LargeFile(benchmark::State& state) {
    const std::string url = Host().Url() + "/files/large";
    Clock::RunLive();
    for (auto _ : state) WaitFor({Web::Send({.Url = url, .File = Folder + "/mine"})});
    Web::ResetForTests();
    Loop::ResetForTests();
    state.SetBytesProcessed(state.iterations() * LargeSize);
}

// Much of the work is waiting or happens on other threads, so processor time of this thread would
// say little. Real time is used for all four.
BENCHMARK(HundredCallsPlain)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(HundredCalls)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(LargeFilePlain)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(LargeFile)->UseRealTime()->Unit(benchmark::kMillisecond);

}
