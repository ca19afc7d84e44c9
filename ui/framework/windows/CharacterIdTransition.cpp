/*
 * Makes a component of the transition that pairs GetCharacterId with SetCharacterId.
 */
#include "ui/framework/windows/CharacterIdTransition.h"

namespace Tovanel::UI {

COMPONENT(CharacterIdTransition);

}
