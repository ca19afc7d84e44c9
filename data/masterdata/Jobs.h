/*
 * Describes what a job is, how it looks and what its levels bring. A job's row leads to its look
 * by VisualKitId, while its rewards stand under the job's own ID. Levels are told in two ways: by
 * position in JobTable, and by a written number in JobLevelUpRewardTable.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "platform/core/Color.h"
#include "platform/scene/Asset.h"

namespace Platform {
class Sprite;
}

namespace Data {

using namespace Platform;

// Jobs: level curve, weapon slots and classes, recommended deck.
struct JobTable : DataTable<JobTable> {
    // The same six values that LevelParameter has for items, but with 64 bits, in another order
    // and with HealthPoint in place of Hp. Adding the two goes field by field.
    struct Status {
        int64_t Attack = 0;
        int64_t Critical = 0;
        int64_t DamageLimit = 0;
        int64_t HealLimit = 0;
        int64_t HealthPoint = 0;
        int64_t MagicAttack = 0;
        FIELDS(Attack, Critical, DamageLimit, HealLimit, HealthPoint, MagicAttack);
    };

    // The level isn't stored here: it is the position in jobLevelInformation. Leaving out or
    // sorting entries would give other levels their values.
    struct JobLevelInformation {
        Status Current;
        Status Limit;
        int64_t StartExperiencePoint = 0;
        int64_t RequiredExperiencePoint = 0;
        FIELDS(Current, Limit, StartExperiencePoint, RequiredExperiencePoint);
    };

    struct RecommendDeck {
        int32_t AttackSkillNum = 0;
        int32_t HealingSkillNum = 0;
        std::vector<Types::DeckRecommendParameter> RecommendParameters;
        std::vector<Types::WeaponClass> RecommendWeaponClasses;
        int32_t SupportSkillNum = 0;
        FIELDS(AttackSkillNum, HealingSkillNum, RecommendParameters, RecommendWeaponClasses, SupportSkillNum);
    };

    struct JobRecord {
        int32_t ID = 0;
        std::string Description;
        std::vector<Types::WeaponClass> EquippableMainWeaponClasses;
        int32_t InitialLeadWeaponSlotCount = 0;
        int32_t InitialMainWeaponSlotCount = 0;
        int32_t InitialSubWeaponSlotCount = 0;
        // The entry at position n is job level n; the last one has the highest limits.
        std::vector<JobLevelInformation> jobLevelInformation;
        std::string Name;
        std::string NameKana;
        // JobTable:: is needed because the member has the name of its type. Without it the name
        // would change its meaning within the struct, which compilers may refuse.
        JobTable::RecommendDeck RecommendDeck;
        std::vector<Types::WeaponClass> SpecialityWeaponClasses;
        int32_t VisualKitId = 0;                              // row of JobVisualTable
        std::vector<int32_t> DefaultAvatarPassiveEnchantIds;  // rows of ExcelPassiveTable, despite the name
        FIELDS(ID, Description, EquippableMainWeaponClasses, InitialLeadWeaponSlotCount,
               InitialMainWeaponSlotCount, InitialSubWeaponSlotCount, jobLevelInformation, Name, NameKana,
               RecommendDeck, SpecialityWeaponClasses, VisualKitId, DefaultAvatarPassiveEnchantIds);
    };

    // One list for the whole table and not for each job. FIELDS names it before the rows, so it is
    // also stored before them.
    std::vector<int32_t> defaultWeapons;
    std::vector<JobRecord> items;
    FIELDS(defaultWeapons, items);
};

// Icons, pictures and text colours of a job.
struct JobVisualTable : DataTable<JobVisualTable> {
    struct JobVisualRecord {
        int32_t ID = 0;
        // Assets are stored by address and fetched after all tables have been read. The texture
        // paths below are plain text, so whoever shows such a picture has to load it.
        Asset<Sprite> RollTypeIcon;
        Asset<Sprite> JobIcon;
        Asset<Sprite> JobIconWithBase;
        std::string PreviewTexturePath;
        std::string RewardTexturePath;
        std::string SmallBannerTexturePath;
        Color JobTextUnderlayColor;
        Color JobTextGlowColor;
        FIELDS(ID, RollTypeIcon, JobIcon, JobIconWithBase, PreviewTexturePath, RewardTexturePath,
               SmallBannerTexturePath, JobTextUnderlayColor, JobTextGlowColor);
    };

    std::vector<JobVisualRecord> items;
    FIELDS(items);
};

// Rewards for the levels of a job.
struct JobLevelUpRewardTable : DataTable<JobLevelUpRewardTable> {
    struct RewardInformation {
        Types::ItemCategory RewardCategory{};
        int64_t RewardId = 0;
        int64_t RewardAmount = 0;
        FIELDS(RewardCategory, RewardId, RewardAmount);
    };

    // The level is written out, unlike in JobTable, so levels without rewards can be left out and
    // the position says nothing about the level.
    struct LevelInformation {
        int32_t Level = 0;
        std::vector<RewardInformation> Rewards;
        FIELDS(Level, Rewards);
    };

    // Since the ID is that of the job, looking up a job's rewards needs no further key.
    struct RewardRecord {
        int32_t ID = 0;  // the job's ID
        int32_t LeadDeckSlotRewardCount = 0;
        std::vector<LevelInformation> Levels;
        FIELDS(ID, LeadDeckSlotRewardCount, Levels);
    };

    std::vector<RewardRecord> items;
    FIELDS(items);
};

// Names of the reward categories, as the rewards of a job show them.
struct ExcelJobRewardCategoryNameTable : DataTable<ExcelJobRewardCategoryNameTable> {
    struct JobRewardCategoryName {
        int32_t ID = 0;
        Types::ItemCategory RewardCategory{};
        int32_t StringId = 0;
        std::string FirstName;
        std::string SecondName;
        FIELDS(ID, RewardCategory, StringId, FirstName, SecondName);
    };

    std::vector<JobRewardCategoryName> items;
    FIELDS(items);

    using DataTable::Find;
    // Goes by the category and not by the row's ID. The using above keeps the Find of DataTable
    // reachable, which this one would hide otherwise.
    const JobRewardCategoryName* Find(Types::ItemCategory itemCategory) const {
        return FirstWith(items, &JobRewardCategoryName::RewardCategory, itemCategory);
    }
};

}
