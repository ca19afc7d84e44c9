#pragma once

#include "platform/scene/SceneObject.h"
#include "world/ecs/core/Node.h"

// What all entities have that stand in the scene.
namespace World {

struct ISceneObjectComponent : virtual IComponent {
    virtual SceneObject& GetSceneObject() const = 0;
};

struct ITransformComponent : virtual IComponent {
    // After the updates of a frame in which it has moved; of the kinds that are watched.
    Event<> OnTransformChanged;

    virtual SceneObject& Transform() const = 0;
    glm::vec3 Position() const { return Transform().WorldPosition(); }
};

// Serves both with its own object.
class SceneImplementer : public Component, public ISceneObjectComponent, public ITransformComponent {
  public:
    SceneObject& GetSceneObject() const final { return Object(); }
    SceneObject& Transform() const final { return Object(); }

  protected:
    // Since it was last asked.
    bool HasMoved() {
        const uint32_t before = std::exchange(_seenChanges, Object().ChangeCount());
        return before != _seenChanges;
    }

  private:
    uint32_t _seenChanges = 0;
};

enum class Search { OwnObject, Tree };

// Another component of an entity's template, such as its view. It is looked for when it is first used, so
// only who uses it has to know its class. Like a Ref it throws where there is none.
template <class T, Search where = Search::Tree>
class Linked {
  public:
    explicit Linked(const IComponent& owner) : _owner(owner) {}
    Linked(const Linked&) = delete;

    T* Get() const {
        if (!_found) {
            const SceneObject& object = dynamic_cast<const Component&>(_owner).Object();
            _found = where == Search::Tree ? object.GetBelow<T>(Inactive::Include) : object.Get<T>();
        }
        return _found.Get();
    }
    explicit operator bool() const { return Get() != nullptr; }
    T& operator*() const { return Need(Get()); }
    T* operator->() const { return &**this; }

  private:
    const IComponent& _owner;
    mutable Ref<T> _found;
};

// The node of what is a view and little else: widgets, cursors, drops, combat texts. Their templates hold
// only the view; the factory adds the implementer.
struct SceneNode : Node {
    Ref<ISceneObjectComponent> SceneObject;
    Ref<ITransformComponent> Transform;
    FIELDS(SceneObject, Transform);

    // Its object has gone, or is going, with the unit that it hung on.
    bool IsGone() const { return !SceneObject || SceneObject->GetSceneObject().IsDying(); }
    // Removes the entity and destroys its object.
    void DestroyEntity();
};

template <class V>
struct ViewNode : SceneNode {
    V& View() const { return Need(SceneObject->GetSceneObject().template GetBelow<V>(Inactive::Include)); }
};

}
