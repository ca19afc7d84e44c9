#pragma once

#include "platform/core/Ref.h"

namespace World {

class ModelObject;

// A thing that is no more than its model. Nothing uses it yet.
struct Item {
    Platform::Ref<ModelObject> Model;
};

}
