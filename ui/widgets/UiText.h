#pragma once

#include <optional>
#include <string>

#include "platform/core/Enum.h"
#include "platform/core/Format.h"

namespace Tovanel::UI {

using namespace Platform;

// The tables of texts.
ENUM(UiTextType, (None, 0), (UiAreaText, 1), (UiCharacterCreateText, 2), (UiCommonText, 3),
     (UiCommunicationText, 4), (UiItemDetailText, 5), (UiJobText, 6), (UiMissionText, 7), (UiQuestText, 8),
     (UiSortFilterText, 9), (UiSubMenuText, 10), (UiTitleFlowText, 11), (UiToasterText, 12),
     (UiWeaponDeckText, 13), (UiPartyGroup, 14), (UiShopText, 15), (UiLoginBonusText, 16),
     (UiPurchaseText, 17), (UiBackupText, 18));

// What players read, by its table and id.
namespace UiText {

// None without master data, or without such a row.
std::optional<std::string> Reference(UiTextType type, int32_t id);

// Empty where there is no such text.
template <class... Arguments>
std::string Format(UiTextType type, int32_t id, const Arguments&... arguments) {
    return Platform::Format(Reference(type, id).value_or(""), arguments...);
}

}

}
