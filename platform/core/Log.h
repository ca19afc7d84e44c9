#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <string_view>

// The game's log: any thread may write, lines of one thread stay in order, text passes unchanged.
namespace Platform::Log {

enum class Level { Info, Warning, Error, Exception };

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);

// What was caught at a border to somebody else's code, and what was going on there.
void Exception(const std::exception_ptr& error, std::string_view during = {});

// Gets every line, an error with the calls that led to it. A line written while sinks run goes to the file
// only.
using Sink = std::function<void(Level, std::string_view text, std::string_view stack)>;
int64_t AddSink(Sink sink);
void RemoveSink(int64_t id);

void ResetForTests();

}
