/*
 * Stores the collection levels that the server sends, one node for each unit, and answers the
 * menus about the player's own. A change of the player's level also makes the job component
 * refresh its information, and then the screens are notified.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/mediators/equipment/CollectionStatusMediator.h"
#include "world/mediators/equipment/PlayerCollectionStatusMediator.h"

namespace World {

namespace {

// Keeps the collection level of every character that the server reports.
class CollectionStatusUpdateEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = CollectionStatusUpdateEngine;
        _server.NotifyCollectionLevelUpdate += Bind<&Self::OnReceiveCollectionLevelUpdateNotify>(this);
        _screens.RequestPlayerCollectionStatus = Bind<&Self::OnReceivePlayerCollectionStatusRequest>(this);
    }

  private:
    void OnReceiveCollectionLevelUpdateNotify(int64_t unitId, int64_t level) {
        auto* node = nodesDB.TryQueryNode<CollectionStatusNode>(unitId);
        // The first report for a unit makes its node, so the request below finds none until the
        // player's level has been reported.
        if (!node) node = &_factory.BuildCollectionStatus(unitId);
        // The exchange stands first so that the new level is stored for other units as well. An
        // unchanged level, or another unit's, ends here: going from 4 to 5 goes on for the player,
        // 5 to 5 does not.
        if (std::exchange(node->Status->CollectionLevel, level) == level || unitId != PlayerId()) return;
        // The bonus of every job has changed with it.
        if (auto* jobs = nodesDB.TryQueryNode<JobNode>(unitId)) jobs->Jobs->TriggerUpdateJobInfo();
        _screens.NotifyPlayerCollectionStatusUpdated.Raise(level);
    }

    void OnReceivePlayerCollectionStatusRequest(PlayerCollectionStatusResponse success,
                                                LogicFailedResponse failed) {
        const auto* node = nodesDB.TryQueryNode<CollectionStatusNode>(PlayerId());
        // An unknown level is answered as a failure and not as level 0.
        if (node) {
            success(node->Status->CollectionLevel);
        } else {
            failed();
        }
    }

    CollectionStatusFactory& _factory = Get<CollectionStatusFactory>();
    CollectionStatusMediator& _server = Get<CollectionStatusMediator>();
    PlayerCollectionStatusMediator& _screens = Get<PlayerCollectionStatusMediator>();
};
ENGINE(CollectionStatusUpdateEngine);

}

}
