#pragma once

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/scene/Component.h"
#include "platform/scene/ComponentType.h"

namespace Platform {

class Scene;

enum class Keep { Local, World };
enum class Inactive { Skip, Include };

// Says where an object stands inside its parent, for places that follow from others (rectangles). A component
// that is one rules the place of its object from the start, in templates too.
class PlaceRule {
  public:
    // Asked once the places above are known, and again after a change.
    virtual glm::vec3 LocalPosition() = 0;
    // Somebody puts the object there.
    virtual void PutAt(const glm::vec3& localPosition) = 0;

  protected:
    ~PlaceRule() = default;
};

// A thing in a scene, or in a template: a place in the tree and in space, and components. Made by Create,
// ended by Destroy. Pointers to it are good until the call ends or the routine waits; keep a Ref.
class SceneObject final : public Identified {
  public:
    SceneObject(const SceneObject&) = delete;

    const std::string& Name() const { return _name; }
    void SetName(std::string name);
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag);
    int Layer() const { return _layer; }
    void SetLayer(int layer) { _layer = int8_t(layer & 31); }
    void SetLayerRecursively(int layer);
    // The names from the top of the tree down, for logs.
    std::string Path() const;

    // The own switch, and whether it and all above are on.
    void SetActive(bool active);
    bool IsActive() const { return _active; }
    bool IsActiveInHierarchy() const { return _activeInHierarchy; }
    // True from Destroy of this object or one above it until the end of the frame.
    bool IsDying() const { return _dying; }

    // Components.
    template <class T>
    T* Add();
    Component* Add(const ComponentType& type);
    template <class T>
    T* Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    const std::vector<Component*>& Components() const { return _components; }

    // Below: itself first, then depth first, parents before children. Above: itself first.
    template <class T>
    T* GetBelow(Inactive inactive = Inactive::Skip) const;
    template <class T>
    std::vector<T*> GetAllBelow(Inactive inactive = Inactive::Skip) const;
    template <class T>
    T* GetAbove(Inactive inactive = Inactive::Skip) const;

    // The tree.
    SceneObject* Parent() const { return _parent; }
    // Local keeps the numbers, World the place in the world.
    void SetParent(SceneObject* parent, Keep keep);
    // Local zero, no rotation, scale one, and the parent's layer for all below.
    void AttachAt(SceneObject& parent);
    int ChildCount() const { return int(_children.size()); }
    SceneObject* Child(int index) const;
    SceneObject* ChildByName(std::string_view name) const;
    // A path of names: "Panel/Buttons/Close".
    SceneObject* ChildByPath(std::string_view path) const;
    std::vector<SceneObject*> Children(bool recursive = false, bool withSelf = false) const;
    void DestroyChildren();
    bool IsBelow(const SceneObject& other) const;  // or the same
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToFirst() { SetSiblingIndex(0); }
    void MoveToLast();
    Scene* GetScene() const { return _scene; }

    // The place in the parent. Angles are degrees and turn about z, then x, then y.
    glm::vec3 LocalPosition() const;
    glm::quat LocalRotation() const { return _localRotation; }
    glm::vec3 LocalEuler() const;
    glm::vec3 LocalScale() const { return _localScale; }
    void SetLocalPosition(const glm::vec3& position);
    void SetLocalRotation(const glm::quat& rotation);
    void SetLocalEuler(const glm::vec3& degrees);
    void SetLocalScale(const glm::vec3& scale);

    // The place in the world: x right, y up, z into the screen.
    glm::vec3 WorldPosition() const;
    glm::quat WorldRotation() const;
    glm::vec3 WorldEuler() const;
    glm::vec3 WorldScale() const;
    void SetWorldPosition(const glm::vec3& position);
    void SetWorldRotation(const glm::quat& rotation);
    void SetWorldEuler(const glm::vec3& degrees);
    const glm::mat4& WorldMatrix() const;
    glm::vec3 Right() const, Up() const, Forward() const;
    void LookAt(const glm::vec3& point, const glm::vec3& up = {0, 1, 0});
    glm::vec3 ToWorld(const glm::vec3& localPoint) const;
    glm::vec3 ToLocal(const glm::vec3& worldPoint) const;

    // Rises with every change of the place in the world, also when an object above moves.
    uint32_t ChangeCount() const;
    // Call when what the place rule reads has changed.
    void PlaceChanged() {
        ++_moves;
        MarkMoved();
    }

    // For what follows a whole tree and looks at it once a frame. The first rises when this very object is
    // moved inside its parent, the second when its children or components come, go, change their order or are
    // switched.
    uint32_t Moves() const { return _moves; }
    uint32_t TreeChanges() const { return _treeChanges; }

