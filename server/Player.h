#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "server/GamePeer.h"

namespace Server {

struct Account;
struct Character;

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
