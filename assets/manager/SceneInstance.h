/*
 * Joins a scene to the load that brings it and reads its state afresh at each call.
 */
#pragma once

#include <memory>
#include <string>

#include "platform/scene/Scene.h"

namespace Foundation {

using namespace Platform;

// A scene that was loaded by key.
class SceneInstance {
  public:
    // Members are set in the order of their declaration, so GetScene is called before operation is
    // moved from; Operation must stay declared after Scene.
    SceneInstance(std::shared_ptr<SceneLoad> operation, Platform::LoadMode mode, int32_t priority)
        : LoadMode(mode), Priority(priority), Scene(operation->GetScene()), Operation(std::move(operation)) {}

    const Platform::LoadMode LoadMode;
    const int32_t Priority;
    const std::shared_ptr<Platform::Scene> Scene;
    const std::shared_ptr<SceneLoad> Operation;

    bool IsLoaded() const { return Scene->IsLoaded(); }
    bool IsActiveScene() const { return IsLoaded() && Scene == ActiveScene(); }
    bool operator==(const SceneInstance& other) const { return Scene == other.Scene; }
    std::string ToString() const;
};

using SceneInstancePtr = std::shared_ptr<const SceneInstance>;

}
