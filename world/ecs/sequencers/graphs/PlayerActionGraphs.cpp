/*
 * Wires the player's skills, food, emotes and weapon panel. PlayerCommandExecuteEngine sends a
 * request to the engine that does the work, and that engine sends the same command type back with
 * a success or failure condition. The sender therefore tells the direction of a command.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/PlayerActiveWeaponPanelSequencer.h"
#include "world/ecs/sequencers/PlayerMpGaugeSequencer.h"
#include "world/ecs/sequencers/PlayerUseEmotionSequencer.h"
#include "world/ecs/sequencers/PlayerUseFoodSequencer.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"

namespace World {

using enum EngineId;

void PlayerUseWeaponSkillSequencer::Setup() {
    using enum PlayerUseWeaponSkillCondition::Value;
    // Reserving and cancelling stay on the player's side; only RequestStartUseWeaponSkill goes to
    // PlayerSkillEngine, whose answer also reaches the panel.
    From<PlayerUseWeaponSkillCommand>(PlayerCommandExecuteEngine)
        .On(ReserveUseWeaponSkill,
            {ActiveWeaponPanelEngine, HeadUpDisplaySkillReserveEffectEngine, TutorialProgressEngine})
        .On(UseWeaponSkillCanceled, {ActiveWeaponPanelEngine, PlayerStateEngine})
        .On(RequestStartUseWeaponSkill, {PlayerSkillEngine});
    From<PlayerUseWeaponSkillCommand>(PlayerSkillEngine)
        .On({RequestStartUseWeaponSkillSuccess, RequestStartUseWeaponSkillFailed},
            {PlayerCommandExecuteEngine, ActiveWeaponPanelEngine});
    From<BattleStatusUpdateInfo>(PlayerSkillEngine).On(ApplyBattleStatus, {BattleStatusUpdateEngine});
}

void PlayerUseFoodSequencer::Setup() {
    using enum PlayerUseFoodCondition::Value;
    From<PlayerUseFoodCommand>(PlayerCommandExecuteEngine)
        .On({ReserveUseFood, UseFoodCanceled}, {PlayerStateEngine, ActiveFoodPanelEngine})
        .On(RequestUseFood, {PlayerStateEngine, PlayerSkillEngine});
    // PlayerStateEngine already got RequestUseFood, so a failure is reported to it again, while a
    // success goes to PlayerCommandExecuteEngine alone.
    From<PlayerUseFoodCommand>(PlayerSkillEngine)
        .On(RequestUseFoodSuccess, {PlayerCommandExecuteEngine})
        .On(RequestUseFoodFailed, {PlayerCommandExecuteEngine, PlayerStateEngine});
}

void PlayerUseEmotionSequencer::Setup() {
    using enum PlayerUseEmotionCondition::Value;
    // A cancel request skips PlayerStateEngine, which hears only the answer to it.
    From<PlayerUseEmotionCommand>(PlayerCommandExecuteEngine)
        .On(RequestUseEmotion, {EmotionEngine, PlayerStateEngine})
        .On(RequestCancelEmotion, {EmotionEngine});
    From<PlayerUseEmotionCommand>(EmotionEngine)
        .On({RequestUseEmotionSuccess, RequestUseEmotionFailed, RequestCancelEmotionSuccess,
             RequestCancelEmotionFailed},
            {PlayerCommandExecuteEngine, PlayerStateEngine});
}

void PlayerActiveWeaponPanelSequencer::Setup() {
    using enum ActiveWeaponPanelCondition::Value;
    From<PlayerDrawWeaponInfo>(ActiveWeaponPanelEngine)
        .On(DrawWeaponCard, {MpGaugeEngine, TutorialProgressEngine});
    From<PlayerDeckReloadInfo>(ActiveWeaponPanelEngine)
        .On(DeckReload, {PlayerCommandExecuteEngine, AnimaGaugeEngine});
}

// Closes a ring with DrawWeaponCard, which runs from the panel to the gauge. Handlers that always
// answered each other would keep it going.
void PlayerMpGaugeSequencer::Setup() {
    From<PlayerMpGaugeUpdateInfo>(MpGaugeEngine).To({ActiveWeaponPanelEngine});
}

}
