/*
 * Limits how many characters other than the player show a model. Arrivals, departures, changes of
 * visibility, the player's combat state and his skirmish mark the present choice as outdated and
 * start a routine if none is running. The routine waits, sorts the others by priority, activates
 * as many as the display option allows and hides the rest once they are free. Requests made during
 * a teleport are dropped, and the removal of a teleport node asks for a new choice. The player's
 * own character is marked active when it is added and stays out of the list.
 */
#include <algorithm>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "data/util/Globals.h"
#include "platform/core/Waits.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/PartySequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/StandIn.h"
#include "world/views/skeleton/ShadowView.h"

namespace World {

namespace {

// Seconds: between two cycles, from a request to its cycle, and out of sight until a hidden model is let go.
constexpr double ActiveViewInterval = Data::Globals::GoldenRatio,
                 ActiveViewStartInterval = Data::Globals::GoldenRatio;
constexpr double ViewReleaseTime = 60;
constexpr float DitherDuration = 1, DitherAlpha = 0.5f;

LegacyCharacter& ViewOf(const CharacterViewNode& node) { return *node.View->CharacterView; }
// The handle is asked first, so that the character view is followed only when the handle is valid.
bool HasModel(const CharacterViewNode& node) {
    return node.View->ViewHandle->IsValid() && ViewOf(node).GetModelObject();
}
bool IsInSkill(const CharacterViewNode& node) {
    return !ViewOf(node).IsEmoting() && ViewOf(node).GetSkillExecutor().IsActive();
}

void ReleaseModel(const CharacterViewNode& node) {
    UnitViewHandle& handle = node.View->ViewHandle;
    if (handle->IsCompleted()) handle.Release();
}

// Shows only so many other characters as the player's options allow: comrades and party first.
class CharacterViewActiveEngine : public Engine,
                                  public Follows<CharacterViewNode, BattleStatusCombatNode, TeleportNode>,
                                  public Steps<SkirmishEventInfo, PartyEventInfo> {
  public:
    using Engine::Engine;

    void AddNode(CharacterViewNode& node) override {
        // A provisional answer until the next cycle. The size is read before this node is listed,
        // so with a limit of 10 the tenth other character starts active (9 < 10) and the eleventh
        // does not.
        node.View->IsActiveView = node.ID == PlayerId() || _others.size() < MaxActiveView();
        if (node.ID == PlayerId()) return;
        _others.emplace_back(node);
        node.Keep(node.Visible->OnVisibleChanged.Add(
            WhileAlive(*this, [this](bool) { UpdateViewActiveIfNeeded(); })));
        UpdateViewActiveIfNeeded();
    }

    void RemoveNode(CharacterViewNode& node) override {
        // The player's own node is not in the list. Erasing nothing means that no place has come
        // free, so no new choice is needed.
        if (std::erase_if(_others, [&](const auto& other) { return other.Get() == &node; }) > 0)
            UpdateViewActiveIfNeeded();
        ReleaseModel(node);
    }

    void AddNode(BattleStatusCombatNode& node) override {
        if (node.ID != PlayerId()) return;
        node.Keep(node.Combat->OnCombatStatusChanged.Add(
            WhileAlive(*this, [this](bool) { UpdateViewActiveIfNeeded(); })));
    }

    void RemoveNode(TeleportNode&) override { UpdateViewActiveIfNeeded(); }

    void Step(SkirmishEventInfo& event, int condition) override {
        const std::optional<int64_t> own = PlayerSkirmishId();
        // A join is judged by the skirmish entered and a leave by the one left; any other
        // condition is held against both. Skirmishes that are not the player's own cause no work.
        if ((condition != SkirmishCondition::Leave && own == event.CurrentSkirmishId) ||
            (condition != SkirmishCondition::Join && own == event.PreviousSkirmishId))
            UpdateViewActiveIfNeeded();
    }

    void Step(PartyEventInfo& event, int condition) override {
        const auto* const party = nodesDB.TryQueryNode<PartyNode>(event.PartyId);
        if (!party) return;
        const bool isMember = party->Party->MemberIds.contains(PlayerId());
        // An update that lists the player sets his party. An update without him, or another event
        // of a party that lists him, clears it, and the rest change nothing. PriorityOf reads the
        // result at the next choice.
        if (condition == PartyCondition::Update && isMember) {
            _playerPartyId = event.PartyId;
        } else if (condition == PartyCondition::Update || isMember) {
            _playerPartyId.reset();
        }
    }

    // A name and a shadow come and go with the body, but stay while that changes its clothes.
    void Update() override {
        for (const auto& node : _others) {
            // While a view is still being built there is no settled model to judge by, so name and
            // shadow keep their last state.
            if (!node->View->ViewHandle->IsCompleted()) continue;
            SetUnitHidden(node->ID, !ViewOf(*node).IsActiveModel() && !HasStandIn(ViewOf(*node)));
        }
    }

    void OnLowMemory() override {
        for (const auto& node : _others) {
            // Both conditions count: a character no longer chosen may still be busy, waiting in
            // HideWhenFree with its model switched on, and that model must stay.
            if (!node->View->IsActiveView && !ViewOf(*node).IsActiveModel()) ReleaseModel(*node);
        }
    }

  private:
    static const Data::OptionSaveData& Options() {
        return Need(Data::SaveDataManager::Get().TryGet<Data::OptionSaveData>());
    }

    static size_t MaxActiveView() {
        const auto& parameters = *Data::Master().CommonParametersTable;
        // A negative level counts as zero, because the cast to an unsigned type would turn it into
        // a huge budget.
        return size_t(
            std::max(0, parameters.GetCharacterViewDisplayLevel(Options().CharacterViewDisplayLevel())));
    }

    void SetUnitHidden(int64_t unitId, bool isHidden) const {
        IHeadUpDisplayDockerComponent& docker =
            *Need(nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(unitId)).HUDDocker;
        // Update asks this again and again, so the event is raised and the shadow switched only
        // when the value really changes.
        if (std::exchange(docker.IsUnitHidden, isHidden) == isHidden) return;
        docker.OnUnitHiddenChanged.Raise();
        Need(nodesDB.TryQueryNode<UnitViewNode>(unitId)).Shadow->ShadowView->SetActive(!isHidden);
    }

    bool IsInCombat(int64_t unitId) const {
        const auto* const node = nodesDB.TryQueryNode<BattleStatusCombatNode>(unitId);
        return node && node->Combat->IsInCombat;
    }

    std::optional<int64_t> PlayerSkirmishId() const {
        if (!IsInCombat(PlayerId())) return {};
        return nodesDB.TryQueryNode<BattleStatusCombatNode>(PlayerId())->Combat->SkirmishId;
    }

    const ISkirmishComponent* PlayerSkirmish() const {
        const std::optional<int64_t> id = PlayerSkirmishId();
        const auto* const node = id ? nodesDB.TryQueryNode<SkirmishNode>(*id) : nullptr;
        return node ? node->Skirmish.Get() : nullptr;
    }

    void UpdateViewActiveIfNeeded() {
        if (IsTeleporting(nodesDB)) return;
        _isOutdated = true;
        // A running routine notices the flag by itself, so there is one task at a time. Ten
        // requests made before the flag is cleared share one cycle.
        if (_viewActivateTask.IsCompleted()) _viewActivateTask = StartTask(KeepUpToDate());
    }

    Routine<> KeepUpToDate() {
        while (_isOutdated && !IsTeleporting(nodesDB)) co_await DoActivateView();
    }

    Routine<> DoActivateView() {
        co_await Seconds(ActiveViewStartInterval);
        // The first wait lets requests gather, this one keeps the distance from the end of the
        // previous cycle.
        co_await Until([this] { return Clock::RealTime() >= _intervalTime; });
        // Cleared after the waits and before the choice: what changed during the waits is covered
        // by this cycle, and what changes from here on sets the flag again and brings another.
        _isOutdated = false;
        // Where only so many may join a fight, those outside it are seen through.
        const ISkirmishComponent* const skirmish = PlayerSkirmish();
        const bool isLimited = skirmish && skirmish->HasMemberLimit();
        UpdateViewPriority(skirmish);
        std::vector<Ref<CharacterViewNode>> toHide;
        const size_t budget = MaxActiveView();
        size_t taken = 0;
        // The loop runs over a copy, so that a node added or removed by what Activate sets off
        // cannot invalidate it.
        for (const auto& node : std::vector(_others)) {
            // With a budget of 3 and five others, taken is 0, 1 and 2 for those activated, and 3
            // and 4 for those to hide.
            if (taken++ < budget) {
                Activate(*node, isLimited && !skirmish->MemberIds.contains(node->ID));
            } else {
                toHide.push_back(node);
            }
        }
        co_await HideWhenFree(std::move(toHide), isLimited);
        _intervalTime = Clock::RealTime() + ActiveViewInterval;
    }

    // Comrades in the player's skirmish come first, with 200 if they are also in his party and 150
    // if not. Other party members follow with 100, and strangers get a sum of at most 31.
    int PriorityOf(const CharacterViewNode& node, const ISkirmishComponent* skirmish) const {
        const auto* const party = _playerPartyId ? nodesDB.TryQueryNode<PartyNode>(*_playerPartyId) : nullptr;
        const bool isInParty = party && party->Party->MemberIds.contains(node.ID);
        if (skirmish && skirmish->MemberIds.contains(node.ID)) return isInParty ? 200 : 150;
        if (isInParty) return 100;
        const bool isActive = node.View->IsActiveView, hasModel = HasModel(node);
        // Each weight exceeds the sum of the smaller ones, so being visible (16) outranks all the
        // rest together (15). A visible stranger in combat whose active model uses no skill gets 1
        // + 2 + 8 + 16 = 27.
        return hasModel + 2 * isActive + 4 * (isActive && hasModel && IsInSkill(node)) +
               8 * IsInCombat(node.ID) + 16 * node.Visible->IsVisible;
    }

    void UpdateViewPriority(const ISkirmishComponent* skirmish) {
        // The priority is negated to put the highest first. The id settles ties, so characters of
        // equal rank do not trade places from one cycle to the next.
        std::ranges::sort(
            _others, {}, [&](const auto& node) { return std::pair(-PriorityOf(*node, skirmish), node->ID); });
    }

    void Activate(const CharacterViewNode& node, bool dither) {
        const bool wasShown = std::exchange(node.View->IsActiveView, true) && ViewOf(node).IsActiveModel();
        node.View->IsHidden = false;
        const bool hasModel = wasShown || HasModel(node);
        if (hasModel)
            ViewOf(node).SetDitherAlpha(dither && Options().DitherEnable() ? DitherAlpha : 1, DitherDuration);
        // This return comes after the dither is set, because a character already shown may since
        // have come to stand inside or outside a limited skirmish.
        if (wasShown) return;
        if (hasModel) ViewOf(node).GetModelObject()->SetActive(true);
        // A model that exists was merely switched off, so its return is announced; without one a
        // build from the current info is requested.
        _characterViewBuildSequencer.Next(
            this, CharacterViewBuildInfo{.UseCurrentInfo = true, .UnitId = node.ID},
            hasModel ? CharacterViewBuildCondition::ViewActivate : CharacterViewBuildCondition::BuildView);
    }

    // The caller must have made sure of a model, as the view is followed unchecked. An enchant
    // keeps a character in sight, except in a limited skirmish.
    bool IsBusy(const CharacterViewNode& node, bool inLimitedSkirmish) const {
        const auto* const skills = nodesDB.TryQueryNode<SkillExecutableNode>(node.ID);
        return IsInSkill(node) || (skills && !skills->SkillExecute->ReserveSkillHitResults.empty()) ||
               (!inLimitedSkirmish && ViewOf(node).HasEnchant());
    }

    Routine<> HideWhenFree(std::vector<Ref<CharacterViewNode>> waiting, bool inLimitedSkirmish) {
        while (!waiting.empty()) {
            // The exchange empties the list for this round, and those who are busy are put back
            // for the next.
            for (const auto& node : std::exchange(waiting, {})) {
                if (!node || !HasModel(*node)) continue;
                if (IsBusy(*node, inLimitedSkirmish)) {
                    waiting.push_back(node);
                    continue;
                }
                // The notes of a dance would go on over nobody. It begins anew when the model is back.
                ViewOf(*node).ResetEmote();
                node->View->IsHidden = true;
                ViewOf(*node).GetModelObject()->SetActive(false);
                // In a limited skirmish the model is switched off but kept. Elsewhere the time
                // since the character was last invisible decides: after 45 seconds it is kept,
                // after 75 it is released.
                if (inLimitedSkirmish ||
                    Clock::GameTime() - node->Visible->LastInvisibleTime <= ViewReleaseTime)
                    continue;
                ReleaseModel(*node);
                // Waiting here means that at most one model is released in a frame.
                co_await NextFrame();
            }
            // Someone can be busy for minutes, and others have come or gone meanwhile.
            if (_isOutdated) co_return;
            if (!waiting.empty()) co_await NextFrame();
        }
    }

    CharacterViewBuildSequencer& _characterViewBuildSequencer = Get<CharacterViewBuildSequencer>();
    std::vector<Ref<CharacterViewNode>> _others;
    std::optional<int64_t> _playerPartyId;
    Task _viewActivateTask;
    bool _isOutdated = false;  // something has changed since the last choice
    double _intervalTime = 0;
};

ENGINE(CharacterViewActiveEngine);

}

}
