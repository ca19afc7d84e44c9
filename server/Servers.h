#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "server/Accounts.h"
#include "server/Api.h"
#include "server/Field.h"
#include "server/Gate.h"
#include "server/HttpServer.h"
#include "server/Timers.h"
#include "server/Troubles.h"

namespace Server {

// Stands in for the game's servers on this machine: the guide, the HTTP API, the game server and the chat
// server. In a test it runs inside the process, carried by the steps of the loop:
//
//     Server::Servers servers(folder);
//     information.Initialize(servers.Url(), …);
//     servers.Tell("Session.Authentication late 20");
class Servers {
  public:
    // Players are kept in the folder; the same folder has them again. It may hold a file trouble.txt, which
    // is followed like what is told. Content is the folder of what the game loads, packed.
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

    // For what answers: one file each, named after what it is about.
    Server::Troubles Troubles;
    Server::Timers Timers;
    HttpServer Http;
    Server::Api Api;
    GameGate Game;
    ChatGate Chat;
    Server::Accounts Accounts;
    Server::Field Field;

  private:
    std::optional<Troubles::Trouble> TroubleOf(const HttpRequest& request) const;
    std::optional<HttpAnswer> Misbehave(const HttpRequest& request) const;
};

// What the servers act for.
void AnswerAccountLink(Servers& servers);
void AnswerGuide(Servers& servers, const std::string& content);
void AnswerLogin(Servers& servers);

}
