/*
 * Lets the player fill the three slots of the food deck, by tapping two cards in turn or by
 * dragging one onto another. Cards of the list and of the slots all pass through Listen, so both
 * kinds report to the same handlers. A tap is remembered in _chosen and a drag in _dragged, and
 * each change goes to the working deck in FoodSharedValue, after which ShowSlots brings the cards
 * into line. The deck must be loaded before the page shows anything, and changes are flushed when
 * the page ends.
 */
#include "app/session/ProcessingScreen.h"
#include "features/items/cooking/FoodOperationNavigator.h"
#include "features/items/cooking/FoodSharedValue.h"
#include "features/items/lists/FoodInformationListItem.h"
#include "features/items/lists/FoodLists.h"
#include "features/items/lists/ListPage.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/ItemOrders.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/helpers/Listeners.h"
#include "world/mediators/Asking.h"
#include "world/mediators/food/FoodOperationMediator.h"

namespace Tovanel::UI {

namespace {

using Model = FoodInformationModel;
using CardView = FoodInformationCardView;
using Card = FoodSlots::Card;
using OperationType = FoodOperationNavigator::OperationType;

// The page on which the dishes to carry are chosen, by two taps or by dragging.
class DeckEditState final : public ListPage<Model, FoodInformationListItem>, public IFoodOrderGet {
    using Self = DeckEditState;

  public:
    FoodOrder GetFoodOrder() override { return {.Subject = _described}; }

    bool OnClickBackButton() override {
        // Read before Deselect clears it: with a card chosen, going back only drops the choice,
        // and the page is left the next time.
        const bool mayLeave = !_chosen;
        Deselect();
        return mayLeave;
    }

    void OnCreated() override {
        ListPage::OnCreated();
        if (_slotAnchors.size() != FoodSlots::Count) throw InvalidOperation("The food deck has three slots");
        for (const Ref<OnDropTrigger>& anchor : _slotAnchors) {
            anchor->Events += Bind<&Self::OnDropInSlot>(this);
            auto& card = Need(anchor->Object().GetBelow<DraggableFoodObject>(Inactive::Include));
            Listen(card, CardView::Deck::Equip);
            card.View().Setup(nullptr);
            // Added in the order of the anchors, because CardOf and OnDropInSlot both take the
            // position in their list as the number of the slot.
            _slotCards.emplace_back(card.View());
        }
        _dragCard->DeckType = CardView::Deck::Floating;
        // The floating card lies under the finger and would otherwise catch the pointer meant for
        // the card or slot below it.
        _dragCard->SetRaycastTarget(false);
        _removeArea->Events += Bind<&Self::OnDropRemoveArea>(this);
        Wire(_removeArea->Object().Get<UIButton>(), Bind<&Self::OnClickEquipUnset>(this));
        Wire(_navigator->Banner(), Bind<&Self::Deselect>(this));
        _navigator->Information().OnClickDescriptionAction =
            WhileAlive(*this, [this] { Transition(_toFoodDescription); });
        _navigator->Information().OnClickUnsetAction = Bind<&Self::OnClickEquipUnset>(this);
        Need(Object().Get<FoodSharedValue>()).OnReverted += Bind<&Self::OnDeckReverted>(this);
    }

    void OnStart() override { Start(SetupRoutine(Content().PopChangeViewFlag())); }

    // A card stays chosen while a window tells of it.
    void OnEnd() override {
        if (!GetUIParent().CurrentSubWindow()) Deselect();
        SharedValue().FlushPlayerUpdateActiveFoodDeck();
    }

    FIELDS_AFTER(ListPageBase, _toFoodDescription, _deckSheet, _slotAnchors, _removeArea, _navigator,
                 _dragCard, _dragItemHolder);

  private:
    bool IsOnScreen() const { return Object().IsActiveInHierarchy() && !Object().IsDying(); }
    FoodSharedValue& SharedValue() const { return Need(FindUIBehaviour<FoodSharedValue>()); }
    FoodSlots& Deck() const { return SharedValue().WorkingDeck; }

    ListRules<Model> Rules() const override { return FoodLists::DeckRules(); }

    void Prepare(FoodInformationListItem& item) override {
        item.View().SetScrollRect(&Grid().ScrollRect());
        // Called when a list card is given a dish, so that the frame can move with the chosen one.
        item.View().ActionOnSetup = Bind<&Self::KeepFrameOnItsFood>(this);
        Listen(item.Drag(), CardView::Deck::Stock);
    }

