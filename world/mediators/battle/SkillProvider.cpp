/*
 * Turns the server's notifications of a charge, an execution and a cancelled charge into the
 * mediator's events. A charge and an execution share Cast, which finds the skill in master data
 * and fills the common fields; each handler then adds its kind and its own fields and raises the
 * event. For an execution, ByTarget first regroups the hits. A cancelled charge is relayed as it
 * comes, without a lookup.
 */
#include <algorithm>

#include "app/session/ErrorHandler.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/battle/SkillMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

auto& Skills() { return GameServer::Instance().SkillProtocol(); }

using Hits = std::vector<GmclSkillHitEffectInfo>;
using EnchantHits = std::vector<GmclSkillEnchantHitEffectInfo>;

// The server tells hit by hit; the engines want it target by target, in the order of the first hit on each.
std::vector<SkillResult> ByTarget(const Hits& hits, const EnchantHits& enchantHits) {
    std::vector<SkillResult> results;
    // Finds the target's entry or appends a new one, which is what keeps the order of first
    // appearance. The reference holds only until the next call, since appending may move the
    // elements; use it at once and do not store it.
    const auto of = [&](int64_t unitId) -> SkillResult& {
        auto* const found = FirstWith(results, &SkillResult::TargetUnitId, unitId);
        return found ? *found : results.emplace_back(SkillResult{.TargetUnitId = unitId});
    };
    // Say the first hit strikes units 7 and 9 and the second strikes 7 again: the results are 7
    // with two entries in HitResult, then 9 with one. Each entry keeps the HP and MP sent with its
    // own hit, so the steps between hits are not lost.
    for (const GmclSkillHitEffectInfo& hit : hits) {
        for (const GmclSkillTargetEffectInfo& target : hit.SkillTargetEffectInfos) {
            const GmclBattleStatus& after = target.TargetStatus;
            of(target.Id).HitResult.push_back({.HitEffects = target.SkillEffectInfos,
                                               .UnitHp = after.BattleHp.NowHp,
                                               .UnitMaxHp = after.BattleHp.MaxHp,
                                               .UnitMp = after.BattleMp.NowMp});
        }
    }
    // Comes after the plain hits, so a target that appears only here is placed behind the others
    // and has no entries in HitResult.
    for (const GmclSkillEnchantHitEffectInfo& hit : enchantHits)
        of(hit.TargetId).EnchantEffects = hit.SkillEnchantEffectInfos;
    return results;
}

// What a charge and an action have in common. None for a skill that master data lacks.
std::optional<SkillExecuteTaskInfo> Cast(int64_t casterId, int64_t skillId, int64_t masterSkillId,
                                         int64_t mainTargetId, SkillInvoker invoker, int64_t invokerId,
                                         int64_t endTime) {
    const auto* skill = Master().SkillTable->Find(int32_t(masterSkillId));
    if (!skill) {
        Log::Error(Format("Missing excelSkillData {0}", masterSkillId));
        return std::nullopt;
    }
    // TaskKind is not set here, so a caller must set it before it raises the event. The skill's id
    // and visual kit are taken from the master row.
    return SkillExecuteTaskInfo{.CasterUnitId = casterId,
                                .SkillEndTime = endTime,
                                .Invoker = invoker,
                                .InvokerMasterId = int32_t(invokerId),
                                .MainTargetUnitId = mainTargetId,
                                .MasterSkillId = skill->ID,
                                .SkillId = skillId,
                                .SkillVisualKitId = skill->VisualKitId};
}

// Holds the mediator by reference because its handlers are member functions; the mediator must
// therefore outlive the subscriptions.
class SkillProvider : public Provider {
  public:
    explicit SkillProvider(SkillMediator& mediator) : _mediator(mediator) {
        Keep(Skills().OnBeginSkillChargeNotification.Add(Bind<&SkillProvider::OnBeginCharge>(this)));
        Keep(Skills().OnExecuteSkillResultNotification.Add(Bind<&SkillProvider::OnExecute>(this)));
        Keep(Relay(Skills().OnSkillChargeCancelNotification, mediator.NotifyCancelChargeSkill));
    }

  private:
    using Kind = SkillExecuteTaskInfo::SkillExecuteTaskKind;

    void OnBeginCharge(int64_t casterId, int64_t skillId, int64_t masterSkillId, int64_t mainTargetId,
                       SkillInvoker invoker, int64_t invokerId, const GmclBattleStatus&,
                       const std::vector<int64_t>& hitTargetIds, int64_t endTime) {
        auto charge = Cast(casterId, skillId, masterSkillId, mainTargetId, invoker, invokerId, endTime);
        // Cast has already logged the missing skill. Without the row there is no visual kit to
        // show, so the whole notification is dropped.
        if (!charge) return;
        charge->TaskKind = Kind::Charge;
        // A charge has no results yet, only the ids of those it is due to hit; SkillResults and
        // CasterSkillResult are left alone.
        charge->ReserveHitTargetIds = hitTargetIds;
        _mediator.NotifyBeginChargeSkill.Raise(*charge);
    }

    void OnExecute(int64_t casterId, int64_t skillId, int64_t masterSkillId, int64_t skillLevel,
                   int64_t mainTargetId, SkillInvoker invoker, int64_t invokerId,
                   const GmclBattleStatus& caster, int64_t endTime, const Hits& hits,
                   const EnchantHits& enchantHits) {
        auto action = Cast(casterId, skillId, masterSkillId, mainTargetId, invoker, invokerId, endTime);
        if (!action) return;
        // Reported to the developers but not a reason to stop: the caster's result is still worth
        // sending, and enchantHits may name targets even so.
        if (hits.empty()) App::ErrorHandler::AddDevError("this request do not contain skillHit data");
        action->TaskKind = Kind::Action;
        action->SkillLevel = int32_t(skillLevel);
        // Filled by position: HP, maximum HP, MP. This must match the order of the fields in the
        // type.
        action->CasterSkillResult = {caster.BattleHp.NowHp, caster.BattleHp.MaxHp, caster.BattleMp.NowMp};
        action->SkillResults = ByTarget(hits, enchantHits);
        _mediator.NotifySkillExecuteResult.Raise(*action);
    }

    SkillMediator& _mediator;
};
PROVIDER(SkillProvider, SkillMediator);

}

}
