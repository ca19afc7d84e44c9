#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Enum.h"

namespace Server {

// What the servers are told to do wrong: a line says where and what.
//
//     Login.CharacterList error 1        one message
//     /login/session_token/create late 3 one endpoint; /login would be all below it
//     Session silent                     a family
//     chat hang-up                       a whole server: game, chat or http
//     all maintenance
//
// The narrowest place decides. Lines that begin with # say nothing.
class Troubles {
  public:
    // silent: no answer; from a whole server no sign of life either.
    // hang-up: the connection ends instead of an answer; a whole server ends them all.
    // late N: answers after so many seconds.
    // lag N: of a connection: it stalls again and again, each time for up to so many seconds. Nothing is
    // lost. error N: with this error code. rubbish: with what can't be read. maintenance: says that it is
    // being maintained; what can't say so hangs up. refuse: turns down what is asked; a whole server takes
    // nobody new.
    ENUM(Kind, (Silent, 0), (HangUp, 1), (Late, 2), (Error, 3), (Rubbish, 4), (Maintenance, 5), (Refuse, 6),
         (Lag, 7));
    struct Trouble {
        Kind Kind{};
        double Number = 0;
    };

    // Throws for what is no such line.
    void Add(std::string_view lines);
    void Clear() { _told.clear(); }

    // Reads the file anew whenever it has changed. What it says stands beside what was added.
    void Follow(std::string file);
    void LookAtFile();

    // Hears whatever is asked, by the place that a trouble would name.
    std::function<void(std::string_view place)> OnAsked;

    // For a message, by its name and its server; for an endpoint, by its path.
    std::optional<Trouble> Of(std::string_view place, std::string_view server) const;
    std::optional<Trouble> Of(std::string_view server) const { return Of("", server); }

  private:
    using Told = std::map<std::string, Trouble, std::less<>>;
    Told _told, _inFile;
    std::string _file;
    int64_t _fileChangedAt = 0;
};

}
