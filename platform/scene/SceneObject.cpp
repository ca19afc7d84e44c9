/*
 * Keeps the tree of objects and components, and with it names, tags, scenes and activity. A switch
 * or a new parent is stored first and then handed to Hooks, so hooks that follow see the new
 * state. An object is listed by its parent or, at the top, by its scene; Siblings gives that list,
 * and a move must take the object out before the parent or scene changes and enter it again
 * afterwards.
 */
#include "platform/scene/SceneObject.h"

#include <algorithm>

#include "platform/core/FirstWith.h"
#include "platform/core/Log.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Hooks.h"
#include "platform/scene/NameIndex.h"
#include "platform/scene/Scene.h"

namespace Platform {

namespace {

Details::RoutineList& ComponentRoutines() {
    static Details::RoutineList list;
    return list;
}

// One list of routines is stepped in two stages of the frame. The flag is true only for the step
// at the end.
const Loop::Turn s_routines(Stage::Routines, [] { ComponentRoutines().Step(false); });
const Loop::Turn s_routinesAtEnd(Stage::EndOfFrame, [] { ComponentRoutines().Step(true); });

std::vector<const ComponentType*>& AllTypes() {
    // Made on first use, so that types may register while statics are still being set up, in
    // whatever order.
    static std::vector<const ComponentType*> all;
    return all;
}

}

const std::vector<const ComponentType*>& ComponentType::All() { return AllTypes(); }

bool ComponentType::IsNamed(std::string_view other) const {
    if (!other.ends_with(name)) return false;
    // If the full type name is Game::Door and name is Door, then "Door" and "Game::Door" match.
    // "ame::Door" does not, because the added "::" makes the match begin at a whole part.
    return other.size() == name.size() || ("::" + TypeName(*info)).ends_with("::" + std::string(other));
}

const ComponentType* ComponentType::ByName(std::string_view name) {
    const ComponentType* found = nullptr;
    for (const ComponentType* type : AllTypes()) {
        // On a second match exchange gives the first one back, so an ambiguous name finds nothing
        // instead of whichever type registered earlier.
        if (type->authored && type->IsNamed(name) && std::exchange(found, type)) return nullptr;
    }
    return found;
}

const ComponentType& ComponentType::Register(ComponentType type) {
    // The index is the type's place in All(), which stays true because types are only appended.
    type.index = int32_t(AllTypes().size());
    // Each type has its own allocation that is not freed, so references to it stay good when the
    // list grows.
    AllTypes().push_back(new ComponentType(std::move(type)));
    return *AllTypes().back();
}

Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
    // Setting the value it already has calls nothing.
    if (std::exchange(_enabled, enabled) != enabled) Hooks::SwitchComponent(*this);
}

bool Component::IsActiveAndEnabled() const { return _enabled && _object->IsActiveInHierarchy(); }

RoutineHandle Component::Start(Routine<> routine) {
    // An object can be dying and still active, so both are checked. The caller gets an empty
    // handle.
    if (!_object->IsActiveInHierarchy() || _dying || _object->IsDying()) {
        Log::Error(_object->Path() + " is not active and starts no routine");
        return {};
    }
    return ComponentRoutines().Start(std::move(routine), &_routines, true);
}

SceneObject::SceneObject(std::string name) : _name(std::move(name)) {}

SceneObject::~SceneObject() {
    // The object owns its components. Its children are not deleted here.
    for (Component* component : _components) delete component;
}

void SceneObject::SetName(std::string name) {
    // Only active objects that are not dying are in the index, so others just change the name.
    const bool listed = _activeInHierarchy && !_dying;
    if (listed) NameIndex::Names().Remove(_name, *this);
    _name = std::move(name);
    if (listed) NameIndex::Names().Add(_name, *this);
}

void SceneObject::SetTag(std::string tag) {
    const bool listed = _activeInHierarchy && !_dying;
    if (listed) NameIndex::Tags().Remove(_tag, *this);
    _tag = std::move(tag);
    if (listed) NameIndex::Tags().Add(_tag, *this);
}

void SceneObject::SetLayerRecursively(int layer) {
    SetLayer(layer);
    for (SceneObject* child : _children) child->SetLayerRecursively(layer);
}

std::string SceneObject::Path() const { return _parent ? _parent->Path() + "/" + _name : _name; }

void SceneObject::SetActive(bool active) {
    if (_active == active) return;
    _active = active;
    SceneObject* const top = this;
    Hooks::FollowActivity({&top, 1});
}

Component* SceneObject::Add(const ComponentType& type) {
    if (!type.make) throw InvalidOperation(type.name + " cannot be made by itself");
    Component* const component = type.make();
    // Owner, type and list entry are set before Hooks::Added, as hooks may ask for them.
    component->_object = this;
    component->_type = &type;
    _components.push_back(component);
    FollowRule(*component);
    Hooks::Added(*component);
    return component;
}

