#pragma once

#include <cstdint>
#include <vector>

#include "network/records/Gachas.h"

namespace Server {

// One weapon, by the rates that the player is shown.
int64_t RollWeapon(const std::vector<Types::GachaRarityProbability>& rates);

}
