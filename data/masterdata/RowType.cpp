/*
 * Builds descriptions of the row types at run time, so that code without knowledge of a type can
 * fill or read its records through untyped pointers. TypeOf makes one description per type and
 * Describe fills it, going down through fields, list elements and optionals by calling TypeOf
 * again. TablesOf starts this for each table of the master data and pairs the description with the
 * table's address.
 */
#include "data/masterdata/RowType.h"

#include <glm/gtc/quaternion.hpp>

#include "data/masterdata/AllTables.h"
#include "platform/core/Log.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/Authored.h"

namespace Data {

using namespace Platform;

namespace {

// Declared ahead because FieldsOf and Describe call it, while its own body calls Describe.
template <class T>
const RowType& TypeOf();

struct FieldsOf {
    const void* record;
    std::vector<RowType::Field>& fields;

    template <class T>
    void operator()(const char* name, const T& field) {
        Add(name, &field, TypeOf<T>());
    }
    void Add(const char* name, const void* field, const RowType& type) {
        // The offset is measured on a sample record and holds for each record of the type, so
        // field has to lie inside record itself.
        const auto offset = static_cast<const char*>(field) - static_cast<const char*>(record);
        fields.push_back({name, size_t(offset), &type});
    }
};

template <class T>
void Describe(const T& value, RowType& type) {
    if constexpr (HasFields<T>) {
        EachField(value, FieldsOf{&value, type.Fields});
        type.Class = &typeid(T);
    } else if constexpr (std::is_same_v<T, std::string>) {
        type.Holds = RowType::Text;
    } else if constexpr (std::is_same_v<T, bool>) {
        type.Holds = RowType::Flag;
    } else if constexpr (std::is_same_v<T, double>) {
        type.Holds = RowType::Double;
    } else if constexpr (std::is_same_v<T, glm::quat>) {
        // Has to come before the next branch: a quaternion has length() too and would otherwise
        // pass for plain floats.
        type.Holds = RowType::Rotation;
    } else if constexpr (std::is_same_v<T, float> || requires { T::length(); }) {
        // Covers vectors as well; Size tells how many floats there are, such as 8 bytes for the
        // two of a glm::vec2.
        type.Holds = RowType::Float;
    } else {
        type.Holds = RowType::Whole;
        // std::is_signed_v is false for enums, so they are added by hand; a kind such as
        // InvalidNodeKind is -1.
        type.IsSigned = std::is_signed_v<T> || std::is_enum_v<T>;
        if constexpr (Enumeration<T>) type.Names = MembersOf(T());
    }
}

template <class T>
void Describe(const std::vector<T>&, RowType& type) {
    type.Holds = RowType::List;
    type.Element = &TypeOf<T>();
    type.Resize = [](void* list, size_t count) -> void* {
        auto& to = *static_cast<std::vector<T>*>(list);
        // Replaces the old elements instead of keeping them, so pointers into the former list are
        // no longer valid.
        to = std::vector<T>(count);
        return to.data();
    };
    type.Count = [](const void* list) { return static_cast<const std::vector<T>*>(list)->size(); };
    type.First = [](const void* list) -> const void* {
        return static_cast<const std::vector<T>*>(list)->data();
    };
}

template <class T>
void Describe(const std::optional<T>&, RowType& type) {
    type.Holds = RowType::List;
    type.Element = &TypeOf<T>();
    type.IsOptional = true;
    type.Resize = [](void* optional, size_t count) -> void* {
        auto& to = *static_cast<std::optional<T>*>(optional);
        to.reset();
        // Holds one value at most: a count of 3 still makes one, so the caller must not write past
        // it.
        return count ? &to.emplace() : nullptr;
    };
    type.Count = [](const void* optional) -> size_t {
        return static_cast<const std::optional<T>*>(optional)->has_value();
    };
    type.First = [](const void* optional) -> const void* {
        // Only valid while Count gives 1, since an empty optional must not be dereferenced.
        return &**static_cast<const std::optional<T>*>(optional);
    };
}

template <class T>
void Describe(const Asset<T>&, RowType& type) {
    type.Holds = RowType::Named;
    type.Address = [](const void* named) -> const std::string& {
        return static_cast<const Asset<T>*>(named)->Address();
    };
    type.Fetch = [](void* named, const std::string& address, AssetFinder* assets) {
        // Without a finder nothing is looked up or logged, but the address is still kept below.
        std::shared_ptr<void> found = assets ? assets->Find(typeid(T), address) : nullptr;
        if (assets && !found) Log::Error("There is no " + ShortTypeName(typeid(T)) + " at " + address);
        auto& to = *static_cast<Asset<T>*>(named);
        if constexpr (std::is_same_v<T, SceneObject>) {
            to = Asset<T>(Platform::Details::TopOfTemplate(found), address);
        } else {
            to = Asset<T>(std::static_pointer_cast<T>(found), address);
        }
    };
}

template <class T>
const RowType& TypeOf() {
    // Static, so the pointers kept in Fields and Element stay valid. A type that contains itself,
    // even through a vector, would enter its own initialisation again, which C++ does not allow.
    static const RowType type = [] {
        RowType described{.Size = sizeof(T)};
        Describe(T(), described);
        return described;
    }();
    return type;
}

}

std::vector<TableOf> TablesOf(MasterDataTable& master) {
    std::vector<TableOf> tables;
    EachField(master, [&]<class T>(const char* name, Table<T>& table) {
        // Points into master without owning it, so master has to outlive the result.
        tables.push_back({name, &TypeOf<T>(), &*table});
    });
    return tables;
}

}