    void Listen(DraggableFoodObject& card, CardView::Deck deckType) {
        card.View().DeckType = deckType;
        // A card that is made while another is chosen starts out fixed, just as SetChosen fixes
        // those already in _cards.
        card.View().SetIsDraggable(!_chosen);
        _cards.emplace_back(card.View());
        card.OnClickedItem += Bind<&Self::OnClickCard>(this);
        card.OnBeginDragItem += Bind<&Self::OnBeginDrag>(this);
        card.OnDragItem += Bind<&Self::OnDrag>(this);
        card.OnDropItem += Bind<&Self::OnDropOnCard>(this);
        card.OnEndDragItem += Bind<&Self::OnEndDrag>(this);
        card.OnPointerEnterItem += Bind<&Self::OnPointerEnter>(this);
        card.OnPointerExitItem += WhileAlive(*this, [this](CardView&) { _navigator->HideHover(); });
    }

    Routine<> SetupRoutine(bool playAnimation) {
        Waiting waiting;
        _kitchen.Register();
        const auto bags = co_await World::Loaded(Ask(_kitchen->RequestFoodOperationInformation), [&] {
            ShowFailure();
            waiting.Hide();
        });
        if (!bags || !IsEnable()) co_return;
        if (!SharedValue().IsLoaded()) co_return ShowFailure();
        const auto& [foods, materials, recipes] = *bags;
        _allModels = FoodLists::OfFoods(foods, recipes);
        // Takes dishes the player no longer has out of the deck. It must follow the filling of
        // _allModels, or every dish would seem to be gone. The loop walks a copy because Remove
        // works on the deck itself.
        for (const int64_t id : FoodSlots(Deck()).Ids)
            if (!FindModel(id)) Deck().Remove(id);
        ShowPage();
        ShowSlots();
        ShowList(playAnimation);
    }

    Model::Ptr FindModel(int64_t foodId) const {
        auto* const model = FirstWith(_allModels, &Model::Id, foodId);
        // The id of an empty slot gives no model, even if one in the list should bear it.
        return !model || foodId == FoodSlots::Empty ? nullptr : *model;
    }

    void ShowSlots() {
        _deckSheet->SetActive(true);
        for (const Model::Ptr& model : _allModels) {
            const bool isEquipped = Deck().SlotOf(model->Id) != FoodSlots::NoSlot;
            // Only a dish whose state has changed is told: replacing one dish by another raises
            // two updates and leaves the rest of the list alone.
            if (std::exchange(model->Equipped, isEquipped) != isEquipped) model->NotifyUpdate.Raise();
        }
        for (size_t slot = 0; slot < _slotCards.size(); ++slot)
            _slotCards[slot]->Setup(FindModel(Deck().Ids[slot]));
    }

    void OnDeckReverted() {
        Deselect();
        // Off screen the slots can wait, since SetupRoutine shows them at the next start.
        if (IsOnScreen()) ShowSlots();
    }

    Card CardOf(const CardView& view) const {
        // Cards are told apart by address, not by dish: a dish with id 40 in the second slot gives
        // {40, 1}, its card in the list {40, NoSlot}. An empty slot gives the empty id with its
        // own number.
        const auto slot = std::ranges::find(_slotCards, &view, &Ref<CardView>::Get);
        return {view.Model() ? view.Model()->Id : FoodSlots::Empty,
                slot == _slotCards.end() ? FoodSlots::NoSlot : int32_t(slot - _slotCards.begin())};
    }

    void Select(CardView& view) {
        _framed = view;
        _navigator->Select(view);
    }

    // The list reuses its cards while it is scrolled or sorted.
    void KeepFrameOnItsFood(CardView& view) {
        // Cards of the slots are not reused, so a choice made there keeps its frame.
        if (!_chosen || _chosen->Slot != FoodSlots::NoSlot) return;
        if (CardOf(view).FoodId == _chosen->FoodId) return Select(view);
        // The framed card now shows another dish, and the chosen one may have been scrolled out of
        // sight.
        if (_framed == &view) _navigator->HideSelection();
    }

    void PickUp(CardView& view, OperationType operation) {
        // An empty slot leaves the last dish in place, so GetFoodOrder still has something to
        // describe.
        if (view.Model()) _described = view.Model();
        Select(view);
        _navigator->Show(view, operation);
    }

    void Apply(const Card& source, const Card& destination) {
        Deck().Exchange(source, destination);
        ShowSlots();
        PlayUISound("SetCard");
    }

    void Unregister(int64_t foodId) {
        Deck().Remove(foodId);
        ShowSlots();
    }

    void OnClickCard(CardView& view) {
        const Card tapped = CardOf(view);
        if (_chosen) {
            // The same dish again changes nothing and stays chosen, be it in the list or in a
            // slot. This also holds for a second empty slot after a first.
            if (_chosen->FoodId == tapped.FoodId) return;
            // Comes before Deselect, which clears the source that is read here.
            Apply(*_chosen, tapped);
            return Deselect();
        }
        SetChosen(tapped);
        // Matched by the pop in Deselect, once for each choice.
        Content().PushExitButton(ExitButtonType::Return);
        PickUp(view, OperationType::Click);
        PlayUISound("Tap");
    }

