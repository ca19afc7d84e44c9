/*
 * Follows saved preferences through restarts, damage and failing disks. The usual path is to set
 * values, save, spoil something on the disk, then call StartAgain, which drops what is in memory
 * so that the next Get must read the disk. Beside the main file there is a second one ending in
 * .copy, which is written after the save, in a later step of the loop or at the end of the game.
 * Tests that rely on the copy therefore step the loop before they do any damage.
 */
#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/system/Preferences.h"
#include "platform/system/System.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Platform;

namespace {

// The folder is built before the constructor's body runs and removed after the destructor's, so
// both resets happen while the data folder still points into it.
struct PreferencesTest : testing::Test {
    PreferencesTest() { Preferences::ResetForTests(); }
    ~PreferencesTest() override {
        Workers::ResetForTests();
        Preferences::ResetForTests();
    }

    // As if the game had been ended and started again.
    void StartAgain() { Preferences::ResetForTests(); }

    TemporaryFolder folder;
    // Must be declared after folder, because its value is made from folder.Path.
    const std::string file = folder.Path + "/data/preferences.json";
};

}

TEST_F(PreferencesTest, WhatWasSavedIsThereAfterANewStart) {
    Preferences::SetInt("k", -1);
    Preferences::SetText("text", "改行\n\"quoted\"");
    Preferences::SetInt("gone", 1);
    Preferences::Remove("gone");
    EXPECT_EQ(Preferences::GetInt("k"), -1);
    ASSERT_TRUE(Preferences::Save());
    // This change is never saved, so the restart has to bring back -1.
    Preferences::SetInt("k", 2);
    StartAgain();
    EXPECT_EQ(Preferences::GetInt("k"), -1);
    EXPECT_EQ(Preferences::GetText("text"), "改行\n\"quoted\"");
    EXPECT_FALSE(Preferences::Has("gone"));
    struct stat info;
    ASSERT_EQ(stat(file.c_str(), &info), 0);
    // The mask leaves only the permission bits: the owner may read and write, others may do
    // nothing.
    EXPECT_EQ(info.st_mode & 0777, 0600u);
}

TEST_F(PreferencesTest, AMissingKeyAndOneOfTheOtherKindReadAsTheDefault) {
    // The text "7" is not converted into a number; asking for the other kind gives the default.
    Preferences::SetText("text", "7");
    Preferences::SetInt("int", 7);
    EXPECT_EQ(Preferences::GetInt("text", 3), 3);
    EXPECT_EQ(Preferences::GetText("int", "none"), "none");
    EXPECT_EQ(Preferences::GetText("missing"), std::nullopt);
    EXPECT_TRUE(Preferences::Has("int"));
}

TEST_F(PreferencesTest, APauseSavesAndSoDoesTheEnd) {
    Preferences::SetInt("paused", 5);
    // Save is not called in this test. The pause alone has to write the value, and further down
    // the end of the loop.
    System::SetPaused(true);
    StartAgain();
    EXPECT_EQ(Preferences::GetInt("paused"), 5);
    Preferences::SetInt("ended", 6);
    Loop::Quit();
    Loop::ResetForTests();
    StartAgain();
    EXPECT_EQ(Preferences::GetInt("ended"), 6);
    System::ResetForTests();
}

TEST_F(PreferencesTest, AGameThatEndsRightAfterASaveLeavesItsCopyToo) {
    Preferences::SetText("token", "mine");
    ASSERT_TRUE(Preferences::Save());
    // The loop is not stepped between the save and the end, so quitting itself has to see that the
    // copy gets written.
    Loop::Quit();
    Loop::ResetForTests();
    ASSERT_TRUE(Files::Exists(file + ".copy"));
    EXPECT_EQ(*Files::ReadAll(file + ".copy"), *Files::ReadAll(file));
}

TEST_F(PreferencesTest, TheCopyTakesThePlaceOfADamagedFile) {
    Preferences::SetText("token", "0123456789");
    ASSERT_TRUE(Preferences::Save());
    Loop::Step(0);
    const std::string good = *Files::ReadAll(file);
    std::string changed = good;
    // The same number of characters is replaced, giving 9999456789. The text stays well formed, so
    // the damage can be noticed only by checking the content.
    changed.replace(changed.find("0123456789"), 4, "9999");
    for (const std::string& damage :
         {std::string(), good.substr(0, good.size() / 2), std::string("{}"), changed}) {
        ASSERT_TRUE(Files::WriteAll(file, damage));
        StartAgain();
        EXPECT_EQ(Preferences::GetText("token"), "0123456789");
        // Reading also repairs the main file from the copy.
        EXPECT_EQ(*Files::ReadAll(file), good);
    }
}

