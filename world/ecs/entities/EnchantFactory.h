#pragma once

#include "assets/operations/AsyncOperationHandle.h"
#include "data/masterdata/EquipmentVisuals.h"
#include "world/ecs/entities/FieldState.h"

namespace World {

class EnchantmentVisualKit;

// Builds a unit's list of enchantments, and fetches the effects that show them.
struct EnchantFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    EnchantNode& BuildEnchantNode(int64_t id);

    static const Data::EnchantmentVisualKitTable::EnchantmentVisualKit* GetVisualKitInfo(int32_t visualKitId);
    // A kit without a row is reported, and its handle is invalid.
    static Foundation::AsyncOperationHandle<Ref<SceneObject>> GetEnchantmentVisualKit(int32_t visualKitId);
    static void ReleaseVisualKitInstance(const Ref<EnchantmentVisualKit>& visualKitInstance);
};

}
