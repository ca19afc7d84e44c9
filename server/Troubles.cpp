/*
 * Parses lines of place, kind and number into two maps, one for lines added by call and one for a
 * followed file, and finds which trouble applies to a message, an endpoint or a server. Both
 * sources go through the same parser. The file's map is emptied and filled again when the file's
 * time of change differs, which is noticed only when LookAtFile is called.
 */
#include "server/Troubles.h"

#include <charconv>
#include <filesystem>
#include <iterator>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/system/Files.h"

namespace Server {

using namespace Platform;

namespace {

// In the order of Kind: the index of a name found here is cast to it.
constexpr std::string_view KindNames[] = {"silent",  "hang-up",     "late",   "error",
                                          "rubbish", "maintenance", "refuse", "lag"};

std::string_view TakeUpTo(char end, std::string_view& text) {
    const size_t length = std::min(text.find(end), text.size());
    const std::string_view taken = text.substr(0, length);
    // The end character goes too. Without one the text is used up, which ends the loop in Read.
    text.remove_prefix(std::min(length + 1, text.size()));
    return taken;
}

std::string_view TakeWord(std::string_view& line) {
    line.remove_prefix(std::min(line.find_first_not_of(" \t\r"), line.size()));
    const std::string_view word = line.substr(0, line.find_first_of(" \t\r"));
    line.remove_prefix(word.size());
    return word;
}

// Puts the lines into the map, or throws.
void Read(std::string_view lines, auto& to) {
    while (!lines.empty()) {
        const std::string_view line = TakeUpTo('\n', lines);
        std::string_view rest = line;
        std::string_view place = TakeWord(rest);
        // Of cuts a path before its slash, so "/login/" must be kept as "/login" to be found.
        if (place.ends_with('/')) place.remove_suffix(1);
        const std::string_view kind = TakeWord(rest), number = TakeWord(rest);
        if (place.empty() || place.starts_with('#')) continue;
        const auto known = std::find(std::begin(KindNames), std::end(KindNames), kind);
        Troubles::Trouble trouble{Troubles::Kind(known - KindNames), 0};
        const auto [end, error] =
            std::from_chars(number.data(), number.data() + number.size(), trouble.Number);
        const bool isNumber =
            number.empty() || (error == std::errc() && end == number.data() + number.size());
        if (known == std::end(KindNames) || !isNumber)
            throw ArgumentError("No server can do this: " + std::string(line));
        // A bare "error" becomes error 1; the other kinds keep 0.
        if (number.empty() && trouble.Kind == Troubles::Kind::Error) trouble.Number = 1;
        to[std::string(place)] = trouble;
    }
}

}

void Troubles::Add(std::string_view lines) { Read(lines, _told); }

void Troubles::Follow(std::string file) {
    _file = std::move(file);
    LookAtFile();
}

void Troubles::LookAtFile() {
    std::error_code error;
    const auto written = std::filesystem::last_write_time(_file, error);
    const int64_t changedAt = error ? 0 : written.time_since_epoch().count();
    // A missing file counts as 0: deleting it empties the map once. The time is noted before
    // reading, so a wrong line is logged once per change and not at each look.
    if (changedAt == _fileChangedAt) return;
    _fileChangedAt = changedAt;
    _inFile.clear();
    if (error) return;
    const Result<std::string> lines = Files::ReadAll(_file);
    if (!lines) return Log::Error(lines.Error());
    try {
        Read(*lines, _inFile);
    } catch (const ArgumentError& wrong) {
        Log::Error(_file + ": " + wrong.what());
    }
}

std::optional<Troubles::Trouble> Troubles::Of(std::string_view place, std::string_view server) const {
    if (OnAsked && !place.empty()) OnAsked(place);
    const auto find = [this](std::string_view where) -> const Trouble* {
        for (const Told* told : {&_told, &_inFile}) {
            if (const auto found = told->find(where); found != told->end()) return &found->second;
        }
        return nullptr;
    };
    // "Login.CharacterList" is looked up whole, then as "Login"; "/login/session_token" is
    // followed by "/login", then nothing is left. Only then come the server and "all". At each
    // step an added line beats one from the file.
    while (!place.empty()) {
        if (const Trouble* found = find(place)) return *found;
        const size_t end = place.find_last_of("/.");
        place = place.substr(0, end == place.npos ? 0 : end);
    }
    for (const std::string_view where : {server, std::string_view("all")}) {
        if (const Trouble* found = find(where)) return *found;
    }
    return std::nullopt;
}

}
