/*
 * Sets how the editor treats the two background components: changes made in play mode are saved,
 * and each colour of gamma ranges from -1 to 1.
 */
#include "foundation/FieldMarks.h"

#include "world/area/Backgrounds.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<World::BackgroundManager> s_backgroundManager{SavePlaymodeChanges{}};

const Marked<World::BackgroundToneMapper> s_backgroundToneMapper{
    CustomEditClass{},
    SavePlaymodeChanges{},
    {"gamma", VectorRange{-1, 1, {"Red", "Green", "Blue"}}},
};

}
