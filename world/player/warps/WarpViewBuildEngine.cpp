/*
 * Queues warp points as they appear and, in a routine that runs while the queue holds something,
 * sets up the ground range, the navigation obstacle and the visible sign of one at a time. Step
 * fills the queue and starts the routine if none is running, RemoveNode takes out entries whose
 * node leaves, and the routine draws from the front. The HUD camera that AddNode stores is handed
 * to signs of the button kind, so it has to be there before those are built.
 */
#include <deque>

#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/navigation/NavigationSurface.h"
#include "world/camera/ThirdPersonCamera.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/units/building/WarpViewFactory.h"
#include "world/views/warp/Warp.h"

namespace World {

namespace {

// A line is a thin wall that nobody passes, in a range that is thick enough to be stepped into before it.
constexpr float MinWarpLineSize = 1.5f, MinObstacleSize = 0.1f, ObstacleHeight = 5;
constexpr double TeleportPollInterval = 0.5;

// Gives the ways out of an area their ranges and their signs, one a frame, once the player has arrived.
class WarpViewBuildEngine : public Engine,
                            public Follows<CameraNode, WarpViewNode>,
                            public Steps<WarpAppearInfo> {
  public:
    using Engine::Engine;

    void AddNode(CameraNode& node) override {
        _hudCamera = node.ThirdPersonCamera->ThirdPersonCamera->GetChildCamera(CameraBase::HUDCamera);
        if (!_hudCamera) Log::Error("hudCamera is null");
    }

    void RemoveNode(WarpViewNode& node) override {
        // An entry whose node is gone has nothing left to build on. The lookup in DoBuildWarpView
        // would skip it too, but at the cost of a frame.
        std::erase_if(_pendingWarpViews, [&](const WarpAppearInfo& info) { return info.UnitId == node.ID; });
    }

    void Step(WarpAppearInfo& info, int) override {
        _pendingWarpViews.push_back(info);
        // A running routine picks the new entry up by itself, as it looks at the queue again after
        // each wait. A second one would build two in a frame.
        if (!_buildTask.IsCompleted()) return;
        _buildTask = StartTask(DoBuildWarpViews()).OnTaskCompleted([](Task task) {
            if (task.IsFaulted()) Log::Exception(task.Exception(), "building a warp point");
        });
    }

  private:
    Routine<> DoBuildWarpViews() {
        while (!_pendingWarpViews.empty()) {
            // During a teleport the queue is left as it is and looked at again half a second
            // later.
            if (IsTeleporting(nodesDB)) {
                co_await Seconds(TeleportPollInterval);
                continue;
            }
            // Copied, since pop_front destroys the entry.
            const WarpAppearInfo info = _pendingWarpViews.front();
            _pendingWarpViews.pop_front();
            DoBuildWarpView(info);
            co_await NextFrame();
        }
    }

    void DoBuildWarpView(const WarpAppearInfo& info) const {
        const auto* const node = nodesDB.TryQueryNode<WarpViewNode>(info.UnitId);
        if (!node) return;
        IWarpViewComponent& point = *node->WarpViewComponent;
        const bool isLine = info.WarpPointType == Types::WarpPointType::Line;
        glm::vec2 range = info.Size;
        if (isLine && range.x > range.y) {
            point.NavMeshObstacle->size = {range.x, MinObstacleSize, range.y};
            // A line of 6 by 0.2 gets a range of 6 by 1.5.
            range.y = std::max(MinWarpLineSize, range.y);
        } else if (isLine) {
            point.NavMeshObstacle->size = {MinObstacleSize, ObstacleHeight, range.y};
            range.x = std::max(MinWarpLineSize, range.x);
        }
        point.NavMeshObstacle->SetEnabled(isLine);
        point.Type = info.WarpPointType;
        point.Range = {{info.Position.x, info.Position.z}, range};

        Warp& warp = *point.WarpView;
        _factory.BuildView(warp, info.WarpPointType);
        // The sign gets the size as it was sent, not the widened range.
        if (isLine) return warp.SetLine(info.WarpDestinationArea, info.Position, info.Size, info.Available);
        warp.SetButton(info.WarpDestinationArea, info.ButtonPosition, _hudCamera.Get(), info.WarpPointType,
                       info.Available);
    }

    WarpViewFactory& _factory = Get<WarpViewFactory>();
    Ref<Camera> _hudCamera;
    std::deque<WarpAppearInfo> _pendingWarpViews;
    Task _buildTask;
};
ENGINE(WarpViewBuildEngine);

}

}
