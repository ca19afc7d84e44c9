/*
 * Server notifications and answers change the deck node's hand, stock and skill times, and the
 * panel mediator is then told what to show. A tap runs the other way: it is checked, reserved as a
 * command, and comes back through the Steps, which mark the card in _usingWeapon. That card leaves
 * the hand for the stock only when its action finishes, while a draw granted by the server brings
 * one from the stock into the hand. A reload that comes in combat waits in _pendingActiveDeckInfo
 * for a withdrawal, the end of a skirmish or a teleport.
 */
#include <algorithm>

#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "foundation/EventBus.h"
#include "network/ServerTime.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/ecs/sequencers/PlayerActiveWeaponPanelSequencer.h"
#include "world/ecs/sequencers/PlayerMpGaugeSequencer.h"
#include "world/ecs/sequencers/PlayerSkirmishSequencer.h"
#include "world/ecs/sequencers/PlayerUseWeaponSkillSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/mediators/hud/ActiveWeaponPanelMediator.h"
#include "world/player/AwaitedAnswer.h"
#include "world/player/PlayerQueries.h"
#include "world/player/panel/CardRules.h"

namespace World {

namespace {

// Mirrors the hand of weapon cards that the server deals, and turns a tapped card into the player's next
// command.
class ActiveWeaponPanelEngine
    : public Engine,
      public Follows<ActiveWeaponDeckNode, WeaponBagNode, BattleStatusCombatNode, BattleStatusMpNode,
                     BattleStatusAnimaNode>,
      public Steps<PlayerUseWeaponSkillCommand, ChargeSkillInfo, CancelChargeSkillInfo,
                   SkillActionStartedInfo, SkillActionFinishedInfo, PlayerMpGaugeUpdateInfo,
                   PlayerWithdrawWeaponCommand, PlayerLeaveSkirmishCommand, TeleportInformation> {
    using Self = ActiveWeaponPanelEngine;
    using Card = std::shared_ptr<ActivatableWeapon>;

  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyPlayerActiveWeaponDeckDataSync +=
            Bind<&Self::OnReceivePlayerActiveWeaponDeckDataSyncNotify>(this);
        _server.NotifyActiveDeckReload += Bind<&Self::OnReceiveActiveDeckReloadNotify>(this);
        _server.NotifyPlayerSkillRecast += Bind<&Self::OnReceivePlayerSkillRecastNotify>(this);
        _server.NotifyWeaponSkillCostCorrectionUpdate +=
            Bind<&Self::OnReceiveWeaponSkillCostCorrectionUpdateNotify>(this);
        _panel.RequestHandInfo = Bind<&Self::OnReceiveHandInfoRequest>(this);
        _panel.RequestSelectWeaponCard = Bind<&Self::OnReceiveSelectCardRequest>(this);
        _panel.RequestPlayerDrawWeaponCard = Bind<&Self::OnReceivePlayerDrawWeaponCardRequest>(this);
        _panel.RequestPlayerTrashWeaponCardHand =
            Bind<&Self::OnReceivePlayerTrashWeaponCardHandRequest>(this);
        // A tap on a locked slot gets another message when the job already has more lead slots
        // than the dealt deck. With 4 slots for the job and 3 in the deck, SlotLocked becomes
        // SlotOpensLater.
        _panel.RequestRefusal = [this](PanelRefusal why) {
            const bool isEarned = why == PanelRefusal::SlotLocked && HasEarnedSlot();
            RefuseUnlessOver(isEarned ? PanelRefusal::SlotOpensLater : why);
        };
    }

