#pragma once

#include "platform/ui/controls/VirtualList.h"

namespace Tovanel::UI {

using namespace Platform;

// A list of several columns. Their number, padding and gap are its own fields.
using StaggeredGridView = VirtualList;

namespace ScrollListExt {

// A list that has been initialised before keeps its first builder.
void Initialize(VirtualList& view, int32_t itemTotalCount, VirtualList::Builder onGetItemByIndex);

// Builds the rows anew. The content stays where it is, unless there was not one full line.
void ResetListItemCount(VirtualList& view, int32_t itemCount);

}

}
