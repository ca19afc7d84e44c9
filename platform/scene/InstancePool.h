#pragma once

#include <unordered_map>
#include <vector>

#include "platform/scene/Template.h"

namespace Platform {

// Keeps copies of templates that are used again and again, switched off, instead of making new ones. It is
// placed in a scene; the last one placed is the one that Get gives.
class InstancePool : public Component {
  public:
    static InstancePool* Get();

    // The copy given back last, or a new one; active.
    SceneObject* Acquire(const SceneObject& original);
    // None when the copy lacks the component.
    template <std::derived_from<Component> T>
    T* Acquire(const T& original) {
        SceneObject* const copy = Acquire(original.Object());
        T* const component = copy->Get<T>();
        if (!component) Destroy(copy);
        return component;
    }
    // None, and no copy, when the template lacks it.
    template <std::derived_from<Component> T>
    T* Acquire(const SceneObject& original) {
        const T* const component = original.Get<T>();
        return component ? Acquire(*component) : nullptr;
    }

    // Parks the copy below the pool; only its place is reset. Without a template, or with one that nothing
    // was acquired from, the copy is destroyed.
    void Release(const SceneObject* original, SceneObject* copy);
    void Release(const Component* original, const Component* copy) {
        Release(original ? &original->Object() : nullptr, copy ? &copy->Object() : nullptr);
    }

    // Destroys what is parked.
    void Clear();

    void OnCreated() override;
    void OnDestroyed() override { Clear(); }

  private:
    std::unordered_map<int32_t, std::vector<Ref<SceneObject>>> _parked;  // by the template's id
};

}
