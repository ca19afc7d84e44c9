/*
 * Decides over which units a name is shown and keeps its text and colour up to date. A docker node
 * of a character or creature creates a handler, and the later steps work through that handler:
 * SetShown takes a name widget from the factory or gives it back, and UpdateUnitNameHUD fills one
 * that is in use. Changes of target, visibility and skirmish lead to SetShown, changes of name,
 * level and party to UpdateUnitNameHUD. Other units get no handler, so both methods pass over
 * them.
 */
#include "foundation/collections/OrderedMap.h"
#include "platform/core/Format.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/ecs/sequencers/UnitNameUpdateSequencer.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"
#include "world/hud/overhead/NameViews.h"

namespace World {

namespace {

constexpr const char* NameFormat = "{0} Lv.{1}";

// Writes name and level over characters, and over creatures while they would not crowd a fight.
class HeadUpDisplayUnitNameEngine
    : public HeadUpDisplayEngine,
      public Follows<HeadUpDisplayDockerNode, BattleStatusCombatNode>,
      public Steps<CharacterInformationUpdateInfo, CharacterJobLevelUpInfo, UpdateUnitNameStep,
                   SkirmishEventInfo, PartyEventInfo, PlayerSelectTargetCommand, UnitDisappearedInfo,
                   UnitDeadInfo, TeleportInformation> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    void AddNode(HeadUpDisplayDockerNode& node) override {
        const UnitStanding unit = StandingOf(node.ID);
        if (!unit.IsCharacter() && unit.Kind != UnitKind::Creature) return;
        // The standing is read inside the callback, since target and skirmish may have changed
        // after the node was added.
        _handlers[node.ID].VisibleChanged =
            node.Visible->OnVisibleChanged.Add([this, unitId = node.ID](bool isVisible) {
                SetShown(unitId, isVisible && CheckShowUnitNameCondition(StandingOf(unitId)));
            });
    }
    void RemoveNode(HeadUpDisplayDockerNode& node) override { DestroyHandler(node.ID); }

    void AddNode(BattleStatusCombatNode& node) override {
        if (node.ID != PlayerId()) return;
        // The end of the player's combat is treated like leaving a skirmish, so that names hidden
        // for the fight are judged again.
        node.Keep(node.Combat->OnCombatStatusChanged.Add([this](bool isInCombat) {
            if (!isInCombat) OnPlayerLeaveSkirmish();
        }));
    }

    void Step(CharacterInformationUpdateInfo& info, int) override { UpdateUnitNameHUD(info.CharacterUnitId); }
    void Step(CharacterJobLevelUpInfo& info, int) override { UpdateUnitNameHUD(info.UnitId); }
    void Step(UpdateUnitNameStep& info, int) override { UpdateUnitNameHUD(info.UnitId); }
    void Step(SkirmishEventInfo& event, int condition) override { DispatchSkirmish(event, condition); }
    void Step(UnitDisappearedInfo& info, int) override { DestroyHandler(info.UnitId); }

    void Step(UnitDeadInfo& info, int kind) override {
        // A dead character keeps its handler, and with it its name, until it disappears or its
        // docker node is removed.
        if (kind == UnitKind::Creature) DestroyHandler(info.UnitId);
    }

    void Step(PartyEventInfo& event, int condition) override {
        if (!TrackParty(event, condition)) return;
        // Party membership decides the colour of a name, not whether it shows, so rewriting the
        // text is enough. The handlers stay in the map here; DestroyHandler would remove entries
        // from the map being walked.
        for (const auto& [unitId, handler] : _handlers) UpdateUnitNameHUD(unitId);
    }

    void Step(PlayerSelectTargetCommand&, int) override {
        for (const auto& [unitId, handler] : _handlers) {
            // The command itself is not read: IsTargeted comes from StandingOf. The player's own
            // name does not depend on the target.
            if (unitId != PlayerId()) SetShown(unitId, CheckShowUnitNameCondition(StandingOf(unitId)));
        }
    }

    void Step(TeleportInformation&, int step) override {
        if (step == TeleportStep::ClearMemory) _factory.Clear();
    }
    void OnLowMemory() override { _factory.Clear(); }

  private:
    // Exists as long as the unit may have a name. The widget in it is held only while the name is
    // shown.
    struct UnitNameHandler {
        DockedWidget<HeadUpDisplayUnitNameView> Name;
        Subscription VisibleChanged;
    };

    void DestroyHandler(int64_t unitId) {
        // The widget has to go back to the factory first, because SetShown finds it through the
        // handler that is removed next.
        SetShown(unitId, false);
        _handlers.Remove(unitId);
    }

