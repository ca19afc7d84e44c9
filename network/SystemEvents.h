#pragma once

#include <cstdint>

#include "foundation/Singleton.h"
#include "platform/core/Event.h"

namespace App {

// What the whole game hears of its connection, its character and its way between areas.
class SystemEvents : public Foundation::Singleton<SystemEvents> {
  public:
    Platform::Event<int64_t> OnLoggedIn;  // the character's id
    Platform::Event<> OnLoggedOut;
    Platform::Event<> OnConnected;
    Platform::Event<> OnDisconnected;
    Platform::Event<> OnBeginTeleport;
    Platform::Event<> OnTeleportCompleted;

    // Takes away every listener, when the game leaves a session.
    void Reset();

  private:
    friend Singleton;
    SystemEvents() = default;
    ~SystemEvents() = default;
};

}
