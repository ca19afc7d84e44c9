/*
 * Static objects that attach marks to three interface classes from outside: menu entries to two of
 * them, a master table to the dialog's field.
 */
#include "foundation/FieldMarks.h"

#include "ui/framework/UIBehaviour.h"
#include "ui/framework/graph/UITransitionBehaviour.h"
#include "ui/framework/windows/DialogWindow.h"

using namespace Foundation::FieldMarks;
using namespace Tovanel::UI;

namespace {

const Marked<UIBehaviour> s_uiBehaviour{AddUIBehaviourMenu{{"Behaviour"}}};
const Marked<UITransitionBehaviour> s_uiTransitionBehaviour{AddUITransitionBehaviourMenu{{"Edge"}}};
const Marked<DialogWindow> s_dialogWindow{{"graveDialogs", MasterId{"ExcelDialogNotificationTable"}}};

}
