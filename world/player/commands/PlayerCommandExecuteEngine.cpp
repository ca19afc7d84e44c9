/*
 * Drives the player's task slots and stands between the tasks and the sequencers. TaskSlots gets
 * its tasks from CreateTask, and Update ticks them. A request from a task stores its response and
 * raises a step; the answer comes back through a Step override, which calls that response. Steps
 * about skills, harvests, quests, teleports and death reach into the running task to advance, end
 * or drop it. The slots exist only from the arrival of the command node until its removal or
 * Dispose, so handlers that may run outside that time check _tasks first.
 */
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/navigation/NavigationAgent.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/HarvestSequencer.h"
#include "world/ecs/sequencers/PlayerActiveWeaponPanelSequencer.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/ecs/sequencers/PlayerMoveSequencer.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/ecs/sequencers/PlayerUseEmotionSequencer.h"
#include "world/ecs/sequencers/PlayerUseFoodSequencer.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/player/commands/ApproachTasks.h"
#include "world/player/commands/CommandRules.h"
#include "world/player/commands/HarvestTask.h"
#include "world/player/commands/MoveTasks.h"
#include "world/player/commands/TaskSlots.h"
#include "world/player/commands/UseEmotionTask.h"
#include "world/player/commands/UseFoodTask.h"
#include "world/player/commands/UseWeaponSkillTask.h"

