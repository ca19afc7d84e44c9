/*
 * Marks the demo camera with SavePlaymodeChanges through a static object.
 */
#include "foundation/FieldMarks.h"

#include "data/util/MaterialDemoCamera.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<MaterialsDemo::MaterialDemoCamera> s_materialDemoCamera{SavePlaymodeChanges{}};

}
