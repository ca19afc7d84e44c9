/*
 * Builds detached trees of scene objects and copies them. CopyTree goes over the original three
 * times: it checks that the fields can be copied, makes the objects and components, then copies
 * the authored fields. Meanwhile the originals hold links to their copies in _copy, through which
 * CopyOf turns a reference inside the original tree into one inside the copy. The links live in
 * the original itself, so two threads can't copy one tree at once, and they are null again once
 * CopyTree returns.
 */
#pragma once

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Hooks.h"

namespace Platform {

// Builds trees outside every scene, and copies them into one.
class TemplateCopy {
  public:
    // The last owner to let go ends the tree through Hooks::Delete rather than a plain delete.
    static std::shared_ptr<SceneObject> Own(SceneObject* top) {
        return {top, [](SceneObject* owned) { Hooks::Delete(*owned); }};
    }
    static std::shared_ptr<SceneObject> NewTop(std::string name) {
        return Own(new SceneObject(std::move(name)));
    }

    static SceneObject* NewChild(SceneObject& parent, std::string name) {
        auto* child = new SceneObject(std::move(name));
        child->_parent = &parent;
        child->_scene = parent._scene;
        child->_dying = parent._dying;
        parent._children.push_back(child);
        return child;
    }

    static SceneObject* CopyTree(const SceneObject& original, SceneObject* parent, Scene* scene) {
        NeedKnownFields(original);
        SceneObject* const copy = MakeObjects(original, parent, scene);
        CopyFields(original);
        return copy;
    }

    static void Place(SceneObject& copy, SceneObject* parent, Scene* scene) {
        copy._parent = parent;
        copy._scene = scene;
        // The parent and scene are set before the sibling list is asked for. Where there is no
        // list, the copy is linked upwards but listed nowhere.
        if (auto* siblings = copy.Siblings()) siblings->push_back(&copy);
        copy._stale = false;
        copy.MarkMoved();
    }

    static SceneObject* CopyOf(const SceneObject* object) { return object ? object->_copy : nullptr; }
    static Component* CopyOf(const Component* component) { return component ? component->_copy : nullptr; }
    // For fields that were read after somebody asked for places.
    static void ForgetPlaces(const SceneObject& object) {
        object._stale = true;
        for (const SceneObject* child : object._children) ForgetPlaces(*child);
    }
    static void SwitchOff(SceneObject& object) { object._active = false; }
    static void SetEnabled(Component& component, bool enabled) { component._enabled = enabled; }

  private:
    // Runs before anything is allocated, so a type whose fields can't be copied throws while there
    // is no half-made tree to clean up.
    static void NeedKnownFields(const SceneObject& original) {
        for (const Component* component : original._components) {
            const ComponentType& type = component->Type();
            if (type.hasFields && !type.authored)
                throw InvalidOperation("The fields of " + type.name +
                                       " can't be copied: it lacks COMPONENT(…)");
        }
        for (const SceneObject* child : original._children) NeedKnownFields(*child);
    }

    static SceneObject* MakeObjects(const SceneObject& original, SceneObject* parent, Scene* scene) {
        auto* copy = new SceneObject(original._name);
        original._copy = copy;
        copy->_parent = parent;
        copy->_scene = scene;
        copy->_tag = original._tag;
        copy->_layer = original._layer;
        copy->_active = original._active;
        copy->_localPosition = original._localPosition;
        copy->_localRotation = original._localRotation;
        copy->_localScale = original._localScale;
        copy->_components.reserve(original._components.size());
        for (const Component* component : original._components) {
            // A dying component gets no copy and no link, so CopyFieldsBelow skips it. Later ones
            // move up, which is why the Instantiate that takes a component counts the living ones
            // before it: of A, a dying B and C, C has index 1 in the copy.
            if (component->_dying) continue;
            Component* const made = component->Type().make();
            component->_copy = made;
            made->_object = copy;
            made->_type = component->_type;
            made->_enabled = component->_enabled;
            copy->_components.push_back(made);
            copy->FollowRule(*made);
        }
        copy->_children.reserve(original._children.size());
        for (const SceneObject* child : original._children) {
            copy->_children.push_back(MakeObjects(*child, copy, scene));
        }
        return copy;
    }

    static void CopyFields(const SceneObject& original) {
        // Its destructor clears the links even when copying a field throws; otherwise a later
        // CopyOf would still give objects of this copy.
        struct Forget {
            const SceneObject& top;
            ~Forget() { ForgetCopies(top); }
        } const forget{original};
        CopyFieldsBelow(original);
    }
    static void CopyFieldsBelow(const SceneObject& original) {
        for (const Component* component : original._components) {
            const AuthoredType* authored = component->Type().authored;
            if (authored && component->_copy) authored->copy(*component, *component->_copy);
        }
        for (const SceneObject* child : original._children) CopyFieldsBelow(*child);
    }
    static void ForgetCopies(const SceneObject& original) {
        original._copy = nullptr;
        for (const Component* component : original._components) component->_copy = nullptr;
        for (const SceneObject* child : original._children) ForgetCopies(*child);
    }
};

}
