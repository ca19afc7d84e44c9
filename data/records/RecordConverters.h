#pragma once

#include <cstdint>
#include <glm/vec3.hpp>

#include "data/masterdata/Jobs.h"
#include "data/records/ActiveWeaponDeckInfo.h"
#include "data/records/CharacterStatus.h"
#include "data/records/Facing.h"
#include "network/records/Areas.h"
#include "network/records/Decks.h"
#include "network/records/Gachas.h"
#include "network/records/Obtained.h"
#include "network/records/Shops.h"
#include "platform/core/Enum.h"

// From what the servers send to what the game works with, and back.
namespace Data {

World::ActiveWeaponDeckInfo ToActiveDeckInfo(const Types::GmclActiveDeck& deck);
World::CharacterStatus ToCharacterStatus(const Types::UnitStatus& status);

inline glm::vec3 ToVector3(const Types::GmclPosition& position) {
    return {position.X, position.Y, position.Z};
}
World::Facing ToFacing(const Types::GmclPosition& position);
Types::GmclPosition ToGmclPosition(const glm::vec3& vector, World::Facing facing = World::Facing::Right);

// None for what is no item.
Types::ItemCategory ToItemCategory(Types::ShopResourceKind kind);
Types::ItemCategory ToItemCategory(Types::ShopItemCategory kind);
Types::ItemCategory ToItemCategory(Types::GachaConsumedItemCategory kind);

// Whether there are items or jobs in it. Coins, tickets and materials don't count.
bool AnyReward(const Types::ObtainedItemSet& set);

ENUM(ObtainedJobType, (NewJobs, 0), (Exp, 1), (Other, 2));
ObtainedJobType GetObtainedJobType(const Types::ObtainedJob& obtainedJob, bool asNewJob);
int64_t CalulateGainedExp(const Types::ObtainedJob& obtainedJob);
// The experience of all levels up to there.
int64_t CalculateTotalExp(const JobTable::JobRecord& masterJob, int64_t level, int64_t experiencePoint);

}
