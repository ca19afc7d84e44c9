/*
 * Marks the three dialog fields of Warp with the master tables that their ids belong to.
 */
#include "foundation/FieldMarks.h"

#include "world/views/warp/Warp.h"

using namespace Foundation::FieldMarks;

namespace {

constexpr MasterId Dialogs{"ExcelDialogNotificationTable"};

const Marked<World::Warp> s_warp{
    {"dialogDefaultId", Dialogs},
    {"dialogMessageId", Dialogs},
    {"dialogOKButtonId", MasterId{"ExcelDialogButtonTable"}},
};

}
