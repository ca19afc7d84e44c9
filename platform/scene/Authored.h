#pragma once

#include <algorithm>
#include <array>
#include <glm/fwd.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "platform/core/Ref.h"
#include "platform/scene/Asset.h"
#include "platform/scene/OptionalRef.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Json.h"

// How the authored fields of components and data are read and copied.
namespace Platform {

class StyleSheet;

// Reads fields from an authored text. An error names the file, the path in it and what was meant perhaps.
// A type that is written in a way of its own has void ReadAuthored(const JsonValue&, AuthoredReader&).
class AuthoredReader {
  public:
    AuthoredReader(std::string file, AssetFinder& assets, SceneObject* tree)
        : _file(std::move(file)), _assets(assets), _tree(tree) {}

    template <class T>
    void Read(const JsonValue& from, T& to);

    // All members must be fields.
    template <HasFields T>
    void ReadFields(const JsonValue& from, T& to, std::string_view alsoKnown = {});

    class Below {
      public:
        Below(AuthoredReader& reader, std::string_view step) : _reader(reader), _length(reader._path.size()) {
            if (!step.empty()) reader._path += '/';
            reader._path += step;
        }
        ~Below() { _reader._path.resize(_length); }

      private:
        AuthoredReader& _reader;
        size_t _length;
    };

    void Fail(const std::string& what);
    // What is wrong but can be lived with: an error of the build, else a line in the log.
    void Complain(const std::string& what);
    void FailUnknown(std::string_view kind, std::string_view name, const std::vector<std::string>& known);
    // The first thing that was wrong; empty if all was right.
    const std::string& Error() const { return _error; }
    // Where the reader is, from the top of the text; with the file in front, for people.
    std::string Path() const { return _path.empty() ? _path : _path.substr(1); }
    std::string Place() const { return _file + ", at " + (_path.empty() ? "the top" : Path()); }

    template <class T>
    void ReadInPlace(const JsonValue& from, Asset<T>& to);

    // A reference that nobody has written takes the object of its own name, below the component's.
    template <class R>
    void CompleteRef(const Component& component, const char* name, R& field);

    // The template is only for others to stand on, who supply what it lacks.
    void LeaveOpen() { _isOpen = true; }
    bool IsStrict() const { return _assets.IsStrict() && !_isOpen; }

    // From where "#…" is sought.
    SceneObject* Tree() const { return _tree; }
    void SetTree(SceneObject* tree) { _tree = tree; }
    SceneObject* FindObject(const JsonValue& from);
    // Each name of the path is the nearest object of that name below the one before.
    SceneObject* FindBelow(SceneObject& top, std::string_view path);
    // None, and an error, where there is none.
    const StyleSheet* Styles();
    // The shades of a named colour, "sea" or "white 40%", or one colour by its numbers.
    std::vector<glm::vec4> ReadShades(const JsonValue& from);
    std::shared_ptr<void> FindAsset(const std::type_info& type, const JsonValue& from, std::string& address);

  private:
    template <class To>
    static To* Take(SceneObject& object);
    void ReadColor(const JsonValue& from, glm::vec4& to);
    // A number, or the name that the style sheet has for it among those of this field.
    void ReadMeasure(const JsonValue& from, float& to);
    static SceneObject* PartNamed(const Component& component, std::string_view field);
    void FailUnset(const Component& component, std::string_view field);

