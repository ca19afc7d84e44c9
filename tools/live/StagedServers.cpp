/*
 * Runs the servers in a process of their own for a scripted game, which finds them through the
 * address file and sends short cuts down a pipe; serving and reading take turns in one loop.
 */
#include <iostream>
#include <poll.h>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "server/Servers.h"
#include "tools/script/Script.h"
#include "tools/script/ShortCuts.h"

using namespace Platform;

// The servers for a staged script. Each line of their input is a character's id and a short cut.
int main(int count, char** arguments) {
    if (count != 2) return 2;
    const std::string folder = arguments[1];
    Clock::RunLive();
    Server::Servers servers(folder, Folders::Content() + "-server");
    servers.SkipsTutorial = true;
    servers.GivesLoginBonuses = false;
    // Written once the servers exist, since the game waits for this file to appear and then reads
    // their address from it.
    if (!Files::WriteAll(folder + "-address", servers.Url())) return 1;

    // poll sees the pipe, not a buffer: a second line read ahead would lie there until a third
    // came.
    std::setvbuf(stdin, nullptr, _IONBF, 0);
    for (pollfd input{.events = POLLIN};; servers.Serve(0.01)) {
        if (poll(&input, 1, 0) <= 0) continue;
        std::string text;
        if (!std::getline(std::cin, text)) return 0;
        try {
            Scripts::Line line(text);
            const auto characterId = line.Next<int64_t>();
            Scripts::TakeShortCut(servers, characterId, line.Rest());
        } catch (...) {
            Log::Exception(std::current_exception(), text);
        }
    }
}
