#pragma once

#include "platform/scene/Component.h"
#include "platform/text/PlainText.h"
#include "platform/ui/Selectable.h"

namespace App {

// What the player sees until the title has a screen of its own: what the game is doing, and a way on when
// something went wrong.
class FirstScreen : public Platform::Component {
  public:
    Platform::Ref<Platform::PlainText> message;
    Platform::Ref<Platform::PlainButton> retry;
    FIELDS(message, retry);

    void OnStart() override;

  private:
    void Show();

    Platform::Subscription _changed, _clicked;
};

}
