/*
 * Gathers the messages logged during its lifetime, so a test can compare their text, one line for
 * each message, or their number.
 */
#pragma once

#include <string>

#include "platform/core/Log.h"

// What the log says meanwhile.
class LogLines {
  public:
    LogLines()
        : _sink(Platform::Log::AddSink([this](auto, std::string_view text, auto) {
              _text += std::string(text) + '\n';
              ++_count;
          })) {}
    ~LogLines() { Platform::Log::RemoveSink(_sink); }
    // The sink holds this object's address, so a copy would not be filled and would remove the
    // same sink twice.
    LogLines(const LogLines&) = delete;

    const std::string& Text() const { return _text; }
    int Count() const { return _count; }

  private:
    std::string _text;
    int _count = 0;
    // Declared last, so the text and the count are ready before the sink can receive a message.
    const int64_t _sink;
};
