/*
 * Shows and hides what goes with the card in hand: it picks a banner text by gesture and by
 * whether the card is listed, carried or an empty slot, and feeds the food panel. Frames are
 * placed apart from that, through Select and Hover, while Hide takes all of it away.
 */
#include "features/items/cooking/FoodOperationNavigator.h"

#include "platform/scene/ComponentFields.h"
#include "ui/cards/UiCommonText.h"

namespace Tovanel::UI {

COMPONENT(FoodOperationNavigator);

namespace {

// What the banner advises.
constexpr int32_t TappedCarriedText = 10162010, TappedListedText = 10162011, DraggingListedText = 10162013,
                  DraggingCarriedText = 10162014, TappedEmptyText = 10162015;

bool IsListed(const FoodInformationCardView& card) {
    return card.DeckType == FoodInformationCardView::Deck::Stock;
}

bool IsEquipped(const FoodInformationCardView& card) { return card.Model() && card.Model()->Equipped; }

int32_t AdviceFor(const FoodInformationCardView& card, FoodOperationNavigator::OperationType operation) {
    if (operation == FoodOperationNavigator::OperationType::DragAndDrop)
        return IsListed(card) ? DraggingListedText : DraggingCarriedText;
    if (IsListed(card)) return TappedListedText;
    // A card outside the list without a model is an empty slot.
    return card.Model() ? TappedCarriedText : TappedEmptyText;
}

}

void FoodOperationNavigator::Show(const FoodInformationCardView& card, OperationType operation) {
    _topNavigation->Object().SetActive(true);
    _topNavigationText->SetText(UiCommunicationText::Reference(AdviceFor(card, operation)));
    Need(_topNavigation->Object().Get<UIAnimation>()).Show();
    // For an empty slot the model is null, and the panel then leaves its contents as they are.
    _information->Show(card.Model(), IsEquipped(card));
}

void FoodOperationNavigator::Hide() {
    if (_topNavigation->Object().IsActive()) Need(_topNavigation->Object().Get<UIAnimation>()).Hide();
    _information->Hide();
    HideSelection();
    HideHover();
}

void FoodOperationNavigator::Attach(SelectFrame& frame, const FoodInformationCardView& card) const {
    // A listed card's frame goes into the shared _listFrames, another's into the rectangle of the
    // card's own parent.
    frame.Show(IsListed(card) ? *_listFrames : Need(card.Object().Parent()->Get<Rectangle>()),
               Need(card.Object().Get<Rectangle>()), IsEquipped(card));
}

}
