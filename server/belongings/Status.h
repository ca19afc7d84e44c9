#pragma once

#include <vector>

#include "network/records/Battle.h"
#include "server/belongings/Character.h"

// What a character's job, weapon and collection make of it.
namespace Server {

// In that job, with that weapon in its hand.
CharacterStatus StatusOf(const Character& character, int64_t jobId, int64_t weaponId);
// As it stands.
CharacterStatus StatusOf(const Character& character);

// What its armour and accessories give to that job, as rows of the passives' duplicates; one may stand
// several times.
Ids AvatarDuplicatesOf(const Character& character, int64_t jobId);
// What its armour and accessories give to that job, as rows of the passives.
Ids AvatarPassivesOf(const Character& character, int64_t jobId);

// What the passives of its job, its collection, that weapon and a place give it at such a time.
std::vector<const Data::EnchantTable::Enchant*> PassiveEnchantsOf(const Character& character,
                                                                  PassiveTiming timing, int64_t weaponId,
                                                                  const std::vector<int32_t>& ofPlace);

std::vector<GmclWeaponSkillCostCorrectionInfo> CostCorrectionsOf(const Character& character);
bool MayHold(const Character& character, int64_t jobId, WeaponClass mainWeapon);

}