    // Taken without a check of the owner, unlike the status nodes below, which exist for other
    // units too.
    void AddNode(ActiveWeaponDeckNode& node) override { _activeDeckNode = node; }
    void AddNode(WeaponBagNode& node) override {
        if (node.ID == PlayerId())
            node.Keep(node.WeaponBag->OnWeaponGrown.Add(Bind<&Self::OnWeaponGrown>(this)));
    }
    void AddNode(BattleStatusMpNode& node) override {
        if (node.ID == PlayerId()) _playerStatusMpNode = node;
    }
    void AddNode(BattleStatusCombatNode& node) override {
        // IsInCombat reads this reference, so another unit's node here would hold back reloads and
        // change which cards may be played.
        if (node.ID != PlayerId()) return;
        _playerStatusCombatNode = node;
        node.Keep(node.Combat->OnCombatStatusChanged.Add(Bind<&Self::OnReceiveCombatStatusChanged>(this)));
    }
    void AddNode(BattleStatusAnimaNode& node) override {
        if (node.ID != PlayerId()) return;
        _playerStatusAnimaNode = node;
        // Only later changes are told from here. The counts held at this moment reach a panel
        // through its request for the hand.
        node.Keep(node.Anima->OnAnimaUpdated.Add(Bind<&Self::OnReceivePlayerAnimaStatusUpdate>(this)));
    }

    void Step(PlayerUseWeaponSkillCommand& command, int condition) override {
        using enum PlayerUseWeaponSkillCondition::Value;
        const Card card = _field.TryGetActivatableWeapon(command.MasterWeaponId, command.SkillId);
        // The lookup can give a card whose fatal skill is not the one commanded. Such a command
        // must not select or deselect the card, so the skill is compared again.
        if (!card || card->FatalSkill.SkillId != command.SkillId) return;

        if (condition == ReserveUseWeaponSkill) _panel.NotifySelectCard.Raise(card);
        // Success only marks the card. It stays in the hand until the finished action reaches
        // UseWeaponCard.
        if (condition == RequestStartUseWeaponSkillSuccess) _usingWeapon = card;
        if (condition == RequestStartUseWeaponSkillFailed || condition == UseWeaponSkillCanceled)
            _panel.NotifyDeselectCard.Raise(card);
    }
    void Step(ChargeSkillInfo& charge, int) override {
        // A charge that has already ended by the server's clock is not shown: with an end time of
        // 5000 and a server time of 5200 nothing starts.
        if (charge.UnitId != PlayerId() || charge.ChargeEndTime < App::ServerNow() || IsDead()) return;
        if (const Card card = CardPlayedWith(charge.MasterWeaponId, charge.SkillId))
            _panel.NotifyStartChargeCardSkill.Raise(card);
    }
    void Step(CancelChargeSkillInfo& cancel, int) override {
        if (cancel.UnitId != PlayerId()) return;
        // With the mark gone, an action that finishes afterwards finds nothing to spend, and the
        // card of the broken charge stays in the hand.
        _usingWeapon = nullptr;
        _panel.NotifyInterruptChargeCardSkill.Raise();
    }
    void Step(SkillActionStartedInfo& action, int) override {
        if (action.UnitId != PlayerId()) return;
        const Card card = CardPlayedWith(action.MasterWeaponId, action.SkillId);
        // A normal skill of the main weapon ends here and leaves the mark as it was.
        if (!card) return;
        // The answer that it is played may have come too late for its asker.
        _usingWeapon = card;
        _panel.NotifyStartPerformCardSkill.Raise(card);
    }
    void Step(SkillActionFinishedInfo& action, int) override {
        // UseWeaponCard spends the card that is marked, so the ids in the finished action are not
        // needed. Without a mark it does nothing.
        if (action.UnitId == PlayerId()) UseWeaponCard();
    }
    void Step(PlayerMpGaugeUpdateInfo& gauge, int) override {
        // This value comes from the MP gauge once it shows it, so the cards light up with the
        // gauge. The check on a tap reads the status node instead, which can be ahead of it in a
        // fight.
        _panel.NotifyMpStatusChanged.Raise(gauge.CurrentMp);
    }
    // Drops the hold on a reload without asking for the combat status again, as do the two steps
    // below.
    void Step(PlayerWithdrawWeaponCommand&, int) override { ApplyPendingDeck(); }
    void Step(PlayerLeaveSkirmishCommand&, int) override { ApplyPendingDeck(); }
    void Step(TeleportInformation& teleport, int) override {
        ApplyPendingDeck();
        // The flag goes by the area ahead, so the panel is already switched off while the player
        // is on the way into a town.
        _isInTown = Data::Master().CommonParametersTable->IsTownAreaId(teleport.NextMasterAreaId);
        _panel.NotifyPanelUsableStateChanged.Raise(!_isInTown);
    }

