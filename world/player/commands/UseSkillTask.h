#pragma once

#include "data/masterdata/Weapons.h"
#include "world/player/commands/PlayerCommandExecuteTask.h"

namespace World {

// The way of every card, weapon or food: take a target, walk up, join its fight, wait for the weapon, ask the
// server, and wait until the skill has played.
class UseSkillTask : public PlayerCommandExecuteTask {
  public:
    int UpdateIntervalFrame() const final { return 1; }
    void OnCreateAsReserveTask() final;
    void Execute() final;
    void ForceEnd() final;
    // At its next execution.
    void Fail() { _steps.Next = Step::UseFailed; }

  protected:
    enum class Step {
        Prepare,
        RequestJoinSkirmish,
        WaitDrawWeaponFinish,
        RequestUse,
        WaitFinish,
        UseFinished,
        UseFailed
    };

    struct Skill {
        int32_t MasterSkillId;
        Types::SkillMainTarget MainTargetType;
        glm::vec3 Range;
    };

    using PlayerCommandExecuteTask::PlayerCommandExecuteTask;

    virtual Skill ActiveSkill() const = 0;
    // Rather than the main weapon's plain blow.
    virtual bool IsCard() const { return true; }
    virtual std::optional<int64_t>& MainTargetUnitId() = 0;
    // Tells the panel, once, that the card is chosen; or that it no longer is.
    virtual void AnnounceReservation() = 0;
    virtual void AnnounceCancellation() = 0;
    // Prepares a skill that is not aimed at an enemy.
    virtual void PrepareUnaimed() = 0;
    // Whether card and character are ready now. It may fail the task.
    virtual bool CanUse() = 0;
    // Ends in OnUseAnswered.
    virtual void RequestUse() = 0;
    virtual bool HasPlayed() const = 0;

    // Goes on to the request once the player fights the target and is in reach of it.
    void PrepareAtEnemy();
    void OnUseAnswered(bool isAccepted);

    TaskSteps<Step> _steps;

  private:
    void Enter();
    bool TakeBattleTarget();
    void OnJoinAnswered(int condition);
    void WaitDrawWeaponFinish();
    bool HasWaitedTooLong() const;

    double _enteredAt = 0;
    bool _hasLookedForRoom = false;
};

}
