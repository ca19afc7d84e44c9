/*
 * Marks a field of ToasterViewController, by its name, as an id in the master table
 * ExcelUiToasterTextTable.
 */
#include "foundation/FieldMarks.h"

using namespace Foundation::FieldMarks;

namespace {

const MarkedByName s_toasterViewController("ToasterViewController", {{"settings.balloonStyles.TextId",
                                                                      MasterId{"ExcelUiToasterTextTable"}}});

}
