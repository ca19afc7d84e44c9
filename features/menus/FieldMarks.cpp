/*
 * Declares which fields hold ids of master tables, for one class by its type and for another by
 * name.
 */
#include "foundation/FieldMarks.h"

#include "features/menus/gauges/StatusGauges.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<Tovanel::UI::CharacterParameterGaugeController> s_characterParameterGaugeController{
    {"gauges.nameId", MasterId{"ExcelUiJobTextTable"}}};
const MarkedByName s_helpViewController("HelpViewController", {{"masterHelpUrlId", MasterId{"HelpTable"}}});

}
