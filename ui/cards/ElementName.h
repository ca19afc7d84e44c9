/*
 * Looks up an element's display text at 10050000 plus its enum value: 3 gives 10050003.
 */
#pragma once

#include "network/records/Items.h"
#include "ui/cards/UiCommonText.h"

namespace Tovanel::UI {

// What players read.
inline std::string ElementName(Types::Element element) {
    constexpr int32_t First = 10050000;
    return UiCommonText::Reference(First + int32_t(element));
}

}
