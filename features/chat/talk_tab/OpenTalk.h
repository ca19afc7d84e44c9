#pragma once

#include "world/mediators/talk/TalkValue.h"

namespace Tovanel::UI {

// Shows a private room in the information panel, and closes the profile that led there.
void OpenTalk(World::TalkValue room);

}
