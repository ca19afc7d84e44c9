#pragma once

#include <vector>

#include "data/masterdata/Enchantments.h"

namespace Tovanel::UI {

// The passives that a job has from what is worn, for the door
//     {"window": "ui/items/AvatarPassive", "in": "OpenAvatarPassiveDescriptionTransition"}
using AvatarPassiveList = std::vector<const Data::ExcelPassiveTable::Passive*>;

struct IAvatarPassiveListGet {
    virtual AvatarPassiveList GetAvatarPassiveList() = 0;
};
struct IAvatarPassiveListSet {
    virtual void SetAvatarPassiveList(const AvatarPassiveList& passiveList) = 0;
};

}
