/*
 * Ties the captions.Id field of both description windows, named by class, to one text table.
 */
#include "foundation/FieldMarks.h"

using namespace Foundation::FieldMarks;

namespace {

constexpr MasterId Texts{"ExcelUiPartyGroupTextTable"};

const MarkedByName s_partyDescription("PartyDescriptionMainState", {{"captions.Id", Texts}});
const MarkedByName s_groupDescription("GroupDescriptionMainState", {{"captions.Id", Texts}});

}
