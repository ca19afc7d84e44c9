#include "server/Servers.h"

#include <vector>

#include "platform/frame/Loop.h"

namespace Server {

namespace {

std::vector<Servers*> s_byHand;
const Platform::Loop::Turn s_pass(Platform::Stage::ByHand, [] {
    for (Servers* servers : s_byHand) servers->Pass();
});

constexpr const char* ApiPath = "/api";

}

Servers::Servers(const std::string& folder, const std::string& content, Listener http)
    : Http(http),
      Api(Http, ApiPath),
      Game(Troubles, Timers),
      Chat(Troubles, Timers),
      Accounts(folder + "/accounts"),
      Field(Game, Accounts, Timers) {
    Troubles.Follow(folder + "/trouble.txt");
    Http.Spoil([this](const HttpRequest& request, HttpAnswer& answer) { Spoil(request, answer); });
    AnswerAccountLink(*this);
    AnswerGuide(*this, content);
    AnswerLogin(*this);
    s_byHand.push_back(this);
}

Servers::~Servers() { std::erase(s_byHand, this); }

void Servers::Pass() {
    Troubles.LookAtFile();
    Timers.Pass();
    Game.Pass();
    Chat.Pass();
}

bool Servers::Serve(double longestWait) {
    std::vector<pollfd> polled;
    const bool canWait = Http.AddTo(polled) && Game.Peer.AddTo(polled) && Chat.Peer.AddTo(polled);
    poll(polled.data(), polled.size(), canWait ? int(Timers.Left(longestWait) * 1000) + 1 : 1);
    Http.Pass();
    Pass();
    Game.Peer.Pass();
    Chat.Peer.Pass();
    return Http.Connections() + Game.Players().size() + Chat.Players().size() > 0;
}

void Servers::Spoil(const HttpRequest& request, HttpAnswer& answer) const {
    std::string_view path = request.Path;
    const bool isApi = path.starts_with(ApiPath);
    if (isApi) path.remove_prefix(std::string_view(ApiPath).size());
    const auto trouble = Troubles.Of(path, "http");
    if (!trouble) return;
    using enum Troubles::Kind;
    switch (trouble->Kind) {
        case Silent:
            answer.Trouble = HttpAnswer::Trouble::Hang;
            break;
        case HangUp:
            answer.Trouble = HttpAnswer::Trouble::Close;
            break;
        case Late:
            answer.Delay = trouble->Number;
            break;
        case Error:
            if (isApi) {
                answer = {.Body = Api::Envelope({.ErrorCode = int64_t(trouble->Number)})};
            } else {
                answer = {.Status = 500};
            }
            break;
        case Rubbish:
            answer = {.Body = "\xC1 neither one thing nor the other"};
            break;
        case Maintenance:
            if (isApi) {
                const Types::Maintenance maintenance{.Title = "メンテナンス中",
                                                     .Description = "しばらくお待ちください。"};
                answer = {.Body = Api::Envelope({.ErrorCode = 1, .Maintenance = maintenance})};
            }
            break;
        case Refuse:
            answer = {.Status = 403};
            break;
    }
}

}
