#pragma once

#include "assets/catalog/ResourceLocation.h"
#include "assets/manager/SceneInstance.h"
#include "assets/operations/AsyncOperation.h"
#include "platform/core/Routine.h"

namespace Foundation {

class SceneLoadOperation final : public AsyncOperationBase<SceneInstancePtr> {
  public:
    // Takes over the handle of the bundles that the scene needs.
    SceneLoadOperation(LocationPtr location, LoadMode mode, int32_t priority, AsyncOperationHandle<> bundles);

    std::string DebugName() const override;
    float Progress() const override;

  private:
    void Execute() override;
    void Destroy() override;
    Routine<> Wait();

    const LocationPtr _location;
    const LoadMode _mode;
    const int32_t _priority;
    AsyncOperationHandle<> _bundles;
    SceneInstancePtr _scene;
    TaskSlot _waiting;
};

// Started behind the load of the scene. A scene that the game cannot do without stays, which is no failure.
class SceneUnloadOperation final : public AsyncOperationBase<SceneInstancePtr> {
  public:
    explicit SceneUnloadOperation(AsyncOperationHandle<SceneInstancePtr> scene);

    std::string DebugName() const override;
    float Progress() const override;

  private:
    void Execute() override;
    Routine<> Wait();

    const AsyncOperationHandle<SceneInstancePtr> _handle;
    const SceneInstancePtr _scene;
    std::shared_ptr<SceneLoad> _unload;
    TaskSlot _waiting;
};

}
