/*
 * Turns the command line into an Options value, or into a Failure whose text tells the player what
 * was wrong. Read goes through the arguments once from left to right: a flag sets its field, and
 * an option with a value also takes the argument after it. The first unknown name or unfitting
 * value ends the reading, so a partly filled Options is not handed out. Both failure texts send
 * the player to --help, whose lines come from HelpText.
 */
#include "app/Options.h"

#include <string_view>

#include "platform/core/ParseNumber.h"

namespace App {

// ./run prints these lines before anything is built, so each is one string.
const char* Options::HelpText() {
    return "ドラヴィク物語\n"
           "\n"
           "  ./run                 plays, with the servers it needs on this machine\n"
           "\n"
           "  --no-window           runs without a window\n"
           "  --frames N            stops after N frames, but not before the title has come;\n"
           "                        with status 1 if it doesn't, or after any error\n"
           "  --picture FILE        writes the last frame as a PNG\n"
           "  --host URL            uses other servers than those on this machine\n"
           "  --link URL            opens the game with a link, such as dravik://restore/TOKEN\n"
           "  --player N            plays as the Nth player of this machine, up to 9, or as the\n"
           "                        next one if he plays already\n"
           "  --data FOLDER         keeps the player's things, the servers', log.txt and downloads there\n"
           "                        (else in ~/.local/share/dravik and ~/.cache/dravik)\n";
}

// Reading begins at index 0, so the caller must leave out the program's own name; it would be
// refused as an unknown option.
Platform::Result<Options> Options::Read(std::span<char* const> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        // Moves i on to the value, so that the loop doesn't take it for a name: with --frames 5 at
        // indexes 0 and 1, the next name is read at 2. After the last argument it gives an empty
        // string, which the check at the end of the loop refuses.
        const auto value = [&]() -> std::string { return i + 1 < arguments.size() ? arguments[++i] : ""; };
        std::string text;
        if (name == "--help" || name == "-h") {
            options.Help = true;
            continue;
        } else if (name == "--no-window") {
            options.NoWindow = true;
            continue;
        } else if (name == "--frames") {
            text = value();
            options.Frames = Platform::ParseNumber<int64_t>(text).value_or(0);
            // Clearing the text hands a bad number to the shared check below. What can't be parsed
            // counts as 0, so "x", "0" and "-3" all fail.
            if (options.Frames < 1) text.clear();
        } else if (name == "--player") {
            text = value();
            options.Player = Platform::ParseNumber<int64_t>(text).value_or(0);
            if (options.Player < 1 || options.Player > 9) text.clear();
        } else if (name == "--picture") {
            text = options.Picture = value();
        } else if (name == "--host") {
            text = options.Host = value();
        } else if (name == "--link") {
            text = options.Link = value();
        } else if (name == "--data") {
            text = options.Data = value();
        } else {
            return Platform::Failure{"There is no option " + std::string(name) + " (--help names them)"};
        }
        // Flags have gone on to the next argument before this, so only options that need a value
        // get here.
        if (text.empty()) return Platform::Failure{std::string(name) + " needs a fitting value (see --help)"};
    }
    return options;
}

}
