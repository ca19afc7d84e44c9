#pragma once

#include <vector>

#include "network/records/Items.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Graphic.h"

namespace World {

using namespace Platform;

// A light in the colour of an element: it tints the graphics that it names, or else the one beside it.
class AnimaGlow : public Component {
  public:
    void SetElement(Types::Element element);

    void OnCreated() override { SetElement(_element); }

    FIELDS(_element, _effects);

  private:
    Types::Element _element{};
    std::vector<Ref<Graphic>> _effects;
};

// White where there is no element.
Color GlowOf(Types::Element element);

}
