/*
 * Finds a text of the master data by its table and row id. The type serves as an index into a list
 * of tables, so that list and the enumeration have to stay in step; a failed lookup at any stage
 * gives nullopt.
 */
#include "ui/widgets/UiText.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Texts.h"

namespace Tovanel::UI {

std::optional<std::string> UiText::Reference(UiTextType type, int32_t id) {
    const Data::MasterDataTable* const master = Data::MasterDataTable::Get();
    if (!master) return std::nullopt;
    // In the order of the enumeration.
    const Data::TextTable* const tables[] = {
        &*master->ExcelUiAreaTextTable,       &*master->ExcelUiCharacterCreateTextTable,
        &*master->ExcelUiCommonTextTable,     &*master->ExcelUiCommunicationTextTable,
        &*master->ExcelUiItemDetailTextTable, &*master->ExcelUiJobTextTable,
        &*master->ExcelUiMissionTextTable,    &*master->ExcelUiQuestTextTable,
        &*master->ExcelUiSortFilterTextTable, &*master->ExcelUiSubMenuTextTable,
        &*master->ExcelUiTitleFlowTextTable,  &*master->ExcelUiToasterTextTable,
        &*master->ExcelUiWeaponDeckTextTable, &*master->ExcelUiPartyGroupTextTable,
        &*master->ExcelUiShopTextTable,       &*master->ExcelUiLoginBonusTextTable,
        &*master->ExcelUiPurchaseTextTable,   &*master->ExcelUiBackupTextTable,
    };
    // UiAreaText, 1, gives index 0. None, 0, wraps round to the largest size_t, so the one
    // comparison below turns away both it and values past the last table.
    const size_t index = size_t(type) - 1;
    const auto* const row = index < std::size(tables) ? tables[index]->Find(id) : nullptr;
    return row ? std::optional(row->Text) : std::nullopt;
}

}