  private:
    friend class Hooks;
    friend class TemplateCopy;
    friend SceneObject* Create(std::string name, SceneObject* parent);

    explicit SceneObject(std::string name);
    ~SceneObject();

    // Templates are searched as if they were in a scene.
    bool CountsAsActive() const { return _activeInHierarchy || (!_scene && _active); }
    void MarkMoved() const;
    void Refresh() const;
    void FollowRule(Component& component);
    std::vector<SceneObject*>* Siblings() const;
    template <class T, class Visit>
    bool VisitBelow(Inactive inactive, const Visit& visit) const;

    std::string _name, _tag;
    mutable SceneObject* _copy = nullptr;  // while its tree is being copied
    SceneObject* _parent = nullptr;
    Scene* _scene = nullptr;
    std::vector<SceneObject*> _children;
    std::vector<Component*> _components;
    int8_t _layer = 0;
    bool _active = true, _activeInHierarchy = false;
    bool _dying = false;      // this or one above it is to be destroyed
    bool _destroyed = false;  // Destroy was asked for this very object
    bool _hadDestroyedChildren = false;
    uint32_t _moves = 0, _treeChanges = 0;

    mutable glm::vec3 _localPosition{0, 0, 0};
    glm::quat _localRotation{1, 0, 0, 0};
    glm::vec3 _localScale{1, 1, 1};
    PlaceRule* _placeRule = nullptr;

    // Follows from the above and the parents. Whoever is stale has told all below.
    mutable glm::mat4 _world{1};
    mutable glm::quat _worldRotation{1, 0, 0, 0};
    mutable glm::vec3 _worldSigns{1, 1, 1};
    mutable uint32_t _changes = 1;
    mutable bool _stale = true;
};

// Tells once whether an object has moved since it was last asked; any number can watch.
class TransformWatch {
  public:
    explicit TransformWatch(Ref<SceneObject> object = {}) : _object(std::move(object)) {}
    bool Changed() {
        if (!_object) return false;
        const uint32_t count = _object->ChangeCount();
        return std::exchange(_seen, count) != count;
    }

  private:
    Ref<SceneObject> _object;
    uint32_t _seen = 0;
};

// At the top of the active scene, or below the parent.
SceneObject* Create(std::string name, SceneObject* parent = nullptr);

// At the end of the frame. At once the object leaves its parent's children, all searches and the layout, and
// nothing in it is updated, stepped, touched or drawn any more. On nothing, or a second time: nothing.
void Destroy(SceneObject* object);
void Destroy(Component* component);
template <class T>
void Destroy(const Ref<T>& ref) {
    Destroy(ref.Get());
}

template <class T>
T* SceneObject::Add() {
    return static_cast<T*>(Add(ComponentType::Of<T>()));
}

template <class T>
T* SceneObject::Get() const {
    for (Component* component : _components) {
        if (component->_dying) continue;
        if (T* found = ComponentAs<T>(component)) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> all;
    for (Component* component : _components) {
        if (component->_dying) continue;
        if (T* found = ComponentAs<T>(component)) all.push_back(found);
    }
    return all;
}

template <class T, class Visit>
bool SceneObject::VisitBelow(Inactive inactive, const Visit& visit) const {
    for (Component* component : _components) {
        if (component->_dying) continue;
        T* const found = ComponentAs<T>(component);
        if (found && visit(found)) return true;
    }
    for (const SceneObject* child : _children) {
        if (inactive == Inactive::Skip && !child->_active) continue;
        if (child->VisitBelow<T>(inactive, visit)) return true;
    }
    return false;
}

template <class T>
T* SceneObject::GetBelow(Inactive inactive) const {
    T* result = nullptr;
    if (inactive == Inactive::Include || CountsAsActive()) {
        VisitBelow<T>(inactive, [&](T* found) {
            result = found;
            return true;
        });
    }
    return result;
}

template <class T>
std::vector<T*> SceneObject::GetAllBelow(Inactive inactive) const {
    std::vector<T*> all;
    if (inactive == Inactive::Include || CountsAsActive()) {
        VisitBelow<T>(inactive, [&](T* found) {
            all.push_back(found);
            return false;
        });
    }
    return all;
}

template <class T>
T* SceneObject::GetAbove(Inactive inactive) const {
    for (const SceneObject* at = this; at; at = at->_parent) {
        if (inactive == Inactive::Skip && !at->CountsAsActive()) continue;
        if (T* found = at->Get<T>()) return found;
    }
    return nullptr;
}

}
