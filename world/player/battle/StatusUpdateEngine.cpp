/*
 * Stores the status that the server sends for each character and reports later changes to the rest
 * of the world. The first notification for an id finds no node, so it builds one and fills it
 * without a step. A later one pairs the stored status with the new one and raises StatusUp.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/mediators/battle/StatusMediator.h"

namespace World {

namespace {

// Keeps the parameters of characters, and tells of every change after the first.
class StatusUpdateEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyCharacterStatusUpdate +=
            Bind<&StatusUpdateEngine::OnReceiveCharacterStatusUpdateNotify>(this);
    }

  private:
    void OnReceiveCharacterStatusUpdateNotify(int64_t characterUnitId, const CharacterStatus& status) {
        const auto* const node = nodesDB.TryQueryNode<CharacterStatusNode>(characterUnitId);
        if (!node) return _factory.BuildCharacterStatus(characterUnitId).Status->Set(status);
        // The old status has to be read before Set replaces it.
        CharacterStatusUpdateInfo update{
            .After = status, .Before = node->Status->Status(), .CharacterUnitId = characterUnitId};
        node->Status->Set(status);
        // The step comes after Set, so receivers that look at the node already find the new status
        // there.
        _sequencer.Next(this, update, CharacterStatusUpdateCondition::StatusUp);
    }

    StatusMediator& _server = Get<StatusMediator>();
    StatusFactory& _factory = Get<StatusFactory>();
    StatusUpdateSequencer& _sequencer = Get<StatusUpdateSequencer>();
};

ENGINE(StatusUpdateEngine);

}

}
