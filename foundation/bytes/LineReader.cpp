/*
 * Joins continued lines into one while it reads, and returns at the first line that is complete.
 */
#include "foundation/bytes/LineReader.h"

namespace Foundation::inline IO {

std::optional<std::string> LineReader::ReadLine() {
    constexpr const char* space = " \t\r\n\v\f";
    std::string result, line;
    bool goesOn = false;
    while (std::getline(_reader, line)) {
        line.erase(0, line.find_first_not_of(space));
        line.erase(line.find_last_not_of(space) + 1);
        if (line.empty() || line.starts_with('#')) {
            // After a backslash, an empty line or one with # is the last part of the joined line.
            if (!goesOn) continue;
            return result + line;
        }
        // Only an odd number continues the line: two at the end both stay, of three the last is
        // dropped.
        const size_t backslashes = line.size() - (line.find_last_not_of('\\') + 1);
        goesOn = backslashes % 2 == 1;
        if (!goesOn) return result + line;
        line.pop_back();
        result += line;
    }
    return result.empty() ? std::nullopt : std::optional(result);
}

}
