/*
 * Copies race, level, job, name and creature master data into the information nodes of units,
 * first from the appear steps and later from server notifications. Nodes are looked up by unit id
 * when the data comes, and data that finds no node is dropped rather than kept for later. A
 * changed name is passed on through the unit name sequencer, a changed level or job through the
 * status sequencer. The menus are told through their own mediator, which also asks here for the
 * characters of the current area.
 */
#include "data/masterdata/Creatures.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitNameUpdateSequencer.h"
#include "world/mediators/units/AreaCharactersMediator.h"
#include "world/mediators/units/UnitInformationMediator.h"

namespace World {

namespace {

// Writes into each unit who it is, keeps that up to date, and tells the menus who is in the area.
class UnitInformationUpdateEngine
    : public Engine,
      public Steps<PlayerAppearInfo, CharacterAppearInfo, CreatureAppearInfo, HarvestAppearInfo,
                   CharacterViewBuildInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = UnitInformationUpdateEngine;
        _server.NotifyCharacterInformationUpdated +=
            Bind<&Self::OnReceiveCharacterInformationUpdatedNotify>(this);
        _server.NotifyCharacterLevelUp += Bind<&Self::OnReceiveCharacterLevelUpNotify>(this);
        _server.NotifyCharacterNameUpdated += Bind<&Self::OnReceiveCharacterNameUpdatedNotify>(this);
        // This request returns a list, so it has one handler, set with =, where the notifications
        // above are added with +=.
        _menus.RequestCurrentAreaAllCharacterInformation =
            Bind<&Self::OnReceiveCurrentAreaAllCharacterInformationRequest>(this);
    }

    void Step(PlayerAppearInfo& player, int) override { SetupCharacterInformation(player); }
    void Step(CharacterAppearInfo& character, int) override { SetupCharacterInformation(character); }

    void Step(CreatureAppearInfo& info, int) override {
        const auto* const node = nodesDB.TryQueryNode<CreatureInformationNode>(info.UnitId);
        if (!node) return;
        const auto* const creature = Data::Master().CreatureTable->Find(info.MasterCreatureId);
        const auto* const visual = Data::Master().CreatureInfoTable->Find(info.CreatureVisualKitId);
        // Both rows must be there before anything is written. If either is missing, the error is
        // logged, the information stays as it was and no name step goes out.
        if (!creature) return Log::Error(Format("Missing CreatureData {0}", info.MasterCreatureId));
        if (!visual) return Log::Error(Format("Missing CreatureVisualKit {0}", info.CreatureVisualKitId));
        node->Information->SetInformation(creature, visual);
        // Comes after SetInformation, so whoever handles the name step finds the new creature data
        // in the node.
        _unitNameUpdateSequencer.Next(this, UpdateUnitNameStep{info.UnitId});
    }

    void Step(HarvestAppearInfo& info, int) override {
        if (const auto* node = nodesDB.TryQueryNode<HarvestInformationNode>(info.UnitId))
            node->Info->MasterHarvestId = info.MasterHarvestId;
    }

    // Who has come, or has changed his clothes, stands there as he is now. Lists may know him as he was.
    void Step(CharacterViewBuildInfo& built, int) override {
        // The player's own build starts no notice, nor does one made with UseCurrentInfo.
        if (built.UnitId != PlayerId() && !built.UseCurrentInfo) _tellingOfLooks.Start(TellOfLooks());
    }

    void Step(TeleportInformation& teleport, int step) override {
        // A completed teleport is told to the menus only if its id belongs to a TeleportNode; the
        // other steps are ignored.
        if (step == TeleportStep::TeleportCompleted &&
            nodesDB.TryQueryNode<TeleportNode>(teleport.TeleportId))
            _menus.NotifyTeleportComplete.RaiseSafely();
    }

  private:
    // Once, where one after the other comes into sight.
    Routine<> TellOfLooks() {
        co_await Seconds(0.3);
        _menus.NotifyCharacterUpdated.RaiseSafely();
    }

