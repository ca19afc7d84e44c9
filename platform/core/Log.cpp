#include "platform/core/Log.h"

#include <cstdio>
#include <cstdlib>
#include <execinfo.h>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "platform/core/Error.h"

namespace Platform::Log {

namespace {

std::mutex s_lock;
std::map<int64_t, std::shared_ptr<Sink>> s_sinks;
int64_t s_lastSink = 0;
thread_local bool t_inSinks = false;

// The calls that led here, as places in the program: its symbols make lines of them.
std::string StackText() {
    void* calls[64];
    const int count = backtrace(calls, std::size(calls));
    const std::unique_ptr<char*, void (*)(void*)> places(backtrace_symbols(calls, count), std::free);
    std::string text;
    for (int i = 0; places && i < count; ++i) (text += places.get()[i]) += '\n';
    return text;
}

void Write(Level level, std::string_view text) {
    static constexpr const char* names[] = {"", "warning: ", "error: ", "error: "};
    std::map<int64_t, std::shared_ptr<Sink>> sinks;
    {
        const std::lock_guard hold(s_lock);
        std::fprintf(stderr, "%s%.*s\n", names[int(level)], int(text.size()), text.data());
        if (!t_inSinks) sinks = s_sinks;
    }
    if (sinks.empty()) return;
    const std::string stack = level >= Level::Error ? StackText() : "";
    t_inSinks = true;
    for (const auto& [id, sink] : sinks) {
        try {
            (*sink)(level, text, stack);
        } catch (...) {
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

int64_t AddSink(Sink sink) {
    const std::lock_guard hold(s_lock);
    s_sinks[++s_lastSink] = std::make_shared<Sink>(std::move(sink));
    return s_lastSink;
}

void RemoveSink(int64_t id) {
    const std::lock_guard hold(s_lock);
    s_sinks.erase(id);
}

void ResetForTests() {
    const std::lock_guard hold(s_lock);
    s_sinks.clear();
}

}
