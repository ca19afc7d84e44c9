/*
 * Builds the text of an object step by step: the constructor writes the name and the opening
 * bracket, Append adds fields, and ToString returns the closed text without changing the builder.
 * The builders alive on one thread share a registry of the objects shown, which keeps objects that
 * refer to each other from being written without end.
 */
#include "foundation/bytes/ToStringBuilder.h"

#include <functional>
#include <set>
#include <typeindex>

#include "platform/core/Error.h"

namespace Foundation::inline Utils {

using enum ToStringStyle::TypeName;
constinit const ToStringStyle ToStringStyle::Default{Full, true, true, ","};
constinit const ToStringStyle ToStringStyle::ShortClassName{Short, true, true, ","};
constinit const ToStringStyle ToStringStyle::Compact{Short, false, true, ","};
constinit const ToStringStyle ToStringStyle::NoClassName{None, false, true, ","};
constinit const ToStringStyle ToStringStyle::Simple{None, false, false, ","};
constinit const ToStringStyle ToStringStyle::Multiline{Full, true, true, "\n  "};
constinit const ToStringStyle ToStringStyle::MultilineCompact{Short, false, true, "\n  "};

namespace {

// The objects in the texts that are being built, one inside the other.
thread_local std::set<std::pair<std::type_index, const void*>> s_registry;
thread_local int s_builders = 0;

}

bool ToStringBuilder::Register(const std::type_info& type, const void* object) {
    // The type belongs to the key, as an object and its first member can have the same address.
    return s_registry.emplace(type, object).second;
}

ToStringBuilder::~ToStringBuilder() {
    // Only the last builder alive clears it: an inner one must leave the entries of those around
    // it.
    if (--s_builders == 0) s_registry.clear();
}

ToStringBuilder::ToStringBuilder(const std::type_info& type, const void* object, const ToStringStyle& style)
    : _style(style) {
    ++s_builders;
    // Entered before any field, so a field that leads back to this object shows just its type.
    Register(type, object);
    if (style.ClassName == Full) _text = TypeName(type);
    if (style.ClassName == Short) _text = ShortTypeName(type);
    if (style.UseHashCode && object)
        _text += "@" + std::to_string(uint32_t(std::hash<const void*>()(object)));
    _text += "[";
}

ToStringBuilder& ToStringBuilder::Append(std::string_view name, const FormatArgument& value) {
    // With a line break even the first field gets the separator, so that it doesn't stand behind
    // the bracket.
    if (_hasFields || *_style.FieldSeparator == '\n') _text += _style.FieldSeparator;
    if (_style.UseFieldName) _text += std::string(name) + "=";
    _text += value.Text({}).value_or("");
    _hasFields = true;
    return *this;
}

ToStringBuilder& ToStringBuilder::AppendLength(std::string_view name, size_t length) {
    return Append(name, "<length=" + std::to_string(length) + ">");
}

std::string ToStringBuilder::ToString() const {
    return _text + (*_style.FieldSeparator == '\n' ? "\n]" : "]");
}

}
