#pragma once

#include "platform/core/Event.h"
#include "world/ecs/components/ActivatableWeapon.h"
#include "world/player/commands/UseSkillTask.h"

namespace World {

// A normal attack, or the fatal skill of a card. Until it has asked the server another card can take it over.
class UseWeaponSkillTask final : public UseSkillTask {
  public:
    using Command = PlayerUseWeaponSkillCommand;
    UseWeaponSkillTask(IPlayerCommandExecutor& parent, Command& command);

    void Start() override;
    InterruptResult TryInterrupt(IPlayerCommand& command) override;
    void Dispose() override { _watching.clear(); }

    // Both are told of every skill of the player.
    void SkillActionStart(int32_t masterWeaponId, int32_t masterSkillId, int64_t skillActionEndTime);
    void SkillActionFinished(int32_t masterWeaponId, int32_t masterSkillId);

  private:
    Skill ActiveSkill() const override;
    bool IsCard() const override { return _activatableWeapon->FatalSkill.SkillId == _command->SkillId; }
    std::optional<int64_t>& MainTargetUnitId() override { return _command->MainTargetUnitId; }
    void AnnounceReservation() override;
    void AnnounceCancellation() override { Parent.UseWeaponSkillCanceled(*_command); }
    void PrepareUnaimed() override;
    bool CanUse() override;
    void RequestUse() override;
    bool HasPlayed() const override;

    // False without the card, or without the player.
    bool FindCard();
    const ActivatableWeapon::Skill& CardSkill() const;
    bool IsOwn(int32_t masterWeaponId, int32_t masterSkillId) const;
    bool CanPay() const;
    void OnMeansChanged();

    std::optional<InterruptResult> OnSelection(const PlayerSelectTargetCommand& selection);
    void OnOtherCard(Command& other);

    const std::shared_ptr<Command> _command;
    std::shared_ptr<ActivatableWeapon> _activatableWeapon;
    std::vector<Subscription> _watching;
    bool _alreadyReserveSkill = false, _isSkillActionFinished = false;
    int64_t _skillActionEndTime = 0;
};

}
