/*
 * Marks fields of the editor's node and group by name, ids with the master table they point into
 * and GroupId with the method for its changes; the names are strings, so renaming a field or
 * Refresh means changing them here too.
 */
#include "foundation/FieldMarks.h"

#include "features/quest/editor/QuestMapEditor.h"

using namespace Foundation::FieldMarks;
using namespace TovanelEditor::QuestMapEditor;

namespace {

constexpr MasterId Symbols{"QuestMapIconSymbolTable"};

const Marked<QuestMapEditorNode> s_questMapEditorNode{
    {"BackgroundIconId", MasterId{"QuestMapIconBackgroundTable"}},
    {"AreaIconId", MasterId{"AreaTable"}},
    {"SymbolIconId", Symbols},
    {"NpcSymbolIconId", Symbols},
    {"LockIconId", MasterId{"QuestMapIconLockTable"}},
};
const Marked<QuestMapEditorGroup> s_questMapEditorGroup{
    {"GroupId", OnChangedField{"Refresh"}},
    {"ArrivalMissionIds", MasterId{"MissionTable"}},
};

}
