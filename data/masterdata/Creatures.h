/*
 * Holds the rows for creatures, NPCs and summoned servants, with game values kept apart from
 * looks. A game row leads to its look by VisualKitId: creatures and servants share
 * CreatureInfoTable, while NPCs go to NpcInfoTable. The base class finds rows by ID once items is
 * filled and OnLoaded has run; before that, every Find gives null. Found pointers lead into items,
 * which must therefore stay as it is.
 */
#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "data/masterdata/UnitParts.h"
#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "platform/core/Color.h"

namespace Data {

// Creatures with their game values.
struct ExcelCreatureTable : DataTable<ExcelCreatureTable> {
    struct Creature {
        int32_t ID = 0;
        int32_t VisualKitId = 0;      // row of CreatureInfoTable
        int32_t MusicId = -1;         // row of MusicTrackTable; negative for none
        int32_t NameVisualKitId = 0;  // row of UnitNameStyleTable
        int32_t HudVisualKitId = 0;   // row of HeadUpDisplayStyleTable
        std::string Name;
        int32_t Level = 0;
        Types::Element Element{};
        std::string Ethnicon1;
        std::string Ethnicon2;
        double ScaleX = 0;
        double ScaleY = 0;
        double ScaleZ = 0;
        int32_t BattleCapacity = 0;
        bool Refresh = false;
        double MoveSpeed = 0;
        double CombatMoveSpeed = 0;
        int32_t BattleStatusId = 0;
        int32_t BattleAiId = 0;
        int32_t ActiveAiId = 0;
        int32_t MovementRange = 0;
        int32_t MovementGridMin = 0;
        int32_t MovementGridMax = 0;
        int32_t MovementCountPerOnceMin = 0;
        int32_t MovementCountPerOnceMax = 0;
        int32_t MovementWaitTimeMin = 0;
        int32_t MovementWaitTimeMax = 0;
        std::vector<int32_t> PassiveEnchantIds;
        std::vector<std::string> QuestTargetTags;
        FIELDS(ID, VisualKitId, MusicId, NameVisualKitId, HudVisualKitId, Name, Level, Element, Ethnicon1,
               Ethnicon2, ScaleX, ScaleY, ScaleZ, BattleCapacity, Refresh, MoveSpeed, CombatMoveSpeed,
               BattleStatusId, BattleAiId, ActiveAiId, MovementRange, MovementGridMin, MovementGridMax,
               MovementCountPerOnceMin, MovementCountPerOnceMax, MovementWaitTimeMin, MovementWaitTimeMax,
               PassiveEnchantIds, QuestTargetTags);
    };

    std::vector<Creature> items;
    FIELDS(items);
};

// How a creature looks and sounds: model, skills, shadow, attachments.
struct CreatureInfoTable : DataTable<CreatureInfoTable> {
    struct SkillDuration {
        int32_t SkillVisualKitId = 0;
        float Duration = 0;
        FIELDS(SkillVisualKitId, Duration);
    };

    // Every CreatureInfo holds one by value, so its presence does not tell whether it was filled
    // in. An unset reference is 0, not the -1 that DataTable::Find never finds.
    struct CreatureExtraInfo {
        Types::Race Race{};
        int32_t FaceStyleRef = 0;
        int32_t HairStyleRef = 0;
        int32_t SkinColorRef = 0;
        int32_t EyeColorRef = 0;
        int32_t HairColorRef = 0;
        int32_t ChestRef = 0;                // row of ArmorTable
        int32_t ArmsRef = 0;                 // row of ArmorTable
        int32_t PantsRef = 0;                // row of ArmorTable
        int32_t BootsRef = 0;                // row of ArmorTable
        int32_t WeaponRef = 0;               // row of WeaponInfoTable
        std::vector<int32_t> AccessoryRefs;  // rows of AccessoryInfoTable
        FIELDS(Race, FaceStyleRef, HairStyleRef, SkinColorRef, EyeColorRef, HairColorRef, ChestRef, ArmsRef,
               PantsRef, BootsRef, WeaponRef, AccessoryRefs);
    };

    struct CreatureInfo {
        int32_t ID = 0;
        glm::vec3 Scale;
        std::string ModelAssetPath;
        std::string SpawnSkillPath;
        std::string DespawnSkillPath;
        std::vector<std::string> SkillPaths;
        std::vector<std::string> SoundPaths;
        std::vector<SkillDuration> SkillDurations;
        std::string AnimationKitPath;
        bool HasShadow = false;
        glm::vec3 ShadowScale;
        bool HasWeapon = false;
        std::string IconPath;
        std::vector<LegacyAttachment> Attachments;
        CreatureExtraInfo ExtraInfo;
        std::string DeathSkillPath;
        float DeathSkillDuration = 0;
        // Separate from ExtraInfo.WeaponRef, which leads to the same table; nothing in the row
        // keeps the two equal, or HasWeapon in step with either.
        int32_t WeaponRef = 0;  // row of WeaponInfoTable
        FIELDS(ID, Scale, ModelAssetPath, SpawnSkillPath, DespawnSkillPath, SkillPaths, SoundPaths,
               SkillDurations, AnimationKitPath, HasShadow, ShadowScale, HasWeapon, IconPath, Attachments,
               ExtraInfo, DeathSkillPath, DeathSkillDuration, WeaponRef);
    };

    std::vector<CreatureInfo> items;
    FIELDS(items);
};

// How an NPC looks and sounds, in the form of a creature.
struct NpcInfoTable : DataTable<NpcInfoTable> {
    using NpcInfo = CreatureInfoTable::CreatureInfo;

    // The row type is that of a creature's look, but the list and its cache are separate: ID 5
    // here and ID 5 in CreatureInfoTable are two different rows.
    std::vector<NpcInfo> items;
    FIELDS(items);
};

// An NPC gets its look in two steps: Find by the NPC's ID, then a lookup in NpcInfoTable by that
// row's VisualKitId. Several NPCs may share one look.
struct ExcelNpcTable : DataTable<ExcelNpcTable> {
    struct Npc {
        int32_t ID = 0;
        int32_t VisualKitId = 0;  // row of NpcInfoTable
        FIELDS(ID, VisualKitId);
    };

    std::vector<Npc> items;
    FIELDS(items);
};

// Servants that a skill summons, with their game values.
struct ExcelServantTable : DataTable<ExcelServantTable> {
    struct Servant {
        int32_t ID = 0;
        int64_t AliveTime = 0;
        int32_t SkillId = 0;
        int32_t VisualKitId = 0;  // row of CreatureInfoTable
        // A whole number, where a Creature has a double: 2.5 can't be kept here.
        int32_t MoveSpeed = 0;
        FIELDS(ID, AliveTime, SkillId, VisualKitId, MoveSpeed);
    };

    std::vector<Servant> items;
    FIELDS(items);
};

}