namespace World {

namespace {

using Moving = PlayerMoveCondition;
using Fighting = PlayerSkirmishCondition;
using Casting = PlayerUseWeaponSkillCondition;
using Eating = PlayerUseFoodCondition;
using Gathering = PlayerHarvestCondition;
using Emoting = PlayerUseEmotionCondition;

// The one place where what the player wants becomes what the character does. Taps, cards and the automatic
// combat only reserve a command; here it becomes a task, and the task's requests and their answers pass
// through.
class PlayerCommandExecuteEngine
    : public Engine,
      public IPlayerCommandExecutor,
      public Follows<PlayerCommandNode, PlayerStateNode, ContentsUIStatusNode>,
      public Steps<PlayerMoveToDestinationCommand, PlayerJoinSkirmishCommand, PlayerLeaveSkirmishCommand,
                   PlayerUseWeaponSkillCommand, PlayerUseFoodCommand, PlayerHarvestCommand,
                   PlayerUseEmotionCommand, StartSkillActionInfo, SkillActionFinishedInfo,
                   CancelChargeSkillInfo, PlayerDeckReloadInfo, BeginHarvestInfo, EndHarvestInfo,
                   QuestProgressInfo, TeleportInformation, UnitDeadInfo> {
  public:
    using Engine::Engine;

    // The slots work on the same command component that _commands points to, so what this engine
    // reads there, such as ReserveTask or IsBusy, is the state the slots work with.
    void AddNode(PlayerCommandNode& node) override {
        _commands = node.Command;
        _tasks.emplace(*node.Command, Bind<&PlayerCommandExecuteEngine::CreateTask>(this));
    }
    // Removal and disposal share one way out. A second call finds _tasks empty and does nothing.
    void RemoveNode(PlayerCommandNode&) override { Dispose(); }
    void AddNode(PlayerStateNode& node) override {
        node.Keep(node.State->OnPlayerStateChanged.Add(
            Bind<&PlayerCommandExecuteEngine::OnPlayerStateChanged>(this)));
    }
    void AddNode(ContentsUIStatusNode& node) override {
        node.Keep(node.Status->OnShowingMenuStateChanged.Add(
            Bind<&PlayerCommandExecuteEngine::OnShowingMenuStateChanged>(this)));
    }

    void Update() override {
        if (_tasks) _tasks->Tick();
    }

    void Dispose() override {
        // Cleared while the optional still holds the slots, so a task that calls back into this
        // engine during the clearing still finds them.
        if (_tasks) _tasks->Clear();
        _tasks.reset();
    }

    const PlayerQueries& Field() const override { return _field; }

    void ExecuteSubCommand(std::shared_ptr<IPlayerCommand> command) override {
        if (_tasks) _tasks->StartSubTask(*command);
    }
    void AddHarvestTaskIfReserveTaskEmpty(int64_t harvestUnitId) override {
        // The command lives only for this call. The task made from it holds on to what Kept
        // returns, not to this object.
        PlayerHarvestCommand harvest(harvestUnitId);
        // A task that is already reserved has precedence over the harvest that follows a
        // selection.
        if (!_commands->ReserveTask) _tasks->PlaceReserveTask(harvest);
    }

    void ReserveMoveDestination(PlayerMoveToDestinationCommand& command) override {
        _move.Next(this, command, Moving::ReserveMoveDestination);
    }
    void CancelReserveMoveDestination(PlayerMoveToDestinationCommand& command) override {
        _move.Next(this, command, Moving::CancelReserveMoveDestination);
    }
    void MoveToDestination(PlayerMoveToDestinationCommand& command) override {
        _move.Next(this, command, Moving::MoveToDestination);
    }
    void ForceMoveToDestination(PlayerForceMoveToDestinationCommand& command) override {
        _move.Next(this, command, Moving::ForceMoveToDestination);
    }
    // Does nothing when he is not moving, so a task may call it at each Execute, as
    // WithdrawWeaponTask does. Otherwise it names the place to stop at: the end of the jump if
    // there is one, else the agent's next position.
    void StopMove() override {
        if (!_field.IsMoving()) return;
        const IMovableUnitComponent& movable = *_field.Own<MovableUnitNode>()->Movable;
        const glm::vec3 position = movable.IsJump && movable.JumpEndPosition
                                       ? *movable.JumpEndPosition
                                       : movable.NavAgent->NextPosition();
        _move.Next(this, PlayerStopMoveCommand(position), Moving::StopMove);
    }

    void SelectTarget(PlayerSelectTargetCommand command) override {
        _selectTarget.Next(this, command, command.SelectTargetCondition);
    }
    void RequestJoinSkirmish(PlayerJoinSkirmishCommand command, Response response) override {
        // The response has to be stored before the step is raised, because the answer may come
        // back inside Next. The other requests keep the same order.
        _joinSkirmishResponse = std::move(response);
        _skirmish.Next(this, command, Fighting::RequestJoinSkirmish);
    }
    void RequestLeaveSkirmish(PlayerLeaveSkirmishCommand command, Response response) override {
        _leaveSkirmishResponse = std::move(response);
        _skirmish.Next(this, command, Fighting::RequestLeaveSkirmish);
    }
    void RequestWithdrawWeapon(PlayerWithdrawWeaponCommand& command) override {
        _skirmish.Next(this, command, Fighting::RequestWithdrawWeapon);
    }

    void ReserveUseWeaponSkill(PlayerUseWeaponSkillCommand& command) override {
        _weaponSkill.Next(this, command, Casting::ReserveUseWeaponSkill);
    }
    void RequestUseWeaponSkill(PlayerUseWeaponSkillCommand& command, Response response) override {
        _useWeaponSkillResponse = std::move(response);
        _weaponSkill.Next(this, command, Casting::RequestStartUseWeaponSkill);
    }
    void UseWeaponSkillCanceled(PlayerUseWeaponSkillCommand& command) override {
        _weaponSkill.Next(this, command, Casting::UseWeaponSkillCanceled);
    }

    // The tutorial has neither food nor harvests.
    void ReserveUseFood(PlayerUseFoodCommand& command) override {
        _food.Next(this, command, Eating::ReserveUseFood);
    }
    void RequestUseFood(PlayerUseFoodCommand& command, Response response) override {
        // The failure is answered on the spot: nothing is stored and no step is raised. The task's
        // response therefore runs before its own request returns.
        if (IsTutorial()) return response(Eating::RequestUseFoodFailed);
        _useFoodResponse = std::move(response);
        _food.Next(this, command, Eating::RequestUseFood);
    }
    void UseFoodCanceled(PlayerUseFoodCommand& command) override {
        _food.Next(this, command, Eating::UseFoodCanceled);
    }

    void RequestBeginHarvest(PlayerHarvestCommand& command, Response response) override {
        // HarvestTask meets this refusal inside Enter and goes on to EndHarvest.
        if (IsTutorial()) return response(Gathering::RequestBeginHarvestFailed);
        _beginHarvestResponse = std::move(response);
        _harvest.Next(this, command, Gathering::RequestBeginHarvest);
    }
    void RequestEndHarvest(PlayerHarvestCommand& command, Response response) override {
        if (IsTutorial()) return response(Gathering::RequestEndHarvestFailed);
        _endHarvestResponse = std::move(response);
        _harvest.Next(this, command, Gathering::RequestEndHarvest);
    }
    void EndHarvest(PlayerHarvestCommand& command) override {
        _harvest.Next(this, command, Gathering::EndHarvest);
    }

    void RequestUseEmotion(PlayerUseEmotionCommand& command, Response response) override {
        _useEmotionResponse = std::move(response);
        _emotion.Next(this, command, Emoting::RequestUseEmotion);
    }
    void RequestCancelEmotion(PlayerUseEmotionCommand& command, Response response) override {
        _cancelEmotionResponse = std::move(response);
        _emotion.Next(this, command, Emoting::RequestCancelEmotion);
    }

    // The response is taken out of its member before it is called, so a request made from inside
    // it can store a new one there.
    void Step(PlayerJoinSkirmishCommand&, int answer) override { TakeOut(_joinSkirmishResponse)(answer); }
    void Step(PlayerLeaveSkirmishCommand&, int answer) override { TakeOut(_leaveSkirmishResponse)(answer); }
    void Step(PlayerUseWeaponSkillCommand&, int answer) override { TakeOut(_useWeaponSkillResponse)(answer); }
    void Step(PlayerUseFoodCommand&, int answer) override { TakeOut(_useFoodResponse)(answer); }
    void Step(PlayerHarvestCommand&, int answer) override {
        // Begin and end share one command type, so the answer's value tells them apart. This
        // relies on the order of the enum: values below RequestEndHarvest belong to the begin
        // request, the rest to the end.
        TakeOut(answer < Gathering::RequestEndHarvest ? _beginHarvestResponse : _endHarvestResponse)(answer);
    }
    void Step(PlayerUseEmotionCommand&, int answer) override {
        // Told apart as for the harvest: values below RequestCancelEmotion answer the use, the
        // others the cancel.
        TakeOut(answer < Emoting::RequestCancelEmotion ? _useEmotionResponse
                                                       : _cancelEmotionResponse)(answer);
    }
    // Concerns only a walk that is in hand now; with another task there the answer is dropped. A
    // failure ends the walk, and any other answer brings the command that it goes on with.
    void Step(PlayerMoveToDestinationCommand& command, int answer) override {
        const auto walk =
            _tasks ? std::dynamic_pointer_cast<MoveToDestinationTask>(_tasks->InHand()) : nullptr;
        if (!walk) return;
        if (answer == Moving::MoveFailed) {
            walk->EndMove();
        } else {
            walk->ChangeDestination(command);
        }
    }

    // Start times matter only to a weapon skill of the player. Steps of other units, or without a
    // weapon id, are passed over.
    void Step(StartSkillActionInfo& skill, int) override {
        const auto task = Main<UseWeaponSkillTask>();
        if (task && skill.UnitId == PlayerId() && skill.MasterWeaponId)
            task->SkillActionStart(*skill.MasterWeaponId, skill.MasterSkillId, skill.SkillActionEndTime);
    }

    // One step type ends both weapon skills and food. The kind of the main task and the id that is
    // set decide which of the two is told.
    void Step(SkillActionFinishedInfo& skill, int) override {
        if (skill.UnitId != PlayerId()) return;
        if (const auto task = Main<UseWeaponSkillTask>(); task && skill.MasterWeaponId)
            task->SkillActionFinished(*skill.MasterWeaponId, skill.MasterSkillId);
        if (const auto task = Main<UseFoodTask>(); task && skill.MasterFoodId)
            task->UseFoodFinished(*skill.MasterFoodId, skill.MasterSkillId);
    }

    void Step(CancelChargeSkillInfo& skill, int) override {
        // Main casts dynamically, so asking for UseSkillTask also finds a task of a class derived
        // from it.
        if (const auto task = Main<UseSkillTask>(); task && skill.UnitId == PlayerId()) task->Fail();
    }

    // After a reload the running weapon skill is forced to end and a reserved one is dropped. A
    // reserved command of another type stays.
    void Step(PlayerDeckReloadInfo&, int) override {
        if (!_tasks) return;
        if (const auto task = Main<UseWeaponSkillTask>()) task->ForceEnd();
        const auto& pending = _commands->ReserveCommand;
        if (pending && pending->CommandType() == PlayerCommandType::UseWeaponSkill) _tasks->DropReserveTask();
    }

    // Takes over a harvest that the server began without a request from here. If the player is
    // busy, as he is while his own HarvestTask runs, the step is passed over.
    void Step(BeginHarvestInfo& harvest, int) override {
        if (harvest.CharacterUnitId != PlayerId() || !_tasks || _commands->IsBusy()) return;
        // The target is selected before the task is in place, as it would be if the player had
        // chosen the point himself.
        SelectTarget(PlayerSelectTargetCommand(PlayerSelectTargetCondition::SelectHarvestTarget,
                                               harvest.HarvestUnitId));
        PlayerHarvestCommand command(harvest.HarvestUnitId);
        const auto task = std::make_shared<HarvestTask>(*this, command);
        task->SkipToHarvesting();
        // Put straight into the main slot, past CreateTask and the rules in Admits: the harvest is
        // already running, so there is nothing left to admit.
        _commands->InprogressMainTask = task;
    }

    // The task is not dropped here. OnServerEnded lets it go through its remaining steps, so that
    // EndHarvest is still raised.
    void Step(EndHarvestInfo& harvest, int) override {
        if (const auto task = Main<HarvestTask>(); task && harvest.CharacterUnitId == PlayerId())
            task->OnServerEnded();
    }

    // Only the steps of a quest's end come here.
    void Step(QuestProgressInfo&, int) override {
        // Main gives null when there are no slots, so _tasks can be used once it has found a task.
        // Walks and other tasks go on.
        if (Main<HarvestTask>() || Main<UseSkillTask>()) _tasks->DropMainTask();
    }

    void Step(TeleportInformation&, int step) override {
        // Acts on the preparing step alone; the other steps of a teleport leave the tasks as they
        // are.
        if (_tasks && step == TeleportStep::PrepareForTeleport) _tasks->DropAll();
    }

    // Steps about other units are passed over: only the player's own death empties the slots.
    void Step(UnitDeadInfo& unit, int) override {
        if (_tasks && unit.UnitId == PlayerId()) _tasks->DropAll();
    }

  private:
    // Ends what should not go on behind a menu; closing it changes nothing. A skill, food or a
    // weapon being put away is left to run.
    void OnShowingMenuStateChanged(bool isShowingMenu) {
        if (!isShowingMenu) return;
        if (const auto harvest = Main<HarvestTask>()) {
            // While the approach stands in for the harvest, the harvest itself is not executed and
            // could not take up its new step. Ending the approach as well lets it go on at once.
            harvest->RequestEnd();
            if (const auto approach = std::dynamic_pointer_cast<MoveToHarvestTargetTask>(_tasks->Sub()))
                approach->EndMove();
        }
        if (const auto emote = Main<UseEmotionTask>()) emote->RequestCancel();
        if (const auto walk = Main<MoveToDestinationTask>()) walk->EndMove();
    }

    // Only the change to SystemInvincible matters. A weapon skill is forced to end, whereas a
    // harvest is asked to end and still waits for the server's answer.
    void OnPlayerStateChanged(PlayerState state) {
        if (state != PlayerState::SystemInvincible) return;
        if (const auto skill = Main<UseWeaponSkillTask>()) skill->ForceEnd();
        if (const auto harvest = Main<HarvestTask>()) harvest->RequestEnd();
    }

    // The main task, if it is of this kind and has not finished.
    template <class T>
    std::shared_ptr<T> Main() const {
        const auto task = _tasks ? std::dynamic_pointer_cast<T>(_tasks->Main()) : nullptr;
        return task && !task->IsFinished() ? task : nullptr;
    }

    // Gathers what the rules need to know: the player's state, the menu and the first quest in
    // progress, if there is one. Without a player state node everything is refused. Only an
    // Unsupported command leaves a line in the log; a Refused one is turned down silently.
    bool Admits(PlayerCommandType type) const {
        const auto* const player = nodesDB.TryGetSingletonNode<PlayerStateNode>();
        if (!player) return false;
        const auto quests = nodesDB.QueryNodes<QuestInProgressNode>();
        const Admission admission =
            Admit(type, player->State->CurrentState, _field.IsShowingMenu(),
                  quests.empty() ? std::nullopt : std::optional(quests[0].QuestState->CurrentState));
        if (admission == Admission::Unsupported)
            Log::Info(Format("Not support this commandType <{0}>", type));
        return admission == Admission::Task;
    }

    // Gives null when the command is not admitted. JoinSkirmish, LeaveSkirmish and StopMove have
    // no class in this list, and their rows in the rules never say Task. A new command needs both
    // a row there and a class here.
    TaskSlots::Held CreateTask(IPlayerCommand& command) {
        if (!Admits(command.CommandType())) return nullptr;
        return TaskFor<HarvestTask, MoveToDestinationTask, MoveToHarvestTargetTask, MoveToSkillTargetTask,
                       SelectTargetTask, UseFoodTask, UseWeaponSkillTask, WithdrawWeaponTask, UseEmotionTask,
                       ForceMoveToDestinationTask>(command);
    }

    // Tries the classes in turn: the first whose Command type matches the object makes the task. A
    // class in the list must therefore name its Command and have a constructor that takes the
    // executor and that command.
    template <class First, class... More>
    TaskSlots::Held TaskFor(IPlayerCommand& command) {
        if (auto* own = dynamic_cast<typename First::Command*>(&command))
            return std::make_shared<First>(*this, *own);
        // The recursion ends at compile time with the last class; a command that matched none of
        // them gives null.
        if constexpr (sizeof...(More) > 0) return TaskFor<More...>(command);
        return nullptr;
    }

    const PlayerQueries _field{nodesDB};
    Ref<IPlayerCommandComponent> _commands;
    // Empty while there is no command node, which Main also treats as having no task.
    std::optional<TaskSlots> _tasks;

    PlayerMoveSequencer& _move = Get<PlayerMoveSequencer>();
    PlayerSelectTargetSequencer& _selectTarget = Get<PlayerSelectTargetSequencer>();
    PlayerUseWeaponSkillSequencer& _weaponSkill = Get<PlayerUseWeaponSkillSequencer>();
    PlayerSkirmishSequencer& _skirmish = Get<PlayerSkirmishSequencer>();
    PlayerHarvestSequencer& _harvest = Get<PlayerHarvestSequencer>();
    PlayerUseFoodSequencer& _food = Get<PlayerUseFoodSequencer>();
    PlayerUseEmotionSequencer& _emotion = Get<PlayerUseEmotionSequencer>();

    // One place for each kind of request. A newer request of the same kind replaces a response
    // still waiting, which is then never called, while requests of different kinds can be open
    // side by side.
    Response _joinSkirmishResponse, _leaveSkirmishResponse, _useWeaponSkillResponse, _useFoodResponse,
        _beginHarvestResponse, _endHarvestResponse, _useEmotionResponse, _cancelEmotionResponse;
};
ENGINE(PlayerCommandExecuteEngine);

}

}
