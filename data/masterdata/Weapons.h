/*
 * Describes weapons, the skills they refer to and the balloons that show skill names. A weapon
 * points to its skills by ID and a skill to its balloon through BalloonId, so a lookup goes from
 * table to table. Values that grow with the level are kept in lists inside the weapon. Other
 * growth rules are named by a type string that selects rows in tables of their own. Anima amounts
 * are small records shared by a skill's two lists.
 */
#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "network/records/Battle.h"
#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "platform/core/Color.h"
#include "platform/scene/Asset.h"

namespace Platform {
// These are only named here as what an Asset holds, so their headers stay out of this one.
class Material;
class Sprite;
}

namespace Data {

using namespace Platform;

// An amount of the anima of one element.
struct Anima {
    Types::Element Element{};
    int32_t Count = 0;
    FIELDS(Element, Count);
};

// Adds up all elements without telling them apart: 2 of one and 3 of another give 5. An empty list
// gives 0.
inline int32_t CountOf(const std::vector<Anima>& animas) {
    int32_t count = 0;
    for (const Anima& anima : animas) count += anima.Count;
    return count;
}

// Weapons with their game values.
struct WeaponTable : DataTable<WeaponTable> {
    // The values of a weapon at one level. GetWeaponParameter finds the row by Level, so its
    // position in the list does not matter unless a level occurs twice; then the first counts.
    struct WeaponParameter {
        int32_t Level = 0;
        int32_t Hp = 0;
        int32_t Attack = 0;
        int32_t MagicAttack = 0;
        int32_t Critical = 0;
        int32_t DamageLimit = 0;
        int32_t HealLimit = 0;
        FIELDS(Level, Hp, Attack, MagicAttack, Critical, DamageLimit, HealLimit);
    };

    // Also kept by level, but in a list of its own, so its levels need not match those of
    // WeaponParameters.
    struct WeaponDuplicateLimit {
        int32_t Level = 0;
        int32_t DuplicateLimit = 0;
        FIELDS(Level, DuplicateLimit);
    };

    struct Weapon {
        int32_t ID = 0;
        int32_t DisplayInfoId = 0;  // row of WeaponInfoTable
        std::string Name;
        std::string Description;
        Types::Rarity Rarity{};
        Types::Element Element{};
        int64_t DrawAnimaCount = 0;
        Types::WeaponSlotRegulation SlotRegulation{};
        Types::WeaponClass WeaponClass{};
        // Nothing reads the next six: what counts is in WeaponParameters, level by level.
        int64_t Hp = 0;
        int64_t Attack = 0;
        int64_t MagicAttack = 0;
        int64_t Critical = 0;
        int64_t DamageLimit = 0;
        int64_t HealLimit = 0;
        // This and the two other skill ids are IDs of SkillTable.
        int32_t NormalSkillId = 0;
        int32_t FatalSkillId = 0;
        std::string FatalSkillLevelUpType;  // type of SkillLevelUpTable
        int32_t AwakeningSkillId = 0;
        int32_t ObtainedExperiencePoint = 0;
        int32_t MaxLevel = 0;
        std::string GrowthType;                // type of ItemGrowthTypeTable
        int64_t CollectionRevealDatetime = 0;  // date
        bool CollectionRevealObtained = false;
        std::string CollectionBonusParameterType;  // type of CollectionBonusParameterTable
        std::string AdditionalParameterLimitType;  // type of AdditionalParameterLimitTable
        std::vector<int32_t> PassiveEnchantIds;    // rows of ExcelPassiveTable, despite the name
        std::string PassiveLevelUpType;            // type of PassiveLevelUpTable
        std::string WeaponParameterType;
        std::string WeaponDuplicateLimitType;
        bool CanUseExperienceMaterial = false;
        // Levels are not filled in between rows: with rows for 1 and 10, asking for 5 gives all 0.
        std::vector<WeaponParameter> WeaponParameters;
        std::vector<WeaponDuplicateLimit> WeaponDuplicateLimits;
        FIELDS(ID, DisplayInfoId, Name, Description, Rarity, Element, DrawAnimaCount, SlotRegulation,
               WeaponClass, Hp, Attack, MagicAttack, Critical, DamageLimit, HealLimit, NormalSkillId,
               FatalSkillId, FatalSkillLevelUpType, AwakeningSkillId, ObtainedExperiencePoint, MaxLevel,
               GrowthType, CollectionRevealDatetime, CollectionRevealObtained, CollectionBonusParameterType,
               AdditionalParameterLimitType, PassiveEnchantIds, PassiveLevelUpType, WeaponParameterType,
               WeaponDuplicateLimitType, CanUseExperienceMaterial, WeaponParameters, WeaponDuplicateLimits);

