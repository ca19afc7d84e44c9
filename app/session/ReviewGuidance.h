#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Singletons.h"

namespace App {

// Asks once for a rating in the store, in town, after a chosen quest has been cleared.
class ReviewGuidance : public Platform::SingletonComponent<ReviewGuidance> {
  public:
    static constexpr Platform::SingletonOptions Options{.Persistent = true};

    // The chosen quest has been cleared.
    void SetupReviewGuidance();
    // Asks, if it is due.
    void ReviewGuidanceView();
    // Again when the system's events have been reset.
    void ListenForTeleports();

    void OnEnabled() override { ListenForTeleports(); }
    void OnDisabled() override { _teleport.End(); }

  private:
    Platform::Subscription _teleport;
};

namespace ReviewUtil {
// Opens the game's page in the store.
void Request();
}

}
