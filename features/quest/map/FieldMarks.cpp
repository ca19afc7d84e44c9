/*
 * Marks the camera's zoomRange field with limits of 1 and 50.
 */
#include "foundation/FieldMarks.h"

#include "features/quest/map/QuestMapCamera.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<Tovanel::UI::QuestMapCamera> s_questMapCamera{{"zoomRange", MinMax{1, 50}}};

}
