#pragma once

#include "platform/core/Event.h"
#include "platform/core/Routine.h"
#include "platform/scene/Component.h"

namespace Tovanel::UI {

using namespace Platform;

// For a window that sends what was changed in it as it closes. Whoever closes the game there keeps that too:
// the game ends once `save` has sent it, after a moment without an answer, or with the next wish.
[[nodiscard]] Subscription SaveBeforeQuitting(Component& window, Delegate<Routine<>()> save);

}
