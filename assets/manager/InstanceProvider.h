#pragma once

#include <cstdint>
#include <map>
#include <unordered_map>
#include <vector>

#include "assets/operations/AsyncOperationHandle.h"
#include "platform/core/Ref.h"
#include "platform/core/Routine.h"
#include "platform/scene/Template.h"

namespace Foundation {

// Where an instance comes to stand.
struct InstantiationParameters {
    Ref<SceneObject> Parent;
    Place Where;

    SceneObject* Instantiate(const SceneObject& original) const;
    // For an object that is used again. Without a parent it stays below whatever it had.
    void Initialize(SceneObject& instance) const;
};

// Makes the scene objects that are asked for by key, and takes them back.
class InstanceProvider : public Alive {
  public:
    using TemplateHandle = AsyncOperationHandle<Asset<SceneObject>>;

    virtual ~InstanceProvider() = default;
    // Takes over one reference of the template.
    virtual SceneObject* Provide(TemplateHandle original, const InstantiationParameters& parameters) = 0;
    // Called also for an instance that others have destroyed.
    virtual void Release(const Ref<SceneObject>& instance) = 0;
    // When another provider takes its place.
    virtual void Dispose() {}
};

// Makes each object anew and destroys it.
class DefaultInstanceProvider final : public InstanceProvider {
  public:
    SceneObject* Provide(TemplateHandle original, const InstantiationParameters& parameters) override;
    void Release(const Ref<SceneObject>& instance) override;

  private:
    std::unordered_map<int32_t, TemplateHandle> _templates;  // by the instance's id
};

// Keeps objects that were given back, switched off, for the next who asks for the same template. Idle ones go
// one by one, the sooner the more there are: a single one after the release time, in unscaled seconds. Its
// template goes with the last.
class PooledInstanceProvider final : public InstanceProvider {
  public:
    explicit PooledInstanceProvider(float releaseTime);
    ~PooledInstanceProvider() override { Dispose(); }

    SceneObject* Provide(TemplateHandle original, const InstantiationParameters& parameters) override;
    void Release(const Ref<SceneObject>& instance) override;
    // What is handed out stays where it is.
    void Dispose() override;

  private:
    struct Pool {
        TemplateHandle original;
        std::vector<Ref<SceneObject>> parked;
        int handedOut = 0;
        double lastAccess = 0, lastRelease = 0;

        void PostCount() const;
    };

    Routine<> DropIdleOnes();
    bool DropIdleOne(Pool& pool) const;

    const float _releaseTime;
    std::map<int32_t, Pool> _pools;                   // by the template's operation
    std::unordered_map<int32_t, int32_t> _handedOut;  // from the instance's id to its pool
    TaskSlot _dropping;
};

}
