/*
 * Builds enchantment nodes, and turns a visual kit id into an effect object by way of the master
 * data row that holds its asset path. An instance goes back through ReleaseVisualKitInstance()
 * when it is no longer needed.
 */
#include "world/ecs/entities/EnchantFactory.h"

#include "app/session/ErrorHandler.h"
#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "world/views/skills/EnchantmentVisualKit.h"

namespace World {

EnchantNode& EnchantFactory::BuildEnchantNode(int64_t id) {
    return BuildPlain<EnchantNode, IEnchantComponent>(id);
}

const Data::EnchantmentVisualKitTable::EnchantmentVisualKit* EnchantFactory::GetVisualKitInfo(
    int32_t visualKitId) {
    return Data::Master().EnchantmentVisualKitTable->Find(visualKitId);
}

Foundation::AsyncOperationHandle<Ref<SceneObject>> EnchantFactory::GetEnchantmentVisualKit(
    int32_t visualKitId) {
    if (const auto* row = GetVisualKitInfo(visualKitId)) {
        return Foundation::AssetSystem::InstantiateAsync(row->VisualKitPath);
    }
    App::ErrorHandler::AddDevError("Missing enchant effect id: {0}", {visualKitId});
    return {};
}

void EnchantFactory::ReleaseVisualKitInstance(const Ref<EnchantmentVisualKit>& visualKitInstance) {
    // An empty reference is accepted and ignored.
    if (!visualKitInstance) return;
    // Reset before the release, while the kit's object is still held. The object goes back, not
    // just this component on it.
    visualKitInstance->Reset();
    Foundation::AssetSystem::ReleaseInstance(visualKitInstance->Object());
}

}