    void SetShown(int64_t unitId, bool isShown) {
        UnitNameHandler* const handler = _handlers.Find(unitId);
        if (!handler) return;
        if (!isShown) return handler->Name.ReturnTo(_factory);
        const auto* const docker = DockerOf(unitId);
        // Visibility is checked here because the skirmish handlers below pass conditions that
        // leave it out. The text is written when Take reports true; a name that is already up is
        // not rewritten by this call.
        if (docker->Visible->IsVisible && handler->Name.Take(_factory, *docker->HUDDocker->UnitNameRoot))
            UpdateUnitNameHUD(unitId);
    }

    void UpdateUnitNameHUD(int64_t unitId) {
        UnitNameHandler* const handler = _handlers.Find(unitId);
        // Lets the steps pass any unit: one without a handler or without a shown name is skipped,
        // and SetShown fills in the text when the name appears.
        if (!handler || !handler->Name) return;
        const auto* const creature = nodesDB.TryQueryNode<CreatureInformationNode>(unitId);
        if (const auto* const character = nodesDB.TryQueryNode<CharacterInformationNode>(unitId)) {
            const IUnitNameComponent& name = *character->UnitName;
            const UnitStanding unit = StandingOf(unitId);
            // A character without a name gets an empty text, not a lone level such as " Lv.12".
            // The fellow colour needs both the player's combat and a skirmish with another
            // character in it.
            handler->Name->SetName(
                name.Name.empty() ? "" : Format(NameFormat, name.Name, character->Information->Level),
                name.NameStyleRef, unit.IsPlayerInCombat && IsSamePlayerSkirmish(unitId), unit.IsPartyMember);
        } else if (const auto* const row = creature ? creature->Information->CreatureMasterData : nullptr) {
            const IUnitNameComponent& name = *creature->UnitName;
            handler->Name->SetName(Format(NameFormat, name.Name, row->Level), name.NameStyleRef, false,
                                   false);
        } else {
            // With neither character data nor creature master data there is nothing to write, so
            // the widget goes back instead of keeping an old text.
            handler->Name.ReturnTo(_factory);
        }
    }

    // Alone in a skirmish, the player is nobody's fellow.
    bool IsSamePlayerSkirmish(int64_t unitId) const {
        // The unit must be a member, and some member other than the player must be a character
        // with a handler. With player 1 and creature 9 the result is false for both; once
        // character 2 joins, it is true for all three.
        const ISkirmishComponent* const skirmish = PlayerSkirmish();
        return skirmish && skirmish->MemberIds.contains(unitId) &&
               std::ranges::any_of(skirmish->MemberIds, [this](int64_t member) {
                   return member != PlayerId() && _handlers.Contains(member) &&
                          StandingOf(member).IsCharacter();
               });
    }

    void OnPlayerJoinSkirmish() override {
        if (!PlayerSkirmish()) return;
        for (const auto& [unitId, handler] : _handlers) {
            const UnitStanding unit = StandingOf(unitId);
            // Characters keep their names unless they fight elsewhere while the player's skirmish
            // is limited. Creatures lose theirs unless targeted, even those that fight nobody.
            SetShown(unitId, unit.IsCharacter() ? !unit.IsShutOut() : unit.IsTargeted);
        }
    }

    void OnPlayerLeaveSkirmish() override {
        for (const auto& [unitId, handler] : _handlers) {
            const UnitStanding unit = StandingOf(unitId);
            // Idle creatures get their names back; one that is still in combat stays without,
            // unless it is the target.
            SetShown(unitId, unit.IsCharacter() || unit.IsTargeted || !unit.IsInCombat);
        }
    }

    void OnUnitJoinSkirmish(int64_t unitId) override {
        const UnitStanding unit = StandingOf(unitId);
        // A creature that joins a skirmish loses its name even if the player is not fighting,
        // whereas a character can lose it only while the player is.
        SetShown(unitId,
                 unit.IsCharacter() ? !(unit.IsPlayerFighting() && unit.IsShutOut()) : unit.IsTargeted);
        // The player's own name changes colour with the first fellow character, so it is written
        // again here and when one leaves.
        if (unit.IsCharacter()) UpdateUnitNameHUD(PlayerId());
    }

    void OnUnitLeaveSkirmish(int64_t unitId) override {
        const UnitStanding unit = StandingOf(unitId);
        // While the player is still in combat, a creature that leaves stays without a name unless
        // targeted, so that it does not crowd the fight.
        SetShown(unitId, unit.IsCharacter() || unit.IsTargeted || !unit.IsPlayerInCombat);
        if (unit.IsCharacter()) UpdateUnitNameHUD(PlayerId());
    }

    HeadUpDisplayUnitNameFactory& _factory = Get<HeadUpDisplayUnitNameFactory>();
    Foundation::OrderedMap<int64_t, UnitNameHandler> _handlers;
};
ENGINE(HeadUpDisplayUnitNameEngine);

}

}
