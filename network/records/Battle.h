/*
 * Describes fights as plain records: HP and MP, what a skill did, enchantments, battle groups and
 * the results of requests. A skill's outcome is nested: GmclSkillHitEffectInfo lists the units
 * struck, and each of these holds its status and a list of single effects. Enchantments that a
 * skill puts on are kept apart in GmclSkillEnchantHitEffectInfo, so whoever needs the whole
 * outcome reads both. Each record names its members again in FIELDS, in the order of declaration;
 * a new member goes into both places.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

// HP is 64 bits wide and MP below only 32, so code shared by both must work in the wider type, or
// a large HP is cut off.
struct GmclBattleHp {
    int64_t MaxHp = 0;
    int64_t NowHp = 0;
    FIELDS(MaxHp, NowHp);
};

struct GmclBattleMp {
    int32_t MaxMp = 0;
    int32_t NowMp = 0;
    FIELDS(MaxMp, NowMp);
};

struct GmclBattleStatus {
    GmclBattleHp BattleHp;
    GmclBattleMp BattleMp;
    FIELDS(BattleHp, BattleMp);
};

// None is 5 here but 0 in SkillMainTarget, SkillDirection and SkillInvoker. A value-initialised
// SkillType is therefore Normal, so test for the name and not for zero.
ENUM(SkillType, (Normal, 0), (Fatal, 1), (Awakening, 2), (CounterAttack, 3), (Food, 4), (None, 5));
ENUM(SkillCategory, (Attack, 0), (Healing, 1), (Support, 2), (None, 3));
ENUM(SkillRarity, (Normal, 0), (Fatal, 1), (SuperFatal, 2));
ENUM(SkillSchool, (Physics, 0), (Magic, 1), (None, 2));
ENUM(SkillMainTarget, (None, 0), (Self, 1), (Enemy, 2));
ENUM(SkillTargetScope, (Single, 0), (Range, 1));
ENUM(SkillBasePoint, (Self, 0), (SkillTarget, 1));
ENUM(SkillDirection, (None, 0), (Center, 1), (Forward, 2));

// What set off a skill.
ENUM(SkillInvoker, (None, 0), (Weapon, 1), (Food, 2), (Unit, 3), (Servant, 4));

ENUM(SkillEffectType, (None, 0), (Damage, 1), (Healing, 2), (MpHeal, 3), (Enchant, 4), (Anima, 5),
     (CriticalDamage, 6), (OverCriticalDamage, 7), (CriticalHealing, 8), (OverCriticalHealing, 9), (Miss, 10),
     (Guard, 11), (Revive, 12), (Summon, 13));

struct GmclSkillEffectInfo {
    SkillEffectType EffectType{};
    int64_t EffectAmount = 0;
    // Means nothing without EffectType: 120 can be damage in one entry and healing in the next.
    int32_t AdditionalInfoBitflag = 0;
    FIELDS(EffectType, EffectAmount, AdditionalInfoBitflag);
};

// A unit that a hit has struck, with its HP and MP after it.
struct GmclSkillTargetEffectInfo {
    int64_t Id = 0;
    // Already the result of the hit. With NowHp at 70 and a Damage of 30 in the list, the unit has
    // 70 left; taking the effect off again would show 40.
    GmclBattleStatus TargetStatus;
    std::vector<GmclSkillEffectInfo> SkillEffectInfos;
    FIELDS(Id, TargetStatus, SkillEffectInfos);
};

struct GmclSkillHitEffectInfo {
    int64_t Id = 0;
    std::vector<GmclSkillTargetEffectInfo> SkillTargetEffectInfos;
    FIELDS(Id, SkillTargetEffectInfos);
};

struct GmclSkillEnchantEffectInfo {
    // May be absent while MasterEnchantId is still given, so test it before reading.
    std::optional<int64_t> EnchantId;
    int64_t MasterEnchantId = 0;
    int32_t AdditionalInfoBitflag = 0;
    FIELDS(EnchantId, MasterEnchantId, AdditionalInfoBitflag);
};

// The enchantments that a skill put on one unit.
struct GmclSkillEnchantHitEffectInfo {
    int64_t TargetId = 0;
    std::vector<GmclSkillEnchantEffectInfo> SkillEnchantEffectInfos;
    FIELDS(TargetId, SkillEnchantEffectInfos);
};

// How much more or less the skills of one weapon class and element cost.
struct GmclWeaponSkillCostCorrectionInfo {
    // The qualifier is needed because the member has the same name as its type; without it the
    // name would change its meaning within the struct, which the language does not allow.
    Types::WeaponClass WeaponClass{};
    Element WeaponElement{};
    int32_t Amount = 0;
    FIELDS(WeaponClass, WeaponElement, Amount);
};

// The same name has other numbers for other requests: NotEnoughCost is 7 here and 1 in
// DrawWeaponSkillRequestResult, NotRecastEnd is 8 here and 1 in TrashWeaponSkillRequestResult. A
// bare number can only be read with the enumeration of its own request.
ENUM(UseSkillRequestResult, (Success, 0), (NotFindTarget, 1), (WrongMainTarget, 2), (NotFindWeapon, 3),
     (NotFindSkill, 4), (NotUsable, 5), (NotSkillData, 6), (NotEnoughCost, 7), (NotRecastEnd, 8),
     (OutOfRange, 9));

ENUM(DrawWeaponSkillRequestResult, (Success, 0), (NotEnoughCost, 1), (NotExistWeaponSkill, 2),
     (NotEnoughSlotCount, 3), (NotEmptyDrawSlot, 4));

ENUM(TrashWeaponSkillRequestResult, (Success, 0), (NotRecastEnd, 1));

// None and NoEffect are two different values, 0 and 1, so a test for zero alone does not catch
// NoEffect.
ENUM(EnchantEffect, (None, 0), (NoEffect, 1), (MaxHp, 2), (MaxMp, 3), (Attack, 4), (MagicAttack, 5), (Hit, 6),
     (Critical, 7), (Avoidance, 8), (DamageLimit, 9), (HealLimit, 10), (PowerUp, 11), (DamageTakenUp, 12),
     (DamageReduction, 13), (DamageInvalid, 14), (Shield, 15), (Dot, 16), (Poison, 17), (Burn, 18),
     (Injury, 19), (HpHeal, 20), (MpHeal, 21), (HpRegen, 22), (MpRegen, 23), (ChargeExtension, 24),
     (ChargeReduction, 25), (RecastReduction, 26), (RecastExtension, 27), (MpConsumeReduction, 28),
     (Stun, 29), (OverCriticalActivation, 30), (PhysicsCriticalActivation, 31), (MagicCriticalActivation, 32),
     (AdditionalEnchant, 33), (PoisonRegist, 34), (BurnRegist, 35), (StunRegist, 36), (PoisonInvalid, 37),
     (BurnInvalid, 38), (StunInvalid, 39), (ExpRateGain, 40), (DropPlusLotteryRateUp, 41), (Killer, 42),
     (VolatileHateCorrection, 43), (Gimmick, 44), (AdditionalMainWeaponClass, 45),
     (DamageInvalidLessThan, 46), (AnimaHeal, 47), (AnimaRegen, 48), (DamageFixedCut, 49),
     (SpecialDropActivation, 50), (MpDamage, 51), (AnimaDamage, 52), (MoveSpeed, 53));

// The animation of a unit at rest under an enchantment.
ENUM(EnchantIdleReplacement, (None, 0), (Idle1, 1), (Idle2, 2), (Idle3, 3), (Idle4, 4), (Idle5, 5));

// An enchantment that a unit carries.
struct GmclAppearEnchant {
    int64_t EnchantId = 0;
    int64_t MasterEnchantId = 0;
    int64_t ExpiredTime = 0;
    FIELDS(EnchantId, MasterEnchantId, ExpiredTime);
};

// What an enchantment did to a unit.
struct GmclEnchantEffect {
    EnchantEffect EffectType{};
    int64_t Amount = 0;
    FIELDS(EffectType, Amount);
};

// A battle group of the area.
struct GmclSkirmishInfo {
    int64_t SkirmishId = 0;
    std::optional<int64_t> OwnerUnitId;
    int32_t Capacity = 0;
    // Stored beside the two id lists and not computed from them: adding an id to a list leaves
    // this count as it was.
    int32_t CurrentMemberCount = 0;
    std::vector<int64_t> CharacterIds;
    std::vector<int64_t> ReserveCharacterIds;
    FIELDS(SkirmishId, OwnerUnitId, Capacity, CurrentMemberCount, CharacterIds, ReserveCharacterIds);
};

// Only 0 is Success. A name such as HaveCapacity may sound like good news but is a result of its
// own, so compare with Success.
ENUM(BattleGroupJoinRequestResult, (Success, 0), (NotFindTarget, 1), (AlreadyJoinBattleGroup, 2),
     (HaveCapacity, 3), (CantMergeBattleGroup, 4), (CantChangeBattleGroup, 5),
     (AlreadyJoinHaveCapacityBattleGroup, 6), (NotEnoughSpace, 7), (CantCreate, 8), (CantStartBattle, 9),
     (SystemInvincible, 10), (LogicError, 11));

ENUM(BattleGroupLeaveRequestResult, (Success, 0), (NotFindControllPlayer, 1), (NotJoinBattleGroup, 2),
     (LogicError, 3));

}
