/*
 * Marks fields of UIPreloadResources for whoever reads the marks: the talk colors by the names of
 * an enum, two text ids by their table.
 */
#include "foundation/FieldMarks.h"

#include "data/savedata/TalkRecords.h"
#include "ui/widgets/UIPreloadResources.h"

using namespace Foundation::FieldMarks;

namespace {

constexpr MasterId Texts{"ExcelUiQuestTextTable"};

const Marked<Tovanel::UI::UIPreloadResources> s_uiPreloadResources{
    {"TalkTypeColors", ArrayElelmentNameByEnum(Data::TalkType())},
    {"StatusUpNotificationViewParam.StatusUp.textId", Texts},
    {"StatusUpNotificationViewParam.CollectionStatusUpTextId", Texts},
};

}
