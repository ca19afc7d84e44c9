/*
 * Starts a list the first time it is given entries, and afterwards only renews its count and rows.
 */
#include "ui/widgets/lists/ScrollListExt.h"

namespace Tovanel::UI {

void ScrollListExt::Initialize(VirtualList& view, int32_t itemTotalCount,
                               VirtualList::Builder onGetItemByIndex) {
    if (view.IsInitialized()) return ResetListItemCount(view, itemTotalCount);
    view.Init(itemTotalCount, std::move(onGetItemByIndex));
}

void ScrollListExt::ResetListItemCount(VirtualList& view, int32_t itemCount) {
    // Must be read before SetCount: with 3 columns, 2 rows count as empty.
    const bool wasEmpty = view.RowCount() < std::max(view.columns, 1);
    view.SetCount(itemCount, wasEmpty);
    view.RefreshAll();
}

}
