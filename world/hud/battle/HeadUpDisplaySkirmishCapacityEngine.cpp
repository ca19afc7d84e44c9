/*
 * Shows over a creature how many places of its fight are taken. A creature that appears with a
 * MaxCapacity gets a handler, which keeps its default capacity, the skirmish it owns, the borrowed
 * view and a subscription to member changes. Skirmish events swap the attached skirmish, and every
 * member change redraws the numbers. The handler goes, and its view returns to the factory, when
 * the creature disappears or its docker is removed.
 */
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/battle/BattleMarks.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"

namespace World {

namespace {

// Counts the places in the fight of a creature that only so many may join.
class HeadUpDisplaySkirmishCapacityEngine
    : public HeadUpDisplayEngine,
      public Follows<HeadUpDisplayDockerNode>,
      public Steps<CreatureAppearInfo, SkirmishEventInfo, UnitDisappearedInfo, TeleportInformation> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    void RemoveNode(HeadUpDisplayDockerNode& node) override { DeleteHandler(node.ID); }
    // Disappearance and the removal of the docker can both arrive for one creature; whichever
    // comes second finds no handler and does nothing.
    void Step(UnitDisappearedInfo& info, int) override { DeleteHandler(info.UnitId); }
    void Step(TeleportInformation&, int step) override {
        if (step == TeleportStep::ClearMemory) _factory.Clear();
    }

    void Step(CreatureAppearInfo& info, int) override {
        // The docker must exist before a handler does, since ShowSkirmishCapacity uses it without
        // a check. A creature that is already tracked keeps its handler as it is.
        if (!info.MaxCapacity || _handlers.Contains(info.UnitId) || !DockerOf(info.UnitId)) return;
        _handlers[info.UnitId].DefaultMaxCapacity = *info.MaxCapacity;
        // A fight that was under way before the creature came into sight is not created again.
        Attach(info.UnitId, SkirmishOwnedBy(info.UnitId));
    }

    void Step(SkirmishEventInfo& event, int condition) override {
        const bool isCreated = condition == SkirmishCondition::Create;
        if (!isCreated && condition != SkirmishCondition::Delete) return;
        // A created skirmish is named by the current ID, a deleted one by the previous ID. The
        // deleted one is still looked up as a node, because its owner is read from it.
        auto* const node = nodesDB.TryQueryNode<SkirmishNode>(isCreated ? event.CurrentSkirmishId
                                                                        : event.PreviousSkirmishId);
        if (!node || !node->Skirmish->HasOwner()) return;
        const int64_t ownerId = *node->Skirmish->OwnerUnitId;
        SkirmishCapacityHandler* const handler = _handlers.Find(ownerId);
        if (!handler || (!isCreated && !handler->Skirmish)) return;
        // The node of a deleted skirmish can still be among those queried, so it is left out of
        // the search for another one with the same owner.
        ISkirmishComponent* const next = isCreated ? node->Skirmish.Get() : SkirmishOwnedBy(ownerId, node);
        Attach(ownerId, next);
        // Without a successor the view goes back, but the handler stays with its
        // DefaultMaxCapacity, so that a later Create for this creature finds it.
        if (!next) handler->View.ReturnTo(_factory);
    }

  private:
    struct SkirmishCapacityHandler {
        int32_t DefaultMaxCapacity = 0;
        Ref<ISkirmishComponent> Skirmish;
        DockedWidget<HeadUpDisplaySkirmishCapacityView> View;
        Subscription MemberUpdated;
    };

    ISkirmishComponent* SkirmishOwnedBy(int64_t ownerId, const SkirmishNode* except = nullptr) const {
        for (const SkirmishNode& node : nodesDB.QueryNodes<SkirmishNode>()) {
            if (&node != except && node.Skirmish->OwnerUnitId == ownerId) return node.Skirmish.Get();
        }
        return nullptr;
    }

    void Attach(int64_t ownerId, ISkirmishComponent* skirmish) {
        SkirmishCapacityHandler& handler = _handlers[ownerId];
        handler.Skirmish = skirmish;
        // Cleared first, so that a null skirmish leaves no subscription to the former one behind.
        handler.MemberUpdated = {};
        // The callback keeps the owner's ID and looks the handler up anew, rather than holding a
        // reference into the map.
        if (skirmish)
            handler.MemberUpdated =
                skirmish->OnMemberUpdated.Add([this, ownerId] { ShowSkirmishCapacity(ownerId); });
        ShowSkirmishCapacity(ownerId);
    }

    void ShowSkirmishCapacity(int64_t ownerId) {
        SkirmishCapacityHandler& handler = _handlers[ownerId];
        // Take runs on every redraw and not just the first, so the view is fetched again here
        // after it has been returned.
        if (!handler.View.Take(_factory, *DockerOf(ownerId)->HUDDocker->SkirmishCapacityRoot)) return;
        if (!handler.Skirmish) return handler.View->Setup(0, handler.DefaultMaxCapacity, false);
        // To an outsider the places that are reserved are taken.
        const ISkirmishComponent& skirmish = *handler.Skirmish;
        const bool hasReservation = skirmish.ReservationMemberIds.contains(PlayerId());
        const bool isOutsider = !hasReservation && !skirmish.MemberIds.contains(PlayerId());
        // With a CurrentCapacity of 3 and 2 places reserved, an outsider sees 5 taken; a member,
        // or a player who holds a reservation, sees 3.
        handler.View->Setup(skirmish.CurrentCapacity + (isOutsider ? skirmish.ReservationMemberCount() : 0),
                            skirmish.MaxCapacity, hasReservation);
    }

    void DeleteHandler(int64_t ownerId) {
        // The view is returned before its handler is removed, as the handler is what holds it.
        if (auto* const handler = _handlers.Find(ownerId)) handler->View.ReturnTo(_factory);
        _handlers.Remove(ownerId);
    }

    HeadUpDisplaySkirmishCapacityFactory& _factory = Get<HeadUpDisplaySkirmishCapacityFactory>();
    Foundation::OrderedMap<int64_t, SkirmishCapacityHandler> _handlers;  // by creature
};
ENGINE(HeadUpDisplaySkirmishCapacityEngine);

}

}
