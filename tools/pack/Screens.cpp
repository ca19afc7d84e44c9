/*
 * Walks a template's objects from the top down and checks the names that its fields hold as plain
 * text. Names that can be judged here, those of nodes and of edge classes, become errors at once;
 * names of sounds, windows, roots and other assets are noted in the item's Seeks, and what the
 * template provides goes into its Offers. The authored type of each component drives the walk by
 * calling the See methods back for its fields. The component being inspected and the nodes of its
 * runner are kept as state between these calls, so both must be set before an inspection begins.
 */
#include "tools/pack/Screens.h"

#include <algorithm>

#include "app/session/SceneDirector.h"
#include "platform/core/Format.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "tools/pack/JsonLine.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/graph/UITransitionBehaviour.h"
#include "ui/framework/windows/SoloWindowView.h"
#include "ui/framework/windows/WindowKey.h"

namespace Pack {

using namespace Platform;
using namespace Tovanel::UI;

namespace {

// Null where it is of another type.
template <class T>
const T* As(const FieldPlace& place) {
    // The types must match exactly: a place that holds a class derived from T gives null too.
    return place.at && *place.type == typeid(T) ? static_cast<const T*>(place.at) : nullptr;
}

template <class T>
const T* FieldOf(Component& component, std::string_view name) {
    // The component's type must have an authored part, as it is used here without a test.
    return As<T>(component.Type().authored->find(component, name));
}

// What stands below another runner is that one's.
void AddNodesOfBehaviours(const SceneObject& object, std::vector<std::string>& nodes) {
    // Several behaviours may share a node, and its name is listed once.
    for (const UIBehaviour* behaviour : object.GetAll<UIBehaviour>())
        if (!std::ranges::count(nodes, behaviour->node)) nodes.push_back(behaviour->node);
    for (const SceneObject* child : object.Children())
        if (!child->Get<UIParent>()) AddNodesOfBehaviours(*child, nodes);
}

// Gathers every name that a door or transition of this runner may lead to: the two fixed nodes,
// its doors, and the nodes of the behaviours on and below it, down to the next runner.
std::vector<std::string> NodesOf(UIParent& runner) {
    std::vector<std::string> nodes{UIParent::BaseNodeName, "Exit"};
    for (const Door& door : Need(FieldOf<std::vector<Door>>(runner, "doors"))) nodes.push_back(door.Name());
    // The manager adds this door.
    if (runner.Object().Get<SoloWindowView>()) nodes.push_back("Window");
    AddNodesOfBehaviours(runner.Object(), nodes);
    return nodes;
}

// The fields whose texts name something.
constexpr std::pair<std::string_view, Sought> s_namingFields[] = {
    {"sound", Sought::Sound},       {"soundName", Sought::Sound},    {"SoundName", Sought::Sound},
    {"onSoundName", Sought::Sound}, {"offSoundName", Sought::Sound}, {"richBody", Sought::Asset},
};

class ScreenChecker final : private FieldInspector {
  public:
    // An item whose file marks it as open is spared the checks for unknown nodes and unset
    // references, while its edge classes are still checked.
    explicit ScreenChecker(Item& item) : _item(item) {
        JsonText(item.Bytes()).Root().Member("open").Get(_isOpen);
    }

    // With the nodes of the runner above it.
    void Check(SceneObject& object, std::vector<std::string> nodes);

    std::vector<std::string> Errors;

  private:
    void SeeText(const char* name, const std::string& text) override;
    void SeeRecord(const char* name, const FieldPlace& record) override;
    void SeeUnsetRef(const char* name) override;

    void CheckDoor(const Door& door);
    void CheckNode(const std::string& name);
    void CheckEdgeClass(const std::string& name);
    void Seek(Sought kind, const std::string& name);
    // `written` is sought in the file, for the line.
    void Fail(const std::string& written, const std::string& what);

