#pragma once

#include "network/records/Areas.h"
#include "network/records/Drops.h"
#include "world/ecs/entities/UnitComponents.h"

namespace Platform {
class NavigationObstacle;
}

// The units that stand still: warp points, harvest points, the quest board.
namespace World {

class Harvest;
class Warp;

struct IWarpViewComponent : virtual IComponent {
    Linked<Warp> WarpView{*this};
    Types::WarpPointType Type{};
    Bounds2 Range;  // on the ground
    Linked<NavigationObstacle> NavMeshObstacle{*this};
};

struct WarpViewNode : Node {
    Ref<IWarpViewComponent> WarpViewComponent;
    Ref<ITransformComponent> Transform;
    FIELDS(WarpViewComponent, Transform);
};

struct IHarvestViewComponent : virtual IComponent {
    Linked<Harvest> HarvestView{*this};
    Foundation::OwnedHandle<Asset<SceneObject>> ViewHandle;  // of the model's template
    Types::CollectMethod HarvestMethod{};
    int32_t MasterHarvestVisualId = -1;
};

struct HarvestViewNode : Node {
    Ref<IHarvestViewComponent> View;
    Ref<IVisibleUnitComponent> Visible;
    Ref<ITransformComponent> Transform;
    Ref<ITouchableUnitComponent> Touchable;
    FIELDS(View, Visible, Transform, Touchable);
};

struct IHarvestInformationComponent : virtual IComponent {
    int32_t MasterHarvestId = 0;
};

struct HarvestInformationNode : Node {
    Ref<IHarvestInformationComponent> Info;
    FIELDS(Info);
};

// Players open the board by its QuestBoardEventTrigger. Nothing uses it yet.
struct QuestBoardNode : Node {
    Ref<ITransformComponent> Transform;
    Ref<ITouchableUnitComponent> Touchable;
    Ref<IInteractableUnitComponent> Interactable;
    FIELDS(Transform, Touchable, Interactable);
};

}
