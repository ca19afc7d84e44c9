/*
 * Joins the HTTP, game and chat servers in one object and drives them by repeated passes. The
 * constructor installs the answers of the listed subjects, then registers the object so that the
 * loop calls its Pass; Serve is the way for a program of its own, waiting in poll before it passes
 * the connections too. Misbehave and the Spoil hook consult Troubles about HTTP requests.
 * FollowMenus rereads the menus while the servers run.
 */
#include "server/Servers.h"

#include <filesystem>
#include <vector>

#include "network/tcp/EconomyFamilies.h"
#include "platform/core/Log.h"
#include "platform/frame/Loop.h"
#include "platform/system/Files.h"
#include "server/Subjects.h"
#include "server/content/Menus.h"
#include "server/field/Realm.h"
#include "server/people/Rooms.h"
#include "server/shop/News.h"

namespace Server {

namespace {

// Holds plain addresses: a constructor adds its object last, once it is complete, and the
// destructor must take it out or the loop would call a dead one.
std::vector<Servers*> s_serversByHand;
const Platform::Loop::Turn s_passServers(Platform::Stage::ByHand, [] {
    for (Servers* servers : s_serversByHand) servers->Pass();
});

constexpr const char* ApiPath = "/api";

constexpr void (*Subjects[])(Servers&) = {
    AnswerStore,  AnswerLogin,      AnswerBags,     AnswerCooking,  AnswerDecks,   AnswerLooks,
    AnswerEmotes, AnswerHarvest,    AnswerMovement, AnswerTeleport, AnswerHand,    AnswerSkirmishes,
    AnswerBoard,  AnswerFriendWarp, AnswerMissions, AnswerQuests,   AnswerGacha,   AnswerGifts,
    AnswerNews,   AnswerShop,       AnswerChat,     AnswerCircles,  AnswerProfiles};

// The file that was read last, and when it had been written.
using Edition = std::pair<std::string, std::filesystem::file_time_type>;

// A missing file does not throw here: last_write_time then gives the smallest time, which compares
// as an edition like any other.
Edition EditionOf(const std::string& file) {
    std::error_code missing;
    return {file, std::filesystem::last_write_time(file, missing)};
}

std::string OwnMenusFile() { return DataFolder() + "/menus.json"; }

const Menus& OwnMenus() {
    static const Menus menus = *Menus::Read(OwnMenusFile());
    return menus;
}

}

struct Servers::Insides {
    Insides(Servers& servers, const std::string& folder)
        : Folder(folder), Rooms(folder + "/social.json"), Realm(servers) {}

