#include "platform/core/Enum.h"

#include <algorithm>

namespace Platform {

const EnumMember* FindMember(EnumMembers members, int32_t value) {
    const auto found = std::ranges::find(members, value, &EnumMember::Value);
    return found == members.end() ? nullptr : found;
}

const EnumMember* FindMember(EnumMembers members, std::string_view name) {
    const auto found = std::ranges::find(members, name, &EnumMember::Name);
    return found == members.end() ? nullptr : found;
}

}
