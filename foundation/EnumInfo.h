#pragma once

#include <algorithm>
#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Enum.h"

namespace Foundation {

using namespace Platform;

// What a list of choices says of a member beyond its name. Beside the enumeration:
//     constexpr auto MarksOf(Bone) { return std::array{EnumMark{.Member = "Head", .Group = "Body"}}; }
struct EnumMark {
    enum class Obsolete { No, Yes, AsError };

    std::string_view Member;
    std::string_view Group = {};  // holds for the members after it too, until the next one
    std::string_view Display = {};
    std::string_view Tooltip = {};
    Obsolete IsObsolete = Obsolete::No;
};

// The members of an enumeration, in the order in which they are declared. One that is obsolete as an error
// counts as none.
class EnumInfo {
  public:
    struct EnumData {
        std::vector<std::string> Names, DisplayNames, Tooltips;
        std::vector<int32_t> Values;
        int ValueCount = 0;
    };

    template <Enumeration T>
    static constexpr int GetValueCount() {
        return int(std::ranges::count_if(MembersOf(T()), IsUsable<T>));
    }
    template <Enumeration T>
    static constexpr auto GetValues() {
        std::array<T, GetValueCount<T>()> values{};
        auto next = values.begin();
        for (const EnumMember& member : MembersOf(T())) {
            if (IsUsable<T>(member)) *next++ = T(member.Value);
        }
        return values;
    }
    template <Enumeration T>
    static const EnumData& GetEnumData(bool excludeObsolete = false) {
        static const EnumData data[] = {Describe(MembersOf(T()), Marks<T>(), false),
                                        Describe(MembersOf(T()), Marks<T>(), true)};
        return data[excludeObsolete];
    }

    // m_maxCount gives Max Count.
    static std::string NicifyVariableName(std::string_view name);

  private:
    template <class T>
    static constexpr auto Marks() {
        if constexpr (requires { MarksOf(T()); }) {
            return MarksOf(T());
        } else {
            return std::array<EnumMark, 0>();
        }
    }
    static constexpr EnumMark MarkOf(const EnumMember& member, std::span<const EnumMark> marks) {
        const auto found = std::ranges::find(marks, member.Name, &EnumMark::Member);
        return found == marks.end() ? EnumMark() : *found;
    }
    template <class T>
    static constexpr bool IsUsable(const EnumMember& member) {
        return MarkOf(member, Marks<T>()).IsObsolete != EnumMark::Obsolete::AsError;
    }
    static EnumData Describe(EnumMembers members, std::span<const EnumMark> marks, bool excludeObsolete);
};

}
