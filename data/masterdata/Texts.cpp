#include "data/masterdata/Texts.h"

#include "data/util/MasterIdUtility.h"
#include "platform/core/Log.h"

namespace Data {

namespace {

const std::string* TextOf(const TextTable& table, int32_t id, const std::string& kind,
                          const std::string& file) {
    if (const TextTable::TextRow* const row = table.Find(id)) return &row->Text;
    Platform::Log::Error("UI" + kind + "テキストデータ<" + MasterIdUtility::MasterIdToString(id) +
                         ">が見つかりません。" + file + "を確認してください。");
    return nullptr;
}

}

const std::string* ExcelUiQuestTextTable::GetText(int32_t masterId) const {
    return TextOf(*this, masterId, "クエスト", "UIQuestText.xlsx");
}

const std::string* ExcelUiMissionTextTable::GetText(int32_t masterId) const {
    return TextOf(*this, masterId, "ミッション", "UIMissionText.xlsx");
}

}
