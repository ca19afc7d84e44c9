#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Battle.h"
#include "world/ecs/components/BattleValues.h"
#include "world/mediators/Mediator.h"

namespace World {

// Enchantments that come, act and go.
struct EnchantMediator : NetworkMediator {
    Event<int64_t /*casterUnitId*/, int64_t /*targetUnitId*/, const EnchantInfo&> NotifyEnchantAdd;
    // Without an end time.
    Event<int64_t /*unitId*/, const EnchantInfo&> NotifyEnchantRemove;
    Event<int64_t /*unitId*/, int64_t /*enchantInstanceId*/, Types::EnchantEffect, int64_t /*amount*/>
        NotifyEnchantEffect;
    // Those that a unit carries when it appears.
    Event<int64_t /*unitId*/, const std::vector<Types::GmclAppearEnchant>&> NotifyAppearEnchant;
};

}
