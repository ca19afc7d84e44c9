#pragma once

#include <string>
#include <string_view>

namespace Foundation::inline Logging {

// Writes to the game's log with a name in front: Logger::Get("SoundManager").Log("ready").
class Logger {
  public:
    // One logger a name, which keeps the colour of the first call.
    static Logger& Get(std::string_view name, std::string_view color = {});

    void Log(std::string_view msg) const;
    void LogWarning(std::string_view msg) const;
    void LogError(std::string_view msg) const;

  private:
    explicit Logger(std::string prefix) : _prefix(std::move(prefix)) {}

    std::string _prefix;
};

}
