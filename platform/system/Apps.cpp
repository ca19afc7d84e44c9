/*
 * Hands links to other applications and keeps a list of them. Open checks the URL, records it and
 * passes it to the opener, if one is set. OpenOnDesktop can be that opener: it starts xdg-open and
 * reports a failure through OnNotOpened, at once if the start fails, or from the main thread if
 * the program soon ends badly.
 */
#include "platform/system/Apps.h"

#include <chrono>
#include <cstring>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>

#include "platform/core/Log.h"
#include "platform/frame/Workers.h"
#include "platform/system/Url.h"

extern char** environ;

namespace Platform::Apps {

Event<> OnNotOpened;

namespace {

// How a browser ends that the player has used tells nothing.
constexpr std::chrono::seconds TimeToFail(10);

std::vector<std::string> s_opened;
std::function<void(const std::string&)> s_opener;
std::set<std::string> s_installed;

}

bool Open(const std::string& url) {
    const auto parts = Url::Parse(url);
    if (!parts || parts->Scheme == "file") {
        Log::Warning("Asked to open what is no link to another application");
        return false;
    }
    // Recorded before the opener runs, and without one too, so Opened lists what was accepted and
    // not what was shown.
    s_opened.push_back(url);
    if (s_opener) s_opener(url);
    return true;
}

const std::vector<std::string>& Opened() { return s_opened; }

void SetOpener(std::function<void(const std::string&)> opener) { s_opener = std::move(opener); }

void OpenOnDesktop(const std::string& url) {
    char program[] = "xdg-open";
    // The arguments have to be writable characters, hence the copy.
    std::string argument = url;
    char* const arguments[] = {program, argument.data(), nullptr};
    pid_t started = 0;
    if (const int error = posix_spawnp(&started, program, nullptr, nullptr, arguments, environ); error != 0) {
        Log::Warning(std::string("Cannot open a link with xdg-open: ") + std::strerror(error));
        return OnNotOpened.RaiseSafely();
    }
    // Some browsers stay in the foreground of what started them.
    std::thread([started, begin = std::chrono::steady_clock::now()] {
        int status = 0;
        // Waiting also clears the ended process away. An exit code of 3 after one second raises
        // the event; the same code after 30 seconds does not.
        waitpid(started, &status, 0);
        if (status != 0 && std::chrono::steady_clock::now() - begin < TimeToFail)
            PostToMain([] { OnNotOpened.RaiseSafely(); });
    }).detach();
}

bool IsInstalled(const std::string& package) { return s_installed.contains(package); }
void SetInstalled(std::set<std::string> packages) { s_installed = std::move(packages); }

void ResetForTests() {
    s_opened.clear();
    s_opener = nullptr;
    s_installed.clear();
    OnNotOpened.Clear();
}

}
