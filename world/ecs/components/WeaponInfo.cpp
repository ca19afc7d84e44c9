/*
 * Pairs a weapon's master row with the status the server sent, and keeps the values that depend on
 * its level ready for the getters. Each accepted status goes through FollowLevel, so the duplicate
 * limit, fatal skill and parameters match the level at all times.
 */
#include "world/ecs/components/WeaponInfo.h"

#include "data/masterdata/FatalSkill.h"

namespace World {

// Only the row's address is kept, so the row must outlive the weapon.
WeaponInfo::WeaponInfo(const Row& weaponData, Types::Weapon weaponStatus)
    : _weaponData(&weaponData), _weaponStatus(std::move(weaponStatus)) {
    FollowLevel();
}

void WeaponInfo::UpdateWeaponStatus(const Row& weaponData, Types::Weapon weaponStatus) {
    if (weaponData.ID != MasterWeaponId()) return;
    const auto growth = [](const Types::Weapon& it) { return std::pair(it.Level, it.ExperiencePoint); };
    // Pairs compare the level first and the experience second: level 5 with 100 points beats level
    // 4 with 900. An equal growth passes, so that changes in other fields, such as the skill
    // level, still arrive.
    if (growth(weaponStatus) < growth(_weaponStatus)) return;
    _weaponStatus = std::move(weaponStatus);
    FollowLevel();
}

void WeaponInfo::FollowLevel() {
    const auto* limit = FirstWith(_weaponData->WeaponDuplicateLimits,
                                  &Data::WeaponTable::WeaponDuplicateLimit::Level, Level());
    // Without a limit for this level, a deck may hold one copy.
    _maxCountPerDeck = limit ? limit->DuplicateLimit : 1;
    _fatalSkill = Data::FindCurrentFatalSkill(*_weaponData, Level());
    _parameter = _weaponData->GetWeaponParameter(Level());
}

Types::SkillCategory WeaponInfo::FatalSkillCategory() const {
    return _fatalSkill ? _fatalSkill->Category : Types::SkillCategory::None;
}

const std::vector<Data::Anima>& WeaponInfo::RequireAnimas() const {
    // Static, because the function returns a reference that must stay valid after the call when
    // there is no fatal skill.
    static const std::vector<Data::Anima> none;
    return _fatalSkill ? _fatalSkill->RequireAnimas : none;
}

int32_t WeaponInfo::RequireAnimaCount() const { return CountOf(RequireAnimas()); }
int32_t WeaponInfo::ConsumeAnimaCount() const {
    return _fatalSkill ? CountOf(_fatalSkill->ConsumeAnimas) : 0;
}

}
