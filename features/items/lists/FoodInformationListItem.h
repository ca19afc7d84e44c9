/*
 * Ties a list item to its draggable part and its card view. FoodInformationListItem reaches the
 * card only through the drag component, and both are looked up on each call, not kept in a field.
 */
#pragma once

#include "ui/cards/DragAndDropObject.h"
#include "ui/cards/FoodInformationCardView.h"
#include "ui/widgets/lists/ListViewItem.h"

namespace Tovanel::UI {

class DraggableFoodObject final : public DragAndDropObject<FoodInformationCardView> {
  public:
    FoodInformationCardView& View() const { return Need(Object().Get<FoodInformationCardView>()); }
};

// A food's card in a FoodInformationListController: ui/items/lists/FoodItem.
class FoodInformationListItem final : public ListViewItem<FoodInformationModel::Ptr> {
  public:
    void Setup(const FoodInformationModel::Ptr& model) override;

    DraggableFoodObject& Drag() const { return Need(Object().Get<DraggableFoodObject>()); }
    FoodInformationCardView& View() const { return Drag().View(); }
};

}
