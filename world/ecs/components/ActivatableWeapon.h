#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "data/masterdata/Weapons.h"
#include "data/records/ActiveWeaponDeckInfo.h"
#include "world/ecs/components/WeaponCostCorrectionTable.h"

namespace World {

using WeaponClasses = std::set<Types::WeaponClass>;

// A weapon as a card of the battle panel.
struct ActivatableWeapon {
    // Without its master row it is a skill with nothing set.
    struct Skill {
        Skill(int32_t masterSkillId, int64_t skillId, int32_t skillLevel);
        void UpdateCost(int32_t correction);

        int32_t MasterSkillId;
        int64_t SkillId;  // its id for the time of the battle
        int32_t Level;
        int64_t ReusableTime = 0;  // on the server's clock
        int32_t DefaultCost, Cost;
        bool IsCostReducted = false;  // by the last correction
        Types::SkillRarity Rarirty;
        Types::SkillCategory Category;
        Types::SkillType SkillType;
        Types::SkillMainTarget MainTargetType;
        glm::vec3 Range;
        int32_t WaitTime;
        std::vector<Data::Anima> ConsumeAnimas, RequireAnimas;
        std::string SkillName, SkillNameKana, SkillDescription;
    };

    explicit ActivatableWeapon(const ActiveWeaponInfo& info);

    // Null where neither skill has this id.
    Skill* TryGetSkill(int64_t skillId);
    void UpdateSpecialityStatus(const WeaponClasses& specialityWeaponClasses);
    // Corrects the cost of its fatal skill.
    void UpdateCost(const WeaponCostCorrectionTable& table);

    int32_t MasterWeaponId;
    int32_t Level;
    Types::WeaponClass WeaponClass;
    Types::Element WeaponElement;
    Skill FatalSkill;
    std::optional<Skill> NormalSkill;      // of the main weapon
    bool IsSpecialityWeaponClass = false;  // it costs no MP then
    bool IsCostReduced = false;            // at any time since the deck was set

  private:
    ActivatableWeapon(const ActiveWeaponInfo& info, const Data::WeaponTable::Weapon& row);
};

}
