#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"

namespace Data {

// Texts of the screens, a table for each family of them. {0}, {1} stand where their arguments go.
struct TextTable : DataTable<TextTable> {
    struct TextRow {
        int32_t ID = 0;
        std::string Text;
        FIELDS(ID, Text);
    };

    std::vector<TextRow> items;
    FIELDS(items);
};

// The log tells of a text that is missing; none is then given.
struct ExcelUiQuestTextTable : TextTable {
    const std::string* GetText(int32_t masterId) const;
};
struct ExcelUiMissionTextTable : TextTable {
    const std::string* GetText(int32_t masterId) const;
};

// Short notifications, and errors of the client.
struct MessageTable : DataTable<MessageTable> {
    struct MessageRow {
        int32_t ID = 0;
        std::string Message;
        FIELDS(ID, Message);
    };

    std::vector<MessageRow> items;
    FIELDS(items);
};

struct ExcelDialogNotificationTable : DataTable<ExcelDialogNotificationTable> {
    struct DialogNotification {
        int32_t ID = 0;
        std::string Title;
        std::string Comment;
        FIELDS(ID, Title, Comment);
    };

    std::vector<DialogNotification> items;
    FIELDS(items);
};

struct ExcelDialogButtonTable : DataTable<ExcelDialogButtonTable> {
    struct DialogButton {
        int32_t ID = 0;  // the middle three digits of nine are the look of the button
        std::string Caption;
        FIELDS(ID, Caption);
    };

    std::vector<DialogButton> items;
    FIELDS(items);
};

// Help pages. DateTimeBinary changes with the page; it is only compared with the one that was last read.
struct HelpTable : DataTable<HelpTable> {
    struct Help {
        int32_t ID = 0;
        std::string UrlPath;
        int64_t DateTimeBinary = 0;
        bool HideFlag = false;
        FIELDS(ID, UrlPath, DateTimeBinary, HideFlag);
    };

    std::vector<Help> items;
    FIELDS(items);
};

}
