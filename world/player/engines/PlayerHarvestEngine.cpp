/*
 * Sends the player's harvest commands to the server and returns each answer to the same sequencer
 * as a success or a failure. A begin goes out only when the harvest unit has its information node;
 * otherwise it fails at once. Results come by a separate notification, which goes to the event bus
 * and then to the sequencer.
 */
#include "foundation/EventBus.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/mediators/harvest/PlayerHarvestMediator.h"
#include "world/player/AwaitedAnswer.h"

namespace World {

namespace {

using enum PlayerHarvestCondition::Value;

// Asks the server to begin and end the player's harvest, and announces what it yields.
class PlayerHarvestEngine : public Engine, public Steps<PlayerHarvestCommand> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyHarvestResult += Bind<&PlayerHarvestEngine::OnReceiveHarvestResultNotify>(this);
    }

    void Step(PlayerHarvestCommand& asked, int condition) override {
        // Makes one answer function for each outcome. Its open parameter list lets the same shape
        // serve answers with different arguments, and it holds what Kept returns because the
        // reference to asked may not outlast the step.
        const auto tell = [this, command = asked.Kept()](int outcome) {
            return [this, command, outcome](auto...) { _sequencer.Next(this, *command, outcome); };
        };
        if (condition == RequestEndHarvest) {
            AskServer(*this, _server.RequestEndHarvest, tell(RequestEndHarvestSuccess),
                      tell(RequestEndHarvestFailed));
        } else if (nodesDB.TryQueryNode<HarvestInformationNode>(asked.HarvestUnitId)) {
            AskServer(*this, _server.RequestBeginHarvest, tell(RequestBeginHarvestSuccess),
                      tell(RequestBeginHarvestFailed), asked.HarvestUnitId);
        } else {
            // No answer is awaited here, so the failure is raised inside the step itself.
            _sequencer.Next(this, asked, RequestBeginHarvestFailed);
        }
    }

  private:
    void OnReceiveHarvestResultNotify(HarvestObtainedItemInfo obtained) {
        Foundation::EventBus::Post(Tovanel::Events::PlayerObtainHarvestItemEvent{obtained.FoodMaterialInfos});
        _sequencer.Next(this, obtained, ObtainedHarvestItem);
    }

    PlayerHarvestMediator& _server = Get<PlayerHarvestMediator>();
    PlayerHarvestSequencer& _sequencer = Get<PlayerHarvestSequencer>();
};
ENGINE(PlayerHarvestEngine);

}

}
