#pragma once

#include <cstdint>
#include <vector>

#include "data/masterdata/Enchantments.h"
#include "foundation/OrderedMap.h"
#include "world/ecs/components/BattleValues.h"
#include "world/mediators/Mediator.h"

namespace World {

// The icons of what acts on the player: enchantments, and the passives of the area.
struct ActiveEnchantPanelMediator : UIMediator {
    Event<const Foundation::OrderedMap<int32_t, std::vector<EnchantInfo>>&> NotifyActiveEnchantUpdate;
    Event<const std::vector<const Data::ExcelPassiveTable::Passive*>&> NotifyActiveAreaEnchantUpdate;
};

}
