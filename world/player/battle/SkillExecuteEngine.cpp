/*
 * Receives charges, cancels and casts from SkillMediator and plays them one at a time for each
 * caster. A cast's hits are applied or reserved on their targets on arrival, and the cast itself
 * joins its caster's ReserveExecuteTask queue. One shared routine visits the active casters each
 * frame and starts the next task of those not in _busyCasters. Impacts then raise HitEffectInvoked
 * and the end of a cast raises SkillActionFinished; both carry the caster id and SkillEndTime,
 * which together pick out the reservations belonging to that cast.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "network/ServerTime.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/mediators/battle/SkillMediator.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

using Types::SkillEffectType;
using Types::SkillInvoker;
using TaskKind = SkillExecuteTaskInfo::SkillExecuteTaskKind;
using TargetInfo = SkillTargetInfo::TargetInfo;

// From this many on, a cast shows the player's main target being hit and no more.
constexpr int MaxHitEffectPerSkill = 30;
// A cast that ended this many milliseconds before another one will never be shown.
constexpr int64_t ReservationLifetime = 60'000;

// Sorts an effect by what it does to HP or MP and whether it has something to show. ApplyHit
// combines the flags of a hit's effects: Damage with Enchant gives HpDecrease and
// PerformHitEffect.
SkillHitResultFlags FlagsOf(SkillEffectType effect) {
    using enum SkillEffectType;
    using Flags = SkillHitResultFlags;
    switch (effect) {
        case Damage:
        case CriticalDamage:
        case OverCriticalDamage:
            return Flags::HpDecrease | Flags::PerformHitEffect;
        case Healing:
        case CriticalHealing:
        case OverCriticalHealing:
            return Flags::HpIncrease | Flags::PerformHitEffect;
        case MpHeal:
            return Flags::MpIncrease | Flags::PerformHitEffect;
        case Enchant:
        case Anima:
        case Miss:
        case Guard:
            return Flags::PerformHitEffect;
        default:
            return Flags::None;
    }
}

// One effect other than None or Miss is enough, so a guarded hit counts as landed. The result
// becomes the target's ShowHitEffect.
bool HasLanded(const SkillResult& result) {
    for (const SkillHitResult& hit : result.HitResult) {
        for (const Types::GmclSkillEffectInfo& effect : hit.HitEffects) {
            if (effect.EffectType != SkillEffectType::None && effect.EffectType != SkillEffectType::Miss)
                return true;
        }
    }
    return false;
}

std::optional<int32_t> MasterIdIf(SkillInvoker invoker, const SkillExecuteTaskInfo& task) {
    return task.Invoker == invoker ? std::optional(task.InvokerMasterId) : std::nullopt;
}

// Applies the numbers of a cast as they arrive, and lets each caster's casts be seen one after another. What
// is to be seen of a hit waits on its target until the blow lands.
class SkillExecuteEngine : public Engine, public Follows<SkillExecutableNode> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyBeginChargeSkill += Bind<&SkillExecuteEngine::OnReceiveBeginChargeSkillNotify>(this);
        _server.NotifyCancelChargeSkill += Bind<&SkillExecuteEngine::OnReceiveCancelChargeSkillNotify>(this);
        _server.NotifySkillExecuteResult += Bind<&SkillExecuteEngine::OnReceiveExecuteSkillNotify>(this);
    }

    // A caster removed in the middle of a cast must not stay marked as busy, or a later unit with
    // the same id would never get its queue served.
    void RemoveNode(SkillExecutableNode& unit) override {
        _busyCasters.erase(unit.ID);
        DropReservationsOf(unit.ID);
    }

  private:
    static bool CheckInvoker(SkillInvoker invoker) {
        // Relies on the order of the enum: whatever lies between Weapon and Servant is accepted,
        // and the rest is logged and dropped.
        if (invoker >= SkillInvoker::Weapon && invoker <= SkillInvoker::Servant) return true;
        Log::Error(Format("not implemented {0} yet.", invoker));
        return false;
    }

    void OnReceiveBeginChargeSkillNotify(const SkillExecuteTaskInfo& charge) {
        if (CheckInvoker(charge.Invoker)) AddTask(charge);
    }

    // The cancel joins the same queue as charges and casts, so it cannot overtake a charge that is
    // still waiting there.
    void OnReceiveCancelChargeSkillNotify(int64_t casterUnitId) {
        AddTask({.CasterUnitId = casterUnitId, .TaskKind = TaskKind::CancelCharge});
    }

    void OnReceiveExecuteSkillNotify(const SkillExecuteTaskInfo& cast) {
        if (!CheckInvoker(cast.Invoker)) return;
        // Reservations are made before AddTask, which drops them again if the caster has no node.
        // In the opposite order they would stay on the targets with no blow to let them out.
        for (const SkillResult& result : cast.SkillResults) {
            for (const SkillHitResult& hit : result.HitResult) ApplyHit(cast, result.TargetUnitId, hit);
            // Enchant effects belong to the whole result and not to one hit, so they get a
            // reservation of their own with index 0, the index InvokeHitEffect sends.
            if (!result.EnchantEffects.empty())
                Reserve({cast.CasterUnitId,
                         {},
                         result.EnchantEffects,
                         0,
                         result.TargetUnitId,
                         cast.SkillEndTime});
        }
        AddTask(cast);
    }

    ISkillExecutableComponent* StoresOf(int64_t unitId) const {
        const auto* const unit = nodesDB.TryQueryNode<SkillExecutableNode>(unitId);
        return unit ? unit->SkillExecute.Get() : nullptr;
    }

    void ApplyHit(const SkillExecuteTaskInfo& cast, int64_t target, const SkillHitResult& hit) {
        using enum SkillHitResultFlags;
        SkillHitResultFlags flags = None;
        for (const Types::GmclSkillEffectInfo& effect : hit.HitEffects) flags |= FlagsOf(effect.EffectType);
        if (HasSkillHitResultFlag(flags, HpDecrease | MpDecrease | HpIncrease | MpIncrease)) {
            // The caster's own numbers are left out here; DescribeTargets raises them from
            // CasterSkillResult when the cast is executed.
            if (target != cast.CasterUnitId)
                Raise(BattleStatusUpdateInfo{hit.UnitHp, hit.UnitMaxHp, hit.UnitMp, target},
                      SkillExecuteCondition::ApplyBattleStatus);
            // Each hit that changes HP or MP leaves one result on its target, apart from the
            // effects reserved below.
            if (auto* stores = StoresOf(target))
                stores->ReserveSkillHitResults.push_back({cast.CasterUnitId, flags, target});
        }
        if (HasSkillHitResultFlag(flags, PerformHitEffect))
            Reserve({cast.CasterUnitId, hit.HitEffects, {}, 0, target, cast.SkillEndTime});
    }

    void Reserve(ReserveSkillHitEffect effect) const {
        ISkillExecutableComponent* const stores = StoresOf(effect.UnitId);
        if (!stores) return;
        // Old entries are cleared against the new cast's end time, not the clock. For a new end of
        // 100000, an entry ending at 39999 goes and one ending at 40000 stays.
        std::erase_if(stores->ReserveSkillHitEffects, [&](const ReserveSkillHitEffect& old) {
            return old.SkillEndTime < effect.SkillEndTime - ReservationLifetime;
        });
        stores->ReserveSkillHitEffects.push_back(std::move(effect));
    }

    // The blows of a caster who is not there never land, and their targets could not fall before they have.
    void DropReservationsOf(int64_t casterUnitId) const {
        const auto isItsOwn = [&](const auto& reserved) { return reserved.CasterUnitId == casterUnitId; };
        // A cast can reach many units, so the stores of all of them are searched for what this
        // caster reserved.
        for (const SkillExecutableNode& target : nodesDB.QueryNodes<SkillExecutableNode>()) {
            if (!target.SkillExecute) continue;
            std::erase_if(target.SkillExecute->ReserveSkillHitEffects, isItsOwn);
            std::erase_if(target.SkillExecute->ReserveSkillHitResults, isItsOwn);
        }
    }

    void AddTask(SkillExecuteTaskInfo task) {
        auto* const caster = nodesDB.TryQueryNode<SkillExecutableNode>(task.CasterUnitId);
        if (!caster) return DropReservationsOf(task.CasterUnitId);
        // A caster is listed once, however many tasks it has. A second entry would have it visited
        // twice in a frame.
        if (std::ranges::count(_activeCasters, caster) == 0) _activeCasters.emplace_back(caster);
        caster->SkillExecute->ReserveExecuteTask.push_back(std::move(task));
        // The routine ends when no caster is left, and is started again here by the next task.
        if (_executeTaskHandler.IsCompleted()) _executeTaskHandler = StartTask(ExecuteSkillTask());
    }

    Routine<> ExecuteSkillTask() {
        while (!_activeCasters.empty()) {
            // Counting down lets the current entry be erased without skipping another, and entries
            // added meanwhile wait for the next frame. The Ref is copied so that growth of the
            // vector cannot invalidate it.
            for (size_t i = _activeCasters.size(); i-- > 0;) {
                const Ref<SkillExecutableNode> caster = _activeCasters[i];
                // A caster whose node has gone, or whose queue is empty, leaves the list. A busy
                // one with tasks stays listed and is tried again next frame.
                if (!caster || caster->SkillExecute->ReserveExecuteTask.empty()) {
                    _activeCasters.erase(_activeCasters.begin() + ptrdiff_t(i));
                } else if (!_busyCasters.contains(caster->ID)) {
                    ExecuteNextTask(*caster);
                }
            }
            co_await NextFrame();
        }
    }

    void ExecuteNextTask(const SkillExecutableNode& caster) {
        auto& queue = caster.SkillExecute->ReserveExecuteTask;
        // The task is taken out of the queue before anything is raised, so handlers that lead to
        // new tasks find the queue in order.
        SkillExecuteTaskInfo task = std::move(queue.front());
        queue.pop_front();
        if (task.TaskKind == TaskKind::Action) return ExecuteAction(*caster.UnitView->UnitView, task);
        if (task.TaskKind == TaskKind::CancelCharge)
            return Raise(CancelChargeSkillInfo{task.CasterUnitId}, SkillExecuteCondition::ChargeCanceled);
        // Food has no charging phase to show, so its charge is dropped.
        if (task.Invoker == SkillInvoker::Food) return;
        Raise(ChargeSkillInfo{task.SkillEndTime, std::move(task.ReserveHitTargetIds), task.MasterSkillId,
                              MasterIdIf(SkillInvoker::Weapon, task), task.SkillId, task.SkillVisualKitId,
                              task.MainTargetUnitId, task.CasterUnitId},
              SkillExecuteCondition::ChargeSkillStart);
    }

    // Starts the cast's view, or skips it and lets all its effects out at once. Either way
    // SkillActionFinished is raised with the same end data.
    void ExecuteAction(const LegacyUnit& view, const SkillExecuteTaskInfo& cast) {
        const int64_t caster = cast.CasterUnitId, endTime = cast.SkillEndTime;
        const std::shared_ptr<SkillTargetInfo> targets = DescribeTargets(cast);
        RaiseStartExecute(cast);
        SkillActionFinishedInfo end{MasterIdIf(SkillInvoker::Food, cast),
                                    cast.MasterSkillId,
                                    MasterIdIf(SkillInvoker::Weapon, cast),
                                    cast.SkillId,
                                    endTime,
                                    targets,
                                    caster};
        // A skipped cast still invokes each described target's hit, main target first, and then
        // finishes in the same call. It never marks the caster as busy, so the next task can
        // follow on the next frame.
        if (!IsWorthPlaying(view, cast)) {
            if (targets->MainTarget) InvokeHitEffect(caster, targets->MainTarget->UnitId, endTime);
            for (const TargetInfo& target : targets->SubTargets)
                InvokeHitEffect(caster, target.UnitId, endTime);
            return Raise(end, SkillExecuteCondition::SkillActionFinished);
        }

        // Marked before the start is raised: if the receiver finished the action at once, marking
        // afterwards would leave the caster busy for good.
        _busyCasters.insert(caster);
        const SkillImpactStartedHandler onImpact = WhileAlive(
            *this, [=, this](const TargetInfo& target) { InvokeHitEffect(caster, target.UnitId, endTime); });
        // Until this handler runs, or the caster's node is removed, the caster's later tasks wait.
        // The mark is cleared before the event, so receivers see the caster as free.
        const SkillActionFinishedHandler onFinished =
            WhileAlive(*this, [this, end](const std::shared_ptr<SkillTargetInfo>&) {
                _busyCasters.erase(end.UnitId);
                Raise(end, SkillExecuteCondition::SkillActionFinished);
            });
        if (cast.Invoker == SkillInvoker::Food) {
            Raise(StartFoodSkillActionInfo{cast.SkillVisualKitId, cast.InvokerMasterId, cast.MasterSkillId,
                                           targets, onFinished, onImpact, caster},
                  SkillExecuteCondition::StartFoodSkillAction);
        } else {
            Raise(StartSkillActionInfo{cast.MasterSkillId, end.MasterWeaponId, cast.SkillId, cast.SkillLevel,
                                       endTime, cast.SkillVisualKitId, targets, onFinished, onImpact, caster},
                  SkillExecuteCondition::StartSkillAction);
        }
    }

    static bool IsWorthPlaying(const LegacyUnit& view, const SkillExecuteTaskInfo& cast) {
        // Skills play if watched, and also unwatched while their end is still ahead: with an end
        // of 5000 they play at 4999 but not at 5000. Food must be watched and also needs emotion
        // data for the race and kit.
        const bool isWatched = cast.CasterUnitId == PlayerId() || view.IsActiveModel();
        if (cast.Invoker != SkillInvoker::Food) return isWatched || App::ServerNow() < cast.SkillEndTime;
        return isWatched &&
               Data::Master().EmotionTable->TryFindEmotionKitData(view.Race, cast.SkillVisualKitId);
    }

    // A summon is on its owner's side.
    int64_t CasterGroupOf(int64_t unitId) const {
        // A summon's id is replaced by its owner's before the group is looked up. The result is -1
        // if the unit is missing or has no group.
        if (const auto* summon = nodesDB.TryQueryNode<SummonableNode>(unitId))
            unitId = summon->Summonable->OwnerId;
        const auto* const unit = nodesDB.TryQueryNode<TouchableUnitNode>(unitId);
        return unit ? unit->Group->GroupId.value_or(-1) : -1;
    }

    // What a cast does to its own caster counts from here on, too.
    std::shared_ptr<SkillTargetInfo> DescribeTargets(const SkillExecuteTaskInfo& cast) {
        const int64_t casterGroup = CasterGroupOf(cast.CasterUnitId);
        auto targets = std::make_shared<SkillTargetInfo>();
        int shown = 0;
        for (const SkillResult& result : cast.SkillResults) {
            const int64_t id = result.TargetUnitId;
            const auto* const view = nodesDB.TryQueryNode<UnitViewNode>(id);
            const auto* const unit = nodesDB.TryQueryNode<TouchableUnitNode>(id);
            // Targets without a view or unit node are left out, so neither an impact nor the end
            // of the cast reaches them.
            if (!view || !unit) continue;
            if (id == cast.CasterUnitId && !result.HitResult.empty()) {
                const CasterSkillResult& own = cast.CasterSkillResult;
                Raise(BattleStatusUpdateInfo{own.Hp, own.MaxHp, own.Mp, id},
                      SkillExecuteCondition::ApplyBattleStatus);
            }
            // A target without a group does not equal even -1, so it counts as an Enemy.
            const TargetInfo target{
                id, view->View->UnitView.Get(),
                unit->Group->GroupId == casterGroup ? SkillHitEffectType::Ally : SkillHitEffectType::Enemy,
                HasLanded(result)};
            if (id == cast.MainTargetUnitId) {
                targets->MainTarget = target;
            } else {
                targets->SubTargets.push_back(target);
            }
            shown += target.ShowHitEffect;
        }
        // Only targets actually hit are counted. With 29 all effects stay; with 30 the sub targets
        // lose theirs, and the main target keeps its own only if the player is the caster.
        if (shown >= MaxHitEffectPerSkill) {
            for (TargetInfo& target : targets->SubTargets) target.ShowHitEffect = false;
            if (targets->MainTarget && cast.CasterUnitId != PlayerId())
                targets->MainTarget->ShowHitEffect = false;
        }
        return targets;
    }

    // Exactly one start event goes out for each cast; whatever is neither Weapon nor Food is
    // announced as a unit skill.
    void RaiseStartExecute(const SkillExecuteTaskInfo& cast) {
        using enum SkillExecuteCondition::Value;
        if (cast.Invoker == SkillInvoker::Weapon) {
            Raise(StartExecuteWeaponSkillInfo{cast.MasterSkillId, cast.InvokerMasterId, cast.SkillId,
                                              cast.SkillLevel, cast.CasterUnitId},
                  StartExecuteWeaponSkill);
        } else if (cast.Invoker == SkillInvoker::Food) {
            Raise(StartExecuteFoodSkillInfo{cast.InvokerMasterId, cast.MasterSkillId, cast.CasterUnitId},
                  StartExecuteFoodSkill);
        } else {
            Raise(StartExecuteUnitSkillInfo{cast.MasterSkillId, cast.CasterUnitId}, StartExecuteUnitSkill);
        }
    }

    // Targets without stores have nothing reserved, so no event is raised for them. The index sent
    // is 0, like that of each reservation made here.
    void InvokeHitEffect(int64_t caster, int64_t target, int64_t skillEndTime) {
        if (StoresOf(target))
            Raise(SkillHitEffectInvokeInfo{caster, 0, target, skillEndTime},
                  SkillExecuteCondition::HitEffectInvoked);
    }

    template <class Payload>
    void Raise(Payload payload, int condition) {
        _sequencer.Next(this, payload, condition);
    }

    SkillMediator& _server = Get<SkillMediator>();
    SkillExecuteSequencer& _sequencer = Get<SkillExecuteSequencer>();
    std::vector<Ref<SkillExecutableNode>> _activeCasters;  // with tasks in their queues
    std::set<int64_t> _busyCasters;                        // whose views play a cast
    Task _executeTaskHandler;
};

ENGINE(SkillExecuteEngine);

}

}
