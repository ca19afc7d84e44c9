/*
 * Lets a play run while a second thread waits for its moment to strike. FolderWatch counts changes
 * in the accounts' folder for that thread, which then waits the given seconds, kills whom the line
 * names and sets hasKilled. The play stays on the calling thread: its step looks at that flag
 * after a frame and leaves the play by an exception. If the play ends first, the thread's
 * destructor asks it to stop, which cuts its waiting short, and joins it.
 */
#include "tools/live/Kill.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <fstream>
#include <poll.h>
#include <sys/inotify.h>
#include <thread>
#include <unistd.h>

#include "platform/core/Format.h"
#include "platform/core/GiveBack.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/window/Input.h"
#include "tools/fingers/Fingers.h"
#include "tools/script/Script.h"

namespace Scripts {

using namespace Platform;

namespace {

using Steady = std::chrono::steady_clock;

double SecondsSince(Steady::time_point then) {
    return std::chrono::duration<double>(Steady::now() - then).count();
}

// Counts the files that are made in a folder or renamed there.
class FolderWatch {
  public:
    explicit FolderWatch(const std::string& folder) {
        if (!Files::MakeFolder(folder) ||
            inotify_add_watch(_events, folder.c_str(), IN_CREATE | IN_MOVED_TO) < 0)
            throw Error("Can't watch " + folder);
    }
    ~FolderWatch() { close(_events); }

    // Waits a moment for more.
    int Changes() {
        pollfd waiting{.fd = _events, .events = POLLIN};
        poll(&waiting, 1, 2);
        alignas(inotify_event) char bytes[4096];
        // One read may bring several records, each a header and a name of len bytes: 16 and 16 put
        // the next one at 32. With nothing to read, size is -1 and the total stays.
        for (ssize_t at = 0, size = read(_events, bytes, sizeof bytes); at < size; ++_changes)
            at += sizeof(inotify_event) + reinterpret_cast<const inotify_event*>(bytes + at)->len;
        return _changes;
    }

  private:
    // Without IN_NONBLOCK a read after an idle poll would hang the killer's thread.
    const int _events = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
    int _changes = 0;
};

// They are the only program that the game starts.
void KillTheServers() {
    // Named by the process id, this is the main thread's list, though the killer's thread reads
    // it.
    std::ifstream children(Format("/proc/self/task/{0}/children", getpid()));
    for (pid_t child; children >> child;) kill(child, SIGKILL);
}

}

void PlayUntilKilled(Line& line, const std::function<void()>& play, const std::function<void()>& step) {
    const auto victim = line.Next<std::string>();
    const int changes = line.Next<int>();
    const auto seconds = line.Next<double>();
    FolderWatch accounts(Folders::Data() + "/servers/accounts");
    const Steady::time_point began = Steady::now();
    std::atomic<bool> hasKilled = false, hasFailed = false;

    // On a thread of its own, so that it strikes in the midst of a frame too.
    std::jthread killer([&](std::stop_token playEnd) {
        while (!playEnd.stop_requested() && accounts.Changes() < changes) {
        }
        for (const auto since = Steady::now(); !playEnd.stop_requested() && SecondsSince(since) < seconds;)
            std::this_thread::sleep_for(std::chrono::microseconds(500));
        if (hasFailed) return;
        if (victim == "servers" || victim == "both") KillTheServers();
        std::printf("= killed %s the end, after %d changes and %.0f ms\n",
                    playEnd.stop_requested() ? "at" : "before", accounts.Changes(),
                    SecondsSince(began) * 1000);
        // SIGKILL leaves no time to empty buffers, so the line must be out before it.
        std::fflush(stdout);
        if (victim == "game" || victim == "both") raise(SIGKILL);
        hasKilled = true;
    });

    // Not a std::exception, so a handler for those inside the play lets it through.
    struct BrokenOff {};
    const GiveBack plainSteps([&] { Fingers::SetStep(step); });
    Fingers::SetStep([&] {
        step();
        if (hasKilled) throw BrokenOff();
    });
    try {
        play();
    } catch (BrokenOff) {
        Input::CancelAll();
    } catch (...) {
        // Set before the killer is asked to stop, so that the end of a failed play is not taken as
        // the moment to strike.
        hasFailed = true;
        throw;
    }
}

}