  private:
    IActiveWeaponDeckComponent& Deck() const { return *_activeDeckNode->ActiveDeck; }
    // Before the player's combat node has come this counts as out of combat, so a reload is
    // applied at once.
    bool IsInCombat() const { return _playerStatusCombatNode && _playerStatusCombatNode->Combat->IsInCombat; }
    // Looked up anew at each call. A player without a death node counts as alive.
    bool IsDead() const {
        const auto* const node = nodesDB.TryQueryNode<BattleStatusDeathNode>(PlayerId());
        return node && node->Death->IsDead;
    }

    // One that a level has brought opens when the hand is dealt anew.
    bool HasEarnedSlot() const {
        const auto* const jobs = nodesDB.TryQueryNode<JobNode>(PlayerId());
        const auto job = jobs ? jobs->Jobs->CurrentJob() : nullptr;
        // The deck keeps the slot count it was dealt with, while the job's count can have grown
        // since. Only a strictly greater count is an earned slot; equal counts mean that the slot
        // is simply locked.
        return _activeDeckNode && job && job->LeadDeckSlotCount > Deck().LeadDeckSlotCount;
    }

    // None for the main weapon's normal skill, which lights no card.
    Card CardPlayedWith(std::optional<int32_t> masterWeaponId, int64_t skillId) const {
        if (!masterWeaponId) return nullptr;
        // No card at all is logged as an error, but a card found by another of its skills gives
        // null quietly, since that is an ordinary case.
        const Card card = _field.TryGetActivatableWeapon(*masterWeaponId, skillId);
        if (!card)
            Log::Error(Format("Do not found weapon in ActiveDeck masterWeaponId<{0}>", *masterWeaponId));
        return card && card->FatalSkill.SkillId == skillId ? card : nullptr;
    }

    void OnReceiveCombatStatusChanged(bool isInCombat) { _panel.NotifyCombatStatusChanged.Raise(isInCombat); }

    void OnReceivePlayerAnimaStatusUpdate(const AnimaCounts& animas) {
        // The available animas belong to the deck, so without one there is nothing to pair the
        // counts with.
        if (_activeDeckNode) _panel.NotifyPlayerAnimaUpdated.Raise(animas, Deck().AvailableAnimas);
    }

    void OnReceivePlayerActiveWeaponDeckDataSyncNotify(const ActiveWeaponDeckInfo& info) {
        // The node must have arrived through AddNode by the time the next line runs, or
        // SetActiveDeckInfo logs an error and drops the info. Unlike a reload, a sync is applied
        // even in combat.
        if (!_activeDeckNode) _factory.BuildActiveDeck();
        SetActiveDeckInfo(info);
    }

    // The cards don't change under the player's finger in a fight.
    void OnReceiveActiveDeckReloadNotify(const ActiveWeaponDeckInfo& info) {
        // A waiting reload is replaced even when the fight is over. Say A waits, combat ends, and
        // B arrives before the weapon is withdrawn: B takes A's place. If B were applied directly,
        // the withdrawal would later put the older A over it.
        if (IsInCombat() || _pendingActiveDeckInfo) {
            _pendingActiveDeckInfo = info;
        } else {
            SetActiveDeckInfo(info);
        }
    }

    void OnWeaponGrown(const WeaponInfo& weapon) {
        // Growth before the first deck needs no update here, as there is no card to change.
        if (!_activeDeckNode) return;
        Deck().UpdateLevel(weapon);
        _panel.NotifyCardLevelChanged.Raise();
    }

