#pragma once

#include "features/social/GroupUtility.h"
#include "platform/core/Routine.h"

namespace Tovanel::UI {

// The characters in the player's area, the player too.
std::vector<int64_t> AreaCharacterIds();

// Who is near, followed or recommended: each once, with a tag for each reason. A source that fails adds
// nobody.
Platform::Routine<CharacterList> GatherCharacters(std::vector<int64_t> omit);

}
