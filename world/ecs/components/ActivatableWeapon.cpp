/*
 * Builds a weapon card from the deck's entry and the master rows, copying what its skills need,
 * and later corrects the cost of the fatal skill. Costs are worked out anew from DefaultCost, so
 * corrections do not add up.
 */
#include "world/ecs/components/ActivatableWeapon.h"

#include <algorithm>

#include "data/masterdata/MasterDataTable.h"

namespace World {

using Platform::Need;

ActivatableWeapon::Skill::Skill(int32_t masterSkillId, int64_t skillId, int32_t skillLevel)
    : MasterSkillId(masterSkillId), SkillId(skillId), Level(skillLevel) {
    const auto& row = Data::Master().SkillTable->FindOrDefault(masterSkillId);
    DefaultCost = Cost = row.Cost;
    Rarirty = row.Rarity;
    Category = row.Category;
    SkillType = row.Type;
    MainTargetType = row.MainTarget;
    Range = row.Range;
    WaitTime = row.WaitTime;
    ConsumeAnimas = row.ConsumeAnimas;
    RequireAnimas = row.RequireAnimas;
    SkillName = row.Name;
    SkillNameKana = row.NameKana;
    SkillDescription = row.Description;
}

void ActivatableWeapon::Skill::UpdateCost(int32_t correction) {
    // Added in 64 bits so that the sum cannot overflow. From 100, a correction of -30 gives 70,
    // and one of -150 gives 0.
    Cost = int32_t(std::clamp<int64_t>(int64_t(DefaultCost) + correction, 0, INT32_MAX));
    IsCostReducted = Cost < DefaultCost;
}

// Looks the row up once and hands it to the private constructor, which needs it for several
// members.
ActivatableWeapon::ActivatableWeapon(const ActiveWeaponInfo& info)
    : ActivatableWeapon(info, Data::Master().WeaponTable->FindOrDefault(info.MasterWeaponId)) {}

ActivatableWeapon::ActivatableWeapon(const ActiveWeaponInfo& info, const Data::WeaponTable::Weapon& row)
    : MasterWeaponId(info.MasterWeaponId),
      Level(info.Level),
      WeaponClass(row.WeaponClass),
      WeaponElement(row.Element),
      FatalSkill(row.FatalSkillId, info.FatalSkillId, info.FatalSkillLevel) {
    if (info.NormalSkillId) NormalSkill.emplace(row.NormalSkillId, *info.NormalSkillId, 0);
}

ActivatableWeapon::Skill* ActivatableWeapon::TryGetSkill(int64_t skillId) {
    if (NormalSkill && NormalSkill->SkillId == skillId) return &*NormalSkill;
    return FatalSkill.SkillId == skillId ? &FatalSkill : nullptr;
}

void ActivatableWeapon::UpdateSpecialityStatus(const WeaponClasses& specialityWeaponClasses) {
    IsSpecialityWeaponClass = specialityWeaponClasses.contains(WeaponClass);
}

void ActivatableWeapon::UpdateCost(const WeaponCostCorrectionTable& table) {
    const auto correction = table.TryGetCost(WeaponClass, WeaponElement);
    // Without an entry the cost stays as the last correction left it.
    if (!correction) return;
    FatalSkill.UpdateCost(*correction);
    // Once true it stays so: corrections of -10 and then 0 leave IsCostReducted false but this
    // true.
    IsCostReduced |= FatalSkill.IsCostReducted;
}

}
