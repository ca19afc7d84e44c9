#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "network/tcp/ContractBuilder.h"
#include "platform/core/Each.h"
#include "server/GamePeer.h"
#include "server/Player.h"
#include "server/Timers.h"
#include "server/Troubles.h"

namespace Server {

class Family;
struct ServerSide;

// One of the two servers that games connect to. It knows its players and finds for every message the family
// that answers it. Families are answered by the handlers set in them (see Family.h).
class Gate {
  public:
    Gate(std::string name, const Troubles& troubles, Timers& timers);

    GamePeer Peer;

    const std::vector<std::shared_ptr<Player>>& Players() const { return _players; }
    const std::unordered_map<uint32_t, std::shared_ptr<Family>>& Families() const { return _families; }
    std::function<void(Player&)> OnGone;

    // Does to whole connections what the servers are told to do wrong.
    void Pass();

  protected:
    // Compiled in server/families.
    template <class T>
    std::shared_ptr<T> Make();

  private:
    void Answer(const std::shared_ptr<Player>& player, GamePeer::TransactionData& message);
    bool IsSilent();

    const std::string _name;  // game or chat
    const Troubles& _troubles;
    Timers& _timers;
    std::unordered_map<uint32_t, std::shared_ptr<Family>> _families;
    std::vector<std::shared_ptr<Player>> _players;
    // On a line that lags.
    bool _stalls = false;
    double _turnedAt = 0, _turnsAfter = 0;
};

#define FAMILY_MEMBER(Name) std::shared_ptr<Network::Families::Name##Protocol<ServerSide>> Name;

struct GameGate : Gate {
    GameGate(const Troubles& troubles, Timers& timers);
    EACH(FAMILY_MEMBER, GAME_FAMILIES)
};

struct ChatGate : Gate {
    ChatGate(const Troubles& troubles, Timers& timers);
    EACH(FAMILY_MEMBER, CHAT_FAMILIES)
};

#undef FAMILY_MEMBER

}