    Item& _item;
    // It is for others to stand on, who may add nodes and fill references.
    bool _isOpen = false;
    Component* _component = nullptr;
    // The names of its runner's nodes and doors; empty outside of any runner.
    const std::vector<std::string>* _nodes = nullptr;
};

void ScreenChecker::Check(SceneObject& object, std::vector<std::string> nodes) {
    // The list is this call's own copy, so a nested runner replaces it for its subtree alone, and
    // its siblings keep the names of the runner above.
    if (UIParent* const runner = object.Get<UIParent>()) nodes = NodesOf(*runner);
    // Points at this call's parameter. The calls for the children move it to their own, which are
    // gone afterwards, so the components here must be inspected before the descent.
    _nodes = &nodes;
    for (Component* component : object.Components()) {
        _component = component;
        if (const AuthoredType* authored = component->Type().authored) authored->inspect(*component, *this);
    }
    // The exit of a window is a plain text field that names a class, which SeeText would pass
    // over.
    if (UIWindow* window = object.Get<UIWindow>())
        CheckEdgeClass(Need(FieldOf<std::string>(*window, "exit")));
    // An object with a scene state is itself named after an asset, so its name is sought like a
    // written one.
    if (object.Get<App::SceneState>()) Seek(Sought::Asset, object.Name());
    for (SceneObject* child : object.Children()) Check(*child, nodes);
}

void ScreenChecker::SeeText(const char* name, const std::string& text) {
    // Field names are compared with their case, which is why both "soundName" and "SoundName"
    // stand in the table.
    for (const auto& [field, kind] : s_namingFields)
        if (field == name) Seek(kind, text);
}

// Picks out the record types that hold names and lets all others pass. A root preset with a
// template of its own needs no search; one without it and with the key "Main" seeks
// "ui/roots/Main".
void ScreenChecker::SeeRecord(const char*, const FieldPlace& record) {
    if (const auto* door = As<Door>(record)) {
        CheckDoor(*door);
    } else if (const auto* destination = As<UITransitionDestination>(record)) {
        CheckNode(destination->From);
        CheckNode(destination->To);
    } else if (const auto* key = As<WindowKey>(record)) {
        Seek(Sought::WindowKey, *key);
    } else if (const auto* root = As<UIManager::RootPreset>(record); root && !root->Template) {
        Seek(Sought::Root, "ui/roots/" + root->Key);
    } else if (const auto* call = As<AuthoredCall>(record); call && call->call.ends_with("PlaySound")) {
        Seek(Sought::Sound, call->text);
    }
}

// The type's name serves as the text to look up, so the error points to where the component is
// written in the file.
void ScreenChecker::SeeUnsetRef(const char* name) {
    if (_isOpen) return;
    const std::string& type = _component->Type().name;
    Fail(type, Format("a \"{0}\" of {1} on {2} is not set (one that may stay empty is an OptionalRef)", name,
                      type, _component->Object().Path()));
}

void ScreenChecker::CheckDoor(const Door& door) {
    // A door that carries its window's template has nothing to look for by name.
    if (!door.windowTemplate) Seek(Sought::Window, door.window);
    // Each door of the manager makes a window key: one named "Town" offers "TownUI", which a
    // WindowKey in this or another asset may seek.
    if (ComponentAs<UIManager>(_component)) _item.Offers.push_back({Sought::WindowKey, door.Name() + "UI"});
    CheckEdgeClass(door.in);
    CheckEdgeClass(door.back);
    // A door that is a field of anything else gets a root of its own.
    if (!ComponentAs<UIParent>(_component)) return;
    CheckNode(door.nextNode);
    for (const Door::NextNodeInfo& exit : door.nextNodes) CheckNode(exit.node);
}

void ScreenChecker::CheckNode(const std::string& name) {
    // An empty name means no node is asked for, and an empty list means there is no runner to
    // judge by; neither is an error.
    if (_isOpen || name.empty() || _nodes->empty() || std::ranges::count(*_nodes, name)) return;
    std::string known;
    for (const std::string& node : *_nodes) known += (known.empty() ? "" : ", ") + node;
    Fail(name, Format("there is no node and no door \"{0}\"; there are {1}", name, known));
}

void ScreenChecker::CheckEdgeClass(const std::string& name) {
    if (name.empty()) return;
    const ComponentType* const type = ComponentType::ByName(name);
    // A known name is not enough: the class must be one that can be made, and an instance put on a
    // template built for this test must prove to be a transition behaviour. An abstract class or
    // some other component fails.
    if (!type || !type->make || !ComponentAs<UITransitionBehaviour>(MakeTemplate(name)->Add(*type)))
        Fail(name, Format("there is no class of edges \"{0}\"", name));
}

void ScreenChecker::Seek(Sought kind, const std::string& name) {
    const Mention mention{kind, name};
    // A mention is noted once per item however many fields repeat it. Whether anything offers it
    // is not decided here.
    if (!name.empty() && !std::ranges::count(_item.Seeks, mention)) _item.Seeks.push_back(mention);
}

void ScreenChecker::Fail(const std::string& written, const std::string& what) {
    Errors.push_back(
        Format("{0}:{1}: {2}", _item.Path, LineOfName(_item.Bytes(), written).value_or(1), what));
}

}

std::vector<std::string> CheckScreen(Item& item, SceneObject& top) {
    // Just the top object makes the item a window or a root that others can find by the item's
    // name; windows nested below offer nothing.
    if (top.Get<UIWindow>()) item.Offers.push_back({Sought::Window, item.Name});
    if (top.Get<UIRoot>()) item.Offers.push_back({Sought::Root, item.Name});
    ScreenChecker checker(item);
    checker.Check(top, {});
    return std::move(checker.Errors);
}

}
