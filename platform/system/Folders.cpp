/*
 * Answers where the content, cache and data of the game lie. A folder that was set wins; otherwise
 * the place is worked out anew at each call, from the environment or from where the program lies.
 * The three strings are shared without a lock, so set them before other threads ask.
 */
#include "platform/system/Folders.h"

#include <cstdlib>
#include <filesystem>
#include <pwd.h>
#include <unistd.h>

namespace Platform::Folders {

namespace {

std::string s_content, s_cache, s_data;

// With HOME=/home/player and the variable unset, "/.cache" gives "/home/player/.cache/dravik".
std::string InHome(const char* variable, const char* otherwise) {
    const char* named = std::getenv(variable);
    // A relative path there is to be ignored, by the convention that names these variables.
    if (named && named[0] == '/') return std::string(named) + "/dravik";
    const char* home = std::getenv("HOME");
    if (!home || home[0] != '/') {
        const passwd* user = getpwuid(getuid());
        home = user ? user->pw_dir : "";
    }
    return std::string(home) + otherwise + "/dravik";
}

std::string BesideProgram() {
    std::error_code error;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    return program.parent_path().string() + "/content";
}

std::string Whole(const std::string& path) {
    // Made absolute now, so a later change of the working directory moves nothing: from /games,
    // "../saves/" becomes "/saves".
    std::string whole = std::filesystem::absolute(path).lexically_normal();
    while (whole.size() > 1 && whole.ends_with('/')) whole.pop_back();
    return whole;
}

}

std::string Content() { return s_content.empty() ? BesideProgram() : s_content; }
std::string Cache() { return s_cache.empty() ? InHome("XDG_CACHE_HOME", "/.cache") : s_cache; }
std::string Data() { return s_data.empty() ? InHome("XDG_DATA_HOME", "/.local/share") : s_data; }

void SetContent(std::string path) { s_content = Whole(path); }
void SetCache(std::string path) { s_cache = Whole(path); }
void SetData(std::string path) { s_data = Whole(path); }

void ResetForTests() {
    s_content.clear();
    s_cache.clear();
    s_data.clear();
}

}
