/*
 * Runs the timed actions of one unit's view one at a time, and keeps the unit's stance until the
 * view can show it. Actions come in through AppendAction or AppendTask, Execute hands a routine to
 * the task runner, and OnExecutingTaskCompleted starts the next in line. The stance setters mostly
 * store flags, which ApplyStateToView later reads and passes on, so set them before calling it.
 * Jumps and cries bypass the queue. Routines look at the view again after waiting, because it can
 * go away meanwhile.
 */
#include "world/units/actions/UnitViewHandler.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/Harvesting.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/navigation/NavigationAgent.h"
#include "world/mediators/Asking.h"

namespace World {

namespace {

// The jump clip is made for this distance, at a character's usual speed.
constexpr float DefaultJumpDistance = 2.5f, DefaultJumpAnimationSpeed = 1;
constexpr float MinJumpAnimationSpeed = 0.02f, MaxJumpAnimationSpeed = 20;

// In the lists of sounds of all people and creatures.
constexpr int32_t CrySound = 1;
// In a hail of blows.
constexpr double SecondsBetweenCries = 1;

// Real seconds.
constexpr double LongestWaitForHits = 60, ShortestDeath = 3;

AnimationName CombatIdleFor(Types::EnchantIdleReplacement replacement) {
    using enum AnimationName;
    // Indexed by the enum's value, so the order here must follow that enum. Value 2 gives
    // CombatIdle2; anything past the end, or negative and thus huge as size_t, gives CombatIdle0.
    constexpr AnimationName poses[] = {None, CombatIdle1, CombatIdle2, CombatIdle3, CombatIdle4, CombatIdle5};
    return size_t(replacement) < std::size(poses) ? poses[size_t(replacement)] : CombatIdle0;
}

}

UnitViewHandler::UnitViewHandler(World::UnitViewNode& node, const Entities& nodesDB, bool isPlayer,
                                 TaskRunner taskRunner)
    : _node(node),
      _view(node.View->UnitView.Get()),
      _creature(nodesDB.TryQueryNode<CreatureInformationNode>(node.ID)),
      _skills(nodesDB.TryQueryNode<SkillExecutableNode>(node.ID)),
      _summon(nodesDB.TryQueryNode<SummonableNode>(node.ID)),
      _isPlayer(isPlayer),
      _taskRunner(std::move(taskRunner)) {
    // Creatures and summons keep their jump clip at its own speed, as they never hear these
    // events.
    if (_creature || _summon) return;
    _view->OnJumpStarted += Bind<&UnitViewHandler::OnJumpStarted>(this);
    _view->OnJumpFinished += Bind<&UnitViewHandler::OnJumpFinished>(this);
}

UnitViewHandler::~UnitViewHandler() {
    // Emptied before the running task is abandoned, so that nothing is left to start should that
    // report completion.
    _taskQueue.clear();
    if (_executingTask) _executingTask.Abandon();
    _presentation = {};
    if (_view) _view->ResetEmote();
}

bool UnitViewHandler::AwaitsHits() const {
    return _skills && !_skills->SkillExecute->ReserveSkillHitResults.empty();
}

void UnitViewHandler::AppendTask(Routine<> routine) {
    // While a task runs, everything queues behind it, which keeps actions in the order they were
    // appended.
    if (_executingTask) {
        _taskQueue.push_back(std::move(routine));
    } else {
        Execute(std::move(routine));
    }
}

// A state that waits for the end of a skill must not hold the action back.
void UnitViewHandler::AppendAction(Routine<> routine) {
    if (_hasApplyStateToViewTask) _forceCompleteApplyStateSequence = true;
    AppendTask(std::move(routine));
}

void UnitViewHandler::Execute(Routine<> routine) {
    // Stored before the handler is attached, because the handler clears this field and may start
    // the next routine.
    _executingTask = _taskRunner(std::move(routine));
    _executingTask.OnTaskCompleted(Bind<&UnitViewHandler::OnExecutingTaskCompleted>(this));
}

void UnitViewHandler::OnExecutingTaskCompleted(Foundation::Task task) {
    if (task.IsFaulted()) Log::Exception(task.Exception(), task.ToString());
    // A caster waits for this, also when its routine has failed.
    FinishPresentation();
    // Cleared only after FinishPresentation, so whatever is appended during that call still queues
    // instead of running beside this task.
    _executingTask = {};
    if (_taskQueue.empty() || IsExpired()) return;
    Routine<> next = std::move(_taskQueue.front());
    _taskQueue.pop_front();
    Execute(std::move(next));
}

void UnitViewHandler::SetDead(bool isDead) {
    // Death wipes stun and running, and coming back to life does not restore them.
    if (isDead) _isStun = _isRunning = false;
    _isDead = isDead;
}

void UnitViewHandler::SetStun(bool isStun) {
    if (isStun) _isRunning = false;
    _isStun = isStun;
}

void UnitViewHandler::SetRunning(bool isRunning) {
    _isRunning = isRunning;
    // Cancelled at once and not in its turn, so the unit does not run while still posing.
    if (isRunning && _view && _view->IsEmoting()) DoCancelEmote();
}

void UnitViewHandler::SetInCombat(bool isInCombat) {
    _isInCombat = isInCombat;
    // The flag is kept for the dead too, but they get no change of stance.
    if (!_isDead) AppendAction(InCombatSequence());
}

Routine<> UnitViewHandler::InCombatSequence() {
    co_await CancelEmotionSequence();
    // Read when its turn comes, not when queued: if combat starts and ends while another task
    // runs, both queued routines show the unit out of combat.
    if (_view) _view->SetInCombat(IsInCombat());
}

void UnitViewHandler::SetCombatIdleReplacement(Types::EnchantIdleReplacement idleReplacement,
                                               bool playState) {
    // Kept even without an active model, since ApplyStateToView passes it on again later.
    _idleReplacement = idleReplacement;
    if (!IsActiveModel()) return;
    const bool changed =
        _view->SetAnimationReplacement(AnimationName::CombatIdle0, CombatIdleFor(idleReplacement));
    if (changed && playState && _view->CurrentStateIs(UnitControllerState::CombatIdle))
        _view->PlayState(UnitControllerState::CombatIdle);
}

void UnitViewHandler::ApplyStateToView(bool forcePlayState) {
    // Whoever is dead falls when the last blow is seen to land.
    if (!IsActiveModel() || IsActivatingSkill() || (_isDead && AwaitsHits())) return;
    // Dead outranks stunned, and stunned outranks the rest, so lower states are not sent while a
    // higher one holds. Called with false as well, to lift an earlier death.
    _view->SetDead(_isDead);
    if (_isDead) return;
    _view->SetStunned(_isStun);
    if (_isStun) return;
    _view->SetInCombat(IsInCombat());
    _view->SetRunning(_isRunning);
    SetCombatIdleReplacement(_idleReplacement, false);
    if (_loopEmotionVisualKitId)
        return AppendAction(EmoteSequence(*_loopEmotionVisualKitId, !forcePlayState));
    if (forcePlayState) PlayBaseState();
}

void UnitViewHandler::PlayBaseState() {
    using enum UnitControllerState;
    // The spawn state plays once, in place of the base state; the next call picks by combat and
    // running.
    if (std::exchange(_isSpawn, false)) return _view->PlayState(Spawn);
    if (IsInCombat()) {
        if (_view->MainWeapon()) _view->DrawWeapon();
        _view->PlayState(_isRunning ? CombatWalk : CombatIdle);
    } else {
        if (_view->MainWeapon()) _view->SheatheWeapon();
        _view->PlayState(_isRunning ? Walk : Idle);
    }
}

void UnitViewHandler::DoApplyStateToView() {
    // One pending task is enough, because it reads the flags in its turn and so shows the latest
    // of several changes.
    if (!std::exchange(_hasApplyStateToViewTask, true)) AppendTask(ApplyStateToViewSequence());
}

Routine<> UnitViewHandler::ApplyStateToViewSequence() {
    co_await Until([this] { return !IsActivatingSkill() || _forceCompleteApplyStateSequence; });
    // Reset before applying, because a looping emote makes ApplyStateToView call AppendAction.
    // With the task flag still set, that would force the next waiting task through early. If
    // released while a skill still plays, ApplyStateToView returns at once and this only frees the
    // queue.
    _forceCompleteApplyStateSequence = _hasApplyStateToViewTask = false;
    ApplyStateToView(false);
}

void UnitViewHandler::TriggerJump() {
    if (IsActiveModel() && !_isDead && !_isStun) _view->TriggerJump();
}

// Only who has nothing else to do flinches too. The player never does: a card waits for him to stand ready.
void UnitViewHandler::CryOut() {
    if (!IsActiveModel() || _isDead || Clock::GameTime() < _mayCryAt) return;
    _mayCryAt = Clock::GameTime() + SecondsBetweenCries;
    if (_isPlayer || HasTask() || !_view->CurrentStateIs(UnitControllerState::CombatIdle))
        return _view->PlaySound(CrySound);
    _view->TriggerDamage(DamageAnimationName::DamageNormal);
}

void UnitViewHandler::OnJumpStarted() {
    const IMovableUnitComponent& movable = *_node->Movable;
    if (!movable.JumpEndPosition) return;
    const float distance =
        glm::length((*movable.JumpEndPosition - _node->Transform->Position()) * glm::vec3(1, 0, 1));
    const float pace =
        movable.NavAgent->speed / Data::Master().CommonParametersTable->DefaultCharacterMoveSpeed();
    // Longer jumps slow the clip and faster units speed it up. At default pace, 5 units give 1 *
    // 2.5 / 5 = 0.5, and 1.25 units give 2. Height is left out of the distance, so a jump straight
    // up has 0 and takes the maximum instead of dividing by zero.
    const float speed = distance > 0 ? pace * DefaultJumpDistance / distance : MaxJumpAnimationSpeed;
    _view->SetAnimationSpeed(std::clamp(speed, MinJumpAnimationSpeed, MaxJumpAnimationSpeed) *
                             DefaultJumpAnimationSpeed);
}

void UnitViewHandler::OnJumpFinished() { _view->SetAnimationSpeed(DefaultJumpAnimationSpeed); }

void UnitViewHandler::DoEmote(int32_t masterEmotionId, bool playFromStart) {
    const auto* const emotion = Data::Master().EmotionTable->Find(masterEmotionId);
    if (!emotion) return;
    // Remembered before the routine runs, so that EmoteSequence knows it loops and
    // ApplyStateToView can take it up again.
    if (emotion->LoopType == Types::EmotionLoopType::Loop) _loopEmotionVisualKitId = emotion->VisualKitId;
    AppendAction(EmoteSequence(emotion->VisualKitId, playFromStart));
}

void UnitViewHandler::DoCancelEmote() {
    // Forgotten even when nothing is playing, which also stops a loop that is still loading.
    _loopEmotionVisualKitId.reset();
    if (IsActiveModel() && _view->IsEmoting()) _view->StopEmote();
}

void UnitViewHandler::DoHarvest(Types::CollectMethod collectMethod) {
    // Only notes the loop; it starts with the next ApplyStateToView that gets that far.
    if (const int32_t* kit = Data::Master().CollectMethodEmotionTable->TryGet(collectMethod))
        _loopEmotionVisualKitId = *kit;
}

const Data::EmotionTable::EmotionKitData* UnitViewHandler::FindEmotionKitData(
    int32_t emotionVisualKitId) const {
    if (!_view) return nullptr;
    return Data::Master().EmotionTable->TryFindEmotionKitData(_view->Race, emotionVisualKitId);
}

void UnitViewHandler::PlayEmote(EmotionHandle kit, bool fromStart) {
    _view->PlayEmote(kit->Result(), fromStart);
    // Replaced after the view has the new kit, so the old one is held until then. The member keeps
    // the kit loaded once the routine has ended.
    _emotionAssetHandle = std::move(kit);
}

Routine<> UnitViewHandler::CancelEmotionSequence() {
    if (!_view || !_view->IsEmoting()) co_return;
    DoCancelEmote();
    co_await Until([this] { return !IsActiveModel() || !_view->IsEmoting(); });
}

Routine<> UnitViewHandler::EmoteSequence(int32_t emotionVisualKitId, bool playFromStart) {
    const auto* const data = FindEmotionKitData(emotionVisualKitId);
    if (!data) co_return;
    const bool loops = _loopEmotionVisualKitId == emotionVisualKitId;
    EmotionHandle kit = Foundation::AssetSystem::LoadAssetAsync<EmotionKit>(data->EmotionKitPath);
    co_await *kit;
    // Checked after loading, since the unit may have begun to fight or run in the meantime.
    if (!kit.HasSucceeded() || !IsActiveModel() || IsInCombat() || _isRunning) co_return;
    if (_view->IsEmoting() && _view->CurrentEmote() == kit->Result().Get()) co_return;
    // A loop that was stopped while it loaded would never be stopped again.
    if (loops && _loopEmotionVisualKitId != emotionVisualKitId) co_return;
    co_await CancelEmotionSequence();
    if (!IsActiveModel()) co_return;
    // Cancelling the previous emote also cleared this id, so the new loop has to be noted again.
    if (loops) _loopEmotionVisualKitId = emotionVisualKitId;
    PlayEmote(std::move(kit), playFromStart);
}

const Data::CreatureInfoTable::CreatureInfo* UnitViewHandler::CreatureVisualData() const {
    if (_creature) return _creature->Information->CreatureVisualData;
    return _summon ? _summon->Summonable->CreatureVisualData : nullptr;
}

void UnitViewHandler::DoDisappear(Callback startDisappear, Callback disappeared) {
    AppendAction(DisappearSequence(std::move(startDisappear), std::move(disappeared)));
}

// The last callback ends this handler.
Routine<> UnitViewHandler::DisappearSequence(Callback startDisappear, Callback disappeared) {
    const auto liesDead = [this] {
        // The flag alone is set as soon as the fall begins; the state tells that the body is down.
        return IsActiveModel() && _view->IsDead() && _view->CurrentStateIs(UnitControllerState::Dead);
    };
    const auto* const visuals = CreatureVisualData();
    // A death skill of 1.5 seconds still gives 3, one of 4 gives 4, and without visuals it is 0.
    const double duration = visuals ? std::max<double>(ShortestDeath, visuals->DeathSkillDuration) : 0;

    if (IsActiveModel() && _view->IsCreature() && (_creature || _summon)) {
        // Limited in time, so that hits that never land cannot keep the unit around for good.
        co_await HappensInTime([this] { return !AwaitsHits() || !IsActiveModel(); }, LongestWaitForHits);
        if (_view && !_view->IsDead()) {
            SetDead(true);
            _view->SetDead(true);
        }
        co_await HappensInTime([&] { return !IsActiveModel() || liesDead(); }, duration);
        if (liesDead()) {
            // One deadline for both waits below: time spent reaching Despawn is taken from the
            // time left before the end.
            const auto isOver = [end = Clock::RealTime() + duration] { return Clock::RealTime() >= end; };
            _view->SetDespawned(true);
            co_await NextFrame();
            co_await Until([&] {
                return !IsActiveModel() || _view->CurrentStateIs(UnitControllerState::Despawn) || isOver();
            });
            // Emptied as it is called, so the call at the end does not run it twice. Units that
            // skip this branch get their only call there.
            std::exchange(startDisappear, {})();
            co_await Until([&] { return !IsActiveModel() || isOver(); });
        }
    }
    startDisappear();
    disappeared();
}

}
