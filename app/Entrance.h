#pragma once

#include <cstdint>
#include <string>

#include "platform/core/Event.h"
#include "platform/core/Result.h"
#include "platform/core/Routine.h"
#include "platform/scene/Singletons.h"

namespace App {

// Lets the player in: from the guide to a character on the field, with the chat beside it. What it is doing
// and what went wrong stands in words that the first screen shows; after a failure it waits for TryAgain.
class Entrance : public Platform::SingletonComponent<Entrance> {
  public:
    static constexpr Platform::SingletonOptions Options{.Persistent = true, .CreateOnRequest = true};

    // What is going on, or what went wrong.
    const std::string& Message() const { return _message; }
    bool HasFailed() const { return _failed; }
    bool IsInside() const { return _inside; }
    void TryAgain() { _tryAgain = true; }

    int64_t CharacterId() const { return _characterId; }
    const std::string& CharacterName() const { return _characterName; }

    // After every change of the above.
    Platform::Event<> OnChanged;

    void OnStart() override;

  private:
    using Outcome = Platform::Result<>;

    Platform::Routine<> Run();
    Platform::Routine<Outcome> Enter();
    Platform::Routine<Outcome> FindServers();
    Platform::Routine<Outcome> LoadContent();
    Platform::Routine<Outcome> Connect();
    Platform::Routine<Outcome> ChooseCharacter();
    void Tell(std::string message, bool failed = false);

    std::string _message;
    bool _failed = false, _tryAgain = false, _lost = false, _inside = false;
    int64_t _characterId = 0;
    std::string _characterName;
    Platform::Subscription _lostLink, _information, _savedFor;
};

}
