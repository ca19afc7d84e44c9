#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "foundation/bytes/ByteBuffer.h"
#include "platform/core/Error.h"
#include "platform/system/Json.h"

namespace Foundation::inline Utils {

// 32 hexadecimal digits that name a content.
struct HashText {
    std::string Digits;
    bool operator==(const HashText&) const = default;
};

// A record that is read once somebody asks for it as a T.
struct JsonRecord {
    std::string TypeName;
    std::string Json;
    bool operator==(const JsonRecord&) const = default;
};

// A value that was stored with its type. Asking for another type than that gives none.
struct TaggedValue {
    using List = std::vector<TaggedValue>;

    std::variant<std::monostate, std::string, uint16_t, uint32_t, uint64_t, int16_t, int32_t, int64_t, bool,
                 uint8_t, HashText, List, JsonRecord>
        Value;

    template <class T>
    const T* As() const {
        return std::get_if<T>(&Value);
    }

    // The record, which has to be of the type that was stored.
    template <class T>
    T Read() const {
        const auto* stored = As<JsonRecord>();
        T record;
        if (!stored || stored->TypeName.substr(stored->TypeName.find_last_of(".+") + 1) !=
                           Platform::ShortTypeName(typeid(T))) {
            throw Platform::InvalidOperation("The stored value is no " + Platform::ShortTypeName(typeid(T)));
        }
        if (!Platform::FromJson(stored->Json, record)) {
            throw Platform::InvalidOperation("The stored " + stored->TypeName + " cannot be read");
        }
        return record;
    }

    bool operator==(const TaggedValue&) const = default;
};

namespace ObjectSerializationUtil {

TaggedValue ReadObject(ByteBuffer& buffer);

}

}
