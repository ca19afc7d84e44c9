/*
 * Joins the emote panel to the field in both directions. Changes of the bag, of combat, of the
 * player's state and of a teleport flow to the panel as lists and locks, while a chosen emote
 * comes back, is checked against the present field and is reserved as a command. The locks go
 * through Block, which asks CanUnblock for the other reasons before it opens anything.
 */
#include "data/events/DialogEvents.h"
#include "world/area/AreaQueries.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/holdings/EmotionHoldings.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/mediators/hud/EmotionPanelMediator.h"
#include "world/player/PlayerQueries.h"

namespace World {

namespace {

constexpr int32_t NotWhileMovingNotification = 140020000;

bool AllowsEmotes(PlayerState state) {
    return state == PlayerState::Idle || state == PlayerState::Emoting ||
           state == PlayerState::SystemInvincible;
}

// Tells the panel which emotes the player has and when they can be played, and makes a command of a choice.
class EmotionPanelEngine : public Engine,
                           public Follows<EmotionBagNode, BattleStatusCombatNode, PlayerStateNode>,
                           public Steps<TeleportInformation> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _panel.RequestPlayerExecuteEmotion =
            Bind<&EmotionPanelEngine::OnReceivePlayerExecuteEmotionRequest>(this);
    }

    void AddNode(EmotionBagNode& node) override {
        if (node.ID != PlayerId()) return;
        node.Keep(node.EmotionBag->OnBagUpdated.Add(
            [this, bag = node.EmotionBag] { _panel.NotifyPlayerEmotionBagUpdate.Raise(bag->Emotions); }));
    }
    void AddNode(BattleStatusCombatNode& node) override {
        if (node.ID != PlayerId()) return;
        node.Keep(node.Combat->OnCombatStatusChanged.Add([this](bool isInCombat) { Block(isInCombat); }));
    }
    void AddNode(PlayerStateNode& node) override {
        // The ID is not compared here, as the state node is a singleton.
        node.Keep(
            node.State->OnPlayerStateChanged.Add([this](PlayerState state) { Block(!AllowsEmotes(state)); }));
    }

    // Steps other than the preparation only ask to unlock, and combat or the state can still
    // refuse.
    void Step(TeleportInformation&, int step) override { Block(step == TeleportStep::PrepareForTeleport); }

  private:
    void OnReceivePlayerExecuteEmotionRequest(int32_t masterEmotionId) {
        if (_field.IsMoving())
            return Tovanel::Events::SimpleNotificationEvent::Post(NotWhileMovingNotification);
        const auto* const bag = _field.Own<EmotionBagNode>();
        // A choice that fails here is dropped without a notification; only moving is answered with
        // one.
        if (bag && bag->EmotionBag->ContainsEmotion(masterEmotionId) && !_field.IsUnitInCombat(PlayerId()))
            ReserveCommand(nodesDB, std::make_shared<PlayerUseEmotionCommand>(masterEmotionId));
    }

    // One reason is enough to lock the panel; it opens only when none is left.
    void Block(bool isBlock) const {
        // If combat ends while the player is Dead outside a town, the false is not passed on, and
        // the panel stays locked.
        if (isBlock || CanUnblock()) _panel.NotifyBlockEmotionInputAccess.Raise(isBlock);
    }

    bool CanUnblock() const {
        if (_field.IsUnitInCombat(PlayerId())) return false;
        const auto* const player = nodesDB.TryGetSingletonNode<PlayerStateNode>();
        // In a town, or before there is a state node, the state does not count; combat above still
        // does.
        return IsInTown(nodesDB) || !player || AllowsEmotes(player->State->CurrentState);
    }

    const PlayerQueries _field{nodesDB};
    EmotionPanelMediator& _panel = Get<EmotionPanelMediator>();
};
ENGINE(EmotionPanelEngine);

}

}
