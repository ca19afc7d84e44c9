#pragma once

#include <cstdint>
#include <vector>

#include "data/masterdata/Weapons.h"
#include "network/records/Items.h"

namespace World {

// A weapon that the player owns. The bag and all decks share it, so that they all see it grow.
class WeaponInfo {
  public:
    using Row = Data::WeaponTable::Weapon;

    WeaponInfo(const Row& weaponData, Types::Weapon weaponStatus);

    // Another weapon's row changes nothing, nor does a smaller growth: weapons only grow, and the lists of
    // jobs and decks bring older copies of them.
    void UpdateWeaponStatus(const Row& weaponData, Types::Weapon weaponStatus);

    const Row& WeaponData() const { return *_weaponData; }
    int32_t MasterWeaponId() const { return _weaponData->ID; }
    Types::Element Element() const { return _weaponData->Element; }
    Types::Rarity Rarity() const { return _weaponData->Rarity; }
    Types::WeaponClass WeaponClass() const { return _weaponData->WeaponClass; }

    const Types::Weapon& ToGmclWeapon() const { return _weaponStatus; }
    int32_t Level() const { return int32_t(_weaponStatus.Level); }
    int32_t FatalSkillLevel() const { return int32_t(_weaponStatus.SkillLevel); }
    int64_t ExperiencePoint() const { return _weaponStatus.ExperiencePoint; }
    int64_t ObtainedAt() const { return _weaponStatus.ObtainedAt; }

    // At its level.
    int32_t MaxCountPerDeck() const { return _maxCountPerDeck; }
    const Data::WeaponTable::WeaponParameter& CurrentWeaponParameter() const { return _parameter; }
    int64_t Hp() const { return _parameter.Hp; }
    int64_t Attack() const { return _parameter.Attack; }
    int64_t MagicAttack() const { return _parameter.MagicAttack; }
    int64_t Critical() const { return _parameter.Critical; }
    int64_t DamageLimit() const { return _parameter.DamageLimit; }
    int64_t HealLimit() const { return _parameter.HealLimit; }

    // The category of the fatal skill that it has at its level.
    Types::SkillCategory FatalSkillCategory() const;
    int64_t RequireEp() const { return _fatalSkill ? _fatalSkill->Cost : 0; }
    const std::vector<Data::Anima>& RequireAnimas() const;
    int32_t RequireAnimaCount() const;
    int32_t ConsumeAnimaCount() const;

    bool operator==(const WeaponInfo& other) const { return _weaponStatus.Id == other._weaponStatus.Id; }

  private:
    void FollowLevel();

    const Row* _weaponData;
    Types::Weapon _weaponStatus;
    Data::WeaponTable::WeaponParameter _parameter;
    const Data::SkillTable::Skill* _fatalSkill = nullptr;
    int32_t _maxCountPerDeck = 1;
};

}
