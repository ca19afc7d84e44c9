#pragma once

#include "platform/core/Waits.h"
#include "platform/drawing/Camera.h"
#include "platform/scene/Search.h"
#include "platform/ui/Canvas.h"
#include "world/camera/CameraBase.h"

namespace World {

// For a canvas that comes with an area, and so may be there before the field's cameras.
inline Routine<> UseHudCamera(Ref<Canvas> canvas) {
    co_await Until([] { return FindByName(CameraBase::HUDCamera) != nullptr; });
    canvas->SetCamera(FindByName(CameraBase::HUDCamera)->Get<Camera>());
}

}
