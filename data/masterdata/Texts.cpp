/*
 * Finds quest and mission texts by ID and logs those that are missing, each table under its own
 * name.
 */
#include "data/masterdata/Texts.h"

#include "data/masterdata/MasterIdUtility.h"

namespace Data {

namespace {

// The pointer leads into the table's row, so it must not outlive the rows. Null means no row; an
// empty text is still a text.
const std::string* TextOf(const TextTable& table, int32_t id, std::string_view kind, std::string_view sheet) {
    if (const TextTable::TextRow* const row = table.Find(id)) return &row->Text;
    MasterIdUtility::LogMissing(kind, id, sheet);
    return nullptr;
}

}

const std::string* ExcelUiQuestTextTable::GetText(int32_t masterId) const {
    return TextOf(*this, masterId, "UIクエストテキストデータ", "UIQuestText");
}

const std::string* ExcelUiMissionTextTable::GetText(int32_t masterId) const {
    return TextOf(*this, masterId, "UIミッションテキストデータ", "UIMissionText");
}

}
