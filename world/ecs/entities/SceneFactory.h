#pragma once

#include <vector>

#include "platform/scene/Template.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/ContextTemplateHolder.h"
#include "world/ecs/entities/SceneComponents.h"

namespace World {

using TemplateField = ContextTemplateHolder::Template ContextTemplateHolder::*;

// Builds entities from templates. Where one cannot be built, the log tells and its object is destroyed.
class SceneFactory : public Factory {
  public:
    using Factory::Factory;

  protected:
    template <class D>
    typename D::FirstNode* BuildFrom(SceneObject& object, int64_t id) {
        auto* const node = nodesDB.BuildEntity<D>(id, object);
        if (!node) Destroy(&object);
        return node;
    }

    // From a template that holds only the view.
    template <class D, class I>
    typename D::FirstNode* BuildView(SceneObject& object, int64_t id) {
        object.Add<I>();
        return BuildFrom<D>(object, id);
    }
};

// Builds the one entity of its kind, under the id 0 and at the world's origin; a second time nothing.
template <class N, TemplateField original>
class SingleViewFactory : public SceneFactory {
  public:
    using SceneFactory::SceneFactory;

    void Build() {
        if (_instance) return;
        _instance = Instantiate(Templates().*original, nullptr, Place::At({0, 0, 0}));
        BuildView<Descriptor<N>, SceneImplementer>(*_instance, 0);
    }

  private:
    Ref<SceneObject> _instance;
};

// The part of a pool that is the same for all kinds.
class AnySceneObjectPool : public SceneFactory {
  public:
    // Below it callers park what they return.
    SceneObject& Root() const { return *_root; }
    int32_t MaxPoolStack() const { return _maxPoolStack; }
    // Destroys all that waits in the pool.
    void Clear();

  protected:
    AnySceneObjectPool(Composition& world, int32_t maxPoolStack);
    SceneNode* Pop();
    void Push(SceneNode* node);

  private:
    const int32_t _maxPoolStack;
    const Ref<SceneObject> _root;
    std::vector<Ref<SceneNode>> _pool;
};

// Hands out again what is shown and hidden often, entity and all: engines are told of a node only when it is
// first built and when it is destroyed. It never moves, shows or hides anything.
template <class N, TemplateField original, int32_t depth = 16, class D = Descriptor<N>,
          class I = SceneImplementer>
class SceneObjectPoolFactory : public AnySceneObjectPool {
  public:
    explicit SceneObjectPoolFactory(Composition& world) : AnySceneObjectPool(world, depth) {}

    // The one returned last, wherever it stands; else a new one below the parent. Null where it can't be
    // built.
    N* Build(SceneObject* parent = nullptr) {
        if (SceneNode* const pooled = Pop()) return static_cast<N*>(pooled);
        SceneObject& object = *Instantiate(Templates().*original, parent);
        const int64_t id = object.InstanceId();
        return BuildView<D, I>(object, id) ? nodesDB.template TryQueryNode<N>(id) : nullptr;
    }

    // Beyond the pool's depth it is destroyed.
    void Return(N* node) { Push(node); }
};

}
