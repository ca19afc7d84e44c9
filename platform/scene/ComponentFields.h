#pragma once

#include <array>
#include <span>

#include "platform/scene/Authored.h"
#include "platform/scene/Calls.h"
#include "platform/scene/ComponentType.h"

namespace Platform {

// Makes a component known to templates under its name. Stands in its .cpp file, in its namespace:
//     COMPONENT(UIButton);
#define COMPONENT(T) \
    static const ::Platform::ComponentType& s_componentType##T = ::Platform::ComponentFields<T>::Register()

// Where an authored field lies, and of what type it is; an enumeration is an int32_t.
struct FieldPlace {
    void* at = nullptr;
    const std::type_info* type = nullptr;
};

// By its name; "part.X" is a field of the record in the field "part". Empty when there is none.
template <HasFields T>
FieldPlace FindField(T& record, std::string_view name) {
    FieldPlace found;
    EachField(record, [&]<class F>(std::string_view known, F& field) {
        if (found.at || !name.starts_with(known)) return;
        if (name.size() == known.size()) {
            using Type = typename std::conditional_t<std::is_enum_v<F>, std::underlying_type<F>,
                                                     std::type_identity<F>>::type;
            found = {&field, &typeid(Type)};
        } else if constexpr (HasFields<F>) {
            if (name[known.size()] == '.') found = FindField(field, name.substr(known.size() + 1));
        }
    });
    return found;
}

// Is shown what the fields of a component hold, also inside records and lists, under the name of the
// innermost field.
class FieldInspector {
  public:
    virtual void SeeText(const char* name, const std::string& text) = 0;
    // Before its own fields.
    virtual void SeeRecord(const char* name, const FieldPlace& record) = 0;
    // One that is no OptionalRef.
    virtual void SeeUnsetRef(const char* name) = 0;

    template <class F>
    void operator()([[maybe_unused]] const char* name, [[maybe_unused]] F& field) {
        if constexpr (std::is_same_v<F, std::string>) {
            SeeText(name, field);
        } else if constexpr (Details::IsAuthoredRef<F>::value) {
            if (std::is_same_v<F, Ref<typename Details::IsAuthoredRef<F>::To>> && !field) SeeUnsetRef(name);
        } else if constexpr (Details::IsAuthoredList<F>::value || Details::IsAuthoredArray<F>::value) {
            if constexpr (std::is_class_v<typename F::value_type>) {
                for (auto& element : field) (*this)(name, element);
            }
        } else if constexpr (Details::IsAuthoredOptional<F>::value) {
            if (field) (*this)(name, *field);
        } else if constexpr (std::is_class_v<F> && !Details::IsAuthoredAsset<F>::value) {
            SeeRecord(name, {&field, &typeid(F)});
            if constexpr (HasFields<F>) EachField(field, *this);
        }
    }

  protected:
    ~FieldInspector() = default;
};

// What templates and animations do with the authored fields of a class.
struct AuthoredType {
    void (*read)(Component& to, const JsonValue& from, AuthoredReader& reader);
    void (*complete)(Component& component, AuthoredReader& reader);
    void (*copy)(const Component& from, Component& to);
    FieldPlace (*find)(Component& component, std::string_view name);
    void (*inspect)(Component& component, FieldInspector& inspector);
    bool (*call)(Component& component, std::string_view name, const CallArgument* argument);
};

template <class T>
struct ComponentFields {
    static const ComponentType& Register() {
        static const AuthoredType authored = {&Read, &Complete, &Copy, &Find, &Inspect, &Call};
        const ComponentType& type = ComponentType::Of<T>();
        type.authored = &authored;
        return type;
    }

    static void Read(Component& to, const JsonValue& from, AuthoredReader& reader) {
        if constexpr (HasFields<T>) {
            reader.ReadFields(from, static_cast<T&>(to), " type enabled ");
        } else {
            Nothing nothing;
            reader.ReadFields(from, nothing, " type enabled ");
        }
    }

    // When the whole tree is read. A class checks what else a template may get wrong in
    // void OnRead(AuthoredReader&).
    static void Complete([[maybe_unused]] Component& component, [[maybe_unused]] AuthoredReader& reader) {
        if constexpr (HasFields<T>) {
            EachField(static_cast<T&>(component), [&]<class F>(const char* name, F& field) {
                if constexpr (Details::IsAuthoredRef<F>::value) reader.CompleteRef(component, name, field);
            });
        }
        if constexpr (requires(T& read) { read.OnRead(reader); }) static_cast<T&>(component).OnRead(reader);
    }

    static void Copy([[maybe_unused]] const Component& from, [[maybe_unused]] Component& to) {
        if constexpr (HasFields<T>) {
            std::array<const void*, 128> fields;
            size_t count = 0, next = 0;
            EachField(static_cast<const T&>(from),
                      [&](const char*, const auto& field) { fields.at(count++) = &field; });
            EachField(static_cast<T&>(to), [&]<class F>(const char*, F& field) {
                field = *static_cast<const F*>(fields[next++]);
                Details::PointIntoCopy(field);
            });
        }
    }

    static FieldPlace Find([[maybe_unused]] Component& component, [[maybe_unused]] std::string_view name) {
        if constexpr (HasFields<T>) {
            return FindField(static_cast<T&>(component), name);
        } else {
            return {};
        }
    }

    static void Inspect([[maybe_unused]] Component& component, [[maybe_unused]] FieldInspector& inspector) {
        if constexpr (HasFields<T>) EachField(static_cast<T&>(component), inspector);
    }

    // Without an argument given: only whether there is such a call.
    static bool Call(Component& component, std::string_view name, const CallArgument* argument) {
        bool found = false;
        if constexpr (requires(void (*visit)(...)) { T::template VisitCalls<T>(visit); }) {
            auto visit = [&](const char* known, auto method) {
                if (found || name != known) return;
                found = true;
                if (argument) Invoke(static_cast<T&>(component), method, *argument);
            };
            T::template VisitCalls<T>(visit);
        }
        return found;
    }

  private:
    struct Nothing {
        FIELDS();
    };

    template <class C, class R>
    static void Invoke(T& on, R (C::*method)(), const CallArgument&) {
        (on.*method)();
    }
    template <class C, class R, class A>
    static void Invoke(T& on, R (C::*method)(A), const CallArgument& argument) {
        using Value = std::remove_cvref_t<A>;
        if constexpr (std::is_convertible_v<std::string, Value>) {
            const auto* text = std::get_if<std::string>(&argument);
            (on.*method)(text ? *text : std::string());
        } else {
            const auto* number = std::get_if<int32_t>(&argument);
            (on.*method)(Value(number ? *number : 0));
        }
    }
};

}
