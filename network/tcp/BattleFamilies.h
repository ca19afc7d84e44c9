/*
 * Declares the messages about battle status, battle groups, skills, summons and enchants. Each
 * family is a template over Side, which supplies the base class, so one declaration can serve more
 * than one side. REQUEST takes the parameters of the call and then those of its answer, while
 * NOTIFICATION has a single list. Types and order in these lists are part of the protocol, so both
 * ends have to change together.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Areas.h"
#include "network/records/Battle.h"
#include "network/tcp/Family.h"

namespace Network::Families {

using namespace Types;

template <class Side>
struct BattleProtocol : Side::Family {
    FAMILY(Battle, 0x4205F3DC);
    NOTIFICATION(StatusUpdate, (int64_t id, GmclBattleStatus status));
    NOTIFICATION(AnimaStatusUpdate, (int64_t unitId, std::vector<GmclAnima> animas));
    NOTIFICATION(Dying, (int64_t id));
    NOTIFICATION(Revive, (int64_t id, GmclPosition position, GmclBattleStatus status));
};

template <class Side>
struct BattleGroupProtocol : Side::Family {
    FAMILY(BattleGroup, 0x8787207A);
    REQUEST(Join, (int64_t targetId), (BattleGroupJoinRequestResult result));
    // The empty brackets must stay: the first list is the call's, and the answer's comes second.
    REQUEST(Leave, (), (BattleGroupLeaveRequestResult result));
    NOTIFICATION(SkirmishList, (std::vector<GmclSkirmishInfo> skirmishInfos));
    NOTIFICATION(Update, (GmclSkirmishInfo skirmishInfo));
    NOTIFICATION(Delete, (std::vector<int64_t> skirmishIds));
};

template <class Side>
struct SkillProtocol : Side::Family {
    FAMILY(Skill, 0xEC75EABB);
    // The result is a UseSkillRequestResult, in 64 bits here alone.
    REQUEST(UseSkill, (int64_t skillId, int64_t targetId), (int64_t result));
    // The result stands last in this answer, while elsewhere it can stand first. Go by the
    // declared order when handling it.
    REQUEST(DrawWeaponSkill, (int64_t slotNo),
            (int64_t drawMasterWeaponId, int64_t skillId, DrawWeaponSkillRequestResult result));
    REQUEST(TrashWeaponSkill, (), (int64_t resetTime, TrashWeaponSkillRequestResult result));
    // The first five parameters are all int64_t, so swapped ids still compile. Check them by name,
    // above all skillId against masterSkillId.
    NOTIFICATION(ExecuteSkillResult, (int64_t casterId, int64_t skillId, int64_t masterSkillId,
                                      int64_t skillLevel, int64_t mainTargetId, SkillInvoker invoker,
                                      int64_t invokerId, GmclBattleStatus casterStatus, int64_t skillEndTime,
                                      std::vector<GmclSkillHitEffectInfo> skillHitEffectInfos,
                                      std::vector<GmclSkillEnchantHitEffectInfo> skillEnchantHitEffectInfos));
    // Despite its name, hitTargetsId is a list of ids, and it may be empty.
    NOTIFICATION(BeginSkillCharge,
                 (int64_t casterId, int64_t skillId, int64_t masterSkillId, int64_t mainTargetId,
                  SkillInvoker invoker, int64_t invokerId, GmclBattleStatus casterStatus,
                  std::vector<int64_t> hitTargetsId, int64_t endTime));
    // Here drawMasterWeaponId can be absent and needs a test; in the answer to DrawWeaponSkill it
    // is a plain number.
    NOTIFICATION(DrawWeapon,
                 (int64_t casterId, int64_t useMasterWeaponId, std::optional<int64_t> drawMasterWeaponId));
    // Names no skill, so the receiver has to know what this caster is charging.
    NOTIFICATION(SkillChargeCancel, (int64_t casterId));
    NOTIFICATION(SkillRecast, (int64_t casterId, int64_t skillId, int64_t recastEndTime));
    NOTIFICATION(UpdateWeaponSkillCostCorrection,
                 (std::vector<GmclWeaponSkillCostCorrectionInfo> costCorrectionInfos));
};

template <class Side>
struct SummonProtocol : Side::Family {
    FAMILY(Summon, 0xE06EEA77);
    NOTIFICATION(Summon, (int64_t casterId, int64_t targetId, std::vector<ServantInformation> servants));
    NOTIFICATION(AppearSummon, (int64_t areaId, int64_t ownerId, std::vector<ServantInformation> servants));
    // Takes away one servant per message, though AppearSummon can bring several at once.
    NOTIFICATION(DisappearSummon, (int64_t areaId, int64_t ownerId, int64_t servantId));
};

template <class Side>
struct EnchantProtocol : Side::Family {
    FAMILY(Enchant, 0x53215E4F);
    NOTIFICATION(AddEnchant, (int64_t casterId, int64_t targetId, GmclBattleStatus characterStatus,
                              int64_t enchantId, int64_t masterEnchantId, int64_t expiredTime));
    // Gives both enchant ids in the same order as AddEnchant, but no caster and no time.
    NOTIFICATION(RemoveEnchant, (int64_t targetId, GmclBattleStatus characterStatus, int64_t enchantId,
                                 int64_t masterEnchantId));
    NOTIFICATION(EnchantEffect, (int64_t targetId, GmclBattleStatus characterStatus, int64_t enchantId,
                                 GmclEnchantEffect enchantEffect));
    // The parameter enchant is a list, so one message can cover several enchants of the target.
    NOTIFICATION(AppearEnchant, (int64_t targetId, std::vector<GmclAppearEnchant> enchant));
};

}

// The names go without the Protocol ending of the structs. A family left out here is not passed to
// COMPILE_FAMILY in BattleFamilies.cpp.
#define BATTLE_FAMILIES Battle, BattleGroup, Skill, Summon, Enchant
