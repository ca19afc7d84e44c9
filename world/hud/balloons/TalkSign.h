#pragma once

#include "platform/ui/Canvas.h"
#include "ui/widgets/UIButton.h"

namespace World {

using namespace Platform;

// Over the head of somebody who lives here: a touch, and they say the next of their lines.
class TalkSign final : public Component {
  public:
    // False while somebody else has the word, and for who has nothing to say.
    bool Speak();

    void OnCreated() override;
    void OnStart() override;

    FIELDS(_canvas, _button);

  private:
    Ref<Canvas> _canvas;
    Ref<Tovanel::UI::UIButton> _button;
    size_t _said = 0;
};

}
