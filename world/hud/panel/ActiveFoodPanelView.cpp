/*
 * Builds a card for each food the mediator reports, up to the number of slots, and keeps the cards
 * current through its notifications. Touches go the other way: a tap asks the mediator to select a
 * food, and the marker moves when the notification comes back. Cards are found again by their
 * master id. The panel also remembers combat, usability and low health, because cards are rebuilt
 * and need these anew.
 */
#include "world/hud/panel/ActiveFoodPanelView.h"

#include "platform/scene/Template.h"
#include "ui/framework/UISound.h"

namespace World {

COMPONENT(ActiveFoodPanelView);

namespace {

using Tovanel::UI::PlayUISound;

}

void ActiveFoodPanelView::OnCreated() {
    _press->Follow({.Select = Bind<&ActiveFoodPanelView::SelectCard>(this),
                    .Explain = Bind<&ActiveFoodPanelView::ExplainCard>(this)});
}

void ActiveFoodPanelView::OnEnd() {
    // A Join still waiting must not go on to add handlers after the panel has unregistered.
    _joining.Stop();
    Unregister(_panel);
}

// Who is nearly knocked out sees that he has something to eat.
void ActiveFoodPanelView::OnUpdate() {
    const auto helps = [](const Ref<CardView>& card) {
        return card->IsUsable() && card->Food()->Food->HealAmount > 0;
    };
    // Checked each frame, because a food can become usable by the mere passing of time, without a
    // notification.
    _mealSign->SetActive(_isHealthLow && std::ranges::any_of(_foodCardViews, helps));
}

Routine<> ActiveFoodPanelView::Join() {
    using M = ActiveFoodPanelMediator;
    co_await _panel.Registered();
    const auto rebuild = Bind<&ActiveFoodPanelView::OnReceivePlayerActiveFoodDeckUpdateNotify>(this);
    _panel.Hear(&M::NotifyPlayerActiveFoodDeckUpdate, rebuild);
    _panel.Hear(&M::NotifyCombatStatusChanged,
                Bind<&ActiveFoodPanelView::OnReceiveCombatStatusChangedNotify>(this));
    _panel.Hear(&M::NotifyPanelUsableStateChanged,
                Bind<&ActiveFoodPanelView::OnReceivePanelUsableStateChangedNotify>(this));
    _panel.Hear(&M::NotifyHealthChanged, [this](bool isLow) { _isHealthLow = isLow; });
    _panel.Hear(&M::NotifySelectFoodCard, Bind<&ActiveFoodPanelView::OnReceiveSelectFoodCardNotify>(this));
    _panel.Hear(&M::NotifyDeselectFoodCard,
                Bind<&ActiveFoodPanelView::OnReceiveDeselectFoodCardNotify>(this));
    _panel.Hear(&M::NotifyUseFoodCard, Bind<&ActiveFoodPanelView::OnReceiveUseFoodCardNotify>(this));
    _panel.Hear(&M::NotifyObtainFood, Bind<&ActiveFoodPanelView::OnReceiveObtainFoodNotify>(this));
    _panel.Hear(&M::NotifyStartRecastFoodCard,
                Bind<&ActiveFoodPanelView::OnReceiveStartRecastFoodCardNotify>(this));
    // Asked for after the handlers are in place, so that no change slips through in between. The
    // answer and later updates go through the same rebuild.
    _panel->RequestPlayerActiveFoodDeck(rebuild, {});
}

void ActiveFoodPanelView::OnReceivePlayerActiveFoodDeckUpdateNotify(const FoodCardList& foods) {
    // Press and marker are released before the cards go: the marker hangs below the selected card
    // and would be destroyed with it.
    _press->End();
    _selector->Hide(Object());
    for (const Ref<CardView>& card : std::exchange(_foodCardViews, {})) Destroy(&card->Object());
    // Five foods on four slots show the first four. A null food leaves its slot empty, so the food
    // at index 2 sits in slot 2 even when index 1 has none.
    for (size_t slot = 0; slot < std::min(foods.size(), _cardSlots.size()); ++slot) {
        if (!foods[slot]) continue;
        _foodCardViews.emplace_back(Instantiate(_cardPrefab, _cardSlots[slot].Get(), Place::Origin));
        _foodCardViews.back()->SetupCard(foods[slot]);
    }
    // Fresh cards start as unusable and out of combat, so they have to be told the present
    // situation.
    UpdateCards();
}

void ActiveFoodPanelView::OnReceiveCombatStatusChangedNotify(bool isInCombat) {
    _isInCombat = isInCombat;
    UpdateCards();
}

void ActiveFoodPanelView::OnReceivePanelUsableStateChangedNotify(bool isUsable) {
    _isPanelUsable = isUsable;
    UpdateCards();
}

void ActiveFoodPanelView::OnReceiveSelectFoodCardNotify(const Food& food) {
    CardView* const card = CardOf(food);
    if (!card) return;
    _selector->SelectCard(*card, card->SelectorIconDocker());
    PlayUISound("SkillSelect");
}

void ActiveFoodPanelView::OnReceiveDeselectFoodCardNotify(const Food& food) {
    const CardView* const card = CardOf(food);
    // If the marker has already moved on to another food, a late deselect must not hide it.
    if (!card || _selector->SelectingCard() != card) return;
    _selector->Hide(Object());
    PlayUISound("SkillDeselect");
}

// The marker and the press are let go if they are on this card; those on another card stay. The
// card is then set up again with the food as reported, which refreshes its counts and its
// cooldown.
void ActiveFoodPanelView::OnReceiveUseFoodCardNotify(const Food& food) {
    CardView* const card = CardOf(food);
    if (!card) return;
    if (_selector->SelectingCard() == card) _selector->Hide(Object());
    if (_press->Touched() == &card->Object()) _press->End();
    card->SetupCard(food);
}

void ActiveFoodPanelView::OnReceiveObtainFoodNotify(const Food& food) {
    // A food without a card is passed over here; cards are created by the deck update alone.
    if (CardView* const card = CardOf(food)) card->SetupCard(food);
}

void ActiveFoodPanelView::OnReceiveStartRecastFoodCardNotify(const Food& food) {
    if (CardView* const card = CardOf(food)) card->StartCooldownAnimation();
}

bool ActiveFoodPanelView::SelectCard(SceneObject& object) {
    const CardView& card = Need(object.Get<CardView>());
    // Tapping the selected card again succeeds without a request. Otherwise the mediator decides,
    // and a missing answer counts as no.
    return _selector->SelectingCard() == &card || _panel->RequestSelectFoodCard(card.Food()).value_or(false);
}

void ActiveFoodPanelView::ExplainCard(SceneObject& object) {
    const Data::SkillTable::Skill& skill = *Need(object.Get<CardView>()).Food()->Skill;
    _skillInformationView->SetSkill(skill.Name, skill.NameKana, skill.Description, 0);
}

ActivatableFoodCardView* ActiveFoodPanelView::CardOf(const Food& food) const {
    for (const Ref<CardView>& card : _foodCardViews)
        if (card->Food()->MasterFoodId == food->MasterFoodId) return card.Get();
    return nullptr;
}

void ActiveFoodPanelView::UpdateCards() {
    for (const Ref<CardView>& card : _foodCardViews) card->SetSituation(_isPanelUsable, _isInCombat);
}

}
