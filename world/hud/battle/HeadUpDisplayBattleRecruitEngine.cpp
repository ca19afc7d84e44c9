/*
 * Hangs a call for help over the leader of a fight that has lasted a while, and thanks over the
 * characters of the fight that the player enters. Each skirmish has a handler with its leader's
 * docker, its marks and a time stamp. Member updates choose the leader again, while the delay, the
 * leader's visibility and the player's combat status decide whether the call is up. Marks go back
 * to the factory before their handler is erased or its docker reference is cleared.
 */
#include "data/masterdata/Creatures.h"
#include "platform/frame/Clock.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/battle/BattleMarks.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"

namespace World {

namespace {

// Seconds. A fight that is over sooner needs no help.
constexpr double ShowDelay = 6;

// Marks the fights that the player could join, and has those in them say thanks when the player does.
class HeadUpDisplayBattleRecruitEngine
    : public HeadUpDisplayEngine,
      public Follows<BattleStatusCombatNode, HeadUpDisplayDockerNode>,
      public Steps<SkirmishEventInfo, UnitDeadInfo, UnitDisappearedInfo, TeleportInformation> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    void AddNode(BattleStatusCombatNode& node) override {
        if (node.ID != PlayerId()) return;
        _playerCombat = node.Combat;
        node.Keep(node.Combat->OnCombatStatusChanged.Add(
            Bind<&HeadUpDisplayBattleRecruitEngine::OnPlayerCombatStatusChanged>(this)));
    }

    // Marks hang from the docker, so both kinds must go with it: the call, if this unit leads a
    // fight, and thanks that any fight has placed over it.
    void RemoveNode(HeadUpDisplayDockerNode& node) override {
        HideHUD(node.ID);
        for (auto& [id, handler] : _handlers) {
            if (Mark* const thanks = handler.AppreciateHUDs.Find(node.ID)) thanks->ReturnTo(_factory);
        }
    }

    void Step(SkirmishEventInfo& event, int condition) override {
        // A new fight is named by the current id of the event, a deleted one by the previous id.
        if (condition == SkirmishCondition::Create) CreateHandler(event.CurrentSkirmishId);
        if (condition == SkirmishCondition::Delete) DestroyHandler(event.PreviousSkirmishId);
    }
    void Step(UnitDeadInfo& info, int) override { HideHUD(info.UnitId); }
    void Step(UnitDisappearedInfo& info, int) override { HideHUD(info.UnitId); }
    void Step(TeleportInformation&, int step) override {
        // DestroyHandler erases from the map, which would upset a loop running over it, so the
        // first entry is taken until none is left.
        while (step == TeleportStep::StartTeleport && !_handlers.empty())
            DestroyHandler(_handlers.begin()->first);
    }

    void Update() override {
        for (auto& [id, handler] : _handlers) {
            if (!handler.IsPreparing || !handler.ShowDelayFinished()) continue;
            // Cleared whether or not the mark can be shown, so this is one try for each delay.
            // Later tries come from a change of leader or of the leader's visibility.
            handler.IsPreparing = false;
            ShowRecruitHUD(handler);
        }
    }

  private:
    using Mark = DockedWidget<HeadUpDisplayBattleRecruitView>;

    struct BattleRecruitHandler {
        int64_t SkirmishId = -1;
        Ref<ISkirmishComponent> Skirmish;
        Ref<HeadUpDisplayDockerNode> RecruitDockerNode;
        Mark RecruitHUD;
        Foundation::OrderedMap<int64_t, Mark> AppreciateHUDs;
        double TimeStamp = Clock::GameTime();
        // The mark is tried once when the delay is over.
        bool IsPreparing = true;
        Subscription MemberUpdated, VisibleChanged;

        // Strictly more than the delay: with a time stamp of 100, the fight is ready just after
        // 106.
        bool ShowDelayFinished() const { return Clock::GameTime() - TimeStamp > ShowDelay; }
        // A fight needs at least two members and, if it has a limit, a free place: 3 of 4 passes,
        // 4 of 4 does not.
        bool AbleToShow() const {
            return Skirmish && RecruitDockerNode && RecruitDockerNode->Visible->IsVisible &&
                   ShowDelayFinished() && Skirmish->MemberIds.size() > 1 &&
                   (!Skirmish->HasMemberLimit() || Skirmish->CurrentCapacity < Skirmish->MaxCapacity);
        }
    };

    void CreateHandler(int64_t skirmishId) {
        const auto* const node = nodesDB.TryQueryNode<SkirmishNode>(skirmishId);
        if (!node) return;
        // A handler already kept under this id returns its marks first, and the new one starts
        // with a fresh delay.
        DestroyHandler(skirmishId);
        BattleRecruitHandler& handler = _handlers[skirmishId];
        handler.SkirmishId = skirmishId;
        handler.Skirmish = node->Skirmish;
        handler.MemberUpdated = node->Skirmish->OnMemberUpdated.Add(
            [this, skirmishId] { UpdateDockerNode(_handlers[skirmishId]); });
        // Chooses the leader at once, but the mark stays down: the delay has just begun, and
        // Update makes the try when it is over.
        UpdateDockerNode(handler);
    }

    void DestroyHandler(int64_t skirmishId) {
        BattleRecruitHandler* const handler = _handlers.Find(skirmishId);
        if (!handler) return;
        handler->RecruitHUD.ReturnTo(_factory);
        for (auto& [unitId, thanks] : handler->AppreciateHUDs) thanks.ReturnTo(_factory);
        _handlers.Remove(skirmishId);
    }

