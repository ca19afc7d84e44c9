/*
 * Writes each message as a line to a log file, and to stderr as well if the file fails or the
 * level is not Info, then passes the text with its markup to the registered sinks. One lock guards
 * the file and the table of sinks; the sinks are called after its release, from a copy, so they
 * may log or change the table themselves. A flag for each thread keeps what a sink logs from going
 * to the sinks again.
 */
#include "platform/core/Log.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <execinfo.h>
#include <fcntl.h>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <unistd.h>
#include <utility>

#include "platform/core/Error.h"

namespace Platform::Log {

namespace {

std::mutex s_lock;
// Shared, so that a sink removed during a message lives until the copy of the table that still
// names it is gone.
std::map<int64_t, std::shared_ptr<Sink>> s_sinks;
int64_t s_lastSink = 0;
thread_local bool t_inSinks = false;

// An error in every frame must not fill the disk.
constexpr size_t LargestFile = 4 << 20;

// Unbuffered: the last lines before a crash are those that count.
class LogFile {
  public:
    bool Open(std::string path) {
        Close();
        _path = std::move(path);
        // Keeps one earlier log beside the new one. A failed rename, as when there is no earlier
        // log, is ignored.
        std::rename(_path.c_str(), (_path + ".1").c_str());
        _file = open(_path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
        _size = 0;
        return _file >= 0;
    }
    void Close() {
        // Leaves -1 behind, so that closing twice closes the descriptor once.
        if (_file >= 0) close(std::exchange(_file, -1));
    }

    bool Write(const std::string& line) {
        // The size is tested before the line is added, so the line that crosses the limit still
        // goes in whole and the next one starts a new file.
        if (_file < 0 || (_size >= LargestFile && !Open(_path))) return false;
        const std::time_t now = std::time(nullptr);
        std::tm local{};
        char time[16];
        std::strftime(time, sizeof time, "%T ", localtime_r(&now, &local));
        const std::string stamped = time + line;
        _size += stamped.size();
        // A line written only in part counts as failed, and the caller then sends it to stderr.
        return write(_file, stamped.data(), stamped.size()) == ssize_t(stamped.size());
    }

  private:
    std::string _path;
    int _file = -1;
    size_t _size = 0;
};

// Never destroyed: static objects log as they go.
LogFile& File() {
    static LogFile& file = *new LogFile;
    return file;
}

// The calls that led here, as places in the program: its symbols make lines of them.
std::string StackText() {
    void* calls[64];
    const int count = backtrace(calls, std::size(calls));
    // The texts lie in a single block, so one free releases them all; it is null when memory runs
    // out.
    const std::unique_ptr<char*, void (*)(void*)> places(backtrace_symbols(calls, count), std::free);
    std::string text;
    for (int i = 0; places && i < count; ++i) (text += places.get()[i]) += '\n';
    return text;
}

// Names are marked up for the sinks that can show it; a terminal or a file can't.
std::string WithoutMarkup(std::string_view text) {
    static constexpr std::string_view tags[] = {"<b>", "</b>", "<color=", "</color>"};
    std::string plain;
    for (size_t at = 0; at < text.size(); ++at) {
        const auto standsHere = [&](std::string_view tag) { return text.substr(at).starts_with(tag); };
        const bool isTag = text[at] == '<' && std::ranges::any_of(tags, standsHere);
        const size_t end = isTag ? text.find('>', at) : text.npos;
        // A tag that is never closed stays as text, from its < on.
        if (end == text.npos) {
            plain += text[at];
        } else {
            at = end;
        }
    }
    return plain;
}

void Write(Level level, std::string_view text) {
    // Indexed by the level's number, so the order has to match the enumeration.
    static constexpr const char* names[] = {"", "warning: ", "error: ", "error: "};
    const std::string line = names[int(level)] + WithoutMarkup(text) + '\n';
    std::map<int64_t, std::shared_ptr<Sink>> sinks;
    {
        const std::lock_guard hold(s_lock);
        // The file comes first in the condition, so it gets the line at every level.
        if (!File().Write(line) || level != Level::Info) std::fwrite(line.data(), 1, line.size(), stderr);
        if (!t_inSinks) sinks = s_sinks;
    }
    if (sinks.empty()) return;
    const std::string stack = level >= Level::Error ? StackText() : "";
    t_inSinks = true;
    for (const auto& [id, sink] : sinks) {
        try {
            (*sink)(level, text, stack);
        } catch (...) {
            // The flag is still set here, so this goes to the file and stderr but not back to the
            // failing sink.
            Write(Level::Error, "A log sink failed with " + Describe(std::current_exception()));
        }
    }
    t_inSinks = false;
}

}

void Info(std::string_view text) { Write(Level::Info, text); }
void Warning(std::string_view text) { Write(Level::Warning, text); }
void Error(std::string_view text) { Write(Level::Error, text); }

void Exception(const std::exception_ptr& error, std::string_view during) {
    std::string text = Describe(error);
    if (!during.empty()) text = std::string(during) + ": " + text;
    Write(Level::Exception, text);
}

bool KeepInFile(const std::string& path) {
    const std::lock_guard hold(s_lock);
    return File().Open(path);
}

int64_t AddSink(Sink sink) {
    const std::lock_guard hold(s_lock);
    s_sinks[++s_lastSink] = std::make_shared<Sink>(std::move(sink));
    return s_lastSink;
}

// A message that copied the table earlier may still call the sink after this returns.
void RemoveSink(int64_t id) {
    const std::lock_guard hold(s_lock);
    s_sinks.erase(id);
}

// The last sink number stays, so an id from before can't remove a sink added afterwards.
void ResetForTests() {
    const std::lock_guard hold(s_lock);
    s_sinks.clear();
    File().Close();
}

}
