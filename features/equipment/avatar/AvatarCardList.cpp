/*
 * Shows avatar cards in a grid and frames the worn ones. A click climbs from the button in a card
 * view to the list's own event, which carries the card's model. Frames go the other way:
 * SelectCard keeps the worn cards in the list, and items are checked against them both then and
 * when they take new data.
 */
#include "features/equipment/avatar/AvatarCardList.h"

#include <algorithm>

#include "platform/scene/ComponentFields.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(AvatarChangeCardView);
COMPONENT(AvatarChangeCardViewItem);
COMPONENT(AvatarCardList);

void AvatarChangeCardView::OnCreated() {
    AvatarCardView::OnCreated();
    Wire(Need(Object().Get<UIButton>()), WhileAlive(*this, [this] {
             // A model of another kind, or none, casts to null and the click raises nothing.
             if (const auto card = std::dynamic_pointer_cast<AvatarChangeCardModel>(_model))
                 NotifyClickAvatarChangeCardView.Raise(card);
         }));
}

void AvatarChangeCardViewItem::Setup(const AvatarChangeCard& card) {
    ListViewItem::Setup(card);
    _cardView->Setup(card);
}

void AvatarCardList::SelectCard(AvatarChangeCards worn) {
    _selectedModels = std::move(worn);
    for (int32_t i = 0; i < InstanceCount(); ++i) Frame(*GetItemInstance(i));
}

AvatarChangeCardViewItem* AvatarCardList::BuildItem(const AvatarChangeCardViewItem& original,
                                                    SceneObject& parent) {
    AvatarChangeCardViewItem* const item = GridLayoutListViewController::BuildItem(original, parent);
    item->CardView().NotifyClickAvatarChangeCardView += WhileAlive(
        *this, [this](const AvatarChangeCard& card) { NotifyClickAvatarChangeCardView.Raise(card); });
    return item;
}

void AvatarCardList::UpdateItem(AvatarChangeCardViewItem& item, int32_t dataIndex) {
    // Frame reads the item's Data(), so the base has to bind the new card first.
    GridLayoutListViewController::UpdateItem(item, dataIndex);
    Frame(item);
}

void AvatarCardList::Frame(AvatarChangeCardViewItem& item) const {
    item.SetSelected(std::ranges::count(_selectedModels, item.Data()) > 0);
}

}
