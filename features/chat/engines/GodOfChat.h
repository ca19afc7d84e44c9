#pragma once

#include "foundation/Singleton.h"
#include "platform/core/Event.h"
#include "platform/core/Routine.h"

namespace World {

// Starts the link to the chat server once the character is in, and lets it go with the game's own link.
class GodOfChat : public Foundation::Singleton<GodOfChat>, public Platform::Alive {
  public:
    void Connect();
    void Disconnect();

  private:
    friend Singleton;
    GodOfChat() = default;
    ~GodOfChat() = default;

    Platform::TaskSlot _connectTask;
    Platform::Subscription _gameDisconnected;
};

}
