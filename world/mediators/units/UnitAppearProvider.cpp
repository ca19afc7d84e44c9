/*
 * Turns the server's appear and disappear notifications into the mediator's records and events.
 * Positions and facings are converted from the server's format, and visual kits are looked up in
 * master data by the master id. Handlers are independent of each other except for one shared flag:
 * the begin and end of the player's own appearance switch it, and each creature that arrives reads
 * it to decide on its spawn animation. Servants come in lists and are reported one by one.
 */
#include "app/session/ErrorHandler.h"
#include "data/masterdata/Creatures.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/records/RecordConverters.h"
#include "network/tcp/BattleFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/equipment/AvatarDataConverter.h"
#include "world/mediators/units/UnitAppearMediator.h"

namespace World {

namespace {

using namespace Data;
using namespace Network;
using namespace Types;

// Serves the own player and other characters alike, so both look the same to listeners. Place and
// facing are both read from the unit's one server position.
CharacterAppearance AppearanceOf(const GmclAppearPlayer& player) {
    return {.UnitId = player.Unit.Id,
            .UnitGroupId = player.Unit.GroupId,
            .CharacterName = player.Unit.Name,
            .Race = player.Avatar.Race,
            .Level = player.Unit.Level,
            .MasterJobId = int32_t(player.MasterJobId),
            .AvatarInfo = AvatarDataConverter::BuildCharacterViewInformation(player.Avatar),
            .AppearPosition = ToVector3(player.Unit.Position),
            .Facing = ToFacing(player.Unit.Position)};
}

// A servant that master data lacks stays away.
std::vector<SummonAppearance> AppearancesOf(int64_t ownerId,
                                            const std::vector<ServantInformation>& servants) {
    std::vector<SummonAppearance> summons;
    for (const ServantInformation& servant : servants) {
        if (const auto* row = Master().ExcelServantTable->Find(int32_t(servant.ServantMasterId))) {
            // The order is servant, owner, master row, visual kit. All are plain numbers, so the
            // compiler wouldn't notice a swap.
            summons.push_back({servant.ServantId, ownerId, row->ID, row->VisualKitId});
        } else {
            // The loop goes on, so one unknown servant doesn't hold back the others in the list.
            App::ErrorHandler::AddDevError("Missing Servant Data Id<{0}>", {servant.ServantMasterId});
        }
    }
    return summons;
}

class UnitAppearProvider : public Provider {
  public:
    explicit UnitAppearProvider(UnitAppearMediator& mediator) : _mediator(mediator) {
        auto& teleport = GameServer::Instance().TeleportProtocol();
        // The handlers are bound to this object, so it must stay in place for as long as the
        // subscriptions are kept.
        Keep(teleport.OnBeginAppearNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveBeginAppearNotification>(this)));
        Keep(teleport.OnAppearPlayerNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveAppearCharacterNotification>(this)));
        Keep(teleport.OnAppearCreatureNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveAppearCreatureNotification>(this)));
        Keep(teleport.OnAppearCollectObjectNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveAppearCollectObjectNotification>(this)));
        Keep(teleport.OnAppearNpcNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveAppearNpcNotification>(this)));
        Keep(teleport.OnAppearAreaWarpPointNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveWarpPointAppearNotification>(this)));
        // TeleportProvider relays the same notification to its own mediator; here it just ends the
        // quiet phase for creatures.
        Keep(teleport.OnEndAppearNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveEndAppearNotification>(this)));
        Keep(Relay(teleport.OnDisappearNotification, mediator.NotifyUnitDisappear));

        auto& summon = GameServer::Instance().SummonProtocol();
        Keep(summon.OnSummonNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveSummonAppearFromSkillActionNotification>(this)));
        Keep(summon.OnAppearSummonNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveSummonAppearNotification>(this)));
        Keep(summon.OnDisappearSummonNotification.Add(
            Bind<&UnitAppearProvider::OnReceiveSummonDisappearNotification>(this)));
    }

  private:
    void OnReceiveBeginAppearNotification(int64_t teleportId, const GmclAppearPlayer& ownPlayer) {
        // Lowered before the event is raised, so that creatures arriving from here until the end
        // notification count as already present. Begin, creature A, end, creature B gives A no
        // spawn animation and B one.
        _creatureDoSpawnAnimation = false;
        _mediator.NotifyPlayerAppear.Raise(teleportId, AppearanceOf(ownPlayer));
    }

    // The teleport id is ignored: the end of any appearance switches the animation back on.
    void OnReceiveEndAppearNotification(int64_t) { _creatureDoSpawnAnimation = true; }

    void OnReceiveAppearCharacterNotification(int64_t areaId, const GmclAppearPlayer& player) {
        _mediator.NotifyCharacterAppear.Raise(areaId, AppearanceOf(player));
    }

    void OnReceiveAppearCreatureNotification(int64_t areaId, const GmclAppearCreature& creature,
                                             std::optional<int32_t> capacity) {
        const int32_t masterId = int32_t(creature.MasterCreatureId);
        const auto* row = Master().CreatureTable->Find(masterId);
        // Unlike a servant without a row, the creature is still reported, with visual kit 0, so
        // listeners know of the unit and can match later notifications by its id.
        if (!row) Log::Error(Format("Missing creatureData <{0}>", creature.MasterCreatureId));
        _mediator.NotifyCreatureAppear.Raise(areaId, {.UnitId = creature.Unit.Id,
                                                      .UnitGroupId = creature.Unit.GroupId,
                                                      .MasterCreatureId = masterId,
                                                      .CreatureVisualKitId = row ? row->VisualKitId : 0,
                                                      .AppearPosition = ToVector3(creature.Unit.Position),
                                                      .Facing = ToFacing(creature.Unit.Position),
                                                      .MaxCapacity = capacity,
                                                      .DoSpawnAnimation = _creatureDoSpawnAnimation});
    }

    void OnReceiveAppearNpcNotification(int64_t areaId, const GmclAppearNpc& npc) {
        const int32_t masterId = int32_t(npc.MasterNpcId);
        const auto* row = Master().ExcelNpcTable->Find(masterId);
        // An unknown NPC is reported too, with visual kit 0.
        if (!row) Log::Error(Format("Missing npcData. Id<{0}>", npc.MasterNpcId));
        // Filled by position in the order of NpcAppearance: unit id, master id, visual kit, place,
        // facing.
        _mediator.NotifyNpcAppear.Raise(areaId, {npc.Id, masterId, row ? row->VisualKitId : 0,
                                                 ToVector3(npc.Position), ToFacing(npc.Position)});
    }

    void OnReceiveAppearCollectObjectNotification(int64_t areaId, const GmclAppearCollectObject& point) {
        // The server's rectangle is flat, so the collider gets a fixed height that makes
        // differences in ground level matter little.
        constexpr float anyHeight = 1024;
        // The centre takes X and Z from the rectangle and Y from the point itself, and the
        // rectangle's Height becomes the depth along Z. A rectangle at X 5, Z 8, 2 wide and 3
        // high, with the point at Y 10, gives centre (5, 10, 8) and size (2, 1024, 3).
        _mediator.NotifyHarvestAppear.Raise(
            areaId, {.UnitId = point.Id,
                     .MasterHarvestId = int32_t(point.MasterCollectObjectId),
                     .AppearPosition = ToVector3(point.Position),
                     .ColliderCenter = {point.Rect.X, point.Position.Y, point.Rect.Z},
                     .ColliderSize = {point.Rect.Width, anyHeight, point.Rect.Height}});
    }

    void OnReceiveWarpPointAppearNotification(int64_t areaId, const GmclAreaWarpPoint& point) {
        const GmclWarpPointVisualOffset& offset = point.VisualOffset;
        // The destination is a master area id, although the field is 64 bits wide and doesn't say
        // so. Available is the state at the time of appearing.
        _mediator.NotifyWarpPointAppear.Raise(areaId, {.UnitId = point.Id,
                                                       .WarpDestinationArea = point.DestinationMasterAreaId,
                                                       .WarpPointType = point.Type,
                                                       .AppearPosition = ToVector3(point.Position),
                                                       .ButtonPosition = {offset.X, offset.Y, offset.Z},
                                                       .ColliderSize = {point.Width, point.Heigh},
                                                       .Available = point.Variable.Enable});
    }

    void OnReceiveSummonAppearNotification(int64_t areaId, int64_t ownerId,
                                           const std::vector<ServantInformation>& servants) {
        // One event is raised for each known servant, so an empty list raises none.
        for (const SummonAppearance& summon : AppearancesOf(ownerId, servants)) {
            _mediator.NotifySummonAppear.Raise(areaId, summon);
        }
    }

    // The servants follow whom the skill was cast on.
    void OnReceiveSummonAppearFromSkillActionNotification(int64_t casterId, int64_t targetId,
                                                          const std::vector<ServantInformation>& servants) {
        // The target goes into each record as the owner, while the caster is passed separately as
        // the event's first argument.
        for (const SummonAppearance& summon : AppearancesOf(targetId, servants)) {
            _mediator.NotifySummonAppearFromSkillAction.Raise(casterId, summon);
        }
    }

    // The middle id isn't needed: area and servant id are enough to name the summon that leaves.
    void OnReceiveSummonDisappearNotification(int64_t areaId, int64_t, int64_t servantId) {
        _mediator.NotifySummonDisappear.Raise(areaId, servantId);
    }

    // Held by reference, so the mediator must outlive this provider.
    UnitAppearMediator& _mediator;
    // Starts as true, so creatures that come before the first begin notification are animated.
    bool _creatureDoSpawnAnimation = true;
};
PROVIDER(UnitAppearProvider, UnitAppearMediator);

}

}
