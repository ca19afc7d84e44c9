/*
 * Runs the steps common to skills, while the derived class supplies the skill, its checks,
 * announcements and request. Execute enters a newly asked step once, then polls it; the handlers
 * of answers set the next step. Prepare is visited again after walking up and after the weapon is
 * drawn, so target, range and fight are checked afresh before the request. Success ends in Finish
 * alone, while failure goes through ForceEnd, which also announces the cancellation.
 */
#include "world/player/commands/UseSkillTask.h"

#include "platform/frame/Clock.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/player/panel/PanelRefusal.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

// Far longer than any charge and action: the notification that would have ended the wait is lost.
constexpr double LongestWait = 20;

}

void UseSkillTask::OnCreateAsReserveTask() {
    if (!IsFinished()) AnnounceReservation();
}

void UseSkillTask::Execute() {
    if (_steps.Advance()) Enter();
    switch (_steps.Current) {
        case Step::Prepare:
            return ActiveSkill().MainTargetType == Types::SkillMainTarget::Enemy ? PrepareAtEnemy()
                                                                                 : PrepareUnaimed();
        // Nothing to poll here: the next step is set from outside this switch, as by the answer to
        // the request.
        case Step::RequestJoinSkirmish:
        case Step::RequestUse:
            return;
        case Step::WaitDrawWeaponFinish:
            return WaitDrawWeaponFinish();
        case Step::WaitFinish:
            // HasPlayed is asked before the time limit, so a skill that has played is not failed
            // by a late execution.
            if (HasPlayed()) {
                _steps.Next = Step::UseFinished;
            } else if (HasWaitedTooLong()) {
                Fail();
            }
            return;
        case Step::UseFinished:
            return Finish();
        case Step::UseFailed:
            return ForceEnd();
    }
}

void UseSkillTask::ForceEnd() {
    // Finished first, so that TaskSlots does not force it to end again if the announcement leads
    // back there.
    Finish();
    AnnounceCancellation();
}

void UseSkillTask::Enter() {
    // Each step gets its own limit: entered at 100, a wait fails once the game time is above 120.
    _enteredAt = Clock::GameTime();
    if (_steps.Current != Step::RequestJoinSkirmish && _steps.Current != Step::RequestUse) return;
    const std::optional<int64_t> target = MainTargetUnitId();
    if (!target) {
        // Without a target no request is sent, and the next execution prepares again.
        _steps.Next = Step::Prepare;
        return;
    }
    if (_steps.Current == Step::RequestUse) {
        RequestUse();
    } else {
        Parent.RequestJoinSkirmish(PlayerJoinSkirmishCommand(*target),
                                   Answered([this](int condition) { OnJoinAnswered(condition); }));
    }
    Parent.StopMove();
}

void UseSkillTask::PrepareAtEnemy() {
    if (!TakeBattleTarget()) {
        // A target still unset here means that no enemy was found; a dead or vanished one fails
        // without this message.
        if (IsCard() && !MainTargetUnitId() && !Field.IsInvincible()) Refuse(PanelRefusal::NoEnemy);
        return Fail();
    }
    AnnounceReservation();
    if (Field.IsUnitStun(Field.PlayerId())) return;

    const Skill skill = ActiveSkill();
    const int64_t target = *MainTargetUnitId();
    const auto approach = [&] {
        Parent.ExecuteSubCommand(
            std::make_shared<PlayerMoveToSkillTargetCommand>(target, skill.MasterSkillId));
    };
    if (!Field.CheckSkillRange(skill.Range, Field.PlayerId(), target)) {
        // While the weapon is being handled the walk is put off, and the next execution tries
        // again.
        if (!Field.IsHandlingWeapon()) approach();
    } else if (!Field.IsFightingWith(target)) {
        _steps.Next = Step::RequestJoinSkirmish;
    } else if (CanUse()) {
        // The flag is set at the first look, so the search for room sends the player off at most
        // once per task and cannot put off the request for ever.
        if (!std::exchange(_hasLookedForRoom, true) &&
            Field.FindRoom(Field.Own<UnitViewNode>()->Transform->Position(), skill.Range,
                           *Field.TryGetNode<UnitViewNode>(target)))
            return approach();
        _steps.Next = Step::RequestUse;
    }
}

// A skill that has a target follows the player's selection; one without takes it, or else the nearest enemy.
bool UseSkillTask::TakeBattleTarget() {
    std::optional<int64_t>& target = MainTargetUnitId();
    const std::optional<int64_t> selected = Field.TargetingUnitId();
    // With a target of 7 and 9 selected it becomes 9; with nothing selected it stays 7.
    if (target && selected) target = selected;
    if (!target) {
        target = selected && Field.IsEnemy(*selected) ? selected : Field.TryGetNearestEnemyUnitId();
        if (!target) return false;
        Parent.SelectTarget(
            PlayerSelectTargetCommand(PlayerSelectTargetCondition::SelectSkillTarget, *target));
    }
    return !Field.IsUnitDead(*target) && Field.TryGetNode<UnitViewNode>(*target);
}

void UseSkillTask::OnJoinAnswered(int condition) {
    if (condition == PlayerSkirmishCondition::RequestJoinSkirmishSuccess) {
        if (_steps.RestsIn(Step::RequestJoinSkirmish)) _steps.Next = Step::WaitDrawWeaponFinish;
        return;
    }
    ForceEnd();
    // It was drawn as the request went out.
    if (!Field.IsUnitInCombat(Field.PlayerId()))
        Parent.ExecuteSubCommand(std::make_shared<PlayerWithdrawWeaponCommand>());
}

// The skill may have been cancelled, or have played, before its answer has come.
void UseSkillTask::OnUseAnswered(bool isAccepted) {
    if (_steps.RestsIn(Step::RequestUse)) _steps.Next = isAccepted ? Step::WaitFinish : Step::UseFailed;
}

void UseSkillTask::WaitDrawWeaponFinish() {
    const auto* const status = Field.Own<BattleStatusCombatNode>();
    const auto* const player = Field.Own<UnitViewNode>();
    if (!status || !player || HasWaitedTooLong()) return Fail();
    // Out of combat there is no combat pose to wait for; Prepare then finds out whether the fight
    // must be joined again.
    if (!status->Combat->IsInCombat ||
        player->View->UnitView->CurrentStateIs(UnitControllerState::CombatIdle))
        _steps.Next = Step::Prepare;
}

bool UseSkillTask::HasWaitedTooLong() const { return Clock::GameTime() > _enteredAt + LongestWait; }

}
