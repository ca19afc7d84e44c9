/*
 * Gives the entries of two lists names from enums: the edge colours by talk type and the pages by
 * tab type, whose values also index those lists.
 */
#include "foundation/FieldMarks.h"

#include "data/savedata/TalkRecords.h"
#include "features/profile/panel/GeneralInformationTabView.h"
#include "features/profile/panel/GeneralInformationView.h"

using namespace Foundation::FieldMarks;
using namespace Tovanel::UI;

namespace {

const Marked<GeneralInformationView> s_generalInformationView{
    {"edgeColors", ArrayElelmentNameByEnum(Data::TalkType())}};
const Marked<GeneralInformationTabView> s_generalInformationTabView{
    {"pages", ArrayElelmentNameByEnum(GeneralInformationTabView::TabType())}};

}
