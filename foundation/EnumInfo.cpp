/*
 * Turns the members of an enumeration and their marks into lists that can be shown as choices.
 * Describe runs through the members in order, and falls back on NicifyVariableName where a mark
 * gives no text of its own.
 */
#include "foundation/EnumInfo.h"

#include "platform/core/Words.h"

namespace Foundation {

std::string EnumInfo::NicifyVariableName(std::string_view name) {
    // A name that is nothing but its prefix, such as "_", would leave no text, so it comes back
    // whole.
    const std::string_view bare = name.substr(name.starts_with('_') ? 1 : name.starts_with("m_") ? 2 : 0);
    return bare.empty() ? std::string(name) : Titleize(bare);
}

EnumInfo::EnumData EnumInfo::Describe(EnumMembers members, std::span<const EnumMark> marks,
                                      bool excludeObsolete) {
    using enum EnumMark::Obsolete;
    EnumData data;
    std::string group;
    for (const EnumMember& member : members) {
        const EnumMark mark = MarkOf(member, marks);
        if (mark.IsObsolete == AsError || (mark.IsObsolete == Yes && excludeObsolete)) continue;
        if (!mark.Group.empty()) group = std::string(mark.Group) + "/";
        const std::string text =
            mark.Display.empty() ? NicifyVariableName(member.Name) : std::string(mark.Display);
        // The four lists grow together, so one index finds the same member in each.
        data.Names.emplace_back(member.Name);
        data.DisplayNames.push_back(group + text + (mark.IsObsolete == Yes ? " (Obsolete)" : ""));
        data.Tooltips.emplace_back(mark.Tooltip);
        data.Values.push_back(member.Value);
        ++data.ValueCount;
    }
    return data;
}

}
