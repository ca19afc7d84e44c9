/*
 * Marks the field "Mask" as an enum mask and "args.TextId" as an id of SkitTextTable.
 */
#include "foundation/FieldMarks.h"

#include "features/story/NarrativeManager.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<Tovanel::UI::AnimationArgs> s_animationArgs{{"Mask", EnumMask{}}};
const MarkedByName s_dialoguePlayable("DialoguePlayable", {{"args.TextId", MasterId{"SkitTextTable"}}});

}
