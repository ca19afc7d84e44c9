#pragma once

#include "server/GamePeer.h"

namespace Server {

struct Account;
struct Hero;

// A game at one of the two servers, and who plays it.
class Player {
  public:
    explicit Player(GamePeer::Client& link) : Link(link) {}
    Player(const Player&) = delete;

    GamePeer::Client& Link;
    // None until the game has shown its token.
    Server::Account* Account = nullptr;
    // None until a character is in play.
    Server::Hero* Hero = nullptr;

    template <class Notification, class... Fields>
    void Tell(const Notification& notification, const Fields&... fields) {
        Link.Send(notification.FamilyId, notification.Encode(fields...));
    }
};

}
