#pragma once

#include <array>

#include "platform/scene/Calls.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// The id by which players find a character, in its groups of 1, 4, 4 and 4.
namespace CharacterSearchIdFunc {

// One that is written with "-" is split there.
std::vector<std::string> Split(std::string_view id);
std::string Join(std::span<const Ref<UITextReference>> src);

}

class UISearchId final : public Component {
  public:
    // Boxes for which there is no group stay empty.
    void Apply(std::string_view id);
    void CopyToClipboard();

    FIELDS(AS(_textId, "texts"));
    CALLS(CopyToClipboard);

  private:
    std::array<Ref<UITextReference>, 4> _textId;
};

}
