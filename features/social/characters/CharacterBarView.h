#pragma once

#include "features/social/characters/CharacterBarBase.h"
#include "ui/widgets/AssetImage.h"

namespace Tovanel::UI {

// A player in the lists of windows, with an icon for each answer of the profile: ui/social/CharacterBar.
class CharacterBarView final : public CharacterBarBase {
  public:
    void Setup(const SimpleProfilePlus& src);

    FIELDS_AFTER(CharacterBarBase, _answerIconTemplate, _answerIconNode);

  private:
    Asset<AssetImage> _answerIconTemplate;
    Ref<SceneObject> _answerIconNode;
    std::vector<Ref<AssetImage>> _answerIcons;
};

}
