/*
 * Pairs the player's anima counts with the deck's available animas and sends them to the gauge on
 * an anima change, on a deck reload and on the gauge's own request. The player's node and the deck
 * may come in either order, so each path looks the deck up anew and leaves quietly while one of
 * the two is missing.
 */
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/ecs/sequencers/PlayerActiveWeaponPanelSequencer.h"
#include "world/mediators/hud/AnimaGaugeMediator.h"

namespace World {

namespace {

// Tells the panel the player's anima, and for which elements the deck has a use. Without a deck it is silent.
class AnimaGaugeEngine : public Engine,
                         public Follows<BattleStatusAnimaNode>,
                         public Steps<PlayerDeckReloadInfo> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _gauge.RequestPlayerAnimaStatus = Bind<&AnimaGaugeEngine::OnReceivePlayerAnimaStatusRequest>(this);
    }

    void AddNode(BattleStatusAnimaNode& node) override {
        if (node.ID != PlayerId()) return;
        _playerAnimaNode = node;
        // Set before the call below, so that the counts already in the node go out as the initial
        // ones if a deck exists.
        _needInitialize = true;
        node.Keep(node.Anima->OnAnimaUpdated.Add(Bind<&AnimaGaugeEngine::OnReceivePlayerAnimaUpdated>(this)));
        OnReceivePlayerAnimaUpdated(node.Anima->Animas);
    }

    void Step(PlayerDeckReloadInfo&, int) override {
        // A reload can change the available animas while the counts stay the same, and then no
        // anima update would tell the gauge.
        if (const auto* const available = AvailableAnimas(); available && _playerAnimaNode)
            _gauge.NotifyPlayerAnimaUpdated.Raise(_playerAnimaNode->Anima->Animas, *available);
    }

  private:
    const AnimaAvailability* AvailableAnimas() const {
        const auto* const deck = nodesDB.TryGetSingletonNode<ActiveWeaponDeckNode>();
        return deck ? &deck->ActiveDeck->AvailableAnimas : nullptr;
    }

    void OnReceivePlayerAnimaUpdated(const AnimaCounts& animas) {
        const auto* const available = AvailableAnimas();
        if (!available) return;
        // Cleared only after the deck check. If the node comes before the deck, the flag survives
        // and the next anima update with a deck is still sent as the initial one.
        const bool isFirst = std::exchange(_needInitialize, false);
        (isFirst ? _gauge.NotifyPlayerAnimaInitialize : _gauge.NotifyPlayerAnimaUpdated)
            .Raise(animas, *available);
    }

    void OnReceivePlayerAnimaStatusRequest(PlayerAnimaStatusResponse response) {
        if (const auto* const available = AvailableAnimas(); available && _playerAnimaNode)
            response(_playerAnimaNode->Anima->Animas, *available);
    }

    AnimaGaugeMediator& _gauge = Get<AnimaGaugeMediator>();
    Ref<BattleStatusAnimaNode> _playerAnimaNode;
    bool _needInitialize = false;
};

ENGINE(AnimaGaugeEngine);

}

}
