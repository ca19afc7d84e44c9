#pragma once

#include <initializer_list>
#include <vector>

namespace Platform {

class AuthoredReader;
class JsonValue;
class SceneObject;

// A member that an object of a template may have in place of whole components, such as "fill": 32. Those who
// know the components bring their forms: static const ShortForm::Register s_forms({{"fill", …}, …});
struct ShortForm {
    const char* Name;
    // The components that it needs, before any field is read. May be none.
    void (*Add)(SceneObject& object, const JsonValue& value);
    // After the fields of the components that stand beside it, and after the forms registered before it.
    void (*Read)(SceneObject& object, const JsonValue& value, AuthoredReader& reader);

    struct Register {
        Register(std::initializer_list<ShortForm> forms) { All().insert(All().end(), forms); }
    };
    static std::vector<ShortForm>& All();

    // Adds what goes without saying, to children before their parent.
    static inline void (*Imply)(SceneObject& object) = nullptr;
};

}
