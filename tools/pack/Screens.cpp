#include "tools/pack/Screens.h"

#include <algorithm>

#include "platform/core/Format.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UITransitionBehaviour.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/windows/SoloWindowView.h"

namespace Pack {

using namespace Platform;
using namespace Tovanel::UI;

namespace {

// Null where the class has no such field, or one of another type.
template <class T>
const T* FieldOf(Component& component, std::string_view name) {
    const FieldPlace place = component.Type().authored->find(component, name);
    return place.at && *place.type == typeid(T) ? static_cast<const T*>(place.at) : nullptr;
}

// What stands below another runner is that one's.
void AddNodesOfBehaviours(const SceneObject& object, std::vector<std::string>& nodes) {
    for (const UIBehaviour* behaviour : object.GetAll<UIBehaviour>())
        if (!std::ranges::count(nodes, behaviour->node)) nodes.push_back(behaviour->node);
    for (const SceneObject* child : object.Children())
        if (!child->Get<UIParent>()) AddNodesOfBehaviours(*child, nodes);
}

std::vector<std::string> NodesOf(UIParent& runner) {
    std::vector<std::string> nodes{UIParent::BaseNodeName, "Exit"};
    for (const Door& door : Need(FieldOf<std::vector<Door>>(runner, "doors"))) nodes.push_back(door.Name());
    // The manager adds this door.
    if (runner.Object().Get<SoloWindowView>()) nodes.push_back("Window");
    AddNodesOfBehaviours(runner.Object(), nodes);
    return nodes;
}

}

void Screens::Add(const Item& item, SceneObject* top) {
    const JsonText json(item.Bytes());
    bool isOpen = false;
    json.Root().Member("open").Get(isOpen);
    _templates[item.Name] = {&item, top, isOpen};
    NoteWrittenFields(json.Root());
}

void Screens::NoteWrittenFields(const JsonValue& json) {
    const auto note = [this](const std::string& type, const JsonValue& fields) {
        for (std::string& field : fields.Names())
            _writtenFields[type.substr(type.rfind(':') + 1)].insert(std::move(field));
    };
    for (size_t i = 0; json.IsList() && i < json.Size(); ++i) NoteWrittenFields(json.Element(i));
    if (!json.IsObject()) return;
    if (std::string type; json.Member("type").Get(type)) note(type, json);
    for (const std::string& name : json.Names()) {
        const JsonValue member = json.Member(name);
        if (member.IsObject() && std::isupper(uint8_t(name[0]))) note(name, member);
        NoteWrittenFields(member);
    }
}

// Alone or in a list.
template <class T>
std::vector<const T*> Screens::WrittenFields(Component& component) {
    std::vector<const T*> found;
    for (const std::string& name : _writtenFields[component.Type().name]) {
        if (const T* one = FieldOf<T>(component, name)) found.push_back(one);
        if (const auto* list = FieldOf<std::vector<T>>(component, name))
            for (const T& one : *list) found.push_back(&one);
    }
    return found;
}

std::vector<std::string> Screens::CheckAll() {
    for (const auto& [address, known] : _templates) {
        _checked = &known;
        if (known.Top && !known.IsOpen) Check(*known.Top, {});
    }
    return std::move(_errors);
}

void Screens::Check(SceneObject& object, Nodes nodes) {
    UIParent* const runner = object.Get<UIParent>();
    if (runner) nodes = NodesOf(*runner);
    for (Component* component : object.Components()) {
        // A door that is a field of anything else gets a root of its own.
        for (const Door* door : WrittenFields<Door>(*component))
            CheckDoor(*door, component == runner ? nodes : Nodes());
        for (const auto* destination : WrittenFields<UITransitionDestination>(*component)) {
            CheckNode(destination->From, nodes);
            CheckNode(destination->To, nodes);
        }
        for (const auto* root : WrittenFields<UIManager::RootPreset>(*component))
            if (!root->Template) CheckAddress<UIRoot>("ui/roots/" + root->Key, "root", root->Key);
    }
    if (UIWindow* window = object.Get<UIWindow>())
        CheckEdgeClass(Need(FieldOf<std::string>(*window, "exit")));
    for (SceneObject* child : object.Children()) Check(*child, nodes);
}

void Screens::CheckDoor(const Door& door, const Nodes& nodes) {
    if (!door.windowTemplate) CheckAddress<UIWindow>(door.window, "window", door.window);
    CheckEdgeClass(door.in);
    CheckEdgeClass(door.back);
    CheckNode(door.nextNode, nodes);
    for (const Door::NextNodeInfo& exit : door.nextNodes) CheckNode(exit.node, nodes);
}

void Screens::CheckNode(const std::string& name, const Nodes& nodes) {
    if (name.empty() || nodes.empty() || std::ranges::count(nodes, name)) return;
    std::string known;
    for (const std::string& node : nodes) known += (known.empty() ? "" : ", ") + node;
    Fail(name, Format("there is no node and no door \"{0}\"; there are {1}", name, known));
}

void Screens::CheckEdgeClass(const std::string& name) {
    if (name.empty()) return;
    const ComponentType* const type = ComponentType::ByName(name);
    if (!type || !type->make || !ComponentAs<UITransitionBehaviour>(MakeTemplate(name)->Add(*type)))
        Fail(name, Format("there is no class of edges \"{0}\"", name));
}

template <class Runner>
void Screens::CheckAddress(const std::string& address, std::string_view kind, const std::string& written) {
    const auto named = _templates.find(address);
    if (named == _templates.end() || (named->second.Top && !named->second.Top->Get<Runner>()))
        Fail(written, Format("there is no {0} at \"{1}\"", kind, address));
}

void Screens::Fail(const std::string& written, const std::string& what) {
    const std::string_view text = _checked->Source->Bytes();
    const size_t at = text.find(written + '"');
    const auto line = 1 + std::ranges::count(text.substr(0, at == text.npos ? 0 : at), '\n');
    _errors.push_back(Format("{0}:{1}: {2}", _checked->Source->Path, line, what));
}

}
