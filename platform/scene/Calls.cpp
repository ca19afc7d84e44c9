/*
 * Runs calls that authored texts name, either "Name" or "Component.Name", on the components of an
 * object. Reading a call settles its target and checks that the call exists there; running it
 * looks the name up again and passes the argument on.
 */
#include "platform/scene/Calls.h"

#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"

namespace Platform {

namespace {

// Without an argument it only looks whether there is such a call.
bool CallEach(SceneObject& object, std::string_view name, const CallArgument* argument) {
    const size_t dot = name.rfind('.');
    bool called = false;
    // Loops over a copy, since a call may add or remove components.
    for (Component* component : std::vector(object.Components())) {
        const ComponentType& type = component->Type();
        if (!type.authored || (dot != name.npos && !type.IsNamed(name.substr(0, dot)))) continue;
        // Does not stop at the first success: each component that matches gets the call. Without a
        // dot, npos + 1 is 0 and the whole name is passed.
        called |= type.authored->call(*component, name.substr(dot + 1), argument);
    }
    return called;
}

SceneObject* TargetIn(SceneObject& tree, std::string_view call) {
    if (call.find('.') == call.npos) return &tree;
    for (SceneObject* object : tree.Children(true, true))
        if (CallEach(*object, call, nullptr)) return object;
    // Falls back to the top, so that the reader's complaint has an object to name.
    return &tree;
}

}

bool CallByName(SceneObject& object, std::string_view name, const CallArgument& argument) {
    return CallEach(object, name, &argument);
}

void AuthoredCall::ReadAuthored(const JsonValue& from, AuthoredReader& reader) {
    if (!from.Get(call)) reader.ReadFields(from, *this);
    if (call.empty()) return;
    if (!target && reader.Tree()) target = TargetIn(*reader.Tree(), call);
    if (target && !CallEach(*target, call, nullptr))
        reader.Complain(target->Path() + " has no call \"" + call + "\"");
}

void AuthoredCall::Run() const {
    if (!target || call.empty()) return;
    // Text goes before the number, which is passed only when the text is empty.
    const CallArgument argument = text.empty() ? CallArgument(number) : CallArgument(text);
    if (!CallByName(*target, call, argument)) Log::Warning(target->Path() + " has no call \"" + call + "\"");
}

}
