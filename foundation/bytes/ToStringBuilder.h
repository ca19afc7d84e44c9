#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "platform/core/Error.h"
#include "platform/core/Format.h"

namespace Foundation::inline Utils {

using namespace Platform;

// What the text of an object shows.
struct ToStringStyle {
    enum class TypeName { None, Short, Full };

    TypeName ClassName;
    bool UseHashCode;
    bool UseFieldName;
    const char* FieldSeparator;  // one with a line break also stands before the first field and the end

    static const ToStringStyle Default;           // Game::Request@12[id=7,name=abc]
    static const ToStringStyle ShortClassName;    // Request@12[id=7,name=abc]
    static const ToStringStyle Compact;           // Request[id=7,name=abc]
    static const ToStringStyle NoClassName;       // [id=7,name=abc]
    static const ToStringStyle Simple;            // [7,abc]
    static const ToStringStyle Multiline;         // as Default, each field on its line
    static const ToStringStyle MultilineCompact;  // as Compact, each field on its line
};

template <class T>
concept HasText = requires(const T& object) {
    { object.ToString() } -> std::convertible_to<std::string>;
};

// The text of an object for logs:
// return ToStringBuilder(*this, ToStringStyle::Compact).Append("id", _id).Append("name", _name).ToString();
class ToStringBuilder {
  public:
    template <class T>
    explicit ToStringBuilder(const T& value, const ToStringStyle& style = ToStringStyle::ShortClassName)
        : ToStringBuilder(typeid(value), &value, style) {}
    // For a type, which has no hash code.
    explicit ToStringBuilder(const std::type_info& type,
                             const ToStringStyle& style = ToStringStyle::ShortClassName)
        : ToStringBuilder(type, nullptr, style) {}
    ToStringBuilder(const ToStringBuilder&) = delete;
    ~ToStringBuilder();

    ToStringBuilder& Append(std::string_view name, const FormatArgument& value);
    ToStringBuilder& Append(std::string_view name, const std::same_as<glm::vec2> auto& value) {
        return Append(name, Format("({0:F3},{1:F3})", value.x, value.y));
    }
    // An object that stands in this text already, or in one that it is part of, is only named by its type.
    template <HasText T>
    ToStringBuilder& Append(std::string_view name, const T& object) {
        return Append(name, Register(typeid(object), &object) ? object.ToString() : TypeName(typeid(object)));
    }
    template <HasText T>
    ToStringBuilder& Append(std::string_view name, const T* object) {
        return object ? Append(name, *object) : Append(name, "<null>");
    }
    template <HasText T>
    ToStringBuilder& Append(std::string_view name, const std::shared_ptr<T>& object) {
        return Append(name, object.get());
    }
    template <class T>
    ToStringBuilder& Append(std::string_view name, const std::optional<T>& value) {
        return value ? Append(name, *value) : Append(name, "<null>");
    }
    // The first items of a list, or with `summary` only how many there are.
    template <class T>
    ToStringBuilder& Append(std::string_view name, const std::vector<T>& values, bool summary = false,
                            size_t count = 2) {
        if (summary) return AppendLength(name, values.size());
        const size_t shown = std::min(std::max<size_t>(count, 1), values.size());
        std::string text = "[";
        for (size_t i = 0; i < shown; ++i) {
            if constexpr (HasText<T>) {
                text += (i ? "," : "") + values[i].ToString();
            } else {
                text += Format(i ? ",{0}" : "{0}", values[i]);
            }
        }
        return Append(name, text + (shown < values.size() ? ",...]" : "]"));
    }
    ToStringBuilder& AppendLength(std::string_view name, size_t length);

    std::string ToString() const;

  private:
    ToStringBuilder(const std::type_info& type, const void* object, const ToStringStyle& style);
    // False where it was there.
    static bool Register(const std::type_info& type, const void* object);

    const ToStringStyle& _style;
    std::string _text;
    bool _hasFields = false;
};

}
