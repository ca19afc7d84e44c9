#pragma once

#include "assets/operations/AsyncOperationHandle.h"
#include "data/masterdata/EquipmentVisuals.h"
#include "world/views/builder/CharacterConfig.h"

namespace World {

class LegacyAccessory;
class LegacyUnit;
class LegacyWeapon;

// Makes the models of units, weapons and accessories from their master rows. The caller releases the handle,
// also that of a build that failed, and with it goes what was built: a unit is then empty again. A weapon or
// an accessory that is given to a unit is the unit's to release. A build may be over inside the call.
namespace AsyncBuilder {

using UnitHandle = Foundation::AsyncOperationHandle<Platform::Ref<LegacyUnit>>;
using WeaponHandle = Foundation::AsyncOperationHandle<Platform::Ref<LegacyWeapon>>;
using AccessoryHandle = Foundation::AsyncOperationHandle<Platform::Ref<LegacyAccessory>>;

// The unit is seen as it was until all that is new is there, and keeps the side to which it looks.
UnitHandle BuildCharacterAsync(LegacyUnit& unit, const CharacterConfig& config);
// By the rows of CreatureInfoTable and NpcInfoTable.
UnitHandle BuildCreatureAsync(LegacyUnit& unit, int32_t creatureID);
UnitHandle BuildNpcAsync(LegacyUnit& unit, int32_t creatureID);

WeaponHandle BuildWeaponAsync(int32_t id);
WeaponHandle BuildWeaponAsync(const Data::WeaponInfoTable::WeaponInfo& info);
AccessoryHandle BuildAccessoryAsync(int32_t id, Types::Race race);
AccessoryHandle BuildAccessoryAsync(Types::Race race, const Data::AccessoryInfoTable::AccessoryInfo& info);

// Whether any build is under way.
bool IsActive();

}

}
