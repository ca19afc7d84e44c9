/*
 * Hands out one logger for each name and puts that name, in bold and perhaps coloured, before what
 * it writes.
 */
#include "foundation/Logger.h"

#include <map>

#include "foundation/Throw.h"
#include "platform/core/Log.h"

namespace Foundation::inline Logging {

Logger& Logger::Get(std::string_view name, std::string_view color) {
    // The references handed out stay good as loggers are added, since a map does not move its
    // entries.
    static std::map<std::string, Logger, std::less<>> loggers;
    if (name.empty()) Throw::ArgumentNullException(ExceptionArgument::name);
    const auto found = loggers.find(name);
    if (found != loggers.end()) return found->second;
    std::string prefix = "<b>" + std::string(name) + "</b>";
    // "Sound" in red becomes <color=red><b>Sound</b></color>, and a space follows before the
    // message.
    if (!color.empty()) prefix = "<color=" + std::string(color) + ">" + prefix + "</color>";
    return loggers.emplace(name, Logger(prefix + " ")).first->second;
}

void Logger::Log(std::string_view msg) const { Platform::Log::Info(_prefix + std::string(msg)); }
void Logger::LogWarning(std::string_view msg) const { Platform::Log::Warning(_prefix + std::string(msg)); }
void Logger::LogError(std::string_view msg) const { Platform::Log::Error(_prefix + std::string(msg)); }

}
