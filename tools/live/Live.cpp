#include <GLES3/gl3.h>
#include <algorithm>
#include <chrono>
#include <fstream>
#include <iostream>
#include <malloc.h>
#include <memory>
#include <poll.h>
#include <ucontext.h>
#include <unistd.h>

#include "app/scenes/StartupScene.h"
#include "app/session/AccountAgent.h"
#include "app/session/FrameRateController.h"
#include "network/BuildInformation.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Loop.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/window/Window.h"
#include "tools/fingers/Fingers.h"
#include "tools/live/Books.h"
#include "tools/live/Kill.h"
#include "tools/script/Script.h"

// Linked beside main.cpp, this makes dravik-scripted: the players' own program, with a script for a player.
// The script has a stack of its own, and is given a turn at the end of each frame.
namespace {

using namespace Platform;

double Milliseconds(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// What frames have cost, without the script's own share.
class Stopwatch {
  public:
    void BeginFrame() { _frameBegan = Milliseconds(CLOCK_THREAD_CPUTIME_ID); }
    void EndFrame() { _frames.push_back(Milliseconds(CLOCK_THREAD_CPUTIME_ID) - _frameBegan); }

    void Tell(const std::string& what) {
        const double now = Milliseconds(CLOCK_MONOTONIC), all = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
        long pages = 0;
        std::ifstream("/proc/self/statm") >> pages >> pages;
        std::ranges::sort(_frames);
        if (!what.empty() && !_frames.empty()) {
            const struct mallinfo2 heap = mallinfo2();
            const double count = double(_frames.size());
            std::printf(
                "= %s: %.2f s, %zu frames; a frame %.1f ms, all threads %.1f ms, main thread %.1f ms "
                "(longest %.1f); %ld MB, %.1f of them in use on the heap\n",
                what.c_str(), (now - _began) / 1e3, _frames.size(), (now - _began) / count,
                (all - _allBefore) / count, _frames[_frames.size() / 2], _frames.back(),
                pages * getpagesize() >> 20, double(heap.uordblks + heap.hblkhd) / (1 << 20));
        }
        _frames.clear();
        _began = now;
        _allBefore = all;
    }

  private:
    double _began = Milliseconds(CLOCK_MONOTONIC), _allBefore = 0, _frameBegan = 0;
    std::vector<double> _frames;
};

Stopwatch s_stopwatch;
ucontext_t s_game, s_script;
FILE* s_stagedServers = nullptr;
// Frames a second in place of the options', for many games at once.
std::optional<float> s_pace;

void LetAFramePass() { swapcontext(&s_script, &s_game); }

// Servers that take short cuts, in place of the real ones. They end with the pipe.
void UseStagedServers() {
    const std::string folder = Folders::Data() + "/staged", address = folder + "-address";
    unlink(address.c_str());
    setenv("DRAVIK_STAGED", folder.c_str(), 1);
    setenv("DRAVIK_PROGRAM", (Folders::Content() + "/../staged-servers").c_str(), 1);
    s_stagedServers = &Need(popen("exec \"$DRAVIK_PROGRAM\" \"$DRAVIK_STAGED\"", "w"));
    App::FindServers = [address] {
        for (int tries = 0; tries < 1000 && !Files::Exists(address); ++tries) usleep(10'000);
        App::BuildInformation::SetServiceHost(*Files::ReadAll(address));
    };
}

// Plays the lines of the input as they come, and answers each. The game goes on meanwhile.
void Listen(Scripts::Script& script) {
    std::setvbuf(stdin, nullptr, _IONBF, 0);
    for (pollfd input{.events = POLLIN};; LetAFramePass()) {
        if (poll(&input, 1, 0) <= 0) continue;
        std::string line;
        if (!std::getline(std::cin, line)) return;
        try {
            script.PlayLine(line);
            std::cout << "< done" << std::endl;
        } catch (const std::exception& error) {
            std::cout << error.what() << "\n< failed" << std::endl;
        }
    }
}

// What the picture that stands costs to draw. The lowest fifth of the figures counts: it holds on a busy
// machine.
void Redraw(Scripts::Line& line) {
    std::vector<double> all, own;
    for (int left = std::max(line.Next<int>(), 1); left > 0; --left) {
        const double allBefore = Milliseconds(CLOCK_PROCESS_CPUTIME_ID),
                     ownBefore = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        Graphics::DrawFrame();
        glFinish();
        all.push_back(Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - allBefore);
        own.push_back(Milliseconds(CLOCK_THREAD_CPUTIME_ID) - ownBefore);
    }
    std::ranges::sort(all);
    std::ranges::sort(own);
    std::printf("= %s: drawing it takes %.1f ms of all threads, %.1f ms of the main one\n",
                line.Rest().c_str(), all[all.size() / 5], own[own.size() / 5]);
}

void PlayScript() {
    Fingers::SetStep(&LetAFramePass);
    Scripts::Script script;
    script.Words["pace"] = [](Scripts::Line& line) { s_pace = line.Next<float>(); };
    script.Words["listen"] = [&](auto&) { Listen(script); };
    script.Words["books"] = [](auto&) { std::cout << "= books: " << Scripts::ReadTheBooks() << std::endl; };
    script.Blocks["kill"] = [](Scripts::Line& line, const auto& play) {
        Scripts::PlayUntilKilled(line, play, &LetAFramePass);
    };
    script.Words["staged"] = [](auto&) { UseStagedServers(); };
    script.Words["redraw"] = &Redraw;
    script.Words["measure"] = [](Scripts::Line& line) { s_stopwatch.Tell(line.Rest()); };
    script.Words["open"] = [](Scripts::Line& line) {
        const std::string what = line.Rest();
        Fingers::Tap(what);
        Fingers::Wait(1);
        s_stopwatch.Tell(what);
    };
    script.Words["close"] = [](Scripts::Line& line) {
        for (int left = line.Next<int>(); left > 0; --left) {
            Fingers::Back();
            Fingers::Wait(1);
        }
    };
    script.TakeShortCut = [](const std::string& line) {
        if (!s_stagedServers) throw Error("Only staged servers may know \"" + line + '"');
        std::fprintf(s_stagedServers, "%ld %s\n", App::AccountAgent::CurrentCharacterId(), line.c_str());
        std::fflush(s_stagedServers);
    };
    try {
        script.PlayFile(&Need(std::getenv("DRAVIK_SCRIPT")));
    } catch (const std::exception& error) {
        std::cout << error.what() << std::endl;
        _exit(1);
    }
    Loop::Quit();
}

void GiveTheScriptItsTurn() {
    constexpr size_t stackSize = 4 << 20;
    // What is never written to takes no memory, which is measured too.
    static std::unique_ptr<char[]> stack;
    if (!stack) {
        stack = std::make_unique_for_overwrite<char[]>(stackSize);
        getcontext(&s_script);
        s_script.uc_stack = {.ss_sp = stack.get(), .ss_size = stackSize};
        s_script.uc_link = &s_game;
        makecontext(&s_script, &PlayScript, 0);
    }
    s_stopwatch.EndFrame();
    // A window waits for its picture. Without one a driver in software would pile up unfinished frames, and
    // keep what they took.
    if (!Window::IsOpen()) glFinish();
    swapcontext(&s_game, &s_script);
    if (s_pace) App::FrameRateController::Get()->FPS = *s_pace;
    s_stopwatch.BeginFrame();
}

const Loop::Turn s_turn(Stage::Destruction, &GiveTheScriptItsTurn);

}