    std::string _file, _path, _error;
    AssetFinder& _assets;
    SceneObject* _tree;
    std::shared_ptr<const StyleSheet> _styles;
    bool _isOpen = false;
};

namespace Details {

template <class T>
struct IsAuthoredRef : std::false_type {};
template <class T>
struct IsAuthoredRef<Ref<T>> : std::true_type {
    using To = T;
};
template <class T>
struct IsAuthoredRef<OptionalRef<T>> : std::true_type {
    using To = T;
};
template <class T>
struct IsAuthoredAsset : std::false_type {};
template <class T>
struct IsAuthoredAsset<Asset<T>> : std::true_type {
    using To = T;
};
template <class T>
struct IsAuthoredList : std::false_type {};
template <class T>
struct IsAuthoredList<std::vector<T>> : std::true_type {};
template <class T>
struct IsAuthoredArray : std::false_type {};
template <class T, size_t N>
struct IsAuthoredArray<std::array<T, N>> : std::true_type {};
template <class T>
struct IsAuthoredOptional : std::false_type {};
template <class T>
struct IsAuthoredOptional<std::optional<T>> : std::true_type {};

template <class T>
constexpr bool IsInScene = std::is_same_v<T, SceneObject> || std::is_base_of_v<Component, T>;

// A record that needs no file of its own.
template <class T>
concept IsAuthoredData =
    HasFields<T> && std::is_default_constructible_v<T> && requires(T& data) { data.OnLoaded(); };

std::shared_ptr<SceneObject> TopOfTemplate(const std::shared_ptr<void>& found);

// The thing itself, or its copy while a tree is being copied.
SceneObject* CopyOf(const SceneObject* object);
Component* CopyOf(const Component* component);

template <class T>
void PointIntoCopy(T& field) {
    if constexpr (IsAuthoredRef<T>::value) {
        using To = typename IsAuthoredRef<T>::To;
        if constexpr (std::is_same_v<To, SceneObject>) {
            if (SceneObject* copy = CopyOf(field.Get())) field = copy;
        } else if (auto* component = dynamic_cast<Component*>(field.Get())) {
            if (Component* copy = CopyOf(component)) field = ComponentAs<To>(copy);
        }
    } else if constexpr (IsAuthoredList<T>::value || IsAuthoredArray<T>::value) {
        if constexpr (!std::is_same_v<T, std::vector<bool>>) {
            for (auto& element : field) PointIntoCopy(element);
        }
    } else if constexpr (IsAuthoredOptional<T>::value) {
        if (field) PointIntoCopy(*field);
    } else if constexpr (HasFields<T>) {
        EachField(field, [](const char*, auto& inner) { PointIntoCopy(inner); });
    }
}

}

// A class that only wraps what is on its object anyway says static constexpr bool ComesByItself = true.
template <class To>
To* AuthoredReader::Take(SceneObject& object) {
    if constexpr (std::is_same_v<To, SceneObject>) {
        return &object;
    } else {
        To* const found = object.Get<To>();
        if constexpr (requires { requires To::ComesByItself; }) {
            if (!found) return object.Add<To>();
        }
        return found;
    }
}

template <class R>
void AuthoredReader::CompleteRef(const Component& component, const char* name, R& field) {
    using To = typename Details::IsAuthoredRef<R>::To;
    if (field) return;
    if (SceneObject* const part = PartNamed(component, name)) field = Take<To>(*part);
    if (!field && std::is_same_v<R, Ref<To>> && IsStrict()) FailUnset(component, name);
}

template <class T>
void AuthoredReader::Read(const JsonValue& from, T& to) {
    if (from.IsMissing()) return;
    if constexpr (requires { to.ReadAuthored(from, *this); }) {
        to.ReadAuthored(from, *this);
    } else if constexpr (std::is_same_v<T, glm::vec4>) {
        ReadColor(from, to);
    } else if constexpr (std::is_same_v<T, float>) {
        ReadMeasure(from, to);
    } else if constexpr (Details::IsAuthoredRef<T>::value) {
        using To = typename Details::IsAuthoredRef<T>::To;
        SceneObject* const object = FindObject(from);
        if (!object) return;
        to = Take<To>(*object);
        if (!to) Fail(object->Path() + " has no " + ShortTypeName(typeid(To)));
    } else if constexpr (Details::IsAuthoredAsset<T>::value) {
        using To = typename Details::IsAuthoredAsset<T>::To;
        std::string address;
        if constexpr (Details::IsInScene<To>) {
            const auto top = Details::TopOfTemplate(FindAsset(typeid(SceneObject), from, address));
            if (!top) return;
            if constexpr (std::is_same_v<To, SceneObject>) {
                to = T(top, address);
            } else {
                To* const named = top->template Get<To>();
                if (!named) Fail(address + " has no " + ShortTypeName(typeid(To)) + " at its top");
                to = T(std::shared_ptr<To>(top, named), address);
            }
        } else {
            if constexpr (Details::IsAuthoredData<To>) {
                if (from.IsObject()) return ReadInPlace(from, to);
            }
            to = T(std::static_pointer_cast<To>(FindAsset(typeid(To), from, address)), address);
        }
    } else if constexpr (Details::IsAuthoredList<T>::value) {
        if (!from.IsList()) return Fail("a list was expected");
        to.clear();
        for (size_t i = 0; i < from.Size(); ++i) {
            const Below below(*this, std::to_string(i));
            typename T::value_type element{};
            Read(from.Element(i), element);
            to.push_back(std::move(element));
        }
    } else if constexpr (Details::IsAuthoredArray<T>::value) {
        if (!from.IsList() || from.Size() != to.size())
            return Fail("a list of " + std::to_string(to.size()) + " was expected");
        for (size_t i = 0; i < to.size(); ++i) {
            const Below below(*this, std::to_string(i));
            Read(from.Element(i), to[i]);
        }
    } else if constexpr (Details::IsAuthoredOptional<T>::value) {
        if (!to) to.emplace();
        Read(from, *to);
    } else if constexpr (std::is_enum_v<T>) {
        std::string name;
        if constexpr (Enumeration<T>) {
            if (from.Get(name)) {
                if (const auto known = FromName<T>(name)) {
                    to = *known;
                } else {
                    std::vector<std::string> names;
                    for (T value : Values<T>()) names.push_back(NameOf(value));
                    FailUnknown("value", name, names);
                }
                return;
            }
        }
        int32_t number;
        if (!from.Get(number)) return Fail("a name was expected");
        to = T(number);
    } else if constexpr (HasFields<T>) {
        ReadFields(from, to);
        if constexpr (requires { to.OnRead(*this); }) to.OnRead(*this);
    } else if (!ReadJson(from, to)) {
        Fail("a value of another kind was expected");
    }
}

template <class T>
void AuthoredReader::ReadInPlace(const JsonValue& from, Asset<T>& to) {
    const auto data = std::make_shared<T>();
    ReadFields(from, *data);
    if (!_error.empty()) return;
    try {
        data->OnLoaded();
    } catch (const std::exception& error) {
        Fail(error.what());
    }
    to = data;
}

template <HasFields T>
void AuthoredReader::ReadFields(const JsonValue& from, T& to, std::string_view alsoKnown) {
    if (!from.IsObject()) return Fail("fields were expected");
    std::vector<std::string> known;
    EachField(to, [&](const char* name, auto& field) {
        known.emplace_back(name);
        const JsonValue value = from.Member(name);
        if (value.IsMissing()) return;
        const Below below(*this, name);
        Read(value, field);
    });
    for (const std::string& name : from.Names()) {
        if (std::find(known.begin(), known.end(), name) != known.end()) continue;
        if (alsoKnown.find(' ' + name + ' ') != std::string_view::npos) continue;
        FailUnknown("field", name, known);
    }
}

}