    void OnClickEquipUnset() {
        if (_chosen) Unregister(_chosen->FoodId);
        Deselect();
    }

    void Deselect() {
        // Tested before the choice is cleared, so that a call with nothing chosen doesn't pop a
        // button that was never pushed.
        if (_chosen) Content().PopExitButton();
        if (!IsOnScreen()) return _chosen.reset();
        SetChosen(std::nullopt);
        PutDown();
    }

    void SetChosen(std::optional<Card> chosen) {
        _chosen = chosen;
        // While a card is chosen no card can be dragged, which keeps _chosen and _dragged from
        // being set together.
        for (const Ref<CardView>& card : _cards) card->SetIsDraggable(!chosen);
    }

    void OnBeginDrag(CardView& view, PointerEvent& event) {
        // An empty slot can be chosen by a tap but not dragged, as there is no dish to show under
        // the finger.
        if (_chosen || !view.Model()) return;
        _dragged = CardOf(view);
        _dragCard->Setup(view.Model());
        Need(_dragCard->Object().Get<UIAnimation>()).Show();
        // Starts where the finger went down, not where it was when the drag was noticed.
        MoveHolderTo(event.PressPosition, event);
        PickUp(view, OperationType::DragAndDrop);
    }

    void OnDrag(CardView&, PointerEvent& event) {
        if (_dragged) MoveHolderTo(event.Position, event);
    }

    void MoveHolderTo(const glm::vec2& position, const PointerEvent& event) const {
        const Rectangle& page = Need(_dragItemHolder->Parent()->Get<Rectangle>());
        // Screen and page have different coordinates. If the point can't be converted, the holder
        // stays where it was.
        if (const auto place = ScreenToLocal(page, position, event.PressCamera.Get()))
            _dragItemHolder->SetLocalPosition({*place, 0});
    }

    void OnPointerEnter(CardView& view) {
        // The card being dragged, and any other that shows its dish, gets no hover.
        if (_dragged && _dragged->FoodId != CardOf(view).FoodId) _navigator->Hover(view);
    }

    void OnDropOnCard(SceneObject& dragged, CardView& view) {
        // Back where it was it changes nothing.
        if (_dragged && &dragged != &view.Object()) Apply(*_dragged, CardOf(view));
    }

    // Beside the slot's card.
    void OnDropInSlot(OnDropTrigger& trigger, PointerEvent&) {
        if (!_dragged) return;
        const auto anchor = std::ranges::find(_slotAnchors, &trigger, &Ref<OnDropTrigger>::Get);
        // Only the anchors in _slotAnchors report here, so the search finds one, and its position
        // is the slot.
        Deck().Put(_dragged->FoodId, int32_t(anchor - _slotAnchors.begin()));
        ShowSlots();
        // The slot shows the dish already, so the floating copy is emptied at once instead of
        // after its hiding animation.
        _dragCard->Setup(nullptr);
    }

    void OnDropRemoveArea(OnDropTrigger&, PointerEvent&) {
        if (_dragged) Unregister(_dragged->FoodId);
    }

    void OnEndDrag(CardView&, PointerEvent&) {
        // With a card chosen the drag never began, and putting down would take away the display of
        // the choice.
        if (!_chosen) PutDown();
    }

    void PutDown() {
        // The next change of its dish would show it again.
        const auto letGo = WhileAlive(*this, [this] { _dragCard->Setup(nullptr); });
        // Clears the drag and plays the hiding animation only if there was one. After a mere tap
        // the floating card was never shown, and only the navigator has to go.
        if (std::exchange(_dragged, std::nullopt)) Need(_dragCard->Object().Get<UIAnimation>()).Hide(letGo);
        _navigator->Hide();
    }

    UITransitionDestination _toFoodDescription;
    // Unseen until it is known what is carried: empty slots would say that nothing is.
    Ref<SceneObject> _deckSheet;
    // Each holds its card.
    std::vector<Ref<OnDropTrigger>> _slotAnchors;
    Ref<OnDropTrigger> _removeArea;
    Ref<FoodOperationNavigator> _navigator;
    Ref<CardView> _dragCard;
    Ref<SceneObject> _dragItemHolder;

    World::Receiver<World::FoodOperationMediator> _kitchen;
    // Those of the slots; those and the list's.
    std::vector<Ref<CardView>> _slotCards, _cards;
    // By a first tap; by a finger that holds it. At most one of the two is set.
    std::optional<Card> _chosen, _dragged;
    Ref<CardView> _framed;
    Model::Ptr _described;
};

COMPONENT(DeckEditState);

}

}
