/*
 * Runs the hand of weapon cards: it turns mediator notifications into card animations and touches
 * into requests. A touch doesn't mark a card itself; it asks the mediator, and the select, charge,
 * perform and use notifications then move the card between reserved, activating and gone. Cards
 * come from a pool through TakeCard and go back through StoreCard, which also clears any mark on
 * them. The shared _hand state is pushed to the cards whenever combat, usability, MP or anima
 * changes. Draw and trash share one request flag, so one of them runs at a time.
 */
#include "world/hud/panel/ActiveWeaponPanelView.h"

#include <algorithm>

#include "app/session/AccountAgent.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/scene/Template.h"
#include "ui/framework/UISound.h"
#include "world/player/panel/PanelRefusal.h"

namespace World {

COMPONENT(ActiveWeaponPanelView);

namespace {

using Self = ActiveWeaponPanelView;
using Tovanel::UI::PlayUISound;

// The draw buttons compare MP with this: at 2 they are disabled and a click asks for a refusal, at
// 3 they work.
constexpr int32_t MpToDraw = 3;

// With those that its levels will bring.
int32_t LeadSlotsOfJob(int32_t masterJobId) {
    const auto& master = Data::Master();
    const auto* const job = master.JobTable->Find(masterJobId);
    const auto* const rewards = master.JobLevelUpRewardTable->Find(masterJobId);
    return (job ? job->InitialLeadWeaponSlotCount : 0) + (rewards ? rewards->LeadDeckSlotRewardCount : 0);
}

}

void Self::OnCreated() {
    // Makes a handler that reports one fixed reason. WhileAlive guards the captured this, as the
    // buttons hold on to the handler.
    const auto refuse = [this](PanelRefusal why) {
        return WhileAlive(*this, [this, why] { _panel->RequestRefusal(why); });
    };
    for (size_t slot = 0; slot < MaxHandInstance; ++slot) {
        Wire(_drawButtons[slot], WhileAlive(*this, [this, slot] { OnClickDrawButton(slot); }));
        Wire(_lockMarks[slot], refuse(PanelRefusal::SlotLocked));
        // A draw button that is shown is disabled for lack of MP alone (see UpdateDrawButtons), so
        // this one reason fits every such click.
        _drawButtons[slot]->OnDisableButtonClick += refuse(PanelRefusal::NotEnoughMp);
    }
    Wire(_trashButton->Button(), Bind<&Self::OnClickTrashWeaponCardHandButton>(this));
    _trashButton->Button()->OnDisableButtonClick += refuse(PanelRefusal::NotNow);
    _press->Follow({.Ignores = Bind<&Self::IsActivating>(this),
                    .Select = Bind<&Self::SelectCard>(this),
                    .Explain = Bind<&Self::ExplainCard>(this),
                    .OnChanged = Bind<&Self::UpdateTrashButton>(this)});
}

void Self::OnStart() {
    _trashButton->Object().SetActive(App::AccountAgent::Get().IsTutorialCompleted());
    // No hand is known yet: _maxHandCount is 0, so UpdateDrawButtons hides all draw buttons until
    // the first hand is built.
    UpdateTrashButton();
    UpdateDrawButtons();
    _joining.Start(*this, Join());
}

void Self::OnEnd() {
    // The routine stops first, so that a Join still waiting can't add listeners after the panel
    // has been unregistered.
    _joining.Stop();
    Unregister(_panel);
}

Routine<> Self::Join() {
    using M = ActiveWeaponPanelMediator;
    co_await _panel.Registered();
    _panel.Hear(&M::NotifyBuildFirstHand, Bind<&Self::OnReceiveBuildFirstHandNotify>(this));
    _panel.Hear(&M::NotifyCombatStatusChanged, Bind<&Self::OnReceiveCombatStatusChangedNotify>(this));
    _panel.Hear(&M::NotifyPanelUsableStateChanged, Bind<&Self::OnReceivePanelUsableStateChangedNotify>(this));
    _panel.Hear(&M::NotifyMpStatusChanged, Bind<&Self::OnReceiveMpStatusChangedNotify>(this));
    _panel.Hear(&M::NotifyPlayerAnimaUpdated, Bind<&Self::OnReceivePlayerAnimaUpdatedNotify>(this));
    _panel.Hear(&M::NotifySkillCostChanged, Bind<&Self::OnReceiveSkillCostChangedNotify>(this));
    _panel.Hear(&M::NotifyCardLevelChanged, [this] {
        for (CardView* const card : Cards()) card->UpdateLevel();
    });
    _panel.Hear(&M::NotifySelectCard, Bind<&Self::OnReceiveSelectWeaponCardNotify>(this));
    _panel.Hear(&M::NotifyDeselectCard, Bind<&Self::OnReceiveDeselectWeaponCardNotify>(this));
    _panel.Hear(&M::NotifyStartChargeCardSkill, Bind<&Self::OnReceiveStartChargeCardSkillNotify>(this));
    _panel.Hear(&M::NotifyInterruptChargeCardSkill,
                Bind<&Self::OnReceiveInterruptChargeCardSkillNotify>(this));
    _panel.Hear(&M::NotifyStartPerformCardSkill, Bind<&Self::OnReceiveStartPerformCardSkillNotify>(this));
    _panel.Hear(&M::NotifyStartRecastWeaponCard, Bind<&Self::OnReceiveStartRecastWeaponCardNotify>(this));
    _panel.Hear(&M::NotifyUseCard, Bind<&Self::OnReceiveUseCardNotify>(this));
    // Asked for after the listeners are in place, so no change is missed in between. The answer
    // takes the same path as a newly dealt hand.
    _panel->RequestHandInfo(Bind<&Self::OnReceiveBuildFirstHandNotify>(this), {});
}

void Self::OnReceiveBuildFirstHandNotify(const Weapon& mainWeapon, const WeaponCardList& leadHand,
                                         int32_t maxHandCount, int32_t masterJobId) {
    // The touched card is about to go back to the pool, so the press has to end before that.
    _press->End();
    // Clamped to 0..4 because it is compared with slot indices: 6 becomes 4, and -1 becomes 0
    // instead of a huge size_t. UpdateLeadSlots reads it next.
    _maxHandCount = size_t(std::clamp(maxHandCount, 0, int32_t(MaxHandInstance)));
    UpdateLeadSlots(masterJobId);

    // The whole old hand goes to the pool before any card is taken, so the new hand reuses those
    // views. This also drops the reserved and activating marks.
    StoreCard(_mainWeaponCard);
    for (Ref<CardView>& card : _subWeaponCards) StoreCard(card);

    _mainWeaponCard = TakeCard(mainWeapon, *_mainCardSlot);
    for (size_t slot = 0; slot < std::min(leadHand.size(), MaxHandInstance); ++slot) {
        // An empty entry leaves its slot empty; the index in leadHand is the slot index, so the
        // later cards don't move up.
        if (!leadHand[slot]) continue;
        CardView& card = TakeCard(leadHand[slot], *_subCardSlotRoots[slot]);
        // TakeCard has already attached the card to its own slot. Only its position is moved to
        // the stock, so it starts from there while belonging to the slot.
        card.Object().SetWorldPosition(_stockSlot->WorldPosition());
        card.RefreshAnimation();
        _subWeaponCards[slot] = card;
    }
    for (CardView* const card : Cards()) card->StartCooldownAnimation();

    UpdateDrawButtons();
    _trashButton->ResetCooldown();
    UpdateTrashButton();
}

void Self::OnReceiveCombatStatusChangedNotify(bool isInCombat) {
    _hand.IsInCombat = isInCombat;
    // Combat and usability changes are applied forced and without animation, whereas MP, anima and
    // cost changes are animated and not forced.
    UpdateCards(false, true);
    UpdateTrashButton();
}

void Self::OnReceivePanelUsableStateChangedNotify(bool isUsable) {
    _hand.IsPanelUsable = isUsable;
    UpdateCards(false, true);
}

void Self::OnReceiveMpStatusChangedNotify(int32_t mp) {
    _hand.Mp = mp;
    UpdateCards(true, false);
    UpdateDrawButtons();
}

void Self::OnReceivePlayerAnimaUpdatedNotify(const AnimaCounts& animas, const AnimaAvailability&) {
    _hand.Animas = animas;
    UpdateCards(true, false);
}

void Self::OnReceiveSkillCostChangedNotify() {
    // The cards take their new cost first, because the usable state refreshed below may depend on
    // it.
    for (CardView* const card : Cards()) card->UpdateCost();
    UpdateCards(true, false);
}

void Self::OnReceiveSelectWeaponCardNotify(const Weapon& weapon) {
    CardView* const card = CardOf(weapon);
    if (!card) return;
    SetReservingCard(card);
    PlayUISound("SkillSelect");
}

void Self::OnReceiveDeselectWeaponCardNotify(const Weapon& weapon) {
    // News about a card that isn't the reserved one is ignored, so a late deselect can't drop a
    // newer reservation.
    if (!_reservingCard || _reservingCard != CardOf(weapon)) return;
    SetReservingCard(nullptr);
    PlayUISound("SkillDeselect");
}

void Self::OnReceiveStartChargeCardSkillNotify(const Weapon& weapon) {
    CardView* const card = CardOf(weapon);
    // While a card is activating, another charge is ignored. Performing has no such check and
    // takes over from the current card.
    if (!card || _activatingCard) return;
    if (!card->IsPerforming()) card->StartCharge(*_effectSlot);
    SetActivatingCard(card);
}

void Self::OnReceiveInterruptChargeCardSkillNotify() {
    if (!_activatingCard) return;
    _activatingCard->ChargeInterrupt();
    _activatingCard->StartCooldownAnimation();
    // Clears the mark last, since the two calls above still go through _activatingCard; this also
    // returns the card to its slot.
    SetActivatingCard(nullptr);
}

void Self::OnReceiveStartPerformCardSkillNotify(const Weapon& weapon) {
    CardView* const card = CardOf(weapon);
    if (!card) return;
    card->StartPerform(*_effectSlot);
    SetActivatingCard(card);
}

void Self::OnReceiveStartRecastWeaponCardNotify(const Weapon& weapon) {
    // The activating card is left out, as it isn't resting in its slot. Its cooldown starts on an
    // interrupt, or for the main card once it has disappeared.
    if (CardView* const card = CardOf(weapon); card && _activatingCard != card)
        card->StartCooldownAnimation();
}

void Self::OnReceiveUseCardNotify(const Weapon& oldCard, const Weapon&, const WeaponCardList&) {
    CardView* const card = CardOf(oldCard);
    if (!card) return;
    // An action that is cut short ends without having been seen to start.
    if (_reservingCard == card) SetActivatingCard(card);
    card->EndPerformAndDisappear();
    card->OnDisappeared = WhileAlive(*this, [this, card] { OnCardDisappeared(*card); });
    // The card is no longer activating but still fills its slot while it fades, so the draw button
    // there stays hidden until OnCardDisappeared.
    SetActivatingCard(nullptr);
    if (_press->Touched() == &card->Object()) _press->End();
}

void Self::OnCardDisappeared(CardView& card) {
    // The main card isn't used up: it is put back at the origin of its slot and cools down. A
    // drawn card goes to the pool instead, which empties its slot and lets the draw button appear.
    if (_mainWeaponCard == &card) {
        card.ResetAnimation();
        card.Object().SetLocalPosition({});
        card.PopAnimation();
        return card.StartCooldownAnimation();
    }
    for (Ref<CardView>& held : _subWeaponCards)
        if (held == &card) StoreCard(held);
    UpdateDrawButtons();
}

bool Self::SelectCard(SceneObject& object) {
    const CardView& card = Need(object.Get<CardView>());
    // True means that the mediator accepted the request; no answer counts as a refusal. The card
    // is marked later, by the select notification.
    return _reservingCard != &card && _panel->RequestSelectWeaponCard(card.Weapon()).value_or(false);
}

void Self::ExplainCard(SceneObject& object) {
    const ActivatableWeapon::Skill& skill = Need(object.Get<CardView>()).Weapon()->FatalSkill;
    _skillInformationView->SetSkill(skill.SkillName, skill.SkillNameKana, skill.SkillDescription,
                                    skill.Level);
}

void Self::OnClickDrawButton(size_t slot) {
    // The flag is shared with the trash button and cleared by either outcome of the request.
    // Without it a second click could ask again before the first answer.
    if (_onRequesting || !_panel) return;
    _onRequesting = true;
    const auto drawn = [this, slot](const Weapon& weapon, const WeaponCardList&) {
        OnCardDrawn(slot, weapon);
    };
    _panel->RequestPlayerDrawWeaponCard(int32_t(slot), WhileAlive(*this, drawn),
                                        Bind<&Self::EndRequest>(this));
}

void Self::OnCardDrawn(size_t slot, const Weapon& weapon) {
    EndRequest();
    // A new hand may have been dealt meanwhile.
    if (_subWeaponCards[slot]) return;
    CardView& card = TakeCard(weapon, *_subCardSlotRoots[slot]);
    card.DrawAnimation(*_effectSlot);
    card.StartCooldownAnimation();
    _subWeaponCards[slot] = card;
    PlayUISound("DrawCard");
    UpdateDrawButtons();
}

void Self::OnClickTrashWeaponCardHandButton() {
    if (_onRequesting || !_panel || !_trashButton->CurrentInteractable()) return;
    if (_trashButton->IsCooldown()) {
        _panel->RequestRefusal(PanelRefusal::NotNow);
        return;
    }
    _onRequesting = true;
    _panel->RequestPlayerTrashWeaponCardHand(Bind<&Self::OnHandTrashed>(this), Bind<&Self::EndRequest>(this));
}

void Self::OnHandTrashed(int64_t cooldown) {
    EndRequest();
    // Only the drawn cards go; the main card stays. Marks on the stored cards are cleared here, so
    // the buttons are updated afterwards.
    for (Ref<CardView>& card : _subWeaponCards) StoreCard(card);
    UpdateDrawButtons();
    UpdateTrashButton();
    _trashButton->StartCooldownAnimation(cooldown);
}

// Lists the cards in hand, the main card first and then by slot, leaving out empty slots. The
// pointers are borrowed and last as long as the cards do.
std::vector<ActivatableWeaponCardView*> Self::Cards() const {
    std::vector<CardView*> cards;
    if (_mainWeaponCard) cards.push_back(_mainWeaponCard.Get());
    for (const Ref<CardView>& card : _subWeaponCards)
        if (card) cards.push_back(card.Get());
    return cards;
}

ActivatableWeaponCardView* Self::CardOf(const Weapon& weapon) const {
    if (!weapon) return nullptr;
    // Cards are matched by weapon id and fatal skill id, not by pointer, so a notification may
    // carry another object for the same weapon. If two cards match, the main card wins, then the
    // lowest slot.
    for (CardView* const card : Cards())
        if (card->Weapon()->MasterWeaponId == weapon->MasterWeaponId &&
            card->Weapon()->FatalSkill.SkillId == weapon->FatalSkill.SkillId)
            return card;
    return nullptr;
}

SceneObject& Self::SlotOf(const CardView& card) const {
    for (size_t slot = 0; slot < MaxHandInstance; ++slot)
        if (_subWeaponCards[slot] == &card) return *_subCardSlotRoots[slot];
    // Any card outside the drawn slots is taken for the main card, so ask while the card is still
    // held in its slot.
    return *_mainCardSlot;
}

// Takes the last pooled card, or makes one if the pool is empty, and sets it up with the current
// hand state. It has left the pool, so the caller must keep it in a slot.
ActivatableWeaponCardView& Self::TakeCard(const Weapon& weapon, SceneObject& slot) {
    if (_cardPools.empty()) _cardPools.emplace_back(Instantiate(_cardPrefab, &slot, Place::Origin));
    CardView& card = *_cardPools.back();
    _cardPools.pop_back();
    card.Object().AttachAt(slot);
    card.Object().SetActive(true);
    card.SetupCard(weapon, _hand);
    return card;
}

void Self::StoreCard(Ref<CardView>& held) {
    // Empties the caller's slot at once, while this local reference keeps hold of the card. An
    // empty slot is fine and does nothing.
    const Ref<CardView> card = std::exchange(held, nullptr);
    if (!card) return;
    // The marks are cleared directly, because the setters would animate the card and move it back
    // to a slot it is leaving.
    if (_reservingCard == card) _reservingCard = nullptr;
    if (_activatingCard == card) _activatingCard = nullptr;
    // A card pooled in mid-fade must not report later, when it may already serve as another
    // weapon.
    card->OnDisappeared = nullptr;
    card->ResetAnimation();
    card->Object().SetActive(false);
    card->Object().AttachAt(*_stockSlot);
    _cardPools.push_back(card);
}

void Self::SetReservingCard(CardView* card) {
    // An activating card keeps its pose and its charge even if the reservation moves on to another
    // card.
    if (_reservingCard && _reservingCard != _activatingCard) {
        _reservingCard->PutDownAnimation();
        _reservingCard->ChargeCancel();
    }
    _reservingCard = card;
    if (card) {
        card->PickUpAnimation();
        card->StartCharge(*_effectSlot);
    }
    UpdateTrashButton();
}

// It lies over its neighbours meanwhile.
void Self::SetActivatingCard(CardView* card) {
    if (_activatingCard && _activatingCard != card) {
        _activatingCard->Object().SetParent(&SlotOf(*_activatingCard), Keep::World);
        _activatingCard->PutDownAnimation();
    }
    _activatingCard = card;
    if (card) {
        card->Object().SetParent(_usingSlot.Get(), Keep::World);
        card->PickUpAnimation();
        if (_reservingCard == card) _reservingCard = nullptr;
    }
    UpdateTrashButton();
}

void Self::UpdateCards(bool doAnimation, bool force) {
    for (CardView* const card : Cards()) {
        // The hand state goes in first, so that the refresh below works with the newest values.
        card->SetHand(_hand);
        card->UpdateUsableState(doAnimation, force);
    }
}

void Self::UpdateLeadSlots(int32_t masterJobId) {
    // Two limits meet here: the job decides which slots are shown, the present hand size which are
    // locked. With 3 job slots and a hand of 2, slots 0 to 2 are active and the marks of slots 2
    // and 3 are on.
    const auto slots = size_t(std::max(LeadSlotsOfJob(masterJobId), 0));
    for (size_t slot = 0; slot < MaxHandInstance; ++slot) {
        _subCardSlots[slot]->SetActive(slot < slots);
        _lockMarks[slot]->Object().SetActive(slot >= _maxHandCount);
    }
}

void Self::UpdateDrawButtons() {
    for (size_t slot = 0; slot < MaxHandInstance; ++slot) {
        // Shown for an unlocked, empty slot. Lack of MP disables the button but doesn't hide it,
        // so a click can still explain the refusal.
        _drawButtons[slot]->Object().SetActive(slot < _maxHandCount && !_subWeaponCards[slot]);
        _drawButtons[slot]->SetInteractable(_hand.Mp >= MpToDraw);
    }
}

void Self::UpdateTrashButton() {
    if (_trashButton)
        _trashButton->SetInteractable(_hand.IsInCombat && !_activatingCard && !_reservingCard &&
                                      !_press->Touched());
}

}
