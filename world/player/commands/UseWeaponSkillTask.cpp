/*
 * Carries one weapon skill of the player, a normal attack or a card's fatal skill, from the tap to
 * the end of its animation. The base task drives the steps through the overrides here, and both
 * sides share _steps and the kept command. FindCard must have found the card before CardSkill,
 * IsCard or CanPay may read it. While the task is in Prepare, changes of mp and anima can fail it,
 * and another fatal skill can replace its card in place. SkillActionStart and SkillActionFinished
 * record the playing that HasPlayed later judges.
 */
#include "world/player/commands/UseWeaponSkillTask.h"

#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"
#include "world/player/panel/CardRules.h"
#include "world/views/LegacyUnit.h"

namespace World {

using Types::SkillMainTarget;

UseWeaponSkillTask::UseWeaponSkillTask(IPlayerCommandExecutor& parent, Command& command)
    : UseSkillTask(parent), _command(command.Kept()) {
    // The order matters: CanPay reads the card through IsCard, so it may run only after FindCard
    // has found one. A task finished here does nothing when Start is called.
    if (!FindCard() || !CanPay()) Finish();
}

void UseWeaponSkillTask::Start() {
    if (IsFinished()) return;
    // The card may have left the hand while the task was waiting.
    if (!FindCard()) return ForceEnd();
    // FindCard has just confirmed the mp and anima nodes, which is why they are used below without
    // a check. The subscriptions live in _watching until Dispose clears it.
    UseSkillTask::Start();
    IMpComponent& mp = *Field.Own<BattleStatusMpNode>()->Mp;
    const auto onMp = [this](int32_t, int32_t) { OnMeansChanged(); };
    _watching.push_back(mp.OnMpUpdate.Add(onMp));
    _watching.push_back(mp.OnDebugMpUpdate.Add(onMp));
    _watching.push_back(Field.Own<BattleStatusAnimaNode>()->Anima->OnAnimaUpdated.Add(
        [this](const AnimaCounts&) { OnMeansChanged(); }));
}

// Looks the card up anew and overwrites the held one, so after a failure _activatableWeapon may be
// null.
bool UseWeaponSkillTask::FindCard() {
    _activatableWeapon = Field.TryGetActivatableWeapon(_command->MasterWeaponId, _command->SkillId);
    return _activatableWeapon && Field.Own<UnitViewNode>() && Field.Own<BattleStatusMpNode>() &&
           Field.Own<BattleStatusAnimaNode>();
}

const ActivatableWeapon::Skill& UseWeaponSkillTask::CardSkill() const {
    return Need(_activatableWeapon->TryGetSkill(_command->SkillId));
}

UseSkillTask::Skill UseWeaponSkillTask::ActiveSkill() const {
    const ActivatableWeapon::Skill& skill = CardSkill();
    return {skill.MasterSkillId, skill.MainTargetType, skill.Range};
}

// A normal attack costs nothing here: once both nodes exist it passes, and only a fatal skill is
// measured against mp and anima.
bool UseWeaponSkillTask::CanPay() const {
    const auto* const mp = Field.Own<BattleStatusMpNode>();
    const auto* const anima = Field.Own<BattleStatusAnimaNode>();
    if (!mp || !anima) return false;
    const CardMeans means{.Mp = mp->Mp->Mp, .Animas = anima->Anima->Animas};
    return !IsCard() || !means.WhyNotPaid(*_activatableWeapon);
}

void UseWeaponSkillTask::OnMeansChanged() {
    // After Prepare a drop in mp or anima no longer fails the task.
    if (_steps.Current == Step::Prepare && !CanPay()) Fail();
}

void UseWeaponSkillTask::AnnounceReservation() {
    // IsCard is tested first, so a normal attack neither announces nor sets the flag. The exchange
    // lets each card be announced once, however often preparation runs; OnOtherCard clears the
    // flag for a new card.
    if (IsCard() && !std::exchange(_alreadyReserveSkill, true)) Parent.ReserveUseWeaponSkill(*_command);
}

// Even a skill on oneself is used only in a fight.
void UseWeaponSkillTask::PrepareUnaimed() {
    if (ActiveSkill().MainTargetType != SkillMainTarget::Self) return;
    const bool isStunned = Field.IsUnitStun(Field.PlayerId());
    // A stunned player is not sent towards an enemy even when out of combat. The card is announced
    // as reserved and waits for a later call.
    if (!isStunned && !Field.IsUnitInCombat(Field.PlayerId())) return PrepareAtEnemy();
    AnnounceReservation();
    if (isStunned || !CanUse()) return;
    _command->MainTargetUnitId = Field.PlayerId();
    _steps.Next = Step::RequestUse;
}

// False has two meanings: without the player's view or the means the task has failed, otherwise it
// is only too early and can be asked again.
bool UseWeaponSkillTask::CanUse() {
    const auto* const player = Field.Own<UnitViewNode>();
    if (!player || !CanPay()) {
        Fail();
        return false;
    }
    return Field.ServerNow() >= CardSkill().ReusableTime && !Field.IsMoving() && !Field.IsJumping() &&
           player->View->UnitView->CurrentStateIs(UnitControllerState::CombatIdle);
}

void UseWeaponSkillTask::RequestUse() {
    Parent.RequestUseWeaponSkill(*_command, Answered([this](int condition) {
        OnUseAnswered(condition == PlayerUseWeaponSkillCondition::RequestStartUseWeaponSkillSuccess);
    }));
}

bool UseWeaponSkillTask::IsOwn(int32_t masterWeaponId, int32_t masterSkillId) const {
    // IsFinished comes first because a task that ended without a card has none for CardSkill to
    // read.
    return !IsFinished() && masterWeaponId == _command->MasterWeaponId &&
           masterSkillId == CardSkill().MasterSkillId;
}

void UseWeaponSkillTask::SkillActionStart(int32_t masterWeaponId, int32_t masterSkillId,
                                          int64_t skillActionEndTime) {
    if (IsOwn(masterWeaponId, masterSkillId)) _skillActionEndTime = skillActionEndTime;
}

void UseWeaponSkillTask::SkillActionFinished(int32_t masterWeaponId, int32_t masterSkillId) {
    if (IsOwn(masterWeaponId, masterSkillId)) _isSkillActionFinished = true;
}

// The finish must have been told, the end time must have passed, and the view must have stopped
// activating the skill. With an end time of 5000 the answer is still false at 5000 and can be true
// from 5001. A missing view does not hold the task back.
bool UseWeaponSkillTask::HasPlayed() const {
    const auto* const player = Field.Own<UnitViewNode>();
    return _isSkillActionFinished && _skillActionEndTime < Field.ServerNow() &&
           !(player && player->View->UnitView->IsCurrentSkillActivating());
}

// Failed does not mean that the command had no effect: a card handed to OnOtherCard, or a
// withdrawal run as a subcommand, has already been dealt with here and must not be queued as well.
// A selection that OnSelection leaves undecided falls through to the general rules.
InterruptResult UseWeaponSkillTask::TryInterrupt(IPlayerCommand& command) {
    const CommandType type = command.CommandType();
    if (type == CommandType::SelectTarget) {
        if (const auto result = OnSelection(static_cast<PlayerSelectTargetCommand&>(command))) return *result;
    }

    const bool canStillChange =
        _steps.Current == Step::Prepare || _steps.Current == Step::RequestJoinSkirmish;
    if (type == CommandType::UseWeaponSkill) {
        Command& other = static_cast<Command&>(command);
        if (canStillChange) {
            OnOtherCard(other);
            return Failed;
        }
        // Any card but the main weapon's leaves the hand as it is used.
        const bool canFollow = other.SkillId != _command->SkillId ||
                               Field.IsMainWeaponFatalSkill(other.MasterWeaponId, other.SkillId);
        return canFollow ? ReserveAsNextTask : Failed;
    }

    if (!canStillChange) {
        // Withdrawing the weapon runs at once beside the skill that is under way; other commands
        // wait for its end.
        if (type != CommandType::WithdrawWeapon) return ReserveAsNextTask;
        Parent.ExecuteSubCommand(command.shared_from_this());
        return Failed;
    }
    // While the request to join the fight is pending, another card can still take over, but no
    // other command can end the task.
    if (_steps.Current == Step::RequestJoinSkirmish || type == CommandType::UseEmotion) return Failed;
    // A task that has not started gives way at once. A started one, or one met by food, fails
    // first and lets the command follow.
    if (!IsStarted() && type != CommandType::UseFood) {
        ForceEnd();
        return Success;
    }
    Fail();
    return ReserveAsNextTask;
}

std::optional<InterruptResult> UseWeaponSkillTask::OnSelection(const PlayerSelectTargetCommand& selection) {
    if (selection.SelectTargetCondition == PlayerSelectTargetCondition::SelectHarvestTarget) {
        Parent.SelectTarget(selection);
        return ReserveAsNextTask;
    }
    if (selection.SelectTargetCondition != PlayerSelectTargetCondition::SelectSkillTarget)
        return std::nullopt;
    if (Field.IsEnemy(selection.TargetUnitId)) {
        Parent.SelectTarget(selection);
        // Only a skill aimed at an enemy takes the new target. For other skills the selection is
        // passed on and the command's target stays.
        if (CardSkill().MainTargetType == SkillMainTarget::Enemy)
            _command->MainTargetUnitId = selection.TargetUnitId;
    }
    return Failed;
}

// The same card once more takes the choice back; another's fatal skill goes on from where this one has come.
void UseWeaponSkillTask::OnOtherCard(Command& other) {
    // This test comes before the one for normal attacks, so repeating a normal attack takes it
    // back too.
    if (other.SkillId == _command->SkillId) {
        Finish();
        return Parent.UseWeaponSkillCanceled(other);
    }
    if (Field.IsMainWeaponNormalSkill(other.MasterWeaponId, other.SkillId)) return;
    auto card = Field.TryGetActivatableWeapon(other.MasterWeaponId, other.SkillId);
    if (!card || card->FatalSkill.SkillId != other.SkillId) return;

    std::optional<int64_t>& target = _command->MainTargetUnitId;
    // This must run before the command and card are replaced, since CardSkill still has to
    // describe the former skill. The target survives only if both skills aim at the same kind and
    // it is not dead: from one enemy skill to another a living enemy is kept, from an enemy skill
    // to one on oneself it is dropped.
    if (card->FatalSkill.MainTargetType != CardSkill().MainTargetType ||
        (target && Field.IsUnitDead(*target)))
        target.reset();
    // The ids and the card change together, because CardSkill looks up the command's SkillId in
    // the held card.
    _command->MasterWeaponId = other.MasterWeaponId;
    _command->SkillId = other.SkillId;
    _activatableWeapon = std::move(card);
    _alreadyReserveSkill = false;
    // What the former skill was ready for, this one has yet to be.
    if (_steps.Current == Step::Prepare) _steps.Next = Step::Prepare;
    AnnounceReservation();
}

}
