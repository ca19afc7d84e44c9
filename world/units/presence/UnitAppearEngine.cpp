/*
 * Creates and removes units on the server's notices and tells other engines through sequencers. An
 * appear notice is checked first, then the factory builds the entity, an appear step is raised
 * and, for characters, creatures and summons, a view is requested. A leaving unit that has a unit
 * view is handed to the disappear sequencer with two callbacks, and the second of them removes it.
 * The start of a teleport removes all units, or just the player within the same area and channel.
 * Summons called by a skill wait in a set until the cast reaches them.
 */
#include <set>

#include "app/session/ErrorHandler.h"
#include "data/masterdata/Creatures.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Guarded.h"
#include "platform/core/Waits.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/navigation/NavigationSurface.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/NodesDBUtility.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CreatureViewBuildSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/overhead/NameViews.h"
#include "world/mediators/units/UnitAppearMediator.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

constexpr float SummonAppearRange = 2;
constexpr float FarthestGround = 2048;

// Behind its owner, if there is ground.
glm::vec3 GetSummonSpawnPosition(const UnitViewNode& owner) {
    const glm::vec3 position = owner.Transform->Position();
    const float behind = owner.View->UnitView->GetFacing() == Facing::Right ? -1 : 1;
    // With the owner at x 10, the search is centred on 8 if he faces right and on 12 if he faces
    // left. It reaches 2 around that point, and without ground there the summon starts at his own
    // position.
    return Navigation::Sample(position + glm::vec3(behind * SummonAppearRange, 0, 0), SummonAppearRange)
        .value_or(position);
}

// It is called as its kind is, in the colour of the player's friends.
void ShowName(const SummonableNode& summon, int32_t visualKitId) {
    using Kind = Data::ExcelCreatureTable::Creature;
    // The visual kit is all that is given here, so the first creature row with that kit supplies
    // the name. If there is none, the name view is not touched.
    if (const Kind* kind = FirstWith(Data::Master().CreatureTable->items, &Kind::VisualKitId, visualKitId)) {
        Need(summon.Transform->Transform().GetBelow<HeadUpDisplayUnitNameView>())
            .SetName(kind->Name, kind->NameVisualKitId, false, true);
    }
}

