#pragma once

#include <string>

#include "platform/core/Color.h"
#include "ui/widgets/UiText.h"
#include "world/mediators/talk/ChatSubstance.h"

namespace Tovanel::UI::Utility {
class InputField;
}

// What all views of the talk share.
namespace Tovanel::UI::TalkLook {

template <class... Arguments>
std::string Text(int32_t id, const Arguments&... arguments) {
    return UiText::Format(UiTextType::UiCommunicationText, id, arguments...);
}

// The colour of a type of talk, laid this thickly (0 to 1) over another.
Color Tinted(const Color& ground, World::TalkType type, float strength);

// What was written, cut where no honest game would have let it go on.
std::string Words(const World::ChatSubstance& item);
// One line that stands for what was written, in which a stamp is only named.
std::string Summary(const World::ChatSubstance& item);

// Who writes more than one message holds is told so at once.
void LimitToOneMessage(Utility::InputField& field);

}
