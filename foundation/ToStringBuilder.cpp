/*
 * Describes an object as one string. The constructor writes the class name, the hash and the
 * opening bracket as the style asks, Append adds one field at a time, and ToString closes the
 * bracket on a copy, so fields can still be added afterwards.
 */
#include "foundation/ToStringBuilder.h"

#include <functional>

#include "platform/core/Error.h"

namespace Foundation::inline Utils {

using enum ToStringStyle::TypeName;
// Made at compile time, so static objects of other files can use the styles during their own
// construction.
constinit const ToStringStyle ToStringStyle::Default{Full, true, true, ","};
constinit const ToStringStyle ToStringStyle::ShortClassName{Short, true, true, ","};
constinit const ToStringStyle ToStringStyle::Compact{Short, false, true, ","};
constinit const ToStringStyle ToStringStyle::NoClassName{None, false, true, ","};
constinit const ToStringStyle ToStringStyle::Simple{None, false, false, ","};
constinit const ToStringStyle ToStringStyle::Multiline{Full, true, true, "\n  "};
constinit const ToStringStyle ToStringStyle::MultilineCompact{Short, false, true, "\n  "};

ToStringBuilder::ToStringBuilder(const std::type_info& type, const void* object, const ToStringStyle& style)
    : _style(style) {
    if (style.ClassName == Full) _text = TypeName(type);
    if (style.ClassName == Short) _text = ShortTypeName(type);
    // Comes from the address, cut to 32 bits, so it can differ between runs and two objects may
    // share it.
    if (style.UseHashCode) _text += "@" + std::to_string(uint32_t(std::hash<const void*>()(object)));
    _text += "[";
}

ToStringBuilder& ToStringBuilder::Append(std::string_view name, const FormatArgument& value) {
    // A separator that starts with a line break also goes before the first field, which puts each
    // field on its own line. With a comma, two fields give "[a=1,b=2]".
    if (_hasFields || *_style.FieldSeparator == '\n') _text += _style.FieldSeparator;
    if (_style.UseFieldName) _text += std::string(name) + "=";
    _text += value.Text({}).value_or("");
    _hasFields = true;
    return *this;
}

std::string ToStringBuilder::ToString() const {
    return _text + (*_style.FieldSeparator == '\n' ? "\n]" : "]");
}

}
