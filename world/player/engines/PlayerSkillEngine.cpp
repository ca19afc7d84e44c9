/*
 * Handles the player's two requests for action in battle, a weapon skill and a food. A command is
 * first checked against what the client already knows: the card, its cooldown or amount, and the
 * target. If nothing speaks against it, the server is asked. Refusal, failure and success alike
 * end in an outcome handed to the command's sequencer, so that the sequence goes on. The server's
 * notices about a charge or an executed skill go through the weapon skill sequencer as well, as a
 * status update for the player.
 */
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/holdings/FoodHoldings.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/ecs/sequencers/PlayerUseFoodSequencer.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"
#include "world/mediators/battle/PlayerSkillMediator.h"
#include "world/player/AwaitedAnswer.h"
#include "world/player/PlayerQueries.h"

namespace World {

namespace {

using enum PlayerUseWeaponSkillCondition::Value;
using enum PlayerUseFoodCondition::Value;
// Why a request is not even sent.
using Objection = std::optional<std::string>;

// Checks the use of a weapon's skill or of a food, asks the server for it, and tells how that went.
class PlayerSkillEngine : public Engine, public Steps<PlayerUseWeaponSkillCommand, PlayerUseFoodCommand> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyPlayerSkillBeginChargeResult +=
            Bind<&PlayerSkillEngine::OnReceivePlayerSkillBeginChargeResultNotify>(this);
        _server.NotifyPlayerSkillExecuteResult +=
            Bind<&PlayerSkillEngine::OnReceivePlayerSkillExecuteResultNotify>(this);
    }

    void Step(PlayerUseWeaponSkillCommand& asked, int) override {
        // The server's answer may come after this call has returned, so the lambda holds what
        // Kept() gives and not the reference to the command.
        const auto tell = [this, command = asked.Kept()](int outcome) {
            _weaponSkill.Next(this, *command, outcome);
        };
        const auto fail = [tell](const std::string& why) {
            Log::Error(why);
            tell(RequestStartUseWeaponSkillFailed);
        };
        // This has to come before Check, which dereferences the target id. A command without a
        // target fails with no log entry.
        if (!asked.MainTargetUnitId) return tell(RequestStartUseWeaponSkillFailed);
        if (const Objection objection = Check(asked)) return fail(*objection);
        AskServer(
            *this, _server.RequestUseWeaponSkill, [tell] { tell(RequestStartUseWeaponSkillSuccess); },
            [fail](int64_t code) { fail(Format("Request use weapon skill failed. errorCode<{0}>", code)); },
            asked.SkillId, *asked.MainTargetUnitId);
    }

    void Step(PlayerUseFoodCommand& asked, int) override {
        const auto tell = [this, command = asked.Kept()](int outcome) {
            _food.Next(this, *command, outcome);
        };
        const auto fail = [tell](const std::string& why) {
            Log::Error(why);
            tell(RequestUseFoodFailed);
        };
        if (!asked.MainTargetUnitId) return tell(RequestUseFoodFailed);
        // Looked up here and not inside Check, because the request below needs the SkillId of the
        // food. A null food becomes an objection, so the dereference below is reached only with a
        // food in hand.
        const auto food = _field.TryGetActivatableFood(asked.MasterFoodId);
        if (const Objection objection = Check(asked, food.get())) return fail(*objection);
        AskServer(
            *this, _server.RequestUseFood, [tell] { tell(RequestUseFoodSuccess); },
            [fail](int64_t code) { fail(Format("Request use food failed. errorCode<{0}>", code)); },
            food->SkillId, *asked.MainTargetUnitId);
    }

  private:
    void OnReceivePlayerSkillBeginChargeResultNotify(int64_t hp, int64_t maxHp, int32_t mp) {
        _weaponSkill.Next(this,
                          BattleStatusUpdateInfo{.Hp = hp, .MaxHp = maxHp, .Mp = mp, .UnitId = PlayerId()},
                          ApplyBattleStatus);
    }

    // Handled like the notice of a charge; the fourth value is not used.
    void OnReceivePlayerSkillExecuteResultNotify(int64_t hp, int64_t maxHp, int32_t mp, int64_t) {
        OnReceivePlayerSkillBeginChargeResultNotify(hp, maxHp, mp);
    }

    // An empty result means that the request may be sent. The caller must have made sure that the
    // command has a target.
    Objection Check(const PlayerUseWeaponSkillCommand& command) const {
        const auto card = _field.TryGetActivatableWeaponBySkillId(command.SkillId);
        if (!card) return Format("Missing weapon skill. skillId<{0}>", command.SkillId);
        // ReusableTime is the first moment at which the skill may be used again: with 1000, a
        // server time of 999 is refused and 1000 passes.
        if (_field.ServerNow() < card->TryGetSkill(command.SkillId)->ReusableTime)
            return Format("Skill on cooldown. skillId<{0}>", command.SkillId);
        return CheckTarget(*command.MainTargetUnitId);
    }

    Objection Check(const PlayerUseFoodCommand& command, const ActivatableFood* food) const {
        if (!food) return Format("Missing activatableFood. masterFoodId<{0}>", command.MasterFoodId);
        if (food->AvailableAmount < 1)
            return Format("AvailableAmount is 0. masterFoodId<{0}>", command.MasterFoodId);
        return CheckTarget(*command.MainTargetUnitId);
    }

    Objection CheckTarget(int64_t unitId) const {
        // The death node is the sign that the unit is known here, so a unit without one is
        // reported as missing before its death is asked about.
        if (!_field.TryGetNode<BattleStatusDeathNode>(unitId))
            return Format("Missing target. targetUnitId<{0}>", unitId);
        if (_field.IsUnitDead(unitId)) return Format("Target is dead. targetUnitId<{0}>", unitId);
        return std::nullopt;
    }

    const PlayerQueries _field{nodesDB};
    PlayerSkillMediator& _server = Get<PlayerSkillMediator>();
    PlayerUseWeaponSkillSequencer& _weaponSkill = Get<PlayerUseWeaponSkillSequencer>();
    PlayerUseFoodSequencer& _food = Get<PlayerUseFoodSequencer>();
};
ENGINE(PlayerSkillEngine);

}

}
