/*
 * Links the player's food deck with the panel that shows it and the mediator through which the
 * deck is changed. Decks from the server are stored in the deck node, whose update notice passes
 * them on to the panel. A tap is checked here and becomes a reserved command; the steps of that
 * command and of its action then come back and select, deselect or mark the card. While a food is
 * in use, new decks are held back from the panel until EndUse. Nodes are remembered as they are
 * added, and code that may run earlier tests them first.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/util/Globals.h"
#include "network/ServerTime.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/holdings/FoodHoldings.h"
#include "world/ecs/sequencers/FoodOperationSequencer.h"
#include "world/ecs/sequencers/PlayerUseFoodSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/mediators/food/PlayerFoodDeckMediator.h"
#include "world/mediators/hud/ActiveFoodPanelMediator.h"
#include "world/player/PlayerQueries.h"
#include "world/player/panel/CardRules.h"

namespace World {

namespace {

// Mirrors the foods that the player carries, and turns a tapped one into the player's next command.
class ActiveFoodPanelEngine
    : public Engine,
      public Follows<ActiveFoodDeckNode, BattleStatusHpNode, BattleStatusDeathNode, BattleStatusCombatNode>,
      public Steps<PlayerUseFoodCommand, FoodSkillActionStartedInfo, SkillActionFinishedInfo, FoodObtainInfo,
                   FoodConsumeInfo, TeleportInformation> {
    using Self = ActiveFoodPanelEngine;
    using Card = std::shared_ptr<ActivatableFood>;

  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyActiveFoodDeck += Bind<&Self::OnReceiveActiveFoodDeckNotify>(this);
        _server.NotifyPlayerSkillRecast += Bind<&Self::OnReceivePlayerSkillRecastNotify>(this);
        // The panel and the kitchen ask for the same deck, but the panel goes through
        // OnPanelOpened, which also brings it up to date on area, combat and health.
        _panel.RequestPlayerActiveFoodDeck = Bind<&Self::OnPanelOpened>(this);
        _panel.RequestSelectFoodCard = Bind<&Self::OnReceiveSelectFoodCardRequest>(this);
        _kitchen.RequestPlayerActiveFoodDeck = Bind<&Self::OnReceivePlayerActiveFoodDeckRequest>(this);
        _kitchen.RequestPlayerUpdateActiveFoodDeck =
            Bind<&Self::OnReceivePlayerUpdateActiveFoodDeckRequest>(this);
    }

    void AddNode(ActiveFoodDeckNode& node) override {
        if (node.ID != PlayerId()) return;
        _activeDeckNode = node;
        // The panel hears of a new deck through this notice and not from the handler of the
        // server's message, so a change made to the deck elsewhere reaches it too.
        node.Keep(
            node.ActiveDeck->NotifyDeckInfoUpdate.Add(Bind<&Self::OnReceiveActiveFoodDeckUpdate>(this)));
    }
    void AddNode(BattleStatusHpNode& node) override {
        if (node.ID != PlayerId()) return;
        // Has to be stored before the subscription, because TellHealth dereferences it.
        _playerStatusHpNode = node;
        node.Keep(node.Hp->OnHpUpdate.Add([this](auto...) { TellHealth(); }));
    }
    void AddNode(BattleStatusDeathNode& node) override {
        if (node.ID == PlayerId()) _playerStatusDeathNode = node;
    }
    void AddNode(BattleStatusCombatNode& node) override {
        if (node.ID != PlayerId()) return;
        _playerStatusCombatNode = node;
        node.Keep(node.Combat->OnCombatStatusChanged.Add(Bind<&Self::OnReceiveCombatStatusChanged>(this)));
    }

    void Step(PlayerUseFoodCommand& command, int condition) override {
        if (condition == PlayerUseFoodCondition::ReserveUseFood) {
            const Card food = TryGetFood(command.MasterFoodId);
            if (!food) return;
            // Marks the food as in use, which from now on holds new decks back from the panel.
            _usingFood = food;
            _panel.NotifySelectFoodCard.Raise(food);
        } else if (condition == PlayerUseFoodCondition::UseFoodCanceled) {
            const Card food = TryGetFood(command.MasterFoodId);
            // The deck that waits may lack the food.
            if (food || IsUsing(command.MasterFoodId)) EndUse();
            // Raised after EndUse, which may have just sent the panel the deck that waited, so the
            // deselection applies to the cards now on show.
            if (food) _panel.NotifyDeselectFoodCard.Raise(food);
        }
    }
    void Step(FoodSkillActionStartedInfo& action, int) override {
        const Card food = action.UnitId == PlayerId() ? TryGetFood(action.MasterFoodId) : nullptr;
        if (!food) return;
        // The use ends when the action starts, not when it finishes, so a waiting deck goes out
        // before the card is reported as used.
        if (IsUsing(action.MasterFoodId)) EndUse();
        _panel.NotifyUseFoodCard.Raise(food);
    }
    void Step(SkillActionFinishedInfo& action, int) override {
        // Catches a food still marked as in use when its action ends. Actions without a food id
        // are passed over.
        if (action.UnitId == PlayerId() && action.MasterFoodId && IsUsing(*action.MasterFoodId)) EndUse();
    }
    void Step(FoodObtainInfo& obtained, int) override {
        // This step brings no available amount, so SetAmount keeps the one that the card has.
        if (obtained.UnitId == PlayerId()) SetAmount(obtained.MasterFoodId, obtained.Amount, std::nullopt);
    }
    void Step(FoodConsumeInfo& eaten, int) override {
        if (eaten.UnitId == PlayerId()) SetAmount(eaten.MasterFoodId, eaten.Amount, eaten.AvailableAmount);
    }
    void Step(TeleportInformation& teleport, int) override {
        // Runs at whatever step the teleport is. _isInTown follows the area ahead, so the panel is
        // already locked on the way into a town.
        EndUse();
        _isInTown = Data::Master().CommonParametersTable->IsTownAreaId(teleport.NextMasterAreaId);
        _panel.NotifyPanelUsableStateChanged.Raise(!_isInTown);
    }

  private:
    // Needs the deck node: callers test _activeDeckNode first, or run on the deck's own notice.
    const FoodCardList& Foods() const { return _activeDeckNode->ActiveDeck->Foods; }
    Card TryGetFood(int32_t masterFoodId) const {
        return _activeDeckNode ? _activeDeckNode->ActiveDeck->TryGetFood(masterFoodId) : nullptr;
    }
    bool IsUsing(int32_t masterFoodId) const {
        // Compares ids and not pointers, so the food is still recognised if a new deck has brought
        // another object for it.
        return _usingFood && _usingFood->MasterFoodId == masterFoodId;
    }
    bool IsInCombat() const { return _playerStatusCombatNode && _playerStatusCombatNode->Combat->IsInCombat; }

    void OnReceiveCombatStatusChanged(bool isInCombat) { _panel.NotifyCombatStatusChanged.Raise(isInCombat); }

    // As his health bar tells it.
    void TellHealth() {
        // True for low health but not for none. If the ratio were 0.25 and MaxHp 1000, 249 would
        // give true, while 250 and 0 would give false.
        const IHpComponent& health = *_playerStatusHpNode->Hp;
        _panel.NotifyHealthChanged.Raise(health.Hp > 0 && float(health.Hp) < Data::Globals::EmergencyHpRatio *
                                                                                 float(health.MaxHp));
    }

    void OnReceiveActiveFoodDeckNotify(const FoodCardList& foods) {
        // The first deck creates the node. The next line dereferences _activeDeckNode, so building
        // it has to lead to AddNode before the call returns.
        if (!_activeDeckNode) _factory.BuildActiveDeck(PlayerId());
        _activeDeckNode->ActiveDeck->SetDeckInfo(foods);
    }

    // The panel keeps its cards while one of them is being eaten.
    void OnReceiveActiveFoodDeckUpdate() {
        // With a food in use, the update is only noted. If two decks arrive meanwhile, the panel
        // gets one update at the end, read from the deck as it is then.
        _hasPendingFoods = bool(_usingFood);
        if (!_hasPendingFoods) _panel.NotifyPlayerActiveFoodDeckUpdate.Raise(Foods());
    }

    void EndUse() {
        // Must be cleared before the call below, which reads it again: otherwise the deck would be
        // put off once more and stay pending.
        _usingFood = nullptr;
        if (_hasPendingFoods && _activeDeckNode) OnReceiveActiveFoodDeckUpdate();
    }

    void SetAmount(int32_t masterFoodId, int32_t amount, std::optional<int32_t> availableAmount) {
        const Card food = TryGetFood(masterFoodId);
        if (!food) return;
        // Without a new available amount, the present one is written back unchanged.
        food->SetAmount(amount, availableAmount.value_or(food->AvailableAmount));
        _panel.NotifyObtainFood.Raise(food);
    }

    void OnReceivePlayerSkillRecastNotify(int64_t skillId, int64_t recastEndTime) {
        if (!_activeDeckNode) return;
        for (const Card& food : Foods()) {
            // Slots of the deck may be null and are skipped. The first card with this skill takes
            // the new time and ends the search.
            if (!food || food->SkillId != skillId) continue;
            food->ReusableTime = recastEndTime;
            return _panel.NotifyStartRecastFoodCard.Raise(food);
        }
    }

    // It also hears what it has missed until now.
    void OnPanelOpened(ActiveFoodDeckResponse success, LogicFailedResponse failed) {
        _panel.NotifyPanelUsableStateChanged.Raise(!_isInTown);
        _panel.NotifyCombatStatusChanged.Raise(IsInCombat());
        if (_playerStatusHpNode) TellHealth();
        // The deck comes last, after the state it is to be shown in. If there is none yet, the
        // panel gets the failure, though the notices above have gone out.
        OnReceivePlayerActiveFoodDeckRequest(success, failed);
    }

    void OnReceivePlayerActiveFoodDeckRequest(ActiveFoodDeckResponse success, LogicFailedResponse failed) {
        if (_activeDeckNode) {
            success(Foods());
        } else {
            failed();
        }
    }

    void OnReceivePlayerUpdateActiveFoodDeckRequest(const CarriedFoods& foods, SuccessResponse success,
                                                    LogicFailedResponse failed) {
        if (!_activeDeckNode) return failed();
        // Success leaves the deck here untouched; it changes when the server sends
        // NotifyActiveFoodDeck. The error code is dropped, as the failure response takes none.
        _server.RequestUpdateActiveFoodDeck(foods, success, [=](int64_t) { failed(); });
    }

    // Returns true only if the food was reserved. The checks run from the player's own state to
    // the card: death, town, presence in the deck, then the rules for eating.
    bool OnReceiveSelectFoodCardRequest(const Card& tapped) {
        if (_playerStatusDeathNode && _playerStatusDeathNode->Death->IsDead) {
            Log::Warning("Dead");
            return false;
        }
        if (_isInTown) return Refuse(PanelRefusal::InTown, "InTown");
        // The panel may still show cards of an older deck while a food is in use, so the tapped
        // card gives only its id, and the rules below judge the card in the present deck.
        const Card food = TryGetFood(tapped->MasterFoodId);
        if (!food) {
            Log::Warning("Not contains food");
            return false;
        }
        if (const auto refusal = WhyNotEaten(*food, IsInCombat(), App::ServerNow()))
            return !PlayerQueries(nodesDB).IsInvincible() && Refuse(refusal->Why, refusal->Warning);
        const auto* const commands = nodesDB.TryGetSingletonNode<PlayerCommandNode>();
        if (!commands) return false;

        // The tap itself asks nothing of the server and does not mark the food as used. That
        // follows when the command comes back to Step with ReserveUseFood, which sets _usingFood
        // and selects the card.
        commands->Command->SetReserveCommand(
            std::make_shared<PlayerUseFoodCommand>(std::nullopt, tapped->MasterFoodId, tapped->SkillId));
        return true;
    }

    FoodDeckMediator& _server = Get<FoodDeckMediator>();
    ActiveFoodPanelMediator& _panel = Get<ActiveFoodPanelMediator>();
    PlayerFoodDeckMediator& _kitchen = Get<PlayerFoodDeckMediator>();
    FoodDeckFactory& _factory = Get<FoodDeckFactory>();

    // These four stay empty until the player's own nodes are added; nodes of other units are
    // ignored.
    Ref<ActiveFoodDeckNode> _activeDeckNode;
    Ref<BattleStatusHpNode> _playerStatusHpNode;
    Ref<BattleStatusDeathNode> _playerStatusDeathNode;
    Ref<BattleStatusCombatNode> _playerStatusCombatNode;
    Card _usingFood;  // from its reservation on
    // Notes that the panel has yet to hear of a deck. The deck itself is not copied, since Foods()
    // is read afresh when the update is sent.
    bool _hasPendingFoods = false;
    // False until the first teleport step, so the panel counts as usable up to then.
    bool _isInTown = false;
};

ENGINE(ActiveFoodPanelEngine);

}

}