    const std::string Folder;
    Server::Menus Menus = OwnMenus();
    // Begins as the edition of the servers' own file, so the first FollowMenus reads nothing
    // unless the folder has its own.
    Edition MenusEdition = EditionOf(OwnMenusFile());
    Timer NextLookAtMenus;
    Server::Rooms Rooms;
    Server::Realm Realm;
};

// Members are built in the header's order. Realm receives *this from Insides before the references
// and Stage are bound, so its constructor must not use them.
Servers::Servers(const std::string& folder, const std::string& content, Listener http)
    : Accounts(folder + "/accounts"),
      Http(http),
      Api(Http, Accounts, ApiPath),
      Game(Troubles, Timers),
      Chat(Troubles, Timers),
      _insides(std::make_unique<Insides>(*this, folder)),
      Menus(_insides->Menus),
      Rooms(_insides->Rooms),
      Realm(_insides->Realm),
      Stage(*this) {
    FollowMenus();
    Troubles.Follow(folder + "/trouble.txt");
    Http.Instead([this](const HttpRequest& request) { return Misbehave(request); });
    // A late answer is still the usual one, so Late is handled here on the finished answer and
    // Misbehave lets it through.
    Http.Spoil([this](const HttpRequest& request, HttpAnswer& answer) {
        const auto trouble = TroubleOf(request);
        if (trouble && trouble->Kind == Troubles::Kind::Late) answer.Delay = trouble->Number;
    });
    AnswerGuide(*this, folder, content);
    AnswerAccountLink(*this, folder + "/mail");
    for (const auto answer : Subjects) answer(*this);
    s_serversByHand.push_back(this);
}

Servers::~Servers() { std::erase(s_serversByHand, this); }

void Servers::Pass() {
    Troubles.LookAtFile();
    Timers.Pass();
    Game.Pass();
    Chat.Pass();
}

void Servers::FollowMenus() {
    // Set again first, so that neither return below ends the watch.
    _insides->NextLookAtMenus.Start(Timers, 1, [this] { FollowMenus(); });
    const std::string inFolder = _insides->Folder + "/menus.json";
    const Edition edition = EditionOf(Platform::Files::Exists(inFolder) ? inFolder : OwnMenusFile());
    // The new edition is stored before the file is read, so a broken file is reported once and the
    // old menus stay until it is written again. The path is part of it, so deleting the folder's
    // file brings back the servers' own.
    if (std::exchange(_insides->MenusEdition, edition) == edition) return;
    auto menus = Server::Menus::Read(edition.first);
    if (!menus) return Platform::Log::Error(menus.Error());
    Menus = std::move(*menus);
    PublishNews(*this);
}

void Servers::TellBalance(const Account& account) {
    for (const auto& player : Game.Players()) {
        // 100 hard and 30 soft points go out as 130.
        if (player->Account == &account)
            player->Tell(Game.RozizIvuvo->OnUpdateNotification,
                         account.Wallet.HardPoint + account.Wallet.SoftPoint);
    }
}

bool Servers::Serve(double longestWait) {
    std::vector<pollfd> polled;
    // A false answer cuts the && short and leaves the others unpolled; the wait is then 1
    // millisecond, so they are passed soon anyway.
    const bool canWait = Http.AddTo(polled) && Game.Peer.AddTo(polled) && Chat.Peer.AddTo(polled);
    // poll counts milliseconds: 0.25 seconds left gives 251, and the extra one keeps it from
    // waking just before a timer is due.
    poll(polled.data(), polled.size(), canWait ? int(Timers.Left(longestWait) * 1000) + 1 : 1);
    Http.Pass();
    Pass();
    Game.Peer.Pass();
    Chat.Peer.Pass();
    return Http.Connections() + Game.Players().size() + Chat.Players().size() > 0;
}

std::optional<Troubles::Trouble> Servers::TroubleOf(const HttpRequest& request) const {
    std::string_view path = request.Path;
    // Troubles are looked up without the prefix: /api/a becomes /a.
    if (path.starts_with(ApiPath)) path.remove_prefix(std::string_view(ApiPath).size());
    return Troubles.Of(path, "http");
}

std::optional<HttpAnswer> Servers::Misbehave(const HttpRequest& request) const {
    const bool isApi = request.Path.starts_with(ApiPath);
    const auto trouble = TroubleOf(request);
    if (!trouble) return std::nullopt;
    switch (trouble->Kind) {
        case Troubles::Kind::Silent:
            return HttpAnswer{.Trouble = HttpAnswer::Trouble::Hang};
        case Troubles::Kind::HangUp:
            return HttpAnswer{.Trouble = HttpAnswer::Trouble::Close};
        case Troubles::Kind::Rubbish:
            return HttpAnswer{.Body = "\xC1 neither one thing nor the other"};
        case Troubles::Kind::Refuse:
            return HttpAnswer{.Status = 403};
        case Troubles::Kind::Error:
            if (!isApi) return HttpAnswer{.Status = 500};
            return HttpAnswer{.Body = Api::Envelope({.ErrorCode = int64_t(trouble->Number)})};
        case Troubles::Kind::Maintenance: {
            // Elsewhere only the status tells of it.
            if (!isApi) return std::nullopt;
            const Types::Maintenance maintenance{.Title = "メンテナンス中",
                                                 .Description = "しばらくお待ちください。"};
            return HttpAnswer{.Body = Api::Envelope({.ErrorCode = 1, .Maintenance = maintenance})};
        }
        case Troubles::Kind::Late:
        case Troubles::Kind::Lag:
            return std::nullopt;
    }
    return std::nullopt;
}

}
