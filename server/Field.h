#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Areas.h"
#include "server/Gate.h"

namespace Server {

class Accounts;

// The areas in which players meet: who is where, and who walks.
class Field {
  public:
    Field(GameGate& game, Accounts& accounts, Timers& timers);
    // Everybody is kept where he stands.
    ~Field();

    // To where his character was last.
    void Enter(Player& player);
    // Sets the player off to an area. He is there once his game has loaded it. False for an unknown area.
    bool Send(Player& player, int64_t masterAreaId);

    void Leave(Player& player);

    // Everybody in the player's area, himself included; nobody while he is on his way.
    std::vector<Player*> Around(const Player& player) const;

  private:
    void Appear(Player& player);
    void BeginLeg(Player& player);

    GameGate& _game;
    Accounts& _accounts;
    Timers& _timers;
    int64_t _lastTeleport = 0;
};

}
