/*
 * Shows the reserve effect on the player's own head-up display when the use of a weapon skill
 * reaches its reserve step; the other steps of that sequence pass without effect.
 */
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"
#include "world/hud/battle/BattleMarks.h"

namespace World {

namespace {

// The character answers a chosen card at once, also where it has to walk up first.
class HeadUpDisplaySkillReserveEffectEngine : public Engine, public Steps<PlayerUseWeaponSkillCommand> {
  public:
    using Engine::Engine;

    void Step(PlayerUseWeaponSkillCommand&, int condition) override {
        if (condition != PlayerUseWeaponSkillCondition::ReserveUseWeaponSkill) return;
        const auto* const player = nodesDB.TryQueryNode<HeadUpDisplaySkillReserveEffectNode>(PlayerId());
        // Both the node and its SkillReserveView may be missing, and then nothing is shown.
        if (player && player->View->SkillReserveView) player->View->SkillReserveView->Show();
    }
};
ENGINE(HeadUpDisplaySkillReserveEffectEngine);

}

}
