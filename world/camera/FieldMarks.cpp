/*
 * Marks the camera's fieldOfViewRange with a minimum of 1 and maximum of 179.
 */
#include "foundation/FieldMarks.h"

#include "world/camera/ThirdPersonCamera.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<World::ThirdPersonCamera> s_thirdPersonCamera{{"fieldOfViewRange", MinMax{1, 179}}};

}
