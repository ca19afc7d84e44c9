/*
 * Sends the player's skill and food requests, and passes on the HP and MP that the server reports
 * for the player's own casts. The two directions are separate: the reply to a request only leads
 * to success or failure, while the figures come by notifications, which are filtered by the
 * caster's id.
 */
#include "app/session/AccountAgent.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/battle/PlayerSkillMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

auto& PlayerSkills() { return GameServer::Instance().SkillProtocol(); }

// A food is used as a skill.
auto UseSkill(const char* failureLine) {
    // Everything is captured by copy, because the callbacks are needed after this function has
    // returned. Of failureLine only the pointer is copied, so the text must live on, as a string
    // literal does.
    return [=](int64_t skillId, int64_t targetUnitId, SuccessResponse success, FailedResponse failed) {
        PlayerSkills().SendUseSkillRequest(skillId, targetUnitId, [=](int64_t code) {
            // The narrowed value serves the comparison and the log; failed gets the code in its
            // full width.
            const auto result = UseSkillRequestResult(int32_t(code));
            if (result == UseSkillRequestResult::Success) return success();
            Log::Error(Format(failureLine, result));
            failed(code);
        });
    };
}

struct PlayerSkillProvider : Provider {
    explicit PlayerSkillProvider(PlayerSkillMediator& mediator) {
        mediator.RequestUseWeaponSkill = UseSkill("Use Weapon Skill Request Failed<{0}>");
        mediator.RequestUseFood = UseSkill("Use Food Skill Request Failed<{0}>");
        Keep(PlayerSkills().OnBeginSkillChargeNotification.Add(
            [&](int64_t casterId, int64_t, int64_t, int64_t, SkillInvoker, int64_t,
                const GmclBattleStatus& status, const auto&...) {
                // The id is read at each notification, so a change of character takes effect
                // without subscribing anew.
                if (casterId != AccountAgent::CurrentCharacterId()) return;
                mediator.NotifyPlayerSkillBeginChargeResult.Raise(
                    status.BattleHp.NowHp, status.BattleHp.MaxHp, status.BattleMp.NowMp);
            }));
        Keep(PlayerSkills().OnExecuteSkillResultNotification.Add(
            [&](int64_t casterId, int64_t, int64_t, int64_t, int64_t mainTargetId, SkillInvoker, int64_t,
                const GmclBattleStatus& status, const auto&...) {
                if (casterId != AccountAgent::CurrentCharacterId()) return;
                mediator.NotifyPlayerSkillExecuteResult.Raise(status.BattleHp.NowHp, status.BattleHp.MaxHp,
                                                              status.BattleMp.NowMp, mainTargetId);
            }));
    }
};
PROVIDER(PlayerSkillProvider, PlayerSkillMediator);

}

}
