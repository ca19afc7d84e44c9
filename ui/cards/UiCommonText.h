#pragma once

#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

// The texts of one table.
template <UiTextType Table>
struct UiTextOf {
    // `err` where there is none.
    static std::string Reference(int32_t id, std::string err = {}) {
        return UiText::Reference(Table, id).value_or(std::move(err));
    }
    template <class... Arguments>
    static std::string Format(int32_t id, const Arguments&... arguments) {
        return UiText::Format(Table, id, arguments...);
    }
};

using UiCommonText = UiTextOf<UiTextType::UiCommonText>;
using UiCommunicationText = UiTextOf<UiTextType::UiCommunicationText>;
using UiShopText = UiTextOf<UiTextType::UiShopText>;

// A dash, in place of what the servers have not told.
inline std::string UnknownText() { return UiCommonText::Reference(10000010); }

}
