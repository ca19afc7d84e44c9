/*
 * Hands out copies of a template and takes them back, so that a used copy is switched on again
 * instead of being made anew. Acquire opens a list under the template's id even when it has to
 * instantiate, and Release parks a copy only where such a list exists.
 */
#include "platform/scene/InstancePool.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"

namespace Platform {

COMPONENT(InstancePool);

namespace {

Ref<InstancePool> s_instance;

}

InstancePool* InstancePool::Get() { return s_instance.Get(); }

void InstancePool::OnCreated() { s_instance = this; }

SceneObject* InstancePool::Acquire(const SceneObject& original) {
    auto& parked = _parked[original.InstanceId()];
    SceneObject* copy = nullptr;
    // A parked copy may have died in the meantime. Such entries are dropped until a living one
    // turns up or the list is empty.
    while (!copy && !parked.empty()) {
        copy = parked.back() && !parked.back()->IsDying() ? parked.back().Get() : nullptr;
        parked.pop_back();
    }
    if (!copy) copy = Instantiate(original, nullptr, Place::Origin);
    copy->SetActive(true);
    return copy;
}

void InstancePool::Release(const SceneObject* original, SceneObject* copy) {
    if (!copy) return;
    const auto found = original ? _parked.find(original->InstanceId()) : _parked.end();
    if (found == _parked.end()) return Destroy(copy);
    if (std::ranges::find(found->second, copy) != found->second.end()) {
        return Log::Error(copy->Path() + " was given back twice");
    }
    // Before its hooks, which may come back here.
    found->second.emplace_back(copy);
    copy->AttachAt(Object());
    copy->SetActive(false);
}

void InstancePool::Clear() {
    // The map is emptied before the loop, so nothing that Destroy sets off can change what is
    // being walked.
    for (auto& [id, parked] : std::exchange(_parked, {})) {
        for (const auto& copy : parked) Destroy(copy);
    }
}

}
