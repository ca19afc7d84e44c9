/*
 * Keeps the harvest tools and, for each collect method, the one used last. Both hold the same
 * shared objects, so a status update reaches them at once.
 */
#include "world/ecs/entities/holdings/HarvestToolHoldings.h"

#include "world/ecs/entities/holdings/Search.h"

namespace World {

using Tool = IHarvestToolBagComponent::Tool;

Tool IHarvestToolBagComponent::AddOrUpdateHarvestTool(const Types::GmclCollectTool& status) {
    const int32_t id = int32_t(status.MasterCollectToolId);
    Tool tool = Holdings::FindShared(HarvestTools, id, &HarvestToolInformation::MasterHarvestToolId);
    if (tool) {
        tool->UpdateHarvestToolStatus(id, status);
    } else {
        tool = HarvestTools.emplace_back(std::make_shared<HarvestToolInformation>(id, status));
    }
    Tool& last = _lastUseHarvestTools[tool->Method];
    // With a last use at 100, a tool used at 200 takes its place, and one used at 100 or without a
    // time does not. A tool without a time gives way to whichever comes next.
    if (!last || !last->LastUsedAt() || last->LastUsedAt() < tool->LastUsedAt()) last = tool;
    return tool;
}

Tool IHarvestToolBagComponent::GetLastUseHarvestTool(Types::CollectMethod method) const {
    const auto last = _lastUseHarvestTools.find(method);
    return last == _lastUseHarvestTools.end() ? nullptr : last->second;
}

HarvestToolBagNode& HarvestToolBagFactory::Build(int64_t id) {
    return BuildPlain<HarvestToolBagNode, IHarvestToolBagComponent>(id);
}

}
