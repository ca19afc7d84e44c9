/*
 * Runs the file functions against a real temporary folder and looks at what is left on the disk as
 * well as at what they return. Each test builds its own TemporaryFolder first, and all its paths
 * lie below that. Many checks list a folder afterwards, since a leftover unfinished file would
 * show there as an additional name.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "platform/system/Files.h"
#include "platform/system/NewFile.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Platform;

namespace {

// An error comes back as text in brackets, so a failed read shows its reason in the comparison
// instead of being dereferenced.
std::string Read(const std::string& path) {
    auto bytes = Files::ReadAll(path);
    return bytes ? *bytes : "(" + bytes.Error() + ")";
}

// The listing must have succeeded, as it is dereferenced unchecked. The order is kept, so
// comparing the names also checks the sorting.
std::vector<std::string> Names(Result<std::vector<Files::Entry>> entries) {
    std::vector<std::string> names;
    for (const auto& entry : *entries) names.push_back(entry.Name);
    return names;
}

}

TEST(Files, WhatWasWrittenIsReadAndReplacedWhole) {
    const TemporaryFolder folder;
    const std::string path = folder.Path + "/a/b/file";
    // The length is given because a string made from the bare literal would end at the nul: 4 + 1
    // + 5 + 1 = 11 bytes.
    const std::string bytes("nul \0 and \xff", 11);
    ASSERT_TRUE(Files::WriteAll(path, bytes));
    EXPECT_EQ(Read(path), bytes);
    ASSERT_TRUE(Files::WriteAll(path, ""));
    EXPECT_EQ(Read(path), "");
    EXPECT_EQ(Names(Files::List(folder.Path + "/a/b")), std::vector<std::string>{"file"});
}

TEST(Files, AFailureNamesTheFileAndTheReason) {
    const TemporaryFolder folder;
    const std::string file = folder.Path + "/file";
    ASSERT_TRUE(Files::WriteAll(file, "x"));
    EXPECT_EQ(Files::ReadAll(folder.Path + "/none").Error(),
              "Cannot read " + folder.Path + "/none: No such file or directory");
    EXPECT_EQ(Files::WriteAll(file + "/below", "x").Error(),
              "Cannot write " + file + "/below: Not a directory");
    EXPECT_FALSE(Files::ReadAll(folder.Path));
    EXPECT_FALSE(Files::List(folder.Path + "/none"));
    EXPECT_FALSE(Files::MakeFolder(file));
}

TEST(Files, ANewFileIsSeenOnlyWhenItIsWhole) {
    const TemporaryFolder folder;
    const std::string path = folder.Path + "/file";
    ASSERT_TRUE(Files::WriteAll(path, "old"));
    {
        // Both writers aim at one path at the same time. At the end of the block finished is
        // destroyed first and dropped after it, so giving up the unfinished one must not harm the
        // file already in place.
        auto dropped = NewFile::Make(path);
        ASSERT_TRUE(dropped->Write("half"));
        auto finished = NewFile::Make(path);
        ASSERT_TRUE(finished->Write("new"));
        EXPECT_EQ(Read(path), "old");
        ASSERT_TRUE(finished->Finish());
        EXPECT_EQ(Read(path), "new");
    }
    EXPECT_EQ(Read(path), "new");
    EXPECT_EQ(Names(Files::List(folder.Path)), std::vector<std::string>{"file"});
}

TEST(Files, WhatAKilledWriterLeftIsRemovedAndWhatALivingOneWritesIsNot) {
    const TemporaryFolder folder;
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/left.new", "half"));
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/whole", "whole"));
    // The writer has to stay alive across RemoveUnfinished. Its living.new is then spared while
    // left.new, which nobody holds, goes.
    auto living = NewFile::Make(folder.Path + "/living");
    RemoveUnfinished(folder.Path);
    EXPECT_EQ(Names(Files::List(folder.Path)), (std::vector<std::string>{"living.new", "whole"}));
    EXPECT_TRUE(living->Finish());
}

TEST(Files, ListGivesOneLevelAndListAllEveryFileBelow) {
    const TemporaryFolder folder;
    // The files are made out of order, so the sorted names below come from the listing and not
    // from the order of creation.
    for (const char* name : {"/b/deep/file", "/a", "/b/near"}) {
        ASSERT_TRUE(Files::WriteAll(folder.Path + name, "x"));
    }
    const auto level = *Files::List(folder.Path);
    ASSERT_EQ(level.size(), 2u);
    EXPECT_EQ(level[0].Name, "a");
    EXPECT_FALSE(level[0].IsFolder);
    // A count of seconds since 1970 would be far too small to pass here.
    EXPECT_GT(level[0].WrittenAt, 1'600'000'000'000);
    EXPECT_TRUE(level[1].IsFolder);
    // ListAll gives names relative to the folder asked for, and the folders themselves are not
    // among them.
    EXPECT_EQ(Names(Files::ListAll(folder.Path)), (std::vector<std::string>{"a", "b/deep/file", "b/near"}));
}

TEST(Files, RemovingTakesOnlyWhatWasAsked) {
    const TemporaryFolder folder;
    const std::string outside = folder.Path + "/outside/kept";
    ASSERT_TRUE(Files::WriteAll(outside, "x"));
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/tree/file", "x"));
    // The link leads out of the tree. A removal that followed it would delete the kept file as
    // well.
    ASSERT_EQ(symlink((folder.Path + "/outside").c_str(), (folder.Path + "/tree/link").c_str()), 0);
    // A folder that is not empty is no failure: the call succeeds and leaves it alone.
    EXPECT_TRUE(Files::RemoveIfEmpty(folder.Path + "/tree"));
    EXPECT_TRUE(Files::Exists(folder.Path + "/tree/file"));
    EXPECT_TRUE(Files::RemoveTree(folder.Path + "/tree"));
    EXPECT_FALSE(Files::FolderExists(folder.Path + "/tree"));
    EXPECT_TRUE(Files::Exists(outside));
    EXPECT_TRUE(Files::Remove(outside));
    // Removing what is already gone succeeds, so callers need not ask first.
    EXPECT_TRUE(Files::Remove(outside));
    EXPECT_TRUE(Files::RemoveIfEmpty(folder.Path + "/outside"));
    EXPECT_FALSE(Files::FolderExists(folder.Path + "/outside"));
}

TEST(Files, NamesFromOutsideStayInsideTheirFolder) {
    for (const char* bad : {"", ".", "..", "a/b", "/", "../x"}) EXPECT_FALSE(Files::IsPlainName(bad)) << bad;
    for (const char* good : {"a", "...", "a.b", ".hidden", "名前"})
        EXPECT_TRUE(Files::IsPlainName(good)) << good;
}

TEST(FilesCheckWritable, LeavesNothingBehindOrNamesTheReason) {
    const TemporaryFolder folder;
    // The folder did not exist before; the check makes it and leaves it empty.
    EXPECT_TRUE(Files::CheckWritable(folder.Path + "/new", 100));
    EXPECT_TRUE(Files::List(folder.Path + "/new")->empty());
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/file", ""));
    EXPECT_TRUE(Files::CheckWritable(folder.Path + "/file/below", 100).Error().ends_with("Not a directory"));
}
