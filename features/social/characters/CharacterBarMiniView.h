#pragma once

#include "features/social/characters/CharacterBarBase.h"

namespace Tovanel::UI {

// A player where room is short, marked if recommended: ui/social/CharacterBarMini.
class CharacterBarMiniView final : public CharacterBarBase {
  public:
    void Setup(const SimpleProfilePlus& src);

    FIELDS_AFTER(CharacterBarBase, _attentionMark);

  private:
    Ref<SceneObject> _attentionMark;
};

}
