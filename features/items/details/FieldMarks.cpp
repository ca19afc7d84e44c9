/*
 * Marks descriptions.TextId of OtherDescriptionMainState as a master id into
 * ExcelUiCommonTextTable.
 */
#include "foundation/FieldMarks.h"

using namespace Foundation::FieldMarks;

namespace {

const MarkedByName s_otherDescription("OtherDescriptionMainState",
                                      {{"descriptions.TextId", MasterId{"ExcelUiCommonTextTable"}}});

}