        // The row of exactly that level, else all 0.
        WeaponParameter GetWeaponParameter(int32_t level) const {
            const WeaponParameter* const found = FirstWith(WeaponParameters, &WeaponParameter::Level, level);
            // Returned by value, so the caller may keep or change it without touching the table.
            // When a level other than 0 was asked for, a Level of 0 in the result shows that no
            // row was found.
            return found ? *found : WeaponParameter();
        }
    };

    std::vector<Weapon> items;
    FIELDS(items);
};

// Skills of weapons, foods, creatures and servants.
struct SkillTable : DataTable<SkillTable> {
    // One row serves every kind of user; what differs between them is told by Category, Type and
    // the other enums. These start at value 0 when a row is made without them.
    struct Skill {
        int32_t ID = 0;
        glm::vec3 AOE;
        int32_t BalloonId = 0;  // row of SkillBalloonTable
        Types::SkillBasePoint BasePoint{};
        Types::SkillCategory Category{};
        // Separate from RequireAnimas: the two lists may name different elements and amounts, so
        // neither can stand in for the other. CountOf gives the total of either.
        std::vector<Anima> ConsumeAnimas;
        int32_t Cost = 0;
        std::string Description;
        Types::SkillDirection Direction{};
        Types::Element Element{};
        Types::SkillMainTarget MainTarget{};
        std::string Name;
        std::string NameKana;
        // In milliseconds, so 1500 is one and a half seconds.
        int32_t DefaultCooldownMilliSeconds = 0;
        glm::vec3 Range;
        Types::SkillRarity Rarity{};
        std::vector<Anima> RequireAnimas;
        Types::SkillSchool School{};
        Types::SkillTargetScope Scope{};
        Types::SkillType Type{};
        int32_t VisualKitId = 0;  // the SkillVisualKitId of weapons and creatures; negative for none
        int32_t WaitTime = 0;
        std::vector<int32_t> EnchantIds;
        FIELDS(ID, AOE, BalloonId, BasePoint, Category, ConsumeAnimas, Cost, Description, Direction, Element,
               MainTarget, Name, NameKana, DefaultCooldownMilliSeconds, Range, Rarity, RequireAnimas, School,
               Scope, Type, VisualKitId, WaitTime, EnchantIds);
    };

    std::vector<Skill> items;
    FIELDS(items);
};

// How the balloon with a skill's name looks.
struct SkillBalloonTable : DataTable<SkillBalloonTable> {
    // The look is stored as paths, colours and sizes; the sprite and the material are filled in
    // later from the paths.
    struct SkillBalloon {
        int32_t ID = 0;
        // Not stored: loaded from the paths for as long as the field is open.
        mutable Asset<Sprite> BackgroundSprite;
        std::string BackgroundPath;
        // Both colours start with all four components at 1, so a row without colours is not drawn
        // with zeros.
        Color SkillNameColor{1, 1, 1, 1};
        Color SkillNameKanaColor{1, 1, 1, 1};
        float SkillNameFontSize = 0;
        float SkillNameKanaFontSize = 0;
        // Mutable like the sprite, so that it can be loaded into a row that is reached as const.
        mutable Asset<Material> SkillNameMaterial;
        std::string SkillNameMaterialPath;
        // Neither asset is listed, so code that goes through the fields meets only their paths. An
        // asset added here later should stay out as well.
        FIELDS(ID, BackgroundPath, SkillNameColor, SkillNameKanaColor, SkillNameFontSize,
               SkillNameKanaFontSize, SkillNameMaterialPath);
    };

    std::vector<SkillBalloon> items;
    FIELDS(items);
};

}
