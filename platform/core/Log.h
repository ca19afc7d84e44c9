#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

// The game's log: any thread may write, lines of one thread stay in order, text passes unchanged.
namespace Platform::Log {

enum class Level { Info, Warning, Error, Exception };

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);

// What was caught at a border to somebody else's code, and what was going on there.
void Exception(const std::exception_ptr& error, std::string_view during = {});

// From now on every line goes into this file, and only warnings and errors to the terminal as well. What
// stood there, from an earlier run or because this one has filled it, is kept as "<path>.1". False where it
// can't be written: all then stays on the terminal.
bool KeepInFile(const std::string& path);

// Gets every line, an error with the calls that led to it. No sink is told of a line that a sink
// writes.
using Sink = std::function<void(Level, std::string_view text, std::string_view stack)>;
int64_t AddSink(Sink sink);
void RemoveSink(int64_t id);

void ResetForTests();

}
