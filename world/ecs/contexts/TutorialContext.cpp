#include "world/ecs/contexts/TutorialContext.h"

#include "platform/scene/ComponentFields.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/ContextTemplateHolder.h"

namespace World {

COMPONENT(TutorialContext);

WorldPlan TutorialContext::Plan() const { return WorldPlan::Whole(WorldKind::Tutorial); }

void TutorialContext::OnLowMemory() {
    Log::Warning("Low Memory!!");
    FieldContext::OnLowMemory();
}

}