    // Empty for a unit that is no creature or has no master data. An empty optional compares as
    // less than any level.
    std::optional<int32_t> CreatureLevelOf(int64_t unitId) const {
        const auto* const creature = nodesDB.TryQueryNode<CreatureInformationNode>(unitId);
        const auto* const row = creature ? creature->Information->CreatureMasterData : nullptr;
        return row ? std::optional(row->Level) : std::nullopt;
    }

    // The owner, or else the strongest creature; the one that leads already keeps its place against equals.
    HeadUpDisplayDockerNode* LeaderOf(const BattleRecruitHandler& handler) const {
        // The owner's docker may be missing. Then the fight has no leader for now, even if
        // creatures take part.
        if (handler.Skirmish->HasOwner()) return DockerOf(*handler.Skirmish->OwnerUnitId);
        HeadUpDisplayDockerNode* leader = nullptr;
        std::optional<int32_t> best;
        const auto consider = [&](int64_t unitId) {
            const std::optional<int32_t> level = CreatureLevelOf(unitId);
            // An equal level does not replace the best, and a unit without a level cannot lead,
            // since empty <= empty holds. If the present leader has level 10, another 10 is passed
            // over and a 12 takes its place.
            if (level <= best || !DockerOf(unitId)) return;
            leader = DockerOf(unitId);
            best = level;
        };
        // Considered before the members, which is what lets the present leader win a tie.
        if (handler.RecruitDockerNode) consider(handler.RecruitDockerNode->ID);
        for (const int64_t member : handler.Skirmish->MemberIds) consider(member);
        return leader;
    }

    void UpdateDockerNode(BattleRecruitHandler& handler) {
        HeadUpDisplayDockerNode* const leader = LeaderOf(handler);
        // With the same leader, the mark and the subscription are left alone, so member updates do
        // not make the mark flicker.
        if (leader == handler.RecruitDockerNode.Get()) return;
        ClearDocker(handler);
        if (!leader) return;
        handler.RecruitDockerNode = leader;
        // The callback captures the skirmish id and looks the handler up afresh. Becoming visible
        // goes through all the conditions of ShowRecruitHUD; becoming invisible takes the mark
        // down directly.
        handler.VisibleChanged =
            leader->Visible->OnVisibleChanged.Add([this, id = handler.SkirmishId](bool isVisible) {
                if (isVisible) {
                    ShowRecruitHUD(_handlers[id]);
                } else {
                    _handlers[id].RecruitHUD.ReturnTo(_factory);
                }
            });
        ShowRecruitHUD(handler);
    }

    void ClearDocker(BattleRecruitHandler& handler) {
        handler.RecruitHUD.ReturnTo(_factory);
        handler.VisibleChanged = {};
        handler.RecruitDockerNode = nullptr;
    }

    void HideHUD(int64_t unitId) {
        for (auto& [id, handler] : _handlers) {
            if (handler.RecruitDockerNode && handler.RecruitDockerNode->ID == unitId) ClearDocker(handler);
        }
    }

    void ShowRecruitHUD(BattleRecruitHandler& handler) {
        if ((_playerCombat && _playerCombat->IsInCombat) || !handler.AbleToShow()) {
            // When the call may not show, it is taken down, except in the player's own fight.
            // There it is left to OnPlayerCombatStatusChanged, which returns it after placing the
            // thanks.
            if (!_playerCombat || _playerCombat->SkirmishId != handler.SkirmishId)
                handler.RecruitHUD.ReturnTo(_factory);
            return;
        }
        const auto* const death = nodesDB.TryQueryNode<BattleStatusDeathNode>(handler.RecruitDockerNode->ID);
        // A mark that is already up is not started again, and a dead leader does not call.
        if (handler.RecruitHUD || (death && death->Death->IsDead)) return;
        if (handler.RecruitHUD.Take(_factory, *handler.RecruitDockerNode->HUDDocker->BattleRecruitRoot))
            handler.RecruitHUD->ShowAsRecruit();
    }

    void ShowAppreciateHUD(BattleRecruitHandler& handler) {
        // A fight still within its delay has not called for help, so it gives no thanks either.
        if (!handler.Skirmish || !handler.ShowDelayFinished()) return;
        for (const int64_t member : handler.Skirmish->MemberIds) {
            const UnitStanding unit = StandingOf(member);
            if (!unit.IsVisible || unit.Kind != UnitKind::Character) continue;
            // Creates the entry on first use. The view hides itself after its animation, but the
            // widget stays here until the unit's docker is removed or the handler is destroyed.
            Mark& thanks = handler.AppreciateHUDs[member];
            if (thanks.Take(_factory, *DockerOf(member)->HUDDocker->BattleRecruitRoot))
                thanks->ShowAsAppreciate();
        }
    }

    void OnPlayerCombatStatusChanged(bool isInCombat) {
        for (auto& [id, handler] : _handlers) {
            if (isInCombat) {
                // Relies on SkirmishId already naming the joined fight when this event arrives.
                if (id == _playerCombat->SkirmishId) ShowAppreciateHUD(handler);
                handler.RecruitHUD.ReturnTo(_factory);
            } else if (handler.ShowDelayFinished()) {
                // The try that Update made during combat was refused and used up, so the delay
                // begins anew: if the player leaves at 200, the next try comes just after 206. A
                // fight still within its delay needs nothing, as its first try is yet to come.
                handler.TimeStamp = Clock::GameTime();
                handler.IsPreparing = true;
            }
        }
    }

    HeadUpDisplayBattleRecruitFactory& _factory = Get<HeadUpDisplayBattleRecruitFactory>();
    Ref<ICombatStatusComponent> _playerCombat;
    Foundation::OrderedMap<int64_t, BattleRecruitHandler> _handlers;  // by skirmish
};
ENGINE(HeadUpDisplayBattleRecruitEngine);

}

}
