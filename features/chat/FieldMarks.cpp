/*
 * Names the elements of the input bar's "hints" array after TalkType values.
 */
#include "foundation/FieldMarks.h"

#include "data/savedata/TalkRecords.h"

using namespace Foundation::FieldMarks;

namespace {

const MarkedByName s_inputBar("InputBarViewBehaviour",
                              {{"hints", ArrayElelmentNameByEnum(Data::TalkType())}});

}
