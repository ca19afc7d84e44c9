#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "network/records/Areas.h"
#include "server/GamePeer.h"

namespace Server {

struct Account;
struct Character;

// From corner to corner.
struct Walk {
    std::vector<Types::GmclPosition> Way;
    size_t Leg = 0;    // from this corner to the next
    double Since = 0;  // by the real time
};

// A game at one of the two servers, and who plays it.
class Player {
  public:
    explicit Player(GamePeer::Client& link) : Link(link) {}
    Player(const Player&) = delete;

    GamePeer::Client& Link;
    // None until the game has shown its token.
    Server::Account* Account = nullptr;
    // None until one is selected.
    std::shared_ptr<Server::Character> Character;

    // The way to an area ends when the game has loaded it.
    int64_t TeleportId = 0;
    bool IsThere = false;
    // None while it stands.
    std::shared_ptr<Server::Walk> Walk;

    template <class Notification, class... Fields>
    void Tell(const Notification& notification, const Fields&... fields) {
        Send(notification.FamilyId, notification.Encode(fields...));
    }

  private:
    friend class Question;
    void Send(uint32_t familyId, GamePeer::CircularBuffer message);

    bool _isAnswering = false;
    std::vector<std::pair<uint32_t, GamePeer::CircularBuffer>> _afterTheAnswer;
};

}