// The one place where units come into being and go away, as the server announces them.
class UnitAppearEngine : public Engine, public Steps<TeleportInformation> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = UnitAppearEngine;
        _server.NotifyPlayerAppear += Bind<&Self::OnReceivePlayerAppearNotify>(this);
        _server.NotifyCharacterAppear += Bind<&Self::OnReceiveCharacterAppearNotify>(this);
        _server.NotifyCreatureAppear += Bind<&Self::OnReceiveCreatureAppearNotify>(this);
        _server.NotifyHarvestAppear += Bind<&Self::OnReceiveHarvestAppearNotify>(this);
        _server.NotifyNpcAppear += Bind<&Self::OnReceiveNpcAppearNotify>(this);
        _server.NotifyWarpPointAppear += Bind<&Self::OnReceiveWarpPointAppearNotify>(this);
        _server.NotifySummonAppear += Bind<&Self::OnReceiveSummonAppearNotify>(this);
        _server.NotifySummonAppearFromSkillAction += Bind<&Self::OnReceiveSummonAppearFromCastNotify>(this);
        // Summons have a notice of their own but leave by the same handler as other units.
        _server.NotifySummonDisappear += Bind<&Self::OnReceiveUnitDisappearNotify>(this);
        _server.NotifyUnitDisappear += Bind<&Self::OnReceiveUnitDisappearNotify>(this);
    }

    // Within one area and channel only the player is announced anew.
    void Step(TeleportInformation& teleport, int step) override {
        const auto* const node = nodesDB.TryGetSingletonNode<AreaNode>();
        // Other steps of the teleport are passed over, and so is a start before any area has its
        // master id.
        if (step != TeleportStep::StartTeleport || !node || !node->AreaInformation->MasterAreaId) return;
        const IAreaInformationComponent& area = *node->AreaInformation;
        // Both must match: the same area on another channel has other units, so all present ones
        // are cleared.
        if (area.AreaId == teleport.NextAreaId && area.ChannelNumber == teleport.NextChannelNumber) {
            OnUnitDisappeared(PlayerId());
        } else {
            DisappearAll();
        }
    }

    // Nothing uses it yet.
    Routine<> DisappearAfterSkillActionEnd(int64_t unitId) {
        const Ref node = nodesDB.TryQueryNode<UnitViewNode>(unitId);
        co_await Until([&] { return !node || !node->View->UnitView->GetSkillExecutor().IsActive(); });
        OnUnitDisappeared(unitId);
    }

  private:
    using Build = VisibleUnitNode* (UnitFactory::*)(int64_t, const glm::vec3&);

    void OnReceivePlayerAppearNotify(int64_t teleportId, const CharacterAppearance& player) {
        const auto* const teleport = nodesDB.TryQueryNode<TeleportNode>(teleportId);
        // The player's notice names a teleport and not an area. If that teleport's node is gone,
        // the notice is out of date and ignored.
        if (!teleport) return;
        if (Appear(&UnitFactory::BuildPlayer, player.UnitId, OnGround(player.AppearPosition))) {
            Introduce<PlayerAppearInfo>(player, UnitKind::Player);
        } else {
            // Without a new unit there is no introduction, as when Appear has only moved a player
            // who was there already. The flag is set here so that the teleport does not wait for
            // one.
            teleport->TeleportInformation->TeleportTaskFlag |= TeleportTaskFlag::PlayerAppearCompleted;
        }
    }

    void OnReceiveCharacterAppearNotify(int64_t areaId, const CharacterAppearance& character) {
        // The area is checked first, so that no unit is built for an area the player is not in.
        if (MayAppear(areaId, "Character") &&
            Appear(&UnitFactory::BuildCharacter, character.UnitId, OnGround(character.AppearPosition)))
            Introduce<CharacterAppearInfo>(character, UnitKind::Character);
    }

    void Turn(int64_t unitId, Facing facing) const {
        if (auto* node = nodesDB.TryQueryNode<UnitViewNode>(unitId)) node->View->UnitView->SetFacing(facing);
    }

    // Shared by the player and other characters, whose calls differ in the info type and the kind.
    // The unit must have been built before, as it is turned first, then announced, and its view
    // requested last.
    template <class Info>
    void Introduce(const CharacterAppearance& who, UnitKind::Value kind) {
        Turn(who.UnitId, who.Facing);
        _unitAppearSequencer.Next(
            this, Info{who.Level, who.MasterJobId, who.CharacterName, who.Race, who.UnitGroupId, who.UnitId},
            kind);
        _characterBuildSequencer.Next(this, CharacterViewBuildInfo{who.AvatarInfo, false, who.UnitId},
                                      CharacterViewBuildCondition::BuildView);
    }

    void OnReceiveCreatureAppearNotify(int64_t areaId, const CreatureAppearance& it) {
        if (!MayAppear(areaId, "Creature")) return;
        // A creature that was already there has been moved by now and ends here, without a second
        // appear step or a second view.
        if (!Appear(&UnitFactory::BuildCreature, it.UnitId, OnGround(it.AppearPosition))) return;
        Turn(it.UnitId, it.Facing);
        _unitAppearSequencer.Next(this,
                                  CreatureAppearInfo{it.CreatureVisualKitId, it.MasterCreatureId,
                                                     it.MaxCapacity, it.UnitGroupId, it.UnitId},
                                  UnitKind::Creature);
        _creatureBuildSequencer.Next(this,
                                     CreatureViewBuildInfo{it.CreatureVisualKitId, it.DoSpawnAnimation,
                                                           it.MasterCreatureId, it.UnitId},
                                     CreatureViewBuildCondition::BuildView);
    }

    void OnReceiveHarvestAppearNotify(int64_t areaId, const HarvestAppearance& it) {
        // A harvest keeps the exact position it was announced with; characters, creatures, NPCs
        // and warp points are put on the ground.
        if (!MayAppear(areaId, "Harvest") ||
            !Appear(&UnitFactory::BuildHarvest, it.UnitId, it.AppearPosition))
            return;
        _unitAppearSequencer.Next(
            this, HarvestAppearInfo{{it.ColliderCenter, it.ColliderSize}, it.MasterHarvestId, it.UnitId},
            UnitKind::Harvest);
    }

    void OnReceiveNpcAppearNotify(int64_t areaId, const NpcAppearance& it) {
        if (!MayAppear(areaId, "Npc")) return;
        if (!Appear(&UnitFactory::BuildNpc, it.UnitId, OnGround(it.AppearPosition))) return;
        // An NPC is turned through its own NpcView, which is why Turn, which works on the
        // UnitView, is not used.
        if (const auto* npc = nodesDB.TryQueryNode<NpcViewNode>(it.UnitId))
            npc->View->NpcView->SetFacing(it.Facing);
        _unitAppearSequencer.Next(this, NpcAppearInfo{it.MasterNpcId, it.NpcVisualKitId, it.UnitId},
                                  UnitKind::Npc);
    }

    void OnReceiveWarpPointAppearNotify(int64_t areaId, const WarpPointAppearance& it) {
        if (!MayAppear(areaId, "WarpPoint")) return;
        if (!Appear(&UnitFactory::BuildWarpPoint, it.UnitId, OnGround(it.AppearPosition))) return;
        // The info carries the position as the server gave it, while the unit itself stands at the
        // ground found for it.
        _unitAppearSequencer.Next(
            this,
            WarpAppearInfo{it.ButtonPosition, it.AppearPosition, it.ColliderSize, it.UnitId,
                           it.WarpDestinationArea, it.Available, it.WarpPointType},
            UnitKind::WarpPoint);
    }

    void OnReceiveSummonAppearNotify(int64_t areaId, const SummonAppearance& summon) {
        if (IsHere(areaId, "Receive Summon Appear while area is not build complete yet",
                   "ReceiveSummonAppearNotify from difference areaId. CurrentAreaId{0} : ReceivedAreaId{1}"))
            AppearSummon(summon);
    }

    // It is built when the caster's presentation comes to it, beside its owner as he stands then.
    void OnReceiveSummonAppearFromCastNotify(int64_t casterUnitId, const SummonAppearance& summon) {
        if (!nodesDB.TryQueryNode<UnitViewNode>(casterUnitId))
            return Log::Warning("Receive Summon that caster do not exists.");
        // The owner must be there now, and AppearSummon looks him up again, as he may leave before
        // the cast gets that far.
        if (!OwnerOf(summon)) return;
        _awaitedSummons.insert(summon.UnitId);
        const auto appear = WhileAlive(*this, [this, summon] {
            // Erasing succeeds once per entry, so a callback that is called twice still builds one
            // summon. An id that has been taken out of the set in the meantime builds none.
            if (_awaitedSummons.erase(summon.UnitId) > 0) AppearSummon(summon);
        });
        _unitAppearSequencer.Next(this, SummonAppearBySkillInfo{summon.OwnerId, appear}, UnitKind::Summon);
    }

    const UnitViewNode* OwnerOf(const SummonAppearance& summon) const {
        const auto* const owner = nodesDB.TryQueryNode<UnitViewNode>(summon.OwnerId);
        if (!owner) Log::Warning("Receive Summon that owner do not exists.");
        return owner;
    }

    void AppearSummon(const SummonAppearance& it) {
        const UnitViewNode* const owner = OwnerOf(it);
        // Unlike Appear, this leaves a unit that already has the id where it stands and does not
        // move it.
        if (!owner || nodesDB.TryQueryNode<VisibleUnitNode>(it.UnitId)) return;
        const SummonableNode* const node =
            _unitFactory.BuildSummon(it.UnitId, it.OwnerId, GetSummonSpawnPosition(*owner));
        if (!node) return;
        // Visual data and name are set before the steps below are raised, so those who hear them
        // find the summon complete.
        node->Summonable->CreatureVisualData = Data::Master().CreatureInfoTable->Find(it.CreatureVisualKitId);
        ShowName(*node, it.CreatureVisualKitId);
        _unitAppearSequencer.Next(
            this, SummonAppearInfo{it.CreatureVisualKitId, it.MasterServantId, it.OwnerId, it.UnitId},
            UnitKind::Summon);
        // The view is built as a creature's, with the spawn animation on. The creature id stays
        // empty, because a summon is described by its servant id.
        _creatureBuildSequencer.Next(this, CreatureViewBuildInfo{it.CreatureVisualKitId, true, {}, it.UnitId},
                                     CreatureViewBuildCondition::BuildView);
    }

    bool MayAppear(int64_t areaId, const std::string& kind) const {
        return IsHere(
            areaId, "Receive " + kind + " Appear while area is not build complete yet",
            "ReceiveAppear" + kind + "Notify from difference areaId. currentAreaId{0} : receivedAreaId{1}");
    }

    // False if there is no area yet, or if the ids differ, as when a notice for area 5 arrives
    // while the player is in area 6. Each case has its own message, and the caller drops the
    // notice.
    bool IsHere(int64_t areaId, const std::string& withoutArea, const std::string& fromElsewhere) const {
        const auto* const area = nodesDB.TryGetSingletonNode<AreaNode>();
        if (!area) {
            Log::Error(withoutArea);
            return false;
        }
        const int64_t here = area->AreaInformation->AreaId;
        if (here != areaId) App::ErrorHandler::AddDevError(fromElsewhere, {here, areaId});
        return here == areaId;
    }

    static glm::vec3 OnGround(const glm::vec3& position) {
        // The wide reach finds ground even for a position far above or below it. If there is none
        // at all, the position is used as it came.
        return Navigation::Sample(position, FarthestGround).value_or(position);
    }

    // False for a unit that is there already: that is only moved.
    bool Appear(Build build, int64_t unitId, const glm::vec3& position) {
        const auto* const unit = nodesDB.TryQueryNode<VisibleUnitNode>(unitId);
        // The caller picks the factory method. A null from the factory turns into false, so
        // callers go on only with a unit that has just been built.
        if (!unit) return (_unitFactory.*build)(unitId, position);
        if (const auto* movable = nodesDB.TryQueryNode<MovableUnitNode>(unitId)) {
            // A movable unit is moved through its agent, so that agent and transform stay
            // together. Without an agent the transform is set directly.
            movable->Movable->NavAgent->Warp(position);
        } else {
            unit->Transform->Transform().SetWorldPosition(position);
        }
        return false;
    }

    void OnReceiveUnitDisappearNotify(int64_t areaId, int64_t unitId) {
        if (!IsHere(
                areaId, "AreaNode == null",
                "ReceiveUnitDisappearNotify from difference areaId. CurrentAreaId{0} : ReceivedAreaId{1}"))
            return;
        // A summon can be announced as gone before its cast has reached it. Taking the id out here
        // keeps the pending callback from building it afterwards.
        _awaitedSummons.erase(unitId);
        UnitDisappearActionInfo action{unitId,
                                       WhileAlive(*this, [this, unitId] { OnStartDisappear(unitId); }),
                                       WhileAlive(*this, [this, unitId] { OnUnitDisappeared(unitId); })};
        // From here on the removal depends on the callbacks: the unit stays until Disappeared is
        // called.
        if (nodesDB.TryQueryNode<UnitViewNode>(unitId)) return _unitDisappearSequencer.Next(this, action);
        // What only stands there has no leaving to play.
        if (!nodesDB.TryQueryNode<VisibleUnitNode>(unitId)) return;
        // Both are called at once and in this order, so the start and the end of the leaving are
        // still announced for a unit without a unit view.
        action.StartDisappear();
        action.Disappeared();
    }

    // The callbacks can come when the unit has already been removed, for example by DisappearAll.
    // They then get null and a warning, and do nothing more.
    VisibleUnitNode* Leaving(int64_t unitId) const {
        auto* const unit = nodesDB.TryQueryNode<VisibleUnitNode>(unitId);
        if (!unit) Log::Warning(Format("Do not found unit from unitId<{0}>", unitId));
        return unit;
    }

    void OnStartDisappear(int64_t unitId) {
        if (const VisibleUnitNode* unit = Leaving(unitId))
            _unitDisappearSequencer.Next(this, UnitStartDisappearInfo{unitId}, unit->Visible->UnitKind);
    }

    void OnUnitDisappeared(int64_t unitId) {
        // Held as a Ref, because those told of the disappearance could remove the unit themselves;
        // hence the second test before Remove.
        const Ref unit = Leaving(unitId);
        if (unit) TellDisappeared(*unit);
        if (unit) Remove(*unit);
    }

    // Nothing is played: they vanish behind the loading screen.
    void DisappearAll() {
        Log::Info("DisappearAllUnit");
        // Casts still under way are forgotten, so that none of them puts a summon into the next
        // area.
        _awaitedSummons.clear();
        // All units are announced as gone before the first is removed, so a listener can still
        // look up the others while it reacts.
        for (const VisibleUnitNode& unit : nodesDB.QueryNodes<VisibleUnitNode>()) TellDisappeared(unit);
        NodesDBUtility::RemoveAllNodes<VisibleUnitNode>(nodesDB, &Remove);
    }

    void TellDisappeared(const VisibleUnitNode& unit) {
        _unitDisappearSequencer.Next(this, UnitDisappearedInfo{unit.ID}, unit.Visible->UnitKind);
    }

    static void Remove(VisibleUnitNode& unit) {
        // The scene object is fetched first, since the unit must not be followed once its entity
        // has been removed.
        SceneObject& object = unit.SceneObject->GetSceneObject();
        Guarded("Removing a unit", [&] { unit.RemoveEntity(); });
        Destroy(&object);
    }

    std::set<int64_t> _awaitedSummons;  // whose casts have yet to be seen
    UnitAppearMediator& _server = Get<UnitAppearMediator>();
    UnitFactory& _unitFactory = Get<UnitFactory>();
    UnitAppearSequencer& _unitAppearSequencer = Get<UnitAppearSequencer>();
    UnitDisappearSequencer& _unitDisappearSequencer = Get<UnitDisappearSequencer>();
    CharacterViewBuildSequencer& _characterBuildSequencer = Get<CharacterViewBuildSequencer>();
    CreatureViewBuildSequencer& _creatureBuildSequencer = Get<CreatureViewBuildSequencer>();
};

ENGINE(UnitAppearEngine);

}

}