TEST_F(PreferencesTest, TheCopyAlsoTakesThePlaceOfAMissingFile) {
    Preferences::SetText("options", "mine");
    ASSERT_TRUE(Preferences::Save());
    Loop::Step(0);
    ASSERT_TRUE(Files::Remove(file));
    StartAgain();
    EXPECT_EQ(Preferences::GetText("options"), "mine");
}

// A power cut leaves an empty file. When that is noticed there is no room to write a good one in its place.
TEST_F(PreferencesTest, ADamagedFileIsOutlivedAlsoOnAFullDisk) {
    Preferences::SetText("options", "mine");
    ASSERT_TRUE(Preferences::Save());
    Loop::Step(0);
    ASSERT_TRUE(Files::WriteAll(file, ""));
    // A write beyond the size limit raises SIGXFSZ, which would end the process. When it is
    // ignored, the write just fails, as on a full disk.
    const auto formerHandler = signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // Only the soft limit is lowered. With the hard limit kept, the usual one can be set again
    // without special rights.
    const rlimit none{0, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
    StartAgain();
    // The value is taken under the limit but checked after it is lifted, so that a failing check
    // can still write its report.
    const auto options = Preferences::GetText("options");
    setrlimit(RLIMIT_FSIZE, &usual);
    signal(SIGXFSZ, formerHandler);
    EXPECT_EQ(options, "mine");
    StartAgain();
    EXPECT_EQ(Preferences::GetText("options"), "mine");
}

TEST_F(PreferencesTest, WithoutACopyADamagedFileCostsOnlyItsDamagedLinesAndIsKept) {
    Preferences::SetInt("a", 1);
    Preferences::SetText("b", "two");
    Preferences::SetInt("c", 3);
    ASSERT_TRUE(Preferences::Save());
    // Remove also succeeds when there is no copy yet, and the loop is not stepped afterwards.
    ASSERT_TRUE(Files::Remove(file + ".copy"));
    std::string text = *Files::ReadAll(file);
    // The closing quote is lost and control characters come in, which spoils the entry of b alone.
    text.replace(text.find("\"two\""), 5, "\"t\x01\x02");
    const std::string damaged = text.substr(0, text.size() - 2);
    ASSERT_TRUE(Files::WriteAll(file, damaged));

    // The second start must find the same bytes in the .damaged file, so the evidence is not
    // overwritten by the repaired version.
    for (int start = 0; start < 2; ++start) {
        StartAgain();
        EXPECT_EQ(Preferences::GetInt("a"), 1);
        EXPECT_EQ(Preferences::GetText("b"), std::nullopt);
        EXPECT_EQ(Preferences::GetInt("c"), 3);
        EXPECT_EQ(*Files::ReadAll(file + ".damaged"), damaged);
    }
}

TEST_F(PreferencesTest, AFailedSaveSaysSoAndTheNextOneTriesAgain) {
    // A plain file stands at the folder's path, so the folder for the preferences cannot be made
    // and each save fails.
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/data", "a file where the folder should be"));
    int warnings = 0;
    Preferences::OnNotSaved.Add([&] { ++warnings; }).Forever();
    Preferences::SetInt("k", 1);
    for (int tries = 0; tries < 3; ++tries) EXPECT_FALSE(Preferences::Save());
    // Three failures in a row give one warning.
    EXPECT_EQ(warnings, 1);
    ASSERT_TRUE(Files::Remove(folder.Path + "/data"));
    // No value has changed since the failures; the save must still know that there is something to
    // write.
    EXPECT_TRUE(Preferences::Save());
    EXPECT_TRUE(Files::Exists(file));
}

TEST_F(PreferencesTest, AFileThatCouldNotBeOpenedOnceIsNotTakenForDamaged) {
    Preferences::SetText("token", "mine");
    ASSERT_TRUE(Preferences::Save());
    StartAgain();
    rlimit usual;
    getrlimit(RLIMIT_NOFILE, &usual);
    const rlimit none{0, usual.rlim_max};
    // With a limit of 0 no further file can be opened, though the file is there and whole.
    setrlimit(RLIMIT_NOFILE, &none);
    const bool wasRead = Preferences::Has("token");
    // Set while the stored token could not be read. It must give way to "mine" once the file can
    // be opened again.
    Preferences::SetText("token", "unaware of it");
    setrlimit(RLIMIT_NOFILE, &usual);
    EXPECT_FALSE(wasRead);
    EXPECT_EQ(Preferences::GetText("token"), "mine");
    EXPECT_FALSE(Files::Exists(file + ".damaged"));
}
