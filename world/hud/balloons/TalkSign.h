#pragma once

#include "platform/ui/Canvas.h"
#include "ui/widgets/UIButton.h"
#include "world/mediators/menus/MentionInvokeMediator.h"

namespace World {

using namespace Platform;

// Over the head of somebody who lives here: a touch, and they say the next of their lines. It is not there
// while nobody can be asked, as during the first lessons.
class TalkSign final : public Component {
  public:
    // False while somebody else has the word. Who has nothing to say need not wait for it.
    bool Speak();

    void OnCreated() override;
    void OnStart() override;

    FIELDS(_canvas, _button);

  private:
    Routine<> Appear();
    // When nobody else has the word any more.
    Routine<> SpeakInTurn();

    Ref<Canvas> _canvas;
    Ref<Tovanel::UI::UIButton> _button;
    Receiver<MentionInvokeMediator> _guide;
    RoutineSlot _turn;
    size_t _said = 0;
};

}
