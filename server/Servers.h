#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "server/Accounts.h"
#include "server/Api.h"
#include "server/Gate.h"
#include "server/HttpServer.h"
#include "server/Stage.h"
#include "server/Timers.h"
#include "server/Troubles.h"

namespace Server {

struct Menus;
class Realm;
class Rooms;

// Stands in for the game's servers on this machine: the guide, the HTTP API, the game server and the chat
// server. In a test it runs inside the process, carried by the steps of the loop:
//
//     Server::Servers servers(folder);
//     information.Initialize(servers.Url(), …);
//     servers.Tell("Session.Authentication late 20");
//     servers.Stage.Give(characterId, Types::ItemCategory::GuildCoin, 0, 1000);
class Servers {
    struct Insides;

  public:
    // Players are kept in the folder; the same folder has them again. It may hold a file trouble.txt, which
    // is followed like what is told, and a menus.json in place of the servers' own. The members of a
    // guide.json or a status.json there replace those of the guide and the status: {"update_required": true}.
    // Letters are put into its mail/. Content is the folder of what the game loads, packed.
    explicit Servers(const std::string& folder, const std::string& content = "",
                     Listener http = Listener::Open());
    Servers(const Servers&) = delete;
    ~Servers();

    // Where the game begins: the guide is below it.
    std::string Url() const { return Http.Url(); }

    // Does what is due, but for the connections, which have their own turns. The loop calls it.
    void Pass();
    // In a program of its own: waits for something to do, at most so many seconds, and does it. False when
    // nobody is connected.
    bool Serve(double longestWait);

    // What to do wrong from now on (see Troubles.h), until it is forgotten.
    void Tell(std::string_view trouble) { Troubles.Add(trouble); }
    void Forget() { Troubles.Clear(); }

    // To whoever plays this account, after its wallet has changed.
    void TellBalance(const Account& account);

    // A new character begins with the tutorial behind it.
    bool SkipsTutorial = true;
    // Their calendar stands in the way of whatever else a test wants of the town.
    bool GivesLoginBonuses = true;

    // For what answers: one file each, named after what it is about.
    Server::Troubles Troubles;
    Server::Timers Timers;
    Server::Accounts Accounts;
    HttpServer Http;
    Server::Api Api;
    GameGate Game;
    ChatGate Chat;

  private:
    const std::unique_ptr<Insides> _insides;

  public:
    Server::Menus& Menus;
    Server::Rooms& Rooms;
    Server::Realm& Realm;
    Server::Stage Stage;

  private:
    std::optional<Troubles::Trouble> TroubleOf(const HttpRequest& request) const;
    std::optional<HttpAnswer> Misbehave(const HttpRequest& request) const;
    void FollowMenus();
};

// What the servers act for, beside the subjects of Subjects.h.
void AnswerAccountLink(Servers& servers, const std::string& mailFolder);
void AnswerGuide(Servers& servers, const std::string& folder, const std::string& content);

}
