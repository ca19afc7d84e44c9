#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/core/Each.h"
#include "platform/core/Fields.h"
#include "platform/core/Ref.h"

// What authored buttons, clips and animation events may call by name, with no argument, a number or a text:
//     CALLS(Show, Hide);
#define CALLS(...)                           \
    template <class Self, class Visitor>     \
    static void VisitCalls(Visitor& visit) { \
        EACH(CALLS_VISIT, __VA_ARGS__)       \
    }                                        \
    template <class>                         \
    friend struct ::Platform::ComponentFields
#define CALLS_VISIT(name) visit(#name, &Self::name);

namespace Platform {

class AuthoredReader;
class JsonValue;
class SceneObject;
class Component;

using CallArgument = std::variant<std::monostate, int32_t, std::string>;

// Calls the operation on every component of the object that has one of this name; false when none has.
// "ShopWindow.OnBuy" is that of one class only.
bool CallByName(SceneObject& object, std::string_view name, const CallArgument& argument = {});

// One authored call: what a button does when it is clicked. Without a target it goes to the first object of
// the tree that has its class, or else to the top; with nothing but its name it is written
// "ShopWindow.OnBuy".
struct AuthoredCall {
    Ref<SceneObject> target;
    std::string call;
    std::string text;
    int32_t number = 0;
    FIELDS(target, call, text, number);

    // Does nothing when the target is gone.
    void Run() const;
    void ReadAuthored(const JsonValue& from, AuthoredReader& reader);
};

template <class>
struct ComponentFields;

}
