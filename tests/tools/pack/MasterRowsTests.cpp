/*
 * Writes master data as JSON and CSV files, converts them to one asset and reads that asset back
 * as tables. Author puts files into the folder and on the list, Convert turns the list into tables
 * or leaves a message in error, and ErrorOf does both for a single faulty file. Good rows are thus
 * checked after the full way through writing and reading, bad ones by the exact message with file
 * and line.
 */
#include <gtest/gtest.h>

#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataFile.h"
#include "data/masterdata/ScheduleUtility.h"
#include "tests/platform/system/TemporaryFolder.h"
#include "tools/pack/MasterRows.h"

using namespace Platform;

namespace {

struct MasterRowsTest : testing::Test {
    // May be called several times before Convert, which takes all the files listed so far. A
    // failed write ends this method but not the test that called it.
    void Author(const std::string& file, const std::string& text) {
        files.push_back(folder.Path + '/' + file);
        ASSERT_TRUE(Files::WriteAll(files.back(), text));
    }
    // Null means that the conversion failed, and error then says why.
    std::shared_ptr<Data::MasterDataTable> Convert() {
        const auto items = Pack::ConvertMasterData({folder.Path, "masterdata.asset", files});
        error = items.Error();
        if (!items) return nullptr;
        EXPECT_EQ(items->at(0).Name, "masterdata.asset");
        return Data::ReadMasterData(items->at(0).Bytes)->Master;
    }
    // Starts with an empty list, so files of earlier cases are not converted again although they
    // still lie in the folder. The message begins with the full path; the folder and its slash are
    // cut off, so "/tmp/x/A.json:2" becomes "A.json:2". The minimum keeps substr from throwing on
    // a shorter message.
    std::string ErrorOf(const std::string& file, const std::string& text) {
        files.clear();
        Author(file, text);
        EXPECT_EQ(Convert(), nullptr) << text;
        return error.substr(std::min(folder.Path.size() + 1, error.size()));
    }

    const TemporaryFolder folder;
    std::vector<std::string> files;
    std::string error;
};

TEST_F(MasterRowsTest, RowsAreWrittenAsJson) {
    Author("TicketTable.json", R"([{"ID": 1, "Name": "復活の羽", "Rarity": "Gold"}, {"ID": 2}])");
    // A table with more than one list is written as an object that names them, where the others
    // are plain arrays.
    Author("ShopTable.json", R"({"items": [{"ID": 5}], "shopGroupItems": [{"ID": 1, "Name": "街の店"}]})");
    Author("QuestMapIconSymbolTable.json", R"([{"ID": 1, "Offset": [0, -8.5], "IsScaleAnimation": true}])");
    Author("MissionResetScheduleTable.json", R"([{"ID": 1, "ResetDate": "2023-06-01 05:00"}])");
    const auto master = Convert();
    ASSERT_TRUE(master) << error;
    EXPECT_EQ(master->TicketTable->Find(1)->Rarity, Types::Rarity::Gold);
    EXPECT_EQ(master->ShopTable->TryFindShopGroup(1)->Name, "街の店");
    EXPECT_EQ(master->QuestMapIconSymbolTable->Find(1)->Offset.y, -8.5f);
    // The date was written as text but is stored as ticks, so it is turned back before it is
    // compared.
    const auto date =
        Data::ScheduleUtility::TickTimeToDateTime(master->MissionResetScheduleTable->items[0].ResetDate);
    EXPECT_EQ(FormatDate("yyyy/MM/dd HH:mm", date), "2023/06/01 05:00");
}

TEST_F(MasterRowsTest, PlainRowsCanBeWrittenAsLines) {
    // The quoted field holds a comma, doubled quotes and a line break, which all belong to the
    // text. The blank line makes no row, and the 7 stays text because its column is text.
    Author("ExcelDialogNotificationTable.csv",
           "ID,Title,Comment\r\n1,確認,\"はい、\"\"いいえ\"\"\n{0}\"\r\n\r\n2,,7\r\n");
    // Semicolons part the elements of a list within one field: "5;6" becomes 5 and 6.
    Author("ExcelPassiveTable.csv", "ID,MasterEnchantIds,Timing\n3,5;6,Draw\n");
    Author("EnchantTable.json", R"({"enchants": [{"ID": 5}, {"ID": 6}]})");
    const auto master = Convert();
    ASSERT_TRUE(master) << error;
    EXPECT_EQ(master->ExcelDialogNotificationTable->Find(1)->Comment, "はい、\"いいえ\"\n{0}");
    EXPECT_EQ(master->ExcelDialogNotificationTable->Find(2)->Comment, "7");
    EXPECT_EQ(master->ExcelPassiveTable->Find(3)->MasterEnchantIds, (std::vector{5, 6}));
    EXPECT_EQ(master->ExcelPassiveTable->Find(3)->Timing, Types::PassiveTiming::Draw);
}

TEST_F(MasterRowsTest, WhatIsWrongIsNamedWithItsLine) {
    const struct {
        const char *File, *Text, *Error;
    } cases[] = {
        {"TicketTabel.json", "[]",
         "TicketTabel.json: there is no table \"TicketTabel\"; the nearest is \"TicketTable\""},
        {"TicketTable.txt", "", "TicketTable.txt: tables are written as .json or .csv"},
        {"TicketTable.json", "[\n{\"ID\": 1},\n{\"ID\": 2, \"Nam\": \"\"}]",
         "TicketTable.json:3: there is no field \"Nam\"; the nearest is \"Name\""},
        {"TicketTable.json", "[{\"ID\": 1,\n\"Rarity\": \"Golden\"}]",
         "TicketTable.json:2: there is no value \"Golden\"; the nearest is \"Gold\""},
        {"TicketTable.json", "[{\"ID\": 1},\n{\"ID\": 1}]", "TicketTable.json:2: the ID 1 is there twice"},
        {"TicketTable.json", "[{\"ID\": 99999999999}]", "TicketTable.json:1: a whole number was expected"},
        {"TicketTable.json", "{\"ID\": 1}",
         "TicketTable.json:1: there is no field \"ID\"; the nearest is \"items\""},
        {"HelpTable.csv", "ID,UrlPath,HideFlag\n1,\"a\nb\",\n2,c,maybe\n",
         "HelpTable.csv:4: true or false was expected"},
        {"HelpTable.csv", "ID,UrlPath\n1,a,b\n",
         "HelpTable.csv:2: there is no field \"(column 3)\"; the nearest is \"UrlPath\""},
    };
    for (const auto& c : cases) EXPECT_EQ(ErrorOf(c.File, c.Text), c.Error);
    // "TicketTable.json:2:" has 19 characters; the wording after it is left open.
    EXPECT_EQ(ErrorOf("TicketTable.json", "[\n,]").substr(0, 19), "TicketTable.json:2:");
}

}
