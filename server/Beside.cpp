#include "server/Beside.h"

#include <arpa/inet.h>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/system/Files.h"
#include "server/Servers.h"

extern char** environ;

namespace Server {

using namespace Platform;

namespace {

constexpr double Patience = 5;  // seconds
// Where the program finds what it inherits.
constexpr int LockHandle = 3, ListenerHandle = 4;

// A file handle with an owner.
struct Handle {
    explicit Handle(int number) : Number(number) {}
    Handle(Handle&& other) noexcept : Number(std::exchange(other.Number, -1)) {}
    Handle& operator=(Handle&& other) noexcept {
        std::swap(Number, other.Number);
        return *this;
    }
    ~Handle() {
        if (Number >= 0) close(Number);
    }
    int Number;
};

// Out of the way of those that the program inherits.
Handle High(const Handle& low) {
    return Handle(low.Number < 0 ? -1 : fcntl(low.Number, F_DUPFD_CLOEXEC, 16));
}

// As long as this is open, the servers know that the game is there.
Handle s_presence(-1);
// Where they were last. Started again, they are best found where the game still looks for them.
int s_port = 0;
std::vector<Handle> s_claims;

Handle Lockable(const std::string& path) {
    return Handle(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600));
}

std::string UrlOf(int port) { return "http://127.0.0.1:" + std::to_string(port); }

bool Join(int port) {
    Handle link(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (connect(link.Number, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) return false;
    s_presence = std::move(link);
    s_port = port;
    return true;
}

// The file that the running servers lock holds their port. None while they start or end.
int ReadPort(int file) {
    char text[8] = {};
    return pread(file, text, sizeof text - 1, 0) > 0 ? std::atoi(text) : 0;
}

Result<> WritePort(int file, int port) {
    const std::string text = port ? std::to_string(port) : "";
    if (ftruncate(file, 0) != 0 || pwrite(file, text.data(), text.size(), 0) != ssize_t(text.size()))
        return Failure{std::string("Cannot note where the servers are: ") + std::strerror(errno)};
    return {};
}

Result<> Spawn(const std::string& folder, const std::string& content, int lock, int listener) {
    const std::string program =
        std::filesystem::read_symlink("/proc/self/exe").parent_path().string() + "/dravik-servers";
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addopen(&actions, 0, "/dev/null", O_RDONLY, 0);
    // The game's own output ends with the game.
    posix_spawn_file_actions_addopen(&actions, 1, (folder + "/log.txt").c_str(),
                                     O_WRONLY | O_CREAT | O_APPEND, 0600);
    posix_spawn_file_actions_adddup2(&actions, 1, 2);
    posix_spawn_file_actions_adddup2(&actions, lock, LockHandle);
    posix_spawn_file_actions_adddup2(&actions, listener, ListenerHandle);
    posix_spawn_file_actions_addclosefrom_np(&actions, ListenerHandle + 1);
    // Away from the terminal, whose Ctrl-C is meant for one game only.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

    const char* arguments[] = {program.c_str(), folder.c_str(), content.c_str(), nullptr};
    pid_t process;
    const int error = posix_spawn(&process, program.c_str(), &actions, &attributes,
                                  const_cast<char* const*>(arguments), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&actions);
    if (error) return Failure{"Cannot start " + program + ": " + std::strerror(error)};
    return {};
}

}

Result<std::string> StartBeside(const std::string& folder, const std::string& content) {
    if (auto made = Files::MakeFolder(folder); !made) return Failure{made.Error()};
    const Handle lock = High(Lockable(folder + "/running"));
    if (lock.Number < 0) return Failure{"Cannot use " + folder + ": " + std::strerror(errno)};
    // Another game may be starting them, or they may be ending.
    for (int tries = 0; flock(lock.Number, LOCK_EX | LOCK_NB) != 0; ++tries) {
        const int port = ReadPort(lock.Number);
        if (port && Join(port)) return UrlOf(port);
        if (tries == 200) return Failure{"The servers in " + folder + " run, but let nobody in"};
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    // Whoever connects from now on waits in the listener's queue until the program is up.
    const Handle listener = High(Handle(Listener::Open(s_port).Socket));
    const int port = Listener{listener.Number}.Port();
    if (auto written = WritePort(lock.Number, port); !written) return Failure{written.Error()};
    if (auto started = Spawn(folder, content, lock.Number, listener.Number); !started)
        return Failure{started.Error()};
    Join(port);
    return UrlOf(port);
}

std::string ClaimFolder(const std::string& folder, int64_t player) {
    for (; player < 100; ++player) {
        const std::string claimed = player < 2 ? folder : folder + "-" + std::to_string(player);
        // Where it can't even be made, whoever writes there says what is wrong.
        if (!Files::MakeFolder(claimed)) return claimed;
        Handle lock = Lockable(claimed + "/playing");
        if (flock(lock.Number, LOCK_EX | LOCK_NB) == 0) {
            s_claims.push_back(std::move(lock));
            return claimed;
        }
    }
    return folder;
}

void RunBeside(const std::string& folder, const std::string& content) {
    Clock::RunLive();
    Servers servers(folder, content, Listener{ListenerHandle});
    servers.SkipsTutorial = false;
    servers.Stage.BringResidents();
    do {
        if (auto written = WritePort(LockHandle, servers.Http.Port()); !written) Log::Error(written.Error());
        for (double lastSeen = Clock::RealTime(); Clock::RealTime() - lastSeen < Patience;) {
            if (servers.Serve(1)) lastSeen = Clock::RealTime();
        }
        (void)WritePort(LockHandle, 0);
        // One may have read the port just before.
    } while (servers.Serve(0.1));
}

}
