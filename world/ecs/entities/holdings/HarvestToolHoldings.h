/*
 * Declares a bag of harvest tools that also remembers the last used tool for each collect method.
 */
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "world/ecs/components/HarvestToolInformation.h"
#include "world/ecs/entities/PlainFactory.h"

namespace World {

struct IHarvestToolBagComponent : virtual IComponent {
    using Tool = std::shared_ptr<HarvestToolInformation>;

    std::vector<Tool> HarvestTools;

    Tool AddOrUpdateHarvestTool(const Types::GmclCollectTool& status);
    // Null where there is no tool for the method.
    Tool GetLastUseHarvestTool(Types::CollectMethod method) const;

  private:
    // Kept up by AddOrUpdateHarvestTool alone: a tool put straight into HarvestTools does not show
    // up here.
    std::map<Types::CollectMethod, Tool> _lastUseHarvestTools;
};

struct HarvestToolBagNode : Node {
    Ref<IHarvestToolBagComponent> HarvestToolBag;
    FIELDS(HarvestToolBag);
};

struct HarvestToolBagFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    HarvestToolBagNode& Build(int64_t id);
};

}
