#pragma once

#include "platform/core/Enum.h"

namespace Foundation {

using namespace Platform;

// The members of an enumeration, in the order in which they are declared.
struct EnumInfo {
    template <Enumeration T>
    static constexpr int GetValueCount() {
        return Count<T>();
    }
    template <Enumeration T>
    static constexpr auto GetValues() {
        return Values<T>();
    }
};

}
