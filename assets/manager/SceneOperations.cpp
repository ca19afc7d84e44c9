/*
 * Loads and unloads scenes as shared operations. A load opens the bundles it was given, starts the
 * platform's load and completes from a routine that waits for it; an unload waits likewise for the
 * scene of a load handle to go. Both ask the platform's operation for progress, which exists only
 * after Execute. The bundles stay held until the load operation loses its last reference, also
 * when the load fails.
 */
#include "assets/manager/SceneOperations.h"

#include "assets/providers/AssetBundleProvider.h"
#include "foundation/bytes/ToStringBuilder.h"
#include "platform/core/Format.h"
#include "platform/core/Waits.h"

namespace Foundation {

std::string SceneInstance::ToString() const {
    return ToStringBuilder(*this, ToStringStyle::NoClassName)
        .Append("Scene", Scene->Name())
        .Append("IsLoaded", IsLoaded())
        .Append("IsActiveScene", IsActiveScene())
        .ToString();
}

SceneLoadOperation::SceneLoadOperation(LocationPtr location, Platform::LoadMode mode, int32_t priority,
                                       AsyncOperationHandle<> bundles)
    : _location(std::move(location)), _mode(mode), _priority(priority), _bundles(bundles) {}

std::string SceneLoadOperation::DebugName() const {
    return Format("Scene<{0}>({1})", Id(), ShortenPath(_location->LoadPath, false));
}

float SceneLoadOperation::Progress() const {
    if (IsCompleted()) return 1;
    // Nothing is there to ask before Execute has run. With bundles the two parts count half each:
    // bundles at 1 and the scene at 0.5 give 0.75.
    const float own = _scene ? _scene->Operation->Progress() : 0;
    return _bundles.IsValid() ? (own + _bundles.Progress()) * 0.5f : own;
}

void SceneLoadOperation::Execute() {
    OpenBundles(ResourcesOf(_bundles));
    _scene =
        std::make_shared<SceneInstance>(LoadScene(_location->LoadPath, _mode, _priority), _mode, _priority);
    _waiting.Start(Guarded(Wait()));
}

Routine<> SceneLoadOperation::Wait() {
    co_await Until([this] { return _scene->Operation->Done(); });
    if (!_scene->Operation->Failed()) {
        Complete(_scene, true);
    } else {
        Fail(std::make_exception_ptr(Error("The scene " + _location->LoadPath + " cannot be loaded")));
    }
}

void SceneLoadOperation::Destroy() {
    if (_bundles.IsValid()) _bundles.Release();
}

// Needs a valid handle, as Result throws on others. The scene is copied out so that Execute can
// still complete with it when the handle has become invalid.
SceneUnloadOperation::SceneUnloadOperation(AsyncOperationHandle<SceneInstancePtr> scene)
    : _handle(scene), _scene(scene.Result()) {}

std::string SceneUnloadOperation::DebugName() const {
    return Format("SceneUnload<{0}({1})", Id(), _handle.DebugName());
}

float SceneUnloadOperation::Progress() const {
    if (IsCompleted() || !_unload) return IsCompleted() ? 1 : 0;
    // An invalid handle counts as 1, since asking it for progress would throw.
    return ((_handle.IsValid() ? _handle.Progress() : 1) + _unload->Progress()) * 0.5f;
}

void SceneUnloadOperation::Execute() {
    if (_handle.IsValid()) _unload = UnloadScene(_handle.Result()->Scene);
    if (!_unload) return Complete(_scene, true);
    _waiting.Start(Guarded(Wait()));
}

Routine<> SceneUnloadOperation::Wait() {
    co_await Until([this] { return _unload->Done(); });
    Complete(_scene, true);
}

}
