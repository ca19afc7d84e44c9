#include "world/ecs/entities/HeadUpDisplayDocker.h"

#include "platform/scene/ComponentFields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"

namespace World {

COMPONENT(HeadUpDisplayDockerImplementer);

}
