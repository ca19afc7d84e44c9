/*
 * Runs the step between tapping a card and choosing its place. A transition hands over the card
 * through Setup, and OnStart listens to the deck and the stock. A tap on another card tries to
 * drop the first one there, and a tap on the same card puts it down; OnEnd undoes the
 * subscriptions, the frame, the panel and the exit button.
 */
#include "features/equipment/deck/WeaponDeckEditState.h"
#include "ui/cards/ItemOrders.h"
#include "ui/framework/graph/UITransitionBehaviour.h"

namespace Tovanel::UI {

namespace {

// A card was tapped, and the next tap says where it goes.
class WeaponSelectState final : public WeaponDeckCardState,
                                public IWeaponOrderGet,
                                public IUpdatableBehaviour {
  public:
    const DeckCard::Ptr& CurrentSelectedCard() const { return _currentSelectedCard; }
    // Where a selected card went last. Nothing uses it yet.
    const DeckCard::Ptr& TargetSelectedCard() const { return _targetSelectedCard; }

    // Must have run before the first update, which uses the card unchecked. The card is taken by
    // value because the way back from the information window passes in this state's own member.
    void Setup(DeckCard::Ptr currentSelectedCard) {
        _currentSelectedCard = std::move(currentSelectedCard);
        TakeInHand(_currentSelectedCard, Bind<&WeaponSelectState::OnClickDetail>(this),
                   WeaponDeckOperationNavigator::OperationType::Click);
    }

    void OnCreated() override {
        for (const Ref<UIButton>& space : _cancelSpace)
            Wire(space, Bind<&WeaponSelectState::OnClickBackButton>(this));
    }

    void OnStart() override {
        // Added at each start and cleared in OnEnd; otherwise one tap would be handled once for
        // every earlier visit. The exit button is pushed and popped in the same pairing.
        for (DeckCardEvents* const cards : CardLists())
            _clicks.push_back(cards->OnClickedItem.Add(Bind<&WeaponSelectState::OnClicked>(this)));
        Controller().PushExitButton(ExitButtonType::Return);
    }

    void OnEnd() override {
        _clicks.clear();
        LayDown();
        Controller().PopExitButton();
    }

    // The stock may be scrolled meanwhile.
    void OnUpdate() override {
        // A deck card needs no such update, as its frame sits inside its own view.
        if (!_currentSelectedCard->IsInDeck()) AttachSelectFrame(*_currentSelectedCard);
    }

    void OnClickBackButton() override { Leave(_toDeckEditState); }

    WeaponOrder GetWeaponOrder() override {
        const auto itemOf = [](const DeckCard& card) {
            return std::make_shared<WeaponItemModel>(card.Model(), card.WeaponInfo());
        };
        const DeckCard& main = *Controller().EditDeckModel().MainWeapon();
        // With an empty main slot, or the same weapon in it, there is nothing to compare and the
        // second item stays null.
        const bool compares = !main.IsEmpty() && !main.HoldsSameWeapon(*_currentSelectedCard);
        return {.Item0 = itemOf(*_currentSelectedCard),
                .Item1 = compares ? itemOf(main) : nullptr,
                .ShowReduceEpCost = true};
    }

    FIELDS_AFTER(WeaponDeckCardState, _toDeckEditState, _toWeaponInformationWindow, _cancelSpace);

  private:
    // Keeps a second tap from starting another transition, or another drop, while one is under
    // way.
    bool IsChoosing() const { return IsEnable() && !HasTransitionProcess(); }
    void Leave(const UITransitionDestination& destination) {
        if (IsChoosing()) Transition(destination);
    }
    void OnClickDetail() { Leave(_toWeaponInformationWindow); }

    void OnClicked(DeckCardView& clickedItem) {
        // Kept before the drop, after which the view may show another card.
        const DeckCard::Ptr target = clickedItem.EditModel();
        if (!IsChoosing()) return;
        if (target != _currentSelectedCard) {
            // A refused drop leaves the state as it is, with the card still in hand for another
            // try.
            if (!Drop(_currentSelectedCard, target)) return;
            _targetSelectedCard = target;
        }
        Transition(_toDeckEditState);
    }

    UITransitionDestination _toDeckEditState, _toWeaponInformationWindow;
    std::vector<Ref<UIButton>> _cancelSpace;

    DeckCard::Ptr _currentSelectedCard, _targetSelectedCard;
    std::vector<Subscription> _clicks;
};

struct TransitionToSelectWeaponStateFromDeckEditState final : UITransitionBehaviour {
    // Runs when the transition starts, so the edit state's card must be set before then.
    void OnStart() override {
        Need(GetDestinationNodeUIBehaviour<WeaponSelectState>())
            .Setup(Need(GetSourceNodeUIBehaviour<WeaponDeckEditState>()).CurrentSelectedCard);
    }
    bool IsFinished() override { return true; }
};

// The weapon may have grown in there.
struct TransitionToSelectWeaponStateFromWeaponInformation final : UITransitionBehaviour {
    void OnStart() override {
        WeaponSelectState& state = Need(GetDestinationNodeUIBehaviour<WeaponSelectState>());
        // Takes the same card in hand again, so that the panel is filled anew and the frame is
        // back.
        state.Setup(state.CurrentSelectedCard());
        Need(GetDestinationParentUIBehaviour<WeaponDeckEditController>())
            .Editor()
            .ForceUpdate(state.CurrentSelectedCard()->MasterWeaponId(), DeckCard::UpdateType::SetWeaponModel);
    }
    bool IsFinished() override { return true; }
};

COMPONENT(WeaponSelectState);
COMPONENT(TransitionToSelectWeaponStateFromDeckEditState);
COMPONENT(TransitionToSelectWeaponStateFromWeaponInformation);

}

}
