/*
 * Turns the server's skirmish lists, updates and deletions into SkirmishNode entities and events
 * for creating, joining, changing, leaving and deleting. _skirmishMemberList records the one
 * skirmish each unit is in, and JoinSkirmish and LeaveSkirmish compare against it so that repeated
 * or outdated notices raise nothing. Leaving the area clears both the list and the nodes.
 */
#include <unordered_map>

#include "world/area/AreaQueries.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/NodesDBUtility.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/mediators/battle/SkirmishMediator.h"

namespace World {

namespace {

// Fills the side of an event that has no skirmish: the former one on Create and Join, the new one
// on Leave and Delete.
constexpr int64_t None = SkirmishEventInfo::DefaultSkirmishId;

// Keeps the fights of the area, and tells who joins and leaves them. The player always comes last, so that
// those who react to that find all the others in place.
class SkirmishEngine : public Engine, public Steps<TeleportInformation> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifySkirmishList += Bind<&SkirmishEngine::OnReceiveSkirmishListNotify>(this);
        _server.NotifySkirmishUpdate += Bind<&SkirmishEngine::OnReceiveSkirmishUpdateNotify>(this);
        _server.NotifySkirmishDelete += Bind<&SkirmishEngine::OnReceiveSkirmishDeleteNotify>(this);
    }

    void Step(TeleportInformation& teleport, int) override {
        if (!LeavesArea(nodesDB, teleport)) return;
        // List and nodes are cleared together and without Leave or Delete events. Entries left
        // behind would make later joins look like changes from a skirmish that is gone.
        _skirmishMemberList.clear();
        NodesDBUtility::RemoveAllNodes<SkirmishNode>(nodesDB);
    }

  private:
    void OnReceiveSkirmishListNotify(const std::vector<Types::GmclSkirmishInfo>& skirmishInfos) {
        for (const Types::GmclSkirmishInfo& info : skirmishInfos) UpdateSkirmish(info);
    }

    void OnReceiveSkirmishUpdateNotify(const Types::GmclSkirmishInfo& info) {
        // Single updates are ignored during a teleport, while full lists are always taken.
        if (!IsTeleporting(nodesDB)) UpdateSkirmish(info);
    }

    void OnReceiveSkirmishDeleteNotify(const std::vector<int64_t>& skirmishIds) {
        for (const int64_t id : skirmishIds) {
            auto* const node = nodesDB.TryQueryNode<SkirmishNode>(id);
            if (!node) continue;
            // Out first, or the owner would go on fighting those who have yet to leave.
            for (const int64_t member : std::exchange(node->Skirmish->MemberIds, {}))
                LeaveSkirmish(id, member);
            if (node->Skirmish->HasOwner()) LeaveSkirmish(id, *node->Skirmish->OwnerUnitId);
            _sequencer.Next(this, SkirmishEventInfo{id, None, 0}, SkirmishCondition::Delete);
            // The entity goes last, so receivers of the Leave and Delete events can still look it
            // up.
            node->RemoveEntity();
        }
    }

    void UpdateSkirmish(const Types::GmclSkirmishInfo& info) {
        const int64_t id = info.SkirmishId, player = PlayerId();
        const auto* const known = nodesDB.TryQueryNode<SkirmishNode>(id);
        ISkirmishComponent& skirmish = *(known ? *known : _factory.BuildSkirmish(id)).Skirmish;
        // Copied before UpdateMembers changes the set, since joins and leaves are found by
        // comparing the two. If {1, 2, 3} becomes {2, 3, 4}, 1 leaves and 4 joins.
        const std::set<int64_t> old = skirmish.MemberIds;
        skirmish.Setup(info.OwnerUnitId);
        skirmish.UpdateMembers(info.CharacterIds, info.ReserveCharacterIds, info.CurrentMemberCount,
                               info.Capacity);
        skirmish.LastJoinRequestResult.reset();
        // Create is raised after the component is filled in but before the first Join, so
        // receivers hear of the skirmish before its members.
        if (!known)
            _sequencer.Next(this, SkirmishEventInfo{None, id, info.OwnerUnitId.value_or(-1)},
                            SkirmishCondition::Create);

        for (const int64_t member : old) {
            if (member != player && !skirmish.MemberIds.contains(member)) LeaveSkirmish(id, member);
        }
        for (const int64_t member : info.CharacterIds) {
            if (member != player && !old.contains(member)) JoinSkirmish(id, member);
        }
        // The owner joins only when the skirmish is new; later updates do not raise this again.
        if (!known && info.OwnerUnitId) JoinSkirmish(id, *info.OwnerUnitId);
        const bool wasIn = old.contains(player), isIn = skirmish.MemberIds.contains(player);
        if (wasIn && !isIn) LeaveSkirmish(id, player);
        if (!wasIn && isIn) JoinSkirmish(id, player);
    }

    void JoinSkirmish(int64_t skirmishId, int64_t unitId) {
        // A new unit starts from None, so its event reads as coming from nowhere. A unit moving
        // from skirmish 5 to 6 gets one Change event with both ids and no separate Leave.
        const auto [entry, isNew] = _skirmishMemberList.try_emplace(unitId, None);
        const int64_t former = std::exchange(entry->second, skirmishId);
        if (former == skirmishId) return;
        _sequencer.Next(this, SkirmishEventInfo{former, skirmishId, unitId},
                        isNew ? SkirmishCondition::Join : SkirmishCondition::Change);
    }

    void LeaveSkirmish(int64_t skirmishId, int64_t unitId) {
        const auto entry = _skirmishMemberList.find(unitId);
        // A unit that has since moved on is left alone: if it is now in 6, a late departure from 5
        // neither erases its entry nor raises Leave.
        if (entry == _skirmishMemberList.end() || entry->second != skirmishId) return;
        _skirmishMemberList.erase(entry);
        _sequencer.Next(this, SkirmishEventInfo{skirmishId, None, unitId}, SkirmishCondition::Leave);
    }

    SkirmishMediator& _server = Get<SkirmishMediator>();
    SkirmishFactory& _factory = Get<SkirmishFactory>();
    SkirmishSequencer& _sequencer = Get<SkirmishSequencer>();
    std::unordered_map<int64_t, int64_t> _skirmishMemberList;  // the skirmish of each unit that is in one
};

ENGINE(SkirmishEngine);

}

}
