#pragma once

#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// Counts seconds down to an action. It stops when its object is switched off.
class CountdownView final : public Component {
  public:
    // With 0 it takes the game's usual time.
    void StartCoutDown(Delegate<void()> countDownEnd, int32_t countDownCounter);
    // The second that is running still ends.
    void Pause() { _isPaused = true; }
    void Resume() { _isPaused = false; }
    // Without the action.
    void Finish() { _count.Stop(); }

    FIELDS(_countDownText);

  private:
    Routine<> Count(Delegate<void()> countDownEnd, int32_t counter);

    Ref<UITextReference> _countDownText;
    bool _isPaused = false;
    RoutineSlot _count;
};

}
