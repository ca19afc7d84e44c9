#pragma once

#include <memory>

#include "platform/core/Fields.h"
#include "platform/scene/Asset.h"
#include "world/ecs/contexts/IContext.h"
#include "world/ecs/core/IMemoryManager.h"
#include "world/ecs/core/TaskRunner.h"

namespace World {

class Composition;
struct ContextTemplateHolder;
struct WorldPlan;

// A world in a scene: made with its object, started as soon as it may, ticked every frame, and ended with its
// object. There is one at a time.
class FieldContext : public TaskRunner, public IMemoryManager, public IContext {
  public:
    ~FieldContext() override;

    bool IsInitialized() const override { return _isInitialized; }
    bool HasFailed() const override { return _hasFailed; }
    void Dispose() override;
    void CleanUpMemory() override;

    Composition& GetComposition() const;

    void OnCreated() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnQuit() override;
    void OnDestroyed() override;

    Platform::Asset<ContextTemplateHolder> Templates;
    FIELDS(AS(Templates, "templates"));

  protected:
    FieldContext();

    virtual WorldPlan Plan() const = 0;
    // Asked once a frame until it is true, for a limited time.
    virtual bool MayStart() const { return true; }
    virtual void OnLowMemory();
    virtual Platform::Routine<> ClearResources();

  private:
    void CreateBuilder();
    Platform::Routine<> StartWorld();
    void Fail();
    void Unpublish();
    void TearDown();

    std::unique_ptr<Composition> _composition;
    Platform::Subscription _lowMemory;
    Platform::RoutineSlot _resourceClear;
    bool _isInitialized = false, _hasFailed = false, _isTornDown = false;
};

}
