#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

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

// The text of an object for logs:
// return ToStringBuilder(*this, ToStringStyle::Compact).Append("id", _id).Append("name", _name).ToString();
class ToStringBuilder {
  public:
    template <class T>
    explicit ToStringBuilder(const T& value, const ToStringStyle& style = ToStringStyle::ShortClassName)
        : ToStringBuilder(typeid(value), &value, style) {}

    ToStringBuilder& Append(std::string_view name, const FormatArgument& value);
    template <class T>
    ToStringBuilder& Append(std::string_view name, const std::optional<T>& value) {
        return value ? Append(name, *value) : Append(name, "<null>");
    }
    // The first items of a list, or with `summary` only how many there are.
    template <class T>
    ToStringBuilder& Append(std::string_view name, const std::vector<T>& values, bool summary = false,
                            size_t count = 2) {
        if (summary) return Append(name, "<length=" + std::to_string(values.size()) + ">");
        std::string text = "[";
        for (size_t i = 0; i < std::min(count, values.size()); ++i)
            text += Format(i ? ",{0}" : "{0}", values[i]);
        return Append(name, text + (count < values.size() ? ",...]" : "]"));
    }

    std::string ToString() const;

  private:
    ToStringBuilder(const std::type_info& type, const void* object, const ToStringStyle& style);

    const ToStringStyle& _style;
    std::string _text;
    bool _hasFields = false;
};

}