    // Takes either appear info, as both carry UnitId, Race, Level, MasterJobId and Name. The name
    // comes last because setting it sends a step, and by then the other fields must be filled in.
    void SetupCharacterInformation(const auto& who) {
        const auto* const node = nodesDB.TryQueryNode<CharacterInformationNode>(who.UnitId);
        if (!node) return;
        node->Information->Race = who.Race;
        node->Information->Level = who.Level;
        node->Information->MasterJobId = who.MasterJobId;
        const auto* const race = Data::Master().RaceInfoTable->Find(who.Race);
        // A race without a row still gets its name, with style 0.
        UpdateCharacterName(*node, who.Name, race ? race->NameStyleRef : 0);
    }

    void UpdateCharacterName(const CharacterInformationNode& node, const std::string& name, int32_t style) {
        node.UnitName->SetName(name, style);
        _unitNameUpdateSequencer.Next(this, UpdateUnitNameStep{node.ID});
    }

    void OnReceiveCharacterInformationUpdatedNotify(int64_t unitId, int32_t level, int32_t masterJobId) {
        const auto* const node = nodesDB.TryQueryNode<CharacterInformationNode>(unitId);
        if (!node) return;
        node->Information->MasterJobId = masterJobId;
        node->Information->Level = level;
        // The node is written first, so handlers of this step and the menus told after it read the
        // new level and job.
        _statusUpdateSequencer.Next(this, CharacterInformationUpdateInfo{unitId, level, masterJobId},
                                    CharacterStatusUpdateCondition::CharacterInformationUpdated);
        _menus.NotifyCharacterUpdated.RaiseSafely();
    }

    void OnReceiveCharacterLevelUpNotify(int64_t unitId, int32_t level) {
        const auto* const node = nodesDB.TryQueryNode<CharacterInformationNode>(unitId);
        if (!node) return;
        // The exchange stores the new level and hands back the old one, since the server sends
        // only the new. A unit held at 9 and told 10 gives FromLevel 9 and ToLevel 10.
        const int32_t before = std::exchange(node->Information->Level, level);
        _statusUpdateSequencer.Next(
            this, CharacterJobLevelUpInfo{.FromLevel = before, .ToLevel = level, .UnitId = unitId},
            CharacterStatusUpdateCondition::CharacterLevelUp);
        _menus.NotifyCharacterUpdated.RaiseSafely();
    }

    void OnReceiveCharacterNameUpdatedNotify(int64_t unitId, const std::string& name) {
        // The notification carries no style, so the one already held by the unit's name is used
        // again.
        if (const auto* node = nodesDB.TryQueryNode<CharacterInformationNode>(unitId))
            UpdateCharacterName(*node, name, node->UnitName->NameStyleRef);
    }

    // The pointers lead to the nodes themselves, not to copies, so they must not be kept beyond
    // the life of those nodes.
    std::vector<CharacterInformationNode*> OnReceiveCurrentAreaAllCharacterInformationRequest() const {
        std::vector<CharacterInformationNode*> characters;
        const auto* const area = nodesDB.TryGetSingletonNode<AreaNode>();
        // The area only decides whether there is an answer at all: without one the list is empty,
        // otherwise it holds every character node, with no filter by area.
        if (!area || !area->AreaInformation->MasterAreaId) return characters;
        for (CharacterInformationNode& node : nodesDB.QueryNodes<CharacterInformationNode>())
            characters.push_back(&node);
        return characters;
    }

    UnitInformationMediator& _server = Get<UnitInformationMediator>();
    AreaCharactersMediator& _menus = Get<AreaCharactersMediator>();
    StatusUpdateSequencer& _statusUpdateSequencer = Get<StatusUpdateSequencer>();
    UnitNameUpdateSequencer& _unitNameUpdateSequencer = Get<UnitNameUpdateSequencer>();
    TaskSlot _tellingOfLooks;
};

ENGINE(UnitInformationUpdateEngine);

}

}
