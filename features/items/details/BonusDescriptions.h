#pragma once

#include "features/items/details/BonusViews.h"
#include "ui/cards/ItemOrders.h"

namespace Tovanel::UI {

// One thing that an item gives at one level.
struct BonusDescription {
    int32_t Level;
    BonusKind Kind;
    std::string Header, Description;
    std::string LevelUpInfo = {};
    std::vector<int32_t> JobIds = {};
};

// Over the item's whole growth: by level, then by kind.
std::vector<BonusDescription> BonusDescriptionsOf(const BonusOrder& order);

}