std::vector<SceneObject*>* SceneObject::Siblings() const {
    if (_parent) return &_parent->_children;
    // Null for an object with neither parent nor scene, so callers have to check.
    return _scene ? &_scene->_topObjects : nullptr;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (parent == _parent || _destroyed || (_dying && Hooks::HasBegunToEnd(*this))) return;
    if (parent && parent->IsBelow(*this)) throw ArgumentError(Path() + " cannot go below itself", "parent");
    // Read while the old parent still applies; afterwards the world place could not be worked out.
    const glm::vec3 position = WorldPosition(), scale = WorldScale();
    const glm::quat rotation = WorldRotation();

    if (auto* siblings = Siblings()) std::erase(*siblings, this);
    if (_parent) ++_parent->_treeChanges;
    _parent = parent;
    // At the top an object stays in the scene it has, and one without a scene goes to the active
    // one.
    Scene* const scene = parent ? parent->_scene : (_scene ? _scene : ActiveScene().get());
    if (scene != _scene) {
        for (SceneObject* object : Children(true, true)) object->_scene = scene;
    }
    if (auto* siblings = Siblings()) siblings->push_back(this);

    // MarkMoved skips a stale object, so the flag is cleared to make the change of parent count.
    _stale = false;
    MarkMoved();
    if (keep == Keep::World) {
        const glm::vec3 above = parent ? parent->WorldScale() : glm::vec3(1);
        // A world scale of 6 below a parent scaled by 2 becomes 3. Below a scale of 0 no value
        // could restore it, so the world scale is stored undivided.
        for (int i = 0; i < 3; ++i) _localScale[i] = above[i] == 0 ? scale[i] : scale[i] / above[i];
        SetWorldRotation(rotation);
        SetWorldPosition(position);
        // The scale was written directly, and the two setters do nothing when their value is
        // unchanged, so the change is marked here.
        MarkMoved();
    }

    // Remembered because MarkDying takes over the state of the new parent. What has left a dying
    // tree is enabled again, after its activity has been followed.
    const bool wasDying = _dying;
    Hooks::MarkDying(*this, parent && parent->_dying);
    SceneObject* const top = this;
    Hooks::FollowActivity({&top, 1});
    if (wasDying && !_dying) Hooks::EnableAgain(*this);
    // Both loops walk copies, since OnParentChanged may change the tree or the components.
    for (SceneObject* object : Children(true, true)) {
        for (Component* component : std::vector(object->_components)) {
            if (component->_created && !component->_ended)
                Hooks::Call(*component, &Component::OnParentChanged, "OnParentChanged");
        }
    }
}

void SceneObject::AttachAt(SceneObject& parent) {
    // The local values are reset right below, so keeping the world place would be wasted work.
    SetParent(&parent, Keep::Local);
    SetLocalPosition({0, 0, 0});
    SetLocalRotation({1, 0, 0, 0});
    SetLocalScale({1, 1, 1});
    SetLayerRecursively(parent._layer);
}

SceneObject* SceneObject::Child(int index) const {
    if (index < 0 || index >= ChildCount()) throw ArgumentOutOfRange("index", Path() + " has no such child");
    return _children[size_t(index)];
}

SceneObject* SceneObject::ChildByName(std::string_view name) const {
    auto* const found =
        FirstWith(_children, [](const SceneObject* c) -> std::string_view { return c->_name; }, name);
    return found ? *found : nullptr;
}

SceneObject* SceneObject::ChildByPath(std::string_view path) const {
    const size_t slash = path.find('/');
    // "a/b/c" looks for the child "a" and hands "b/c" on to it. Without a slash, find gives npos
    // and the whole text is one name.
    SceneObject* const child = ChildByName(path.substr(0, slash));
    return child && slash != std::string_view::npos ? child->ChildByPath(path.substr(slash + 1)) : child;
}

// An object comes before what is below it, and siblings keep their order. The result is a separate
// list, so callers may change the tree while walking it.
std::vector<SceneObject*> SceneObject::Children(bool recursive, bool withSelf) const {
    std::vector<SceneObject*> all;
    if (withSelf) all.push_back(const_cast<SceneObject*>(this));
    for (SceneObject* child : _children) {
        if (recursive) {
            const std::vector<SceneObject*> below = child->Children(true, true);
            all.insert(all.end(), below.begin(), below.end());
        } else {
            all.push_back(child);
        }
    }
    return all;
}

void SceneObject::DestroyChildren() {
    for (SceneObject* child : Children()) Destroy(child);
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    // Starts at the object itself, so an object counts as below itself. SetParent needs this to
    // refuse an object as its own parent.
    const SceneObject* at = this;
    while (at && at != &other) at = at->_parent;
    return at;
}

int SceneObject::SiblingIndex() const {
    const auto* siblings = Siblings();
    return siblings ? int(std::ranges::find(*siblings, this) - siblings->begin()) : 0;
}

void SceneObject::SetSiblingIndex(int index) {
    auto* siblings = Siblings();
    if (!siblings || _destroyed) return;
    std::erase(*siblings, this);
    // The limit is taken after the erase: of three siblings two remain, so an index of 2 or more
    // puts the object last.
    siblings->insert(siblings->begin() + std::clamp(index, 0, int(siblings->size())), this);
    if (_parent) ++_parent->_treeChanges;
}

void SceneObject::MoveToLast() { SetSiblingIndex(INT32_MAX); }

SceneObject* Create(std::string name, SceneObject* parent) {
    auto* object = new SceneObject(std::move(name));
    object->_parent = parent;
    object->_scene = parent ? parent->_scene : ActiveScene().get();
    if (auto* siblings = object->Siblings()) siblings->push_back(object);
    // Set before FollowActivity, so an object made below a dying parent is already dying when its
    // activity is looked at.
    object->_dying = parent && parent->_dying;
    Hooks::FollowActivity({&object, 1});
    return object;
}

void Destroy(SceneObject* object) {
    // Null is accepted and does nothing.
    if (object) Hooks::DestroyLater(*object);
}
void Destroy(Component* component) {
    if (component) Hooks::DestroyLater(*component);
}

}
