/*
 * Loads and attaches the visual kit of each enchantment look on a unit, and takes it off again
 * when its last enchantment goes or the unit dies, disappears or becomes hidden. The state lives
 * in each unit's EnchantViewHolder: a map from kit id to the enchantment ids using that look and
 * the handle of the one loaded instance. Steps change the ids first and then start LoadAndShow,
 * which checks the entry both before and after the load. Death and hiding clear only the handle
 * and keep the ids, so revival or unhiding can rebuild what is still active.
 */
#include "app/session/ErrorHandler.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Waits.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/EnchantFactory.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/views/LegacyUnit.h"
#include "world/views/skills/EnchantmentVisualKit.h"
#include "world/views/skills/FoodSkill.h"

namespace World {

namespace {

// Null both when the load gave no object and when the object carries no EnchantmentVisualKit, so
// callers need a single check.
EnchantmentVisualKit* KitOf(const Foundation::AsyncOperationHandle<Ref<SceneObject>>& instance) {
    const Ref<SceneObject> object = instance.AwaitedResult();
    return object ? object->Get<EnchantmentVisualKit>() : nullptr;
}

// An emote's own effect does not count.
bool IsCastingOrEating(LegacyUnit& view) {
    // A dynamic_cast of a null current skill gives null, so an emote without a skill does not
    // count as eating.
    return view.GetSkillExecutor().IsActive() &&
           (!view.IsEmoting() || dynamic_cast<FoodSkill*>(view.CurrentSkill()));
}

// Hangs the effects of enchantments on living units that are seen: one for each look, however many
// enchantments share it.
class EnchantViewEmitEngine
    : public Engine,
      public Follows<HeadUpDisplayDockerNode>,
      public Steps<EnchantAddInfo, EnchantAppearInfo, EnchantRemoveInfo, EnchantHitEffectInfo, UnitDeadInfo,
                   UnitDisappearedInfo, UnitReviveInfo> {
  public:
    using Engine::Engine;

    // The callback captures the unit's id and not the node, and looks the unit up anew each time
    // it runs. node.Keep ties the subscription to the node.
    void AddNode(HeadUpDisplayDockerNode& node) override {
        node.Keep(node.HUDDocker->OnUnitHiddenChanged.Add(WhileAlive(*this, [this, id = node.ID] {
            if (IsHidden(id)) {
                TakeAllOff(id);
            } else {
                ShowAll(id);
            }
        })));
    }

    // A missing kit id becomes -1, which AddEnchantEffectView refuses, so an enchantment without a
    // look ends here. So does a second enchantment of a look already in use, since one instance
    // serves both.
    void Step(EnchantAddInfo& enchant, int) override {
        const int64_t unitId = enchant.TargetUnitId;
        const int32_t kitId = enchant.EnchantVisualKitId.value_or(-1);
        if (!AddEnchantEffectView(unitId, enchant.EnchantInstanceId, kitId)) return;
        const bool isStun = enchant.EffectType == Types::EnchantEffect::Stun;
        // The load starts only when the sequencer's receiver calls emit. By then the enchantment
        // may be gone, which LoadAndShow finds out for itself. A stun also waits for the unit's
        // current cast or meal to end.
        const auto emit = WhileAlive(*this, [=, this] {
            StartTask(isStun ? ShowAfterSkill(unitId, kitId) : LoadAndShow(unitId, kitId));
        });
        _sequencer.Next(this, EnchantEmitInfo{enchant.CasterUnitId, unitId, emit},
                        EnchantCondition::EmitEnchant);
    }

    // The ids are recorded even for a dead unit, because the call to AddEnchantEffectView comes
    // before IsAlive in the condition. ShowAll can then show them on revival.
    void Step(EnchantAppearInfo& unit, int) override {
        for (const EnchantInfo& enchant : unit.Enchants) {
            const int32_t kitId = enchant.EnchantVisualKitId.value_or(-1);
            if (AddEnchantEffectView(unit.UnitId, enchant.EnchantInstanceId, kitId) && IsAlive(unit.UnitId))
                StartTask(LoadAndShow(unit.UnitId, kitId));
        }
    }

    void Step(EnchantRemoveInfo& enchant, int) override {
        const int32_t kitId = enchant.EnchantVisualKitId.value_or(-1);
        EnchantViewInfo* const entry = FindEntry(enchant.UnitId, kitId);
        if (!entry) return;
        // With enchantments 7 and 8 on one look, removing 7 leaves {8} and the effect stays.
        // Removing 8 empties the set and the effect has to end.
        entry->EnchantInstanceIds.erase(enchant.EnchantInstanceId);
        if (!entry->EnchantInstanceIds.empty()) return;
        // FindEntry has just succeeded through the same FindUnit lookup, so the pointer cannot be
        // null here.
        const EnchantViewHolderNode& unit = *FindUnit(enchant.UnitId);
        const EnchantmentVisualKit* const kit = KitOf(entry->VisualKitInstance);
        // Once its end has been seen, it is taken off.
        if (kit && kit->EndSkill() && unit.UnitView->UnitView->RemoveEnchantment(*kit, false)) return;
        TakeOff(unit, *entry);
    }

    // Shows something only if an enchantment of this look is registered on the unit and no
    // instance is in place; LoadAndShow returns at once otherwise.
    void Step(EnchantHitEffectInfo& hit, int) override {
        if (IsAlive(hit.UnitId)) StartTask(LoadAndShow(hit.UnitId, hit.EnchantVisualKitId));
    }

    void Step(UnitDeadInfo& unit, int) override { TakeAllOff(unit.UnitId); }
    void Step(UnitDisappearedInfo& unit, int) override { TakeAllOff(unit.UnitId); }

    void Step(UnitReviveInfo& revived, int) override { ShowAll(revived.UnitId); }

    // Passes quiet to each removal, unlike the other ways of taking effects off.
    void Dispose() override {
        for (const EnchantViewHolderNode& unit : nodesDB.QueryNodes<EnchantViewHolderNode>())
            TakeAllOff(unit.ID, true);
    }

  private:
    // A unit whose node exists but has no EnchantViewHolder is treated as missing, so callers may
    // use the holder without a check of their own.
    const EnchantViewHolderNode* FindUnit(int64_t unitId) const {
        const auto* const unit = nodesDB.TryQueryNode<EnchantViewHolderNode>(unitId);
        return unit && unit->EnchantViewHolder ? unit : nullptr;
    }

    EnchantViewInfo* FindEntry(int64_t unitId, int32_t kitId) const {
        const EnchantViewHolderNode* const unit = FindUnit(unitId);
        if (!unit) return nullptr;
        const auto found = unit->EnchantViewHolder->EnchantViews.find(kitId);
        return found == unit->EnchantViewHolder->EnchantViews.end() ? nullptr : &found->second;
    }

    // The entry of a look that the unit should show and does not.
    EnchantViewInfo* FindUnshown(int64_t unitId, int32_t kitId) const {
        // This is the one test for whether a load is still wanted. It fails once the last
        // enchantment is removed or another load has filled the handle.
        EnchantViewInfo* const entry = FindEntry(unitId, kitId);
        const bool isMissing =
            entry && !entry->EnchantInstanceIds.empty() && !entry->VisualKitInstance.IsValid();
        return isMissing ? entry : nullptr;
    }

    // A unit without a death status is not alive here, whereas LoadAndShow refuses only a unit
    // known to be dead.
    bool IsAlive(int64_t unitId) const {
        const auto* const status = nodesDB.TryQueryNode<BattleStatusDeathNode>(unitId);
        return status && !status->Death->IsDead;
    }

    // One of too many, or still without a body.
    bool IsHidden(int64_t unitId) const {
        const auto* const unit = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(unitId);
        return unit && unit->HUDDocker->IsUnitHidden;
    }

    // True when the unit had nothing of this look.
    bool AddEnchantEffectView(int64_t unitId, int64_t instanceId, int32_t kitId) const {
        const EnchantViewHolderNode* const unit = FindUnit(unitId);
        if (kitId < 0 || !unit) return false;
        // Creates the entry on first use. Entries are not erased when their ids run out, so an
        // empty id set, not a missing key, marks an unused look.
        EnchantViewInfo& entry = unit->EnchantViewHolder->EnchantViews[kitId];
        const bool isNewLook = entry.EnchantInstanceIds.empty();
        // The last one's end may still be seen.
        if (isNewLook) TakeOff(*unit, entry);
        // A repeated id changes nothing and does not play the start again. For a look already
        // shown, a new id replays the start on the existing instance: kit 3 with {7} gains 8, the
        // start plays and the result is false.
        const bool isNewEnchant = entry.EnchantInstanceIds.insert(instanceId).second;
        const EnchantmentVisualKit* const shown = KitOf(entry.VisualKitInstance);
        if (isNewEnchant && shown) unit->UnitView->UnitView->ActivateEnchantStart(*shown);
        return isNewLook;
    }

    Routine<> ShowAfterSkill(int64_t unitId, int32_t kitId) {
        // FindUnshown is tested first on each pass. It ends the wait when the effect is no longer
        // needed, and it guarantees that FindUnit gives a unit to dereference.
        co_await Until([&] {
            return !FindUnshown(unitId, kitId) || !IsCastingOrEating(*FindUnit(unitId)->UnitView->UnitView);
        });
        co_await LoadAndShow(unitId, kitId);
    }

    Routine<> LoadAndShow(int64_t unitId, int32_t kitId) {
        if (!FindUnshown(unitId, kitId)) co_return;
        auto load = EnchantFactory::GetEnchantmentVisualKit(kitId);
        // Gives the load back on every way out of the routine. Once the handle has moved into the
        // entry, load is empty and this does nothing.
        const GiveBack unlessShown([&] {
            if (load.IsValid()) load.Release();
        });
        if (!co_await load) co_return;
        EnchantmentVisualKit* const kit = KitOf(load);
        if (!kit) co_return App::ErrorHandler::AddDevError("Missing EnchantmentVisualKit Id:{0}", {kitId});

        const auto* const status = nodesDB.TryQueryNode<BattleStatusDeathNode>(unitId);
        // Everything is looked up again, since the unit may have died, hidden or lost the
        // enchantment during the load. If two loads of one look overlap, the first to arrive fills
        // the entry and the second finds nothing unshown and is given back.
        EnchantViewInfo* const entry = FindUnshown(unitId, kitId);
        if (!entry || IsHidden(unitId) || (status && status->Death->IsDead)) co_return;

        entry->VisualKitInstance = std::exchange(load, {});
        kit->InitializeIfNeeded();
        // The listener goes on the end skill if there is one, otherwise on the loop skill. A kit
        // with neither stays until something else takes it off.
        if (Skill* last = kit->EndSkill() ? kit->EndSkill() : kit->LoopSkill()) {
            last->AddSkillFinishedListener(
                WhileAlive(*this, [=, this](Skill&) { EnchantEffectSkillFinished(unitId, kitId); }));
        }
        FindUnit(unitId)->UnitView->UnitView->AddEnchantment(*kit, kit->PlayOnce);
    }

    // An effect that has played out is replaced for as long as an enchantment uses it.
    void EnchantEffectSkillFinished(int64_t unitId, int32_t kitId) {
        // An invalid handle means the effect has already been taken off. After TakeOff the entry
        // counts as unshown, so LoadAndShow brings a fresh instance if ids remain and returns at
        // once if none do.
        EnchantViewInfo* const entry = FindEntry(unitId, kitId);
        if (!entry || !entry->VisualKitInstance.IsValid()) return;
        TakeOff(*FindUnit(unitId), *entry);
        StartTask(LoadAndShow(unitId, kitId));
    }

    static void TakeOff(const EnchantViewHolderNode& unit, EnchantViewInfo& entry, bool quiet = false) {
        // The handle is emptied before the view is told, so the entry already reads as not shown
        // during the removal. The instance is released last, because RemoveEnchantment still needs
        // the kit.
        const Ref<EnchantmentVisualKit> kit = KitOf(std::exchange(entry.VisualKitInstance, {}));
        if (!kit) return;
        unit.UnitView->UnitView->RemoveEnchantment(*kit, quiet);
        EnchantFactory::ReleaseVisualKitInstance(kit);
    }

    void ShowAll(int64_t unitId) {
        const EnchantViewHolderNode* const unit = FindUnit(unitId);
        if (!unit) return;
        // Looks without enchantments, or already shown, are sorted out by LoadAndShow. It changes
        // only the handle inside an entry and adds none, so the map keeps its shape during the
        // loop.
        for (const auto& [kitId, entry] : unit->EnchantViewHolder->EnchantViews)
            StartTask(LoadAndShow(unitId, kitId));
    }

    void TakeAllOff(int64_t unitId, bool quiet = false) const {
        const EnchantViewHolderNode* const unit = FindUnit(unitId);
        if (!unit) return;
        for (auto& [kitId, entry] : unit->EnchantViewHolder->EnchantViews) TakeOff(*unit, entry, quiet);
    }

    EnchantEffectSequencer& _sequencer = Get<EnchantEffectSequencer>();
};

ENGINE(EnchantViewEmitEngine);

}

}
