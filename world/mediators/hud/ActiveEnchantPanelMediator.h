#pragma once

#include <cstdint>
#include <vector>

#include "data/masterdata/Enchantments.h"
#include "foundation/collections/OrderedMap.h"
#include "world/ecs/components/BattleValues.h"
#include "world/mediators/Mediator.h"

namespace World {

using EnchantsByIcon = Foundation::OrderedMap<int32_t, std::vector<EnchantInfo>>;
using AreaPassives = std::vector<const Data::ExcelPassiveTable::Passive*>;

// The icons of what acts on the player: enchantments, and the passives of the area.
struct ActiveEnchantPanelMediator : UIMediator {
    Event<const EnchantsByIcon&> NotifyActiveEnchantUpdate;
    Event<const AreaPassives&> NotifyActiveAreaEnchantUpdate;
};

}
