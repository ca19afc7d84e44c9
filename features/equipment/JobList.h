#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"

// From the servers' records of jobs to what the menus read.
namespace World {

// Their rows, in this order. One that master data lacks is logged and left out.
AvatarPassives GetAvatarPassiveList(const std::vector<int64_t>& passiveIds);

// Null where the deck can't be formed; its weapons are the bag's own.
std::shared_ptr<WeaponDeckInfo> CreateWeaponDeckInfo(IWeaponBagComponent& bag, const Types::JobWithDeck& job);

// Replaces the whole list. A job whose deck can't be formed keeps the one it had, or gets an empty one.
void SetJobInfos(IJobComponent& held, IWeaponBagComponent& bag, const std::vector<Types::JobWithDeck>& jobs,
                 const std::vector<Types::AvatarPassive>& passives,
                 const std::vector<Types::JobStatus>& statuses);

// For each parameter the highest limit that any job can reach, or one of these has.
CharacterStatus CalcurateCharacterStatusLimit(const IJobComponent& held);

}