    void ApplyPendingDeck() {
        // The exchange empties the slot before the deck is set, so several triggers in a row apply
        // one reload only once.
        if (const auto info = std::exchange(_pendingActiveDeckInfo, {})) SetActiveDeckInfo(*info);
    }

    void SetActiveDeckInfo(const ActiveWeaponDeckInfo& info) {
        if (!_activeDeckNode)
            return Log::Error("Can't set activeDeckInfo because activeDeckNode not exists yet");
        // The mark points to a card of the former deal. It is cleared before the new one is set,
        // so that an action still running can't put that old card into the new stock.
        _usingWeapon = nullptr;
        const auto* const jobs = nodesDB.TryQueryNode<JobNode>(PlayerId());
        if (!jobs) return Log::Warning(Format("Do not found jobNode from Id<{0}>", PlayerId()));

        const auto job = jobs->Jobs->CurrentJob();
        IActiveWeaponDeckComponent& deck = Deck();
        // The deck must be filled before anything is raised below, since the listeners read it.
        // The speciality classes go in with it because cards of those classes are played without
        // MP.
        deck.SetDeckInfo(info, jobs->Jobs->CurrentMasterJobId,
                         job ? job->SpecialityWeaponClasses : WeaponClasses());
        // The hand is built first and the MP follows, so that the new cards can be shown against
        // it. The sequencer comes last; the anima gauge then reads the new deck's available
        // animas.
        _panel.NotifyBuildFirstHand.Raise(deck.MainWeapon, deck.Hand, deck.LeadDeckSlotCount,
                                          deck.MasterJobId);
        if (_playerStatusMpNode) _panel.NotifyMpStatusChanged.Raise(_playerStatusMpNode->Mp->Mp);
        _sequencer.Next(this, PlayerDeckReloadInfo{}, ActiveWeaponPanelCondition::DeckReload);
    }

    void OnReceiveWeaponSkillCostCorrectionUpdateNotify(
        const std::vector<Types::GmclWeaponSkillCostCorrectionInfo>& corrections) {
        // Corrections can come before the first deck. Then a deck is built just to hold them, and
        // the panel has no cards to repaint. The flag must be read before building, which is
        // expected to bring the node that Deck() uses.
        const bool hasCards = bool(_activeDeckNode);
        if (!hasCards) _factory.BuildActiveDeck();
        Deck().UpdateWeaponSkillCostCorrectionInfo(corrections);
        if (hasCards) _panel.NotifySkillCostChanged.Raise();
    }

    void OnReceivePlayerSkillRecastNotify(int64_t skillId, int64_t recastEndTime) {
        const Card card = _field.TryGetActivatableWeaponBySkillId(skillId);
        if (!card) return;
        // From now on a tap is refused while the server time is below this value: with 9000
        // stored, 8999 is too early and 9000 is allowed.
        card->TryGetSkill(skillId)->ReusableTime = recastEndTime;
        // A fatal skill cools down on its card, and another skill of the main weapon on the action
        // gauge. Other skills of the hand's cards get their time stored but show nothing.
        if (card->FatalSkill.SkillId == skillId) {
            _panel.NotifyStartRecastWeaponCard.Raise(card);
        } else if (card == Deck().MainWeapon) {
            Foundation::EventBus::Post(
                Tovanel::Events::ActionGaugeStartEvent{App::ServerNow(), recastEndTime});
        }
    }

    // A panel asks this when it opens, so it also hears what it has missed until then.
    void OnReceiveHandInfoRequest(FirstHandResponse success, LogicFailedResponse failed) {
        // These go out before the answer, and also when the answer is a failure, so a panel opened
        // before the deck exists still learns its state.
        _panel.NotifyPanelUsableStateChanged.Raise(!_isInTown);
        _panel.NotifyCombatStatusChanged.Raise(IsInCombat());
        if (_playerStatusMpNode) _panel.NotifyMpStatusChanged.Raise(_playerStatusMpNode->Mp->Mp);
        if (_playerStatusAnimaNode) OnReceivePlayerAnimaStatusUpdate(_playerStatusAnimaNode->Anima->Animas);

        // A deck node can exist without cards, when it was built for cost corrections, so the main
        // weapon is tested as well.
        if (!_activeDeckNode || !Deck().MainWeapon) return failed();
        success(Deck().MainWeapon, Deck().Hand, Deck().LeadDeckSlotCount, Deck().MasterJobId);
    }

