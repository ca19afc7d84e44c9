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
    Http.Instead([this](const HttpRequest& request) { return Misbehave(request); });
    Http.Spoil([this](const HttpRequest& request, HttpAnswer& answer) {
        const auto trouble = TroubleOf(request);
        if (trouble && trouble->Kind == Troubles::Kind::Late) answer.Delay = trouble->Number;
    });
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

std::optional<Troubles::Trouble> Servers::TroubleOf(const HttpRequest& request) const {
    std::string_view path = request.Path;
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
            return std::nullopt;
    }
    return std::nullopt;
}

}
