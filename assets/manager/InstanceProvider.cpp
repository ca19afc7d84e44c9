/*
 * Makes scene objects from loaded templates and takes them back, in two ways. The default provider
 * notes the template handle of each object by instance id, destroys the object on release and then
 * gives up that handle. The pooled one parks returned objects, inactive, in a pool per template,
 * and a routine that runs once a frame thins the pools out. Both take over one template reference
 * with each Provide.
 */
#include "assets/manager/InstanceProvider.h"

#include "platform/core/Log.h"
#include "platform/core/Waits.h"

namespace Foundation {

namespace {

void DestroyUnknown(const Ref<SceneObject>& instance, const char* without) {
    Log::Warning("An unknown scene object" + std::string(without) +
                 " is being released: " + (instance ? instance->Path() : "one that is gone") + ", id " +
                 std::to_string(instance.Id()));
    Destroy(instance);
}

}

SceneObject* InstantiationParameters::Instantiate(const SceneObject& original) const {
    return Platform::Instantiate(original, Parent.Get(), Where);
}

void InstantiationParameters::Initialize(SceneObject& instance) const {
    // The parent comes first, because the local position and rotation set below are relative to
    // it.
    if (Parent) instance.SetParent(Parent.Get(), Where.kind == Place::KeepWorld ? Keep::World : Keep::Local);
    if (Where.kind != Place::Given) return;
    instance.SetLocalPosition(Where.position);
    instance.SetLocalRotation(Where.rotation);
}

SceneObject* DefaultInstanceProvider::Provide(TemplateHandle original,
                                              const InstantiationParameters& parameters) {
    SceneObject* const instance = parameters.Instantiate(*original.Result());
    _templates.emplace(instance->InstanceId(), original);
    return instance;
}

void DefaultInstanceProvider::Release(const Ref<SceneObject>& instance) {
    const auto found = _templates.find(instance.Id());
    if (found == _templates.end()) return DestroyUnknown(instance, "");
    // Copied because erasing the entry destroys the handle in it; the template is let go only
    // after its object.
    TemplateHandle original = found->second;
    _templates.erase(found);
    Destroy(instance);
    if (original.IsValid()) original.Release();
}

void PooledInstanceProvider::Pool::PostCount() const {
    if (original.IsValid())
        original.PostDiagnosticEvent(DiagnosticEventType::PoolCount, int32_t(parked.size()));
}

PooledInstanceProvider::PooledInstanceProvider(float releaseTime) : _releaseTime(releaseTime) {
    if (releaseTime <= 0) throw ArgumentOutOfRange("releaseTime");
}

SceneObject* PooledInstanceProvider::Provide(TemplateHandle original,
                                             const InstantiationParameters& parameters) {
    const auto known = _pools.find(original.Id());
    SceneObject* instance = nullptr;
    // A parked object may have been destroyed meanwhile. Its reference then yields null and is
    // thrown away, and the next one is tried, newest first.
    while (known != _pools.end() && !known->second.parked.empty() && !instance) {
        instance = known->second.parked.back().Get();
        known->second.parked.pop_back();
        if (instance) parameters.Initialize(*instance);
    }
    if (!instance) instance = parameters.Instantiate(*original.Result());
    instance->SetActive(true);

    const auto [place, isNew] = _pools.try_emplace(original.Id(), Pool{original, {}});
    place->second.lastAccess = Clock::UnscaledTime();
    ++place->second.handedOut;
    _handedOut.emplace(instance->InstanceId(), place->first);
    place->second.PostCount();
    // The pool holds one reference for all.
    if (!isNew) original.Release();
    return instance;
}

void PooledInstanceProvider::Release(const Ref<SceneObject>& instance) {
    if (!instance.Id()) return;
    const auto found = _handedOut.find(instance.Id());
    if (found == _handedOut.end()) return DestroyUnknown(instance, " without a handle");
    Pool& pool = _pools.at(found->second);
    _handedOut.erase(found);
    pool.lastAccess = Clock::UnscaledTime();
    --pool.handedOut;
    if (instance) {
        // Marks when an object was parked in an empty pool. Further returns leave the mark as it
        // is, so steady traffic cannot postpone the second test in DropIdleOne.
        if (pool.parked.empty()) pool.lastRelease = pool.lastAccess;
        instance->SetActive(false);
        pool.parked.push_back(instance);
        pool.PostCount();
    }
    if (!_dropping.Running()) _dropping.Start(DropIdleOnes());
}

Routine<> PooledInstanceProvider::DropIdleOnes() {
    while (true) {
        co_await NextFrame();
        for (auto at = _pools.begin(); at != _pools.end();) {
            if (DropIdleOne(at->second)) {
                ++at;
                continue;
            }
            // The handle is copied and the pool erased before the reference goes, so whatever the
            // release sets off no longer finds this pool.
            TemplateHandle original = at->second.original;
            at = _pools.erase(at);
            if (original.IsValid()) original.Release();
        }
    }
}

// False when the pool is through.
bool PooledInstanceProvider::DropIdleOne(Pool& pool) const {
    const double now = Clock::UnscaledTime();
    const size_t count = pool.parked.size();
    if (count > 0) {
        // With a release time of 10 and 4 parked, one goes after more than 2.5 seconds without
        // access, and the next, with 3 left, after about 3.3. While two or more are parked, one
        // also goes once lastRelease is over 10 seconds old, even in a busy pool.
        const bool isIdle = now - pool.lastAccess > _releaseTime / float(count);
        if (!isIdle && (count < 2 || now - pool.lastRelease <= _releaseTime)) return true;
        Destroy(pool.parked.back());
        pool.parked.pop_back();
        pool.lastAccess = pool.lastRelease = now;
        pool.PostCount();
    }
    return pool.handedOut > 0 || !pool.parked.empty();
}

void PooledInstanceProvider::Dispose() {
    _dropping.Stop();
    // Objects still out are unknown from here on: a later Release warns and destroys them instead
    // of parking them.
    _handedOut.clear();
    for (auto& [id, pool] : std::exchange(_pools, {})) {
        for (const auto& instance : pool.parked) Destroy(instance);
        if (pool.original.IsValid()) pool.original.Release();
    }
}

}