    // After the last blow the screen tells that the quest has ended, and no card needs a reason to rest.
    bool RefuseUnlessOver(PanelRefusal why) const { return !_field.IsInvincible() && Refuse(why); }

    // True means only that the command has been reserved. The card is shown as selected later,
    // when the command comes back through Step with ReserveUseWeaponSkill.
    bool OnReceiveSelectCardRequest(const Card& weapon) {
        using enum PanelRefusal;
        if (!_activeDeckNode) {
            Log::Error("activedeck is null");
            return false;
        }
        if (_isInTown) return Refuse(InTown, "InTown");
        // A second tap on the card in use is turned down without a notification, since the player
        // has done nothing that needs a reason.
        if (weapon == _usingWeapon) {
            Log::Warning("Using card");
            return false;
        }
        // An unknown MP is passed as -1, which is below even a cost of 0, so only cards of the
        // job's speciality pass the MP check. Missing animas count as none held.
        const CardMeans means{
            .Mp = _playerStatusMpNode ? _playerStatusMpNode->Mp->Mp : -1,
            .Animas = _playerStatusAnimaNode ? _playerStatusAnimaNode->Anima->Animas : AnimaCounts(),
            .IsInCombat = IsInCombat()};
        if (const auto why = means.WhyNotPlayed(*weapon, App::ServerNow())) return RefuseUnlessOver(*why);
        const auto* const commands = nodesDB.TryGetSingletonNode<PlayerCommandNode>();
        // A missing command node is told to the player as being knocked out, since in both cases
        // no command can be taken.
        if (IsDead() || !commands) return RefuseUnlessOver(KnockedOut);
        // Within a fight no enemy has to be found. Outside one, either a target or a near enemy is
        // enough.
        if (!IsInCombat() && !_field.TargetingUnitId() && !_field.TryGetNearestEnemyUnitId())
            return RefuseUnlessOver(NoEnemy);

        commands->Command->SetReserveCommand(std::make_shared<PlayerUseWeaponSkillCommand>(
            std::nullopt, weapon->MasterWeaponId, weapon->FatalSkill.SkillId));
        return true;
    }

    // The main card stays; one of the hand goes under the stock.
    void UseWeaponCard() {
        if (!_activeDeckNode || !_usingWeapon) return;
        // The mark is taken away before the card is moved, so a second finished action can't put
        // the same card into the stock twice.
        Card used = std::exchange(_usingWeapon, nullptr);
        // The count of erased cards tells whether it was in the hand. With hand A, B, C and stock
        // D, using B leaves A, C and D, B.
        if (std::erase(Deck().Hand, used)) {
            Deck().Stock.push_back(used);
        } else if (used != Deck().MainWeapon) {
            // The card is neither in the hand nor the main weapon, for instance because the hand
            // was trashed during its action. The panel then gets null with the unchanged stock.
            used = nullptr;
        }
        _panel.NotifyUseCard.Raise(used, nullptr, Deck().Stock);
    }

