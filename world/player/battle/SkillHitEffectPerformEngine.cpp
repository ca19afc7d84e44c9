/*
 * Releases the hit effects and results that a cast reserved on its targets, turning them into
 * combat text, enchantment views and result performances. A landing blow releases those with its
 * hit index, and the end of the cast releases whatever is left for each target. Both go through
 * ApplyReservedSkillHitResult, which matches by caster and SkillEndTime and empties the stores as
 * it goes, so each effect is performed once.
 */
#include "data/masterdata/Enchantments.h"
#include "data/masterdata/MasterDataTable.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"

namespace World {

namespace {

// Of an enchant effect's AdditionalInfoBitflag.
constexpr int32_t ShowsHitView = 2, ShowsInCombatText = 4;

// Lets out what a cast has reserved on its targets: when a blow lands, and the rest when the cast is over.
class SkillHitEffectPerformEngine : public Engine,
                                    public Steps<SkillHitEffectInvokeInfo, SkillActionFinishedInfo> {
  public:
    using Engine::Engine;

    void Step(SkillHitEffectInvokeInfo& hit, int) override {
        ApplyReservedSkillHitResult(hit.CasterUnitId, hit.TargetUnitId, hit.HitIndex, hit.SkillEndTime);
    }

    void Step(SkillActionFinishedInfo& cast, int) override {
        if (!cast.SkillTargetInfo) return;
        // The empty index asks for all hits. Targets whose blows have landed already usually have
        // nothing left, which the method below handles.
        if (const auto& main = cast.SkillTargetInfo->MainTarget)
            ApplyReservedSkillHitResult(cast.UnitId, main->UnitId, {}, cast.SkillEndTime);
        for (const auto& target : cast.SkillTargetInfo->SubTargets)
            ApplyReservedSkillHitResult(cast.UnitId, target.UnitId, {}, cast.SkillEndTime);
    }

  private:
    // Without an index, for all hits.
    void ApplyReservedSkillHitResult(int64_t casterUnitId, int64_t targetUnitId,
                                     std::optional<int64_t> hitIndex, int64_t skillEndTime) {
        const auto* const target = nodesDB.TryQueryNode<SkillExecutableNode>(targetUnitId);
        if (!target) return;
        ISkillExecutableComponent& stores = *target->SkillExecute;

        // The entries to keep move to the front and due covers the rest, both in their old order.
        // With end times 1000, 2000, 1000 from one caster and a call for 1000, the 2000 entry
        // comes first and the other two are due.
        const auto due = std::ranges::stable_partition(
            stores.ReserveSkillHitEffects, [&](const ReserveSkillHitEffect& effect) {
                return effect.CasterUnitId != casterUnitId || effect.SkillEndTime != skillEndTime ||
                       (hitIndex && effect.HitIndex != hitIndex);
            });
        const bool hasLandedBefore = due.empty();
        // due points into the store itself, so receivers of these events must not add or remove
        // reservations there until the erase is done.
        for (const ReserveSkillHitEffect& effect : due) Perform(effect);
        stores.ReserveSkillHitEffects.erase(due.begin(), due.end());
        // A cast whose blows have all landed leaves the caster's next one its results.
        if (hasLandedBefore && std::ranges::count(stores.ReserveSkillHitEffects, casterUnitId,
                                                  &ReserveSkillHitEffect::CasterUnitId))
            return;

        auto& results = stores.ReserveSkillHitResults;
        const auto own =
            std::ranges::find(results, casterUnitId, &ReserveSkillHitResultPerformance::CasterUnitId);
        if (own == results.end()) return;
        // Copied before the erase destroys it. Older results in front go as well: with casters 5,
        // 8, 5 in the store, a call for 8 removes the first two, performs the one of 8 and leaves
        // the last 5.
        ReserveSkillHitResultPerformance performance = *own;
        results.erase(results.begin(), own + 1);
        _skillSequencer.Next(this, performance, SkillExecuteCondition::StartSkillResultPerformance);
    }

    void Perform(const ReserveSkillHitEffect& effect) {
        SkillHitEffectInfo text{effect.HitEffects, {}, effect.UnitId};
        for (const Types::GmclSkillEnchantEffectInfo& enchant : effect.EnchantEffects) {
            // The two bits are tested separately: a flag of 6 gives both text and view, 4 only
            // text and 2 only a view.
            if (enchant.AdditionalInfoBitflag & ShowsInCombatText) text.EnchantEffects.push_back(enchant);
            EmitHitView(effect.UnitId, enchant);
        }
        _skillSequencer.Next(this, text, SkillExecuteCondition::CombatTextInvoke);
    }

    void EmitHitView(int64_t unitId, const Types::GmclSkillEnchantEffectInfo& enchant) {
        // A view needs an enchantment id, the view bit and a row in the master table; without any
        // one of them nothing is emitted. EnchantViewEmitEngine receives the event and loads the
        // row's kit if that look is registered but not shown.
        if (!enchant.EnchantId || !(enchant.AdditionalInfoBitflag & ShowsHitView)) return;
        const auto* const row = Data::Master().EnchantTable->TryFind(int32_t(enchant.MasterEnchantId));
        if (!row) return;
        _enchantSequencer.Next(this, EnchantHitEffectInfo{unitId, *enchant.EnchantId, row->VisualKitId},
                               EnchantCondition::EmitEnchantByHitEffect);
    }

    SkillExecuteSequencer& _skillSequencer = Get<SkillExecuteSequencer>();
    EnchantEffectSequencer& _enchantSequencer = Get<EnchantEffectSequencer>();
};

ENGINE(SkillHitEffectPerformEngine);

}

}
