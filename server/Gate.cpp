/*
 * Takes each message that a GamePeer receives to the question that answers it, and spoils
 * connections and answers as Troubles says. The callbacks set in the constructor keep _players in
 * step with the peer's links, and Answer goes from contract to family to question. Trouble is
 * looked up in two ways: under the gate's name for whole connections, and under the question's
 * name together with the gate's for single messages.
 */
#include "server/Gate.h"

#include <algorithm>
#include <utility>

#include "platform/core/Error.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "server/Family.h"

namespace Server {

namespace {

constexpr int MostStrangers = 100;

}

Gate::Gate(std::string name, const Troubles& troubles, Timers& timers)
    : _name(std::move(name)), _troubles(troubles), _timers(timers) {
    // Players are found by the address of their link. That address holds as long as the client
    // does, since the peer keeps its clients behind unique_ptr.
    const auto find = [this](const GamePeer::Client& link) {
        return std::ranges::find(_players, &link, [](const auto& player) { return &player->Link; });
    };
    Peer.OnConnected = [this](GamePeer::Client& link) {
        _players.push_back(std::make_shared<Player>(link));
        // The first of too many that have not said who they are makes room.
        const auto isStranger = [](const auto& player) { return !player->Account && !player->Link.IsOver(); };
        // The newcomer is counted too: with 100 strangers waiting, it is the 101st and the oldest
        // of them is hung up. That link counts as over from then on, so the next newcomer doesn't
        // pick it again.
        if (std::ranges::count_if(_players, isStranger) > MostStrangers)
            (*std::ranges::find_if(_players, isStranger))->Link.HangUp();
        const auto trouble = _troubles.Of(_name);
        // Set here as well as in Pass, so that a new link is silent from its start.
        link.IsSilent = IsSilent();
        if (trouble && trouble->Kind == Troubles::Kind::Refuse) link.HangUp();
    };
    Peer.OnMessage = [this, find](GamePeer::Client& link, GamePeer::TransactionData& message) {
        Answer(*find(link), message);
    };
    Peer.OnGone = [this, find](const GamePeer::Client& link) {
        const auto player = find(link);
        // Holds the player beyond its place in the list: OnGone still gets a living player, while
        // Players() no longer contains it.
        const std::shared_ptr<Player> gone = std::move(*player);
        _players.erase(player);
        if (OnGone) OnGone(*gone);
    };
}

bool Gate::IsSilent() {
    const auto trouble = _troubles.Of(_name);
    if (!trouble || trouble->Kind != Troubles::Kind::Lag)
        return trouble && trouble->Kind == Troubles::Kind::Silent;
    // The clock of a game that is started again begins anew.
    const double now = Platform::Clock::RealTime();
    // One state serves all links of the gate, so they stall and flow together. With a Number of 2,
    // a turn at 10.0 may draw 1.5: the state then stays until 11.5, flips and draws anew.
    if (now < _turnedAt || now >= _turnedAt + _turnsAfter) {
        _stalls = !_stalls;
        _turnedAt = now;
        _turnsAfter = Platform::Random::Range(0.0, trouble->Number);
    }
    return _stalls;
}

void Gate::Pass() {
    const auto trouble = _troubles.Of(_name);
    const auto kind = trouble ? std::optional(trouble->Kind) : std::nullopt;
    // Asked once before the loop, since asking can flip the state of a lagging line.
    const bool isSilent = IsSilent();
    for (const auto& player : _players) {
        player->Link.IsSilent = isSilent;
        if (kind == Troubles::Kind::HangUp || kind == Troubles::Kind::Maintenance) player->Link.HangUp();
    }
}

void Gate::Answer(const std::shared_ptr<Player>& player, GamePeer::TransactionData& message) {
    // The contract's number picks the family, and the payload picks the question within it.
    const auto family = _families.find(message.ContractId);
    if (family == _families.end())
        throw Platform::ArgumentError("There is no family " + std::to_string(message.ContractId));
    Question& question = family->second->Find(message.Payload);
    const auto trouble = _troubles.Of(question.Name, _name);
    if (!trouble) return question.Answer(*player, message.Payload, std::nullopt);
    switch (trouble->Kind) {
        case Troubles::Kind::Lag:
            question.Answer(*player, message.Payload, std::nullopt);
            break;
        case Troubles::Kind::Silent:
            break;
        case Troubles::Kind::HangUp:
        case Troubles::Kind::Maintenance:
            player->Link.HangUp();
            break;
        case Troubles::Kind::Late: {
            // The answer comes after this call has returned, so it needs a payload of its own. The
            // callback has the player by reference only; the shared pointer goes to the timers
            // beside it.
            const auto asked = std::make_shared<GamePeer::CircularBuffer>(message.Payload.Clone());
            _timers.After(trouble->Number, player,
                          [&question, &to = *player, asked] { question.Answer(to, *asked, std::nullopt); });
            break;
        }
        case Troubles::Kind::Rubbish:
            question.AnswerRubbish(*player);
            break;
        case Troubles::Kind::Refuse:
            question.Answer(*player, message.Payload, 1);
            break;
        case Troubles::Kind::Error:
            question.Answer(*player, message.Payload, int64_t(trouble->Number));
            break;
    }
}

// Fills the member of the same name that FAMILY_MEMBER declares; until the constructor's body
// runs, these pointers are null.
#define MAKE_FAMILY(Name) Name = Make<Network::Families::Name##Protocol<ServerSide>>();

GameGate::GameGate(const Troubles& troubles, Timers& timers) : Gate("game", troubles, timers) {
    EACH(MAKE_FAMILY, GAME_FAMILIES);
}

ChatGate::ChatGate(const Troubles& troubles, Timers& timers) : Gate("chat", troubles, timers) {
    EACH(MAKE_FAMILY, CHAT_FAMILIES);
}

#undef MAKE_FAMILY

}