    void OnReceivePlayerDrawWeaponCardRequest(int32_t slotIndex, PlayerDrawWeaponCardSuccessResponse success,
                                              LogicFailedResponse failed) {
        // Every way out of a draw has to answer the panel, so the early ones call the failure
        // themselves.
        if (!_activeDeckNode) return failed();
        if (IsDead()) {
            RefuseUnlessOver(PanelRefusal::KnockedOut);
            return failed();
        }
        // The server names the card, and it is looked for in the stock as it is when the answer
        // comes, not when the request was sent. If the deck has changed and the card is not there,
        // the draw fails.
        const DrawWeaponCardSuccessResponse granted = [=, this](int32_t masterWeaponId,
                                                                int64_t skillInstanceId) {
            const Card drawn = DrawFromStock(masterWeaponId, skillInstanceId);
            if (!drawn) return failed();
            // The MP gauge steps on this and shows the MP held back until the draw.
            _sequencer.Next(this, PlayerDrawWeaponInfo{masterWeaponId},
                            ActiveWeaponPanelCondition::DrawWeaponCard);
            success(drawn, Deck().Stock);
        };
        const DrawWeaponFailedResponse refused = [=, this](Types::DrawWeaponSkillRequestResult result) {
            // Only a lack of MP is explained to the player. Other results just fail the request.
            if (result == Types::DrawWeaponSkillRequestResult::NotEnoughCost)
                RefuseUnlessOver(PanelRefusal::NotEnoughMp);
            failed();
        };
        const AwaitedAnswer answer(*this, bool(_server.RequestDrawWeaponCard), failed, LinkPatience);
        _server.RequestDrawWeaponCard(slotIndex, answer.Once(granted), answer.Once(refused));
    }

    // The hand is in the order of arrival; the panel knows the slots.
    Card DrawFromStock(int32_t masterWeaponId, int64_t skillInstanceId) {
        if (!_activeDeckNode) return nullptr;
        // Weapon and fatal skill must both match. Among equal cards the one nearest the front of
        // the stock is taken.
        const auto found = std::ranges::find_if(Deck().Stock, [&](const Card& card) {
            return card->MasterWeaponId == masterWeaponId && card->FatalSkill.SkillId == skillInstanceId;
        });
        if (found == Deck().Stock.end()) return nullptr;
        // The card is copied to the hand before it leaves the stock, because the erase invalidates
        // the iterator.
        Deck().Hand.push_back(*found);
        Deck().Stock.erase(found);
        return Deck().Hand.back();
    }

    void OnReceivePlayerTrashWeaponCardHandRequest(TrashWeaponCardHandSuccessResponse success,
                                                   LogicFailedResponse failed) {
        // The whole hand goes behind the stock in its own order: hand A, B and stock C become
        // stock C, A, B. The main weapon is not touched, and empty entries are dropped.
        const TrashWeaponCardHandSuccessResponse trashed = [=, this](int64_t cooldown) {
            if (_activeDeckNode)
                for (const Card& card : std::exchange(Deck().Hand, {}))
                    if (card) Deck().Stock.push_back(card);
            success(cooldown);
        };
        const AwaitedAnswer answer(*this, bool(_server.RequestTrashWeaponCardHand), failed, LinkPatience);
        _server.RequestTrashWeaponCardHand(answer.Once(trashed), answer.Once(failed));
    }

    const PlayerQueries _field{nodesDB};
    ActiveWeaponDeckMediator& _server = Get<ActiveWeaponDeckMediator>();
    ActiveWeaponPanelMediator& _panel = Get<ActiveWeaponPanelMediator>();
    PlayerActiveWeaponPanelSequencer& _sequencer = Get<PlayerActiveWeaponPanelSequencer>();
    WeaponDeckFactory& _factory = Get<WeaponDeckFactory>();

    // These references are empty until their nodes arrive, so they are tested before use. Deck()
    // makes no test and needs one from its caller.
    Ref<ActiveWeaponDeckNode> _activeDeckNode;
    Ref<BattleStatusAnimaNode> _playerStatusAnimaNode;
    Ref<BattleStatusCombatNode> _playerStatusCombatNode;
    Ref<BattleStatusMpNode> _playerStatusMpNode;
    // Holds the latest reload only; empty means that none is waiting.
    std::optional<ActiveWeaponDeckInfo> _pendingActiveDeckInfo;
    Card _usingWeapon;  // from the server's yes to the end of its action
    // Until the first teleport is reported the panel counts as usable.
    bool _isInTown = false;
};

ENGINE(ActiveWeaponPanelEngine);

}

}
