#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "data/masterdata/Social.h"
#include "foundation/tasks/Task.h"
#include "world/ecs/core/Entities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/views/EmotionKit.h"
#include "world/views/LegacyUnit.h"

namespace World {

// Plays on one unit's view all that takes time, one thing after another, and keeps how the unit stands until
// the view is free to show it. What is still queued when it goes never calls back.
class UnitViewHandler : public Alive {
  public:
    using Callback = Delegate<void()>;
    using TaskRunner = Delegate<Foundation::Task(Routine<>)>;

    UnitViewHandler(World::UnitViewNode& node, const Entities& nodesDB, bool isPlayer, TaskRunner taskRunner);
    UnitViewHandler(const UnitViewHandler&) = delete;
    ~UnitViewHandler();

    // Shown in combat stance whatever its status.
    bool AlwaysInCombat = false;

    int64_t UnitId() const { return _node->ID; }
    const World::UnitViewNode& UnitViewNode() const { return *_node; }
    LegacyUnit& UnitView() const { return *_view; }
    bool HasCreatureInfo() const { return bool(_creature); }
    bool IsSummon() const { return bool(_summon); }
    bool IsDead() const { return _isDead; }
    bool IsInCombat() const { return _isInCombat || AlwaysInCombat; }
    bool IsExpired() const { return !_view; }
    bool IsActiveModel() const { return _view && _view->IsActiveModel(); }
    bool IsActivatingSkill() const { return _view && _view->IsCurrentSkillActivating(); }
    bool HasTask() const { return _executingTask || !_taskQueue.empty(); }
    // Blows that the server has dealt to it and that have not been seen to land.
    bool AwaitsHits() const;

    // How it stands.

    void SetDead(bool isDead);
    void SetStun(bool isStun);
    void SetRunning(bool isRunning);
    void SetInCombat(bool isInCombat);
    void SetCombatIdleReplacement(Types::EnchantIdleReplacement idleReplacement, bool playState);
    void DoSpawn() { _isSpawn = true; }
    // Now, unless a skill plays. Forced, it also starts the matching animation without a transition.
    void ApplyStateToView(bool forcePlayState);
    // In its turn.
    void DoApplyStateToView();

    // What it does.

    void TriggerJump();
    void CryOut();
    void DoEmote(int32_t masterEmotionId, bool playFromStart);
    void DoCancelEmote();
    void DoHarvest(Types::CollectMethod collectMethod);
    void DoCancelHarvest() { DoCancelEmote(); }
    void DoChargeAction(ChargeSkillInfo charge, Callback changeWeapon);
    void DoCancelSkill(Callback cancelled = {});
    // However these two go, `started` is called once, and after it the action's finished callback once.
    void DoSkillAction(StartSkillActionInfo action, Callback started);
    void DoFoodAction(StartFoodSkillActionInfo action, Callback started);
    void DoDisappear(Callback startDisappear, Callback disappeared);

    // What its skills bring about, which waits until they are seen.

    void AddEnchantToEmit(const EnchantEmitInfo& emitInfo);
    void AddSummonToSpawn(const SummonAppearBySkillInfo& info);

  private:
    using EmotionHandle = Foundation::OwnedHandle<Asset<EmotionKit>>;

    // The skill or the meal whose turn it is. Its callbacks are emptied as they are called.
    struct Presentation {
        std::shared_ptr<SkillTargetInfo> Targets;
        Callback Started;
        SkillImpactStartedHandler ImpactStarted;
        SkillActionFinishedHandler Finished;
        Subscription HearsImpact{}, HearsEnd{};
    };

    void AppendTask(Routine<> routine);
    void AppendAction(Routine<> routine);
    void AppendPresentation(Routine<> routine);
    void Execute(Routine<> routine);
    void OnExecutingTaskCompleted(Foundation::Task task);

    void PlayBaseState();
    void OnJumpStarted();
    void OnJumpFinished();
    const Data::EmotionTable::EmotionKitData* FindEmotionKitData(int32_t emotionVisualKitId) const;
    void PlayEmote(EmotionHandle kit, bool fromStart);

    Routine<> ApplyStateToViewSequence();
    Routine<> InCombatSequence();
    Routine<> CancelEmotionSequence();
    Routine<> EmoteSequence(int32_t emotionVisualKitId, bool playFromStart);
    Routine<> DisappearSequence(Callback startDisappear, Callback disappeared);
    Routine<> CancelSkillSequence(Callback cancelled);
    Routine<> ChargeSequence(ChargeSkillInfo charge, Callback changeWeapon);
    Routine<> SkillActionSequence(StartSkillActionInfo action, Callback started);
    Routine<> FoodSequence(StartFoodSkillActionInfo action, Callback started);
    Routine<> EnchantEmitSequence();
    Routine<> SpawnSummonSequence();

    bool CanAct() const;
    bool HoldsAnotherWeapon(std::optional<int32_t> masterWeaponId) const;
    std::optional<double> SkillDuration(std::optional<int32_t> masterWeaponId, int32_t visualKitId) const;
    const Data::CreatureInfoTable::CreatureInfo* CreatureVisualData() const;
    void CancelSkill();
    void StandReady();
    void SkipPresentation();
    void ListenToPresentation();
    bool IsPresenting() const;
    void OnImpactStateStarted(const SkillTargetInfo::TargetInfo& target);
    void FinishPresentation();
    void SpawnAllSummon();

    const Ref<World::UnitViewNode> _node;
    const Ref<LegacyUnit> _view;
    const Ref<CreatureInformationNode> _creature;
    const Ref<SkillExecutableNode> _skills;
    const Ref<SummonableNode> _summon;
    const bool _isPlayer;
    const TaskRunner _taskRunner;

    std::deque<Routine<>> _taskQueue;
    Foundation::Task _executingTask;
    bool _hasApplyStateToViewTask = false, _forceCompleteApplyStateSequence = false;

    bool _isInCombat = false, _isRunning = false, _isSpawn = false, _isStun = false, _isDead = false;
    Types::EnchantIdleReplacement _idleReplacement{};
    double _mayCryAt = 0;
    std::optional<int32_t> _loopEmotionVisualKitId;
    EmotionHandle _emotionAssetHandle;

    Presentation _presentation;
    std::vector<EnchantEmitInfo> _enchantToEmitInfos;
    std::vector<SummonAppearBySkillInfo> _summonInfos;
    bool _cancelEnchantEmitSequence = false, _cancelSummonSequence = false;
};

}
