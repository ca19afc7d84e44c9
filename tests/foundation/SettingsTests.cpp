/*
 * Checks settings that are asked for by group and name and kept in Preferences under "Group.Name".
 * A setting reads its stored value when it is first asked for and stores a change at once. Resets
 * stand in for a new start of the program: they drop the settings in memory, after which
 * Folders::SetData says where the stored ones lie. Preferences are reset around each test so that
 * none sees another's values.
 */
#include <gtest/gtest.h>

#include "foundation/Reset.h"
#include "foundation/Settings.h"
#include "platform/core/Fields.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Foundation;

namespace {

struct Filter {
    int32_t Kind = 0;
    std::vector<std::string> Names;
    // Names the fields that go into the stored record, in the order in which they are written.
    FIELDS(Kind, Names);
};

struct SettingsTest : testing::Test {
    SettingsTest() { Preferences::ResetForTests(); }
    ~SettingsTest() override {
        Preferences::ResetForTests();
        Foundation::ResetForTests();
    }
    TemporaryFolder folder;
};

}

TEST_F(SettingsTest, AChangeIsStoredAtOnceAndHeard) {
    IntSetting& volume = PlayerSettings::Group("Sound").GetInt("Volume", 80);
    // The same name gives the same object, so the default of 10 in this later call has no effect.
    EXPECT_EQ(&PlayerSettings::Group("Sound").GetInt("Volume", 10), &volume);
    EXPECT_EQ(volume.Value(), 80);
    volume.SetValue(80);
    // Setting the value it already has stores nothing, and the default itself is not written
    // either.
    EXPECT_FALSE(Preferences::Has("Sound.Volume"));
    int heard = 0;
    volume.Changed.Add([&](auto& setting) { heard = setting.Value(); }).Forever();
    volume.SetValue(30);
    EXPECT_EQ(heard, 30);
    EXPECT_EQ(Preferences::GetInt("Sound.Volume"), 30);
    // A name keeps the type it was first asked for with.
    EXPECT_THROW(PlayerSettings::Group("Sound").GetString("Volume"), Platform::InvalidOperation);
}

TEST_F(SettingsTest, ATextIsNoneUntilItIsStored) {
    StringSetting& hash = PlayerSettings::Group("LocalAgreements").GetString("Hash");
    // No value differs from an empty text here: nothing has been stored yet.
    EXPECT_EQ(hash.Value(), std::nullopt);
    hash.SetValue("ab12");
    EXPECT_EQ(Preferences::GetText("LocalAgreements.Hash"), "ab12");
}

TEST_F(SettingsTest, AfterAResetWhatIsStoredBeforeSomebodyAsksCounts) {
    IntSetting& volume = PlayerSettings::Group("Sound").GetInt("Volume");
    volume.SetValue(30);
    Foundation::ResetForTests();
    Folders::SetData(folder.Path);
    // Written after the reset but before the setting is asked for, so 50 is read and not the 30
    // from before.
    Preferences::SetInt("Sound.Volume", 50);
    EXPECT_EQ(PlayerSettings::Group("Sound").GetInt("Volume").Value(), 50);
}

TEST_F(SettingsTest, ADamagedRecordReadsAsTheDefaultAndStaysUntilTheNextChange) {
    Preferences::SetText("Sort.Good", R"({"Kind":2,"Names":["剣"]})");
    Preferences::SetText("Sort.Damaged", R"({"Kind":2,"Na)");
    SettingGroup& group = PlayerSettings::Group("Sort");
    EXPECT_EQ(group.GetValue<Filter>("Good").Value().Names.at(0), "剣");
    auto& damaged = group.GetValue("Damaged", Filter{7, {}});
    EXPECT_EQ(damaged.Value().Kind, 7);
    // Reading the broken text gives the default but leaves the text alone; only SetValue replaces
    // it.
    EXPECT_EQ(Preferences::GetText("Sort.Damaged"), R"({"Kind":2,"Na)");
    damaged.SetValue({8, {}});
    EXPECT_EQ(Preferences::GetText("Sort.Damaged"), R"({"Kind":8,"Names":[]})");
}

TEST_F(SettingsTest, ANewStartReadsWhatItsOwnFolderHolds) {
    PlayerSettings::Group("Sound").GetInt("Volume", 80).SetValue(30);
    Foundation::ResetForTests();
    // The 30 was stored in the first folder. This one holds nothing, so the default of 80 counts.
    Folders::SetData(folder.Path + "/another");
    EXPECT_EQ(PlayerSettings::Group("Sound").GetInt("Volume", 80).Value(), 80);
}
