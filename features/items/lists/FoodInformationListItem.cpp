/*
 * Registers the food list's controller, draggable card and list item. An item's Setup passes the
 * model first to the list base and then to the card view.
 */
#include "features/items/lists/FoodInformationListItem.h"

#include "platform/scene/ComponentFields.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"

namespace Tovanel::UI {

namespace {

class FoodInformationListController final
    : public KeepPositionGridLayoutViewController<FoodInformationModel::Ptr, FoodInformationListItem> {};
COMPONENT(FoodInformationListController);

}

COMPONENT(DraggableFoodObject);
COMPONENT(FoodInformationListItem);

void FoodInformationListItem::Setup(const FoodInformationModel::Ptr& model) {
    ListViewItem::Setup(model);
    View().Setup(model);
}

}
