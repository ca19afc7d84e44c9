#include "world/units/building/ViewBuildEngine.h"

#include "platform/core/Log.h"
#include "world/views/builder/StandIn.h"

namespace World {

void ViewBuildEngine::StartBuilding() {
    if (!_buildTask.IsCompleted()) return;
    _buildTask = StartTask(BuildPending()).OnTaskCompleted([](Task task) {
        if (task.IsFaulted()) Log::Exception(task.Exception(), "Building the views of units");
    });
}

void ViewBuildEngine::GiveUp(UnitViewHandle& build, LegacyUnit* unit) {
    // One that somebody has given back meanwhile did not fail: it is not wanted any more.
    if (unit && build->IsValid()) ShowStandIn(*unit);
    build.Release();
}

}
