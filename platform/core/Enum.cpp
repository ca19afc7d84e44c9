/*
 * Finds a member of an enumeration by number or by name; callers take null for an unknown one.
 */
#include "platform/core/Enum.h"

#include "platform/core/FirstWith.h"

namespace Platform {

const EnumMember* FindMember(EnumMembers members, int32_t value) {
    return FirstWith(members, &EnumMember::Value, value);
}

const EnumMember* FindMember(EnumMembers members, std::string_view name) {
    return FirstWith(members, &EnumMember::Name, name);
}

}
