#include "platform/scene/ComponentFields.h"

namespace Foundation::Playmode {

using namespace Platform;

// Marks an object: what is tried out on its components while the game runs is worth keeping.
// Nothing uses it yet.
class SavePlaymodeChanges final : public Component {};
COMPONENT(SavePlaymodeChanges);

}
