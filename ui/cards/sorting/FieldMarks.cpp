#include "foundation/FieldMarks.h"

#include "ui/cards/sorting/SortFilterTable.h"

using namespace Foundation::FieldMarks;

namespace {

constexpr MasterId Texts{"ExcelUiSortFilterTextTable"};

const Marked<Tovanel::UI::SortFilterTable> s_sortFilterTable{
    {"filterGroups.Data.Name", Texts},
    {"filterGroups.Data.Elements.Name", Texts},
    {"sortGroup.Items.Name", Texts},
};

}
