/*
 * Keeps a job icon beside the name of each character whose docker is visible and whose standing
 * permits it. A handler per unit holds the icon's place and the subscription to the docker's
 * visibility. The signals for visibility, skirmishes, unsealing and changed information all end in
 * SetShown, which takes an icon from the pool or gives it back. Handlers live no longer than their
 * docker node, and SetShown relies on that.
 */
#include "app/session/AccountAgent.h"
#include "data/events/GameEvents.h"
#include "foundation/EventBus.h"
#include "foundation/collections/OrderedMap.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"
#include "world/hud/overhead/NameViews.h"

namespace World {

namespace {

using Tovanel::Events::ContentType;
using Tovanel::Events::ReleaseSealedContentEvent;

bool IsJobIconSealed() { return App::AccountAgent::IsContentSealed(ContentType::JobIcon); }

// Puts the icon of their job before the names of characters.
class HeadUpDisplayCharacterJobEngine : public HeadUpDisplayEngine,
                                        public Follows<HeadUpDisplayDockerNode, BattleStatusCombatNode>,
                                        public Steps<CharacterInformationUpdateInfo, SkirmishEventInfo,
                                                     UnitDisappearedInfo, TeleportInformation> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    void AddNode(HeadUpDisplayDockerNode& node) override {
        if (!StandingOf(node.ID).IsCharacter()) return;
        // The handler is made here, and only for characters, so for other units SetShown finds
        // none and does nothing. No icon is taken yet; that waits for a signal.
        _handlers[node.ID].VisibleChanged =
            node.Visible->OnVisibleChanged.Add([this, unitId = node.ID](bool isVisible) {
                if (isVisible) {
                    TryShowCharacterJob(unitId);
                } else {
                    SetShown(unitId, false);
                }
            });
        // Only a player who still lacks the job icon has to wait for its release.
        if (node.ID == PlayerId() && IsJobIconSealed())
            Foundation::EventBus::Subscribe<ReleaseSealedContentEvent>(
                Bind<&HeadUpDisplayCharacterJobEngine::OnReleaseSealedContents>(this));
    }

    void RemoveNode(HeadUpDisplayDockerNode& node) override {
        DestroyHandler(node.ID);
        if (node.ID == PlayerId())
            Foundation::EventBus::Unsubscribe<ReleaseSealedContentEvent>(
                Bind<&HeadUpDisplayCharacterJobEngine::OnReleaseSealedContents>(this));
    }

    void AddNode(BattleStatusCombatNode& node) override {
        if (node.ID != PlayerId()) return;
        // The end of the player's combat is handled like leaving a skirmish, so the icons also
        // return where no skirmish event tells of it.
        node.Keep(node.Combat->OnCombatStatusChanged.Add([this](bool isInCombat) {
            if (!isInCombat) OnPlayerLeaveSkirmish();
        }));
    }

    void Step(CharacterInformationUpdateInfo& info, int) override {
        const CharacterJobHandler* const handler = _handlers.Find(info.CharacterUnitId);
        // Only an icon that is out needs the new job. SetShown keeps that icon in place and sets
        // the job on it again.
        if (handler && handler->Icon) SetShown(info.CharacterUnitId, true);
    }
    void Step(SkirmishEventInfo& event, int condition) override { DispatchSkirmish(event, condition); }
    void Step(UnitDisappearedInfo& info, int) override { DestroyHandler(info.UnitId); }
    void Step(TeleportInformation&, int step) override {
        if (step == TeleportStep::ClearMemory) _factory.Clear();
    }
    void OnLowMemory() override { _factory.Clear(); }

  private:
    struct CharacterJobHandler {
        DockedWidget<HeadUpDisplayCharacterJobView> Icon;
        Subscription VisibleChanged;
    };

    void DestroyHandler(int64_t unitId) {
        // The icon must go back to the pool before its handler is removed, as the handler holds
        // the only hold on it here. A unit can come here twice, by its disappearance and by its
        // docker node, and the second time finds no handler.
        SetShown(unitId, false);
        _handlers.Remove(unitId);
    }

    void SetShown(int64_t unitId, bool isShown) {
        CharacterJobHandler* const handler = _handlers.Find(unitId);
        if (!handler) return;
        // Giving back needs neither docker nor character, so it also works while the unit is being
        // taken down.
        if (!isShown) return handler->Icon.ReturnTo(_factory);
        const auto* const docker = DockerOf(unitId);
        const auto* const character = nodesDB.TryQueryNode<CharacterInformationNode>(unitId);
        // Take comes last, so no widget leaves the pool for a unit that is hidden or has no
        // character information. If the pool can build none, the job is not set.
        if (character && docker->Visible->IsVisible &&
            handler->Icon.Take(_factory, *docker->HUDDocker->UnitNameRoot))
            handler->Icon->SetJob(character->Information->MasterJobId);
    }

    void TryShowCharacterJob(int64_t unitId) {
        SetShown(unitId, CheckShowCharacterJobCondition(StandingOf(unitId), IsJobIconSealed()));
    }

    // Whether to go on listening.
    bool OnReleaseSealedContents(ReleaseSealedContentEvent& event) {
        // A release of other contents keeps the subscription. The one that holds JobIcon shows the
        // player's icon and ends it.
        if (std::ranges::count(event.ReleaseContents, ContentType::JobIcon) == 0) return true;
        SetShown(PlayerId(), true);
        return false;
    }

    void OnPlayerJoinSkirmish() override {
        if (!PlayerSkirmish()) return;
        // SetShown changes handlers but neither adds nor removes any, so it can be called while
        // going through the map. The player's own icon stays as it is; the others keep or get
        // theirs unless they are shut out.
        for (const auto& [unitId, handler] : _handlers) {
            if (unitId != PlayerId()) SetShown(unitId, !StandingOf(unitId).IsShutOut());
        }
    }
    void OnPlayerLeaveSkirmish() override {
        for (const auto& [unitId, handler] : _handlers) SetShown(unitId, true);
    }
    // Here the full condition decides, so joining can take an icon away as well as bring one.
    void OnUnitJoinSkirmish(int64_t unitId) override { TryShowCharacterJob(unitId); }
    void OnUnitLeaveSkirmish(int64_t unitId) override { SetShown(unitId, true); }

    HeadUpDisplayCharacterJobFactory& _factory = Get<HeadUpDisplayCharacterJobFactory>();
    Foundation::OrderedMap<int64_t, CharacterJobHandler> _handlers;
};
ENGINE(HeadUpDisplayCharacterJobEngine);

}

}
